import { AppStorage } from '../platform/storage';
import { UserImageRow } from '../session/rows';

export const noPicture = 'assets/imgs/users.png';

/** The pictures that the login stored, by user; who has none is missing. */
export async function userPictures(storage: AppStorage): Promise<Map<string, string>> {
  const rows = await storage.get<UserImageRow[]>('userImages').catch(() => null);
  const known = Array.isArray(rows) ? rows.filter(({ IMGPATH }) => IMGPATH) : [];
  return new Map(known.map(({ USR, IMGPATH }) => [USR, IMGPATH]));
}

export const userPicture = async (storage: AppStorage, usr: string): Promise<string> =>
  (await userPictures(storage)).get(usr) ?? noPicture;
