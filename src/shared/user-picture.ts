import { AppStorage } from '../platform/storage';
import { UserImageRow } from '../session/rows';

export const noPicture = 'assets/imgs/users.png';

/** The picture of a user, as the login stored it. */
export async function userPicture(storage: AppStorage, usr: string): Promise<string> {
  const pictures = await storage.get<UserImageRow[]>('userImages').catch(() => null);
  const own = Array.isArray(pictures) ? pictures.find(({ USR }) => USR === usr) : undefined;
  return own?.IMGPATH || noPicture;
}
