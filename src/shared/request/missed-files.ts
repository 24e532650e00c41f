import { restart, wouldLose } from '../../platform/windows';
import { confirmed } from '../../session/user/question';
import { UserService } from '../../session/user/user.service';

const missed = new Set<unknown>();

/**
 * Firefox never asks again for a file that didn't come, until the page is loaded anew. That happens where the same is
 * missed again though a new start brings it: else it would cost the page, too.
 */
export async function missFiles(
  user: UserService,
  wanted: unknown,
  failure: unknown,
  address = location.href,
): Promise<void> {
  if (!missed.has(wanted)) return void missed.add(wanted);
  const { href } = location;
  if (!(await startHelps(failure)) || location.href !== href) return;
  const question = {
    header: 'Start the app anew?',
    message: 'This opens only after a new start. What you have entered is lost.',
    no: 'Stay',
    yes: 'Start',
  };
  if (!wouldLose() || (await confirmed(user, question))) restart(address, 'assign');
}

/** Whether the file is there after all, or a newer release. A gateway or a network's login page may answer for both. */
async function startHelps(failure: unknown): Promise<boolean> {
  // Who waits longer has gone on meanwhile.
  const now: RequestInit = { cache: 'no-store', signal: AbortSignal.timeout(5000) };
  // Browsers name the file in their own words, or not at all.
  const [file] = /https?:\S+\.js/.exec(String(failure)) ?? [];
  const running = document.querySelector('script[src*="main-"]')?.getAttribute('src') ?? '';
  try {
    const [start, answer] = await Promise.all([
      fetch(document.baseURI, now).then(page => page.text()),
      file ? fetch(file, { ...now, method: 'HEAD' }) : undefined,
    ]);
    const isThere = answer?.ok && !answer.headers.get('content-type')?.includes('html');
    return start.includes('<app-root') && (isThere || !start.includes(running));
  } catch {
    return false;
  }
}
