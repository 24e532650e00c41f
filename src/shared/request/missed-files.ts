import { restart, wouldLose } from '../../platform/windows';
import { confirmed } from '../../session/user/question';
import { UserService } from '../../session/user/user.service';

const missed = new Set<unknown>();

/**
 * Called when a page's files couldn't be loaded. Firefox requests a missing file again only after a reload, so the app
 * restarts when the same page fails a second time. It does so only if that would bring the files: otherwise the user
 * would lose the open page for nothing.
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

/**
 * Whether the file exists after all, or a newer release is out. A good status alone proves neither, as both answers may
 * come from a gateway or a network's login page.
 */
async function startHelps(failure: unknown): Promise<boolean> {
  // After a longer wait, the user has gone on to something else.
  const now: RequestInit = { cache: 'no-store', signal: AbortSignal.timeout(5000) };
  // The error message has the file's address in most browsers, but not in all.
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
