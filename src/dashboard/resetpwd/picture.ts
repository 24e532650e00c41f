/** Pictures whose data URL is no longer than this stay as they are. */
const small = 20_000;

const read = (file: Blob): Promise<string> =>
  new Promise((done, failed) => {
    const reader = new FileReader();
    reader.onload = () => done(reader.result as string);
    reader.onerror = () => failed(new Error('The file could not be read.'));
    reader.readAsDataURL(file);
  });

/** Returns the picture as a data URL, a large one with a quarter of its width and height. Rejects other files. */
export async function compress(file: Blob): Promise<string> {
  const address = await read(file);
  const picture = new Image();
  picture.src = address;
  await picture.decode();
  if (address.length <= small) return address;
  const canvas = document.createElement('canvas');
  canvas.width = Math.max(1, Math.round(picture.naturalWidth / 4));
  canvas.height = Math.max(1, Math.round(picture.naturalHeight / 4));
  canvas.getContext('2d')?.drawImage(picture, 0, 0, canvas.width, canvas.height);
  return canvas.toDataURL(file.type, 0.7);
}
