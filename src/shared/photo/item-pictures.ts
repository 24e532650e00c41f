import { firstValueFrom } from 'rxjs';
import { StatusReply } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { answerOf } from '../request/answer';
import { renewPictures } from './picture';

/** The server folder for the company's product pictures. */
export interface PictureFolder {
  img_path: string;
  img_folder: string;
  img_size: string;
}

export const noPictureFolder = 'Enter Path for Image upload in gentbl.';

/** Reads the folder from the settings table. If it isn't set there, tells the user. */
export async function pictureFolder(user: UserService, again: () => unknown): Promise<PictureFolder | undefined> {
  const type = 'PRODUCT IMAGE PATH';
  const [lists] = (await answerOf(user, user.selectdata_parameter('execute', type), again)) ?? [];
  const [row] = lists?.[type] ?? [];
  if (row?.NAME) return { img_path: row.NAME, img_folder: row.PRODCONS ?? '', img_size: row.PERCENT ?? '' };
  if (lists?.[type]) user.showtoast(noPictureFolder);
  return undefined;
}

/** Removes characters that have a meaning in web addresses, since the picture's address will contain the name. */
export const pictureName = (name: string | number): string => String(name).replace(/[\\/?#%]/g, '');

/** Uploads the picture and returns its address, or an empty text if the server refused it. */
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
