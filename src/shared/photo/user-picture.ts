import { AppStorage } from '../../session/storage';
import { UserImageRow } from '../../session/rows';

export const noPicture = 'assets/imgs/users.png';

/** The pictures by user id, as stored at the login. */
export const userPictures = async (storage: AppStorage): Promise<Map<string, string>> =>
  picturesOf(await storage.get('userImages').catch(() => null));

export function picturesOf(rows: unknown): Map<string, string> {
  const pictures = new Map<string, string>();
  for (const { USR, IMGPATH } of Array.isArray(rows) ? (rows as UserImageRow[]) : []) {
    if (IMGPATH && !pictures.has(USR)) pictures.set(USR, IMGPATH);
  }
  return pictures;
}

export const userPicture = async (storage: AppStorage, usr: string): Promise<string> =>
  (await userPictures(storage)).get(usr) ?? noPicture;
