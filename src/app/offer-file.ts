import { confirmed } from '../session/user/question';
import { UserService } from '../session/user/user.service';

/** Browsers share a file only right after a tap. The one that requested it may be long ago, so this asks again. */
export async function offerFile(user: UserService, coming: Promise<File>): Promise<void> {
  // Nothing else shows the user that the file is loading.
  const slow = setTimeout(() => user.showtoast('The file is on its way.'), 1000);
  const file = await coming.catch(() => undefined);
  clearTimeout(slow);
  if (!file) return user.showtoast('The file did not arrive. Please try again.');
  const acts = (): unknown => handOn(user, file);
  await confirmed(user, { header: file.name, message: 'The file is ready.', no: 'Close', yes: 'Save or send', acts });
}

async function handOn(user: UserService, file: File): Promise<void> {
  try {
    await navigator.share({ files: [file] });
  } catch (failure) {
    // The user may have closed the phone's share dialog, which is no failure.
    const isRefused = (failure as Error).name !== 'AbortError';
    if (isRefused) user.explain('Your phone did not take the file. Open the app in Safari to save it.');
  }
}
