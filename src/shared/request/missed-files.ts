import { restart, wouldLose } from '../../platform/windows';
import { confirmed } from '../../session/user/question';
import { UserService } from '../../session/user/user.service';

const missed = new Set<unknown>();

/**
 * Firefox never asks again for a file that didn't come, until the page is loaded anew. That happens where the same is
 * missed again though the server can be asked for it: else it would cost the page, too.
 */
export async function missFiles(
  user: UserService,
  wanted: unknown,
  failure: unknown,
  address = location.href,
): Promise<void> {
  if (!missed.has(wanted)) return void missed.add(wanted);
  const { href } = location;
  // Browsers name the file in their own words, or not at all.
  const [file = document.baseURI] = /https?:\S+\.js/.exec(String(failure)) ?? [];
  const answer = await fetch(file, { method: 'HEAD', cache: 'no-store' }).catch(() => undefined);
  if (!answer || location.href !== href) return;
  const question = {
    header: 'Start the app anew?',
    message: 'This opens only after a new start. What you have entered is lost.',
    no: 'Stay',
    yes: 'Start',
  };
  if (!wouldLose() || (await confirmed(user, question))) restart(address, 'assign');
}
