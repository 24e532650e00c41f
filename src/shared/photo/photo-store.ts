import { firstValueFrom } from 'rxjs';
import { filled } from '../../platform/form';
import { UserService } from '../../session/user/user.service';

/** Whether photos are uploaded to the picture store after their record is saved. */
export const storesPhotos = ({ db_typ, camera_cloud_yn }: UserService): boolean =>
  db_typ === 'P' || camera_cloud_yn === 'Y';

interface PhotoOwner {
  /** The number of the saved record. */
  sno: string | undefined;
  kind: 'checkin' | 'expense';
  /** Set for the photo of a check-out. */
  out?: 'Y';
}

/**
 * Uploads a saved record's photo, given as base64, to the picture store and links it with the record. The record stays
 * saved even if this fails.
 */
export async function storePhoto(
  user: UserService,
  { sno, kind, out }: PhotoOwner,
  image: string,
): Promise<'linked' | 'refused' | 'failed'> {
  const failure = `Image not saved with ${kind === 'checkin' ? 'Check-In' : 'Expense'}.`;
  try {
    if (!sno) throw new Error(failure);
    const imagename = `${user.varUsr}-${sno}.jpg`;
    const file = { foldera: user.app_type, folderb: user.varCompany, folderc: kind, imagename, ext: 'jpg', image };
    const { url } = await firstValueFrom(user.uploadImageToCloud(filled(file)));
    const link = { sno, filepath: url, form_type: kind, ...(out && { out }) };
    const { status, message } = await firstValueFrom(user.update_image_path(filled(link)));
    if (status !== 'success') user.showtoast(failure);
    if (message) user.showtoast(message);
    return status === 'success' ? 'linked' : 'refused';
  } catch {
    user.showtoast(failure);
    return 'failed';
  }
}

/** The base64 part of a data URL, as requests need it. */
export const base64Of = (picture: string): string => picture.slice(picture.indexOf(',') + 1);
