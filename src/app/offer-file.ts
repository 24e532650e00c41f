import { confirmed } from '../session/user/question';
import { UserService } from '../session/user/user.service';

/** Only within a tap may a file be handed on, and the one that asked for it may be long over. */
export async function offerFile(user: UserService, file?: File): Promise<void> {
  if (!file) return user.showtoast('The file did not arrive. Please try again.');
  const acts = (): unknown => navigator.share({ files: [file] }).catch(() => undefined);
  await confirmed(user, { header: file.name, message: 'The file is ready.', no: 'Close', yes: 'Save or send', acts });
}
