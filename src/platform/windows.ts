import { hasOneWindow, shareText } from './device';
import { Fields } from './form';

const reportWindow = 'MyWindow';

/** Posts a form into the one report window: a new report replaces the one shown before. */
export function postForm(address: string, fields: Fields): void {
  if (hasOneWindow) {
    const texts = Object.entries(fields).map(([name, value]) => [name, String(value)]);
    return void handOver(fetchFile(address, '', { method: 'POST', body: new URLSearchParams(texts) }));
  }
  const form = document.createElement('form');
  form.method = 'post';
  form.action = address;
  form.target = reportWindow;
  for (const [name, value] of Object.entries(fields)) {
    const input = document.createElement('input');
    input.type = 'hidden';
    input.name = name;
    input.value = String(value);
    form.append(input);
  }
  document.body.append(form);
  window.open('', reportWindow);
  form.submit();
  form.remove();
}

export function downloadText(name: string, type: string, text: string): void {
  if (shareText(name, text)) return;
  const address = URL.createObjectURL(new Blob([text], { type }));
  downloadFile(address, name);
  setTimeout(() => URL.revokeObjectURL(address), 60_000);
}

let handOver: (file: Promise<File>) => unknown;

/** Sets the handler for downloads and reports where the app has only one window, which they would replace. */
export const onFile = (action: typeof handOver): unknown => (handOver = action);

/** Saves a file under the name that its server gives it, or under the given one; the page stays open. */
export function downloadFile(address: string, name = ''): void {
  if (hasOneWindow) return void handOver(fetchFile(address, name));
  const link = document.createElement('a');
  link.href = address;
  link.download = name;
  link.click();
}

async function fetchFile(address: string, name: string, request?: RequestInit): Promise<File> {
  const answer = await fetch(address, request);
  if (!answer.ok) throw new Error(answer.statusText);
  const [, given = address.replace(/.*[=/]/, '')] =
    /filename="?([^";]+)/.exec(answer.headers.get('content-disposition') ?? '') ?? [];
  const held = await answer.blob();
  // Without a name of its own, a report is called after its script. The ending ".php" would keep devices from opening
  // it.
  const own = decodeURIComponent(given).replace(/\.php$/, held.type.includes('pdf') ? '.pdf' : '.html');
  return new File([held], name || own, { type: held.type });
}

let restarting = false;

/** Reloads the app, or opens it at another address, without the browser's question whether to leave. */
export function restart(address: string | URL = location.href, way: 'replace' | 'assign' = 'replace'): void {
  restarting = true;
  if (String(address) === location.href) location.reload();
  else location[way](address);
}

let calling = false;

/** Whether the link opens another app, as a phone number does. */
const leadsOutside = (target: EventTarget): boolean =>
  target instanceof HTMLAnchorElement && !!target.href && !/^(https?|blob):$/.test(target.protocol);

const losing: (() => boolean)[] = [];

/** Whether a reload would lose unsaved work. The app checks this itself, since browsers on phones may not ask. */
export const wouldLose = (): boolean => losing.some(loses => loses());

/** Makes the browser ask before a reload or a closed tab while `loses` returns true. */
export function askBeforeUnload(loses: () => boolean): void {
  losing.push(loses);
  // A tapped phone number leaves the page open, but some browsers fire `beforeunload` for it, while the click is
  // handled.
  const notice = (event: Event): void => {
    calling = event.composedPath().some(leadsOutside);
    if (calling) setTimeout(() => (calling = false));
  };
  addEventListener('click', notice, { capture: true });
  addEventListener('beforeunload', event => {
    if (restarting || calling || !loses()) return;
    event.preventDefault();
    // Older browsers ask only if this is set.
    event.returnValue = true;
  });
}

/** Whether this page is on screen. The app may be served below a path, so the address is resolved first. */
export const isShown = (page: string): boolean => location.pathname === new URL(page, document.baseURI).pathname;

/**
 * Returns a function that tells whether the user is still on this page. Code that waits for a slow response checks it
 * before it opens a dialog or another page, which would otherwise interrupt the user elsewhere.
 */
export function staysHere(): () => boolean {
  const { pathname } = location;
  return () => pathname === location.pathname;
}

export const openAddress = (address: string): void => void window.open(address, '_blank', 'noopener');

/**
 * For a report whose rows must be requested first. Browsers block windows that open only after the response, so the
 * window opens at once, within the tap, and closes again if nothing is printed into it.
 */
export async function inReportWindow(print: (shown: Window | null) => Promise<boolean>): Promise<void> {
  const shown = openReportWindow();
  let isPrinted = false;
  try {
    isPrinted = await print(shown);
  } finally {
    if (!isPrinted) shown?.close();
  }
}

function openReportWindow(): Window | null {
  if (hasOneWindow) return null;
  const shown = window.open('', reportWindow);
  try {
    if (shown?.location.href === 'about:blank') shown.document.body.textContent = 'Please Wait';
  } catch {
    // The window still shows a report from another origin, whose address can't be read. The new report will replace it.
  }
  return shown;
}
