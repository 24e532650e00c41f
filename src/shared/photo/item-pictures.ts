import { firstValueFrom } from 'rxjs';
import { StatusReply } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { answerOf } from '../request/answer';
import { renewPictures } from './picture';

/** Where the company keeps the pictures of its products. */
export interface PictureFolder {
  img_path: string;
  img_folder: string;
  img_size: string;
}

export const noPictureFolder = 'Enter Path for Image upload in gentbl.';

/** Reads the folder from the settings table, and tells the user where it is missing there. */
export async function pictureFolder(user: UserService, again: () => unknown): Promise<PictureFolder | undefined> {
  const type = 'PRODUCT IMAGE PATH';
  const [lists] = (await answerOf(user, user.selectdata_parameter('execute', type), again)) ?? [];
  const [row] = lists?.[type] ?? [];
  if (row?.NAME) return { img_path: row.NAME, img_folder: row.PRODCONS ?? '', img_size: row.PERCENT ?? '' };
  if (lists?.[type]) user.showtoast(noPictureFolder);
  return undefined;
}

/** A name becomes part of an address, where these signs mean something else. */
export const pictureName = (name: string | number): string => String(name).replace(/[\\/?#%]/g, '');

/** Stores a picture under a name of its own; answers its address, or nothing when it was refused. */
export async function storePicture(
  user: UserService,
  { img_path, img_folder, img_size }: PictureFolder,
  { file, altcode, prod_name }: { file: File; altcode: string; prod_name: string },
): Promise<string> {
  const folder = img_path + img_folder;
  const extension = file.name.slice(file.name.lastIndexOf('.') + 1);
  const form = new FormData();
  form.append('cnusr', user.varCusr);
  form.append('cnstr', user.varCstr);
  form.append('file', file);
  form.append('path', img_folder);
  form.append('img_path', encodeURIComponent(`${folder}/${file.name}`));
  form.append('img_size', img_size);
  form.append('altcode', altcode);
  form.append('prod_name', prod_name);
  form.append('type', 'ITEM');
  form.append('dx_cnt', '0');
  const script = `${img_path.replace('imgs', 'api')}dorvik_upload_image.php`;
  const answer = await firstValueFrom(user.postForm<StatusReply>(form, script));
  const stored = answer.STATUS === 'success';
  if (stored) renewPictures();
  user.showtoast(stored ? 'Image uploaded successfully.' : (answer.MESSAGE ?? 'Please Try again later'));
  return stored ? `${folder}/${altcode}.${extension}` : '';
}
