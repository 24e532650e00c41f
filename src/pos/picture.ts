/** Pictures keep their address when they change, so each start of the app asks for them anew. */
const random_no = Date.now();

export const pictureOf = (address?: string | null): string =>
  address ? `${address}${/^(data|blob):/.test(address) ? '' : `?${random_no}`}` : 'assets/imgs/no-image.png';
