import { firstValueFrom } from 'rxjs';
import { filled } from '../platform/form';
import { UserService } from '../session/user/user.service';

/** Whether photos go to the picture store once their visit is saved. */
export const storesPhotos = ({ db_typ, camera_cloud_yn }: UserService): boolean =>
  db_typ === 'P' || camera_cloud_yn === 'Y';

/** Brings a saved visit's photo to the picture store and links it. The visit stays saved whatever becomes of it. */
export async function uploadimage(user: UserService, sno: string | undefined, image: string, out?: 'Y'): Promise<void> {
  if (!sno) return user.showtoast('Image not saved with Check-In.');
  const imagename = `${user.varUsr}-${sno}.jpg`;
  const file = { foldera: user.app_type, folderb: user.varCompany, folderc: 'checkin', imagename, ext: 'jpg', image };
  try {
    const { url } = await firstValueFrom(user.uploadImageToCloud(filled(file)));
    const link = { sno, filepath: url, form_type: 'checkin', ...(out && { out }) };
    const { status, message } = await firstValueFrom(user.update_image_path(filled(link)));
    if (status !== 'success') user.showtoast('Image not saved with Check-In.');
    if (message) user.showtoast(message);
  } catch {
    user.showtoast('Image not saved with Check-In.');
  }
}
