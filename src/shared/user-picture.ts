import { AppStorage } from '../platform/storage';
import { UserImageRow } from '../session/rows';

export const noPicture = 'assets/imgs/users.png';

/** The users' pictures by user id, as the login stored them. */
export async function userPictures(storage: AppStorage): Promise<Map<string, string>> {
  const rows = await storage.get<UserImageRow[]>('userImages').catch(() => null);
  const pictures = new Map<string, string>();
  for (const { USR, IMGPATH } of Array.isArray(rows) ? rows : []) {
    if (IMGPATH && !pictures.has(USR)) pictures.set(USR, IMGPATH);
  }
  return pictures;
}

export const userPicture = async (storage: AppStorage, usr: string): Promise<string> =>
  (await userPictures(storage)).get(usr) ?? noPicture;
