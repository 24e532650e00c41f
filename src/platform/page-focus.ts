import { scannerGap } from './scanner';

const pages = 'ion-router-outlet > *';

/**
 * Announces each page that opens, because screen readers don't notice it. The focus is lost with the page before: after
 * Back, the row or button that led away gets it back if the user had moved to it by Tab or an arrow key. For all others
 * it stays lost, because a scanner's Enter would press that button, and a dialog that closes would scroll to it.
 */
export function followPages(): void {
  const news = Object.assign(document.createElement('p'), { className: 'hidden-text', role: 'status' });
  /**
   * What the user has moved to by Tab or an arrow key. Undefined after a tap, until the next page opens: users also type
   * while a page loads.
   */
  let reached: WeakSet<Element> | undefined;
  /** Which of these the user has pressed last on each page. */
  let openers = new WeakMap<Element, HTMLElement>();
  let typedAt = -scannerGap;
  let returnedTo: HTMLElement | undefined;
  const focused = (): HTMLElement => (document.activeElement as HTMLElement | null) ?? document.body;

  const leave = (): void => {
    news.textContent = '';
    // Screen readers begin to read the first page themselves, so only later ones are announced.
    document.body.append(news);
  };
  const enter = (page: Element): void => {
    if (!page.matches(pages)) return;
    reached ??= new WeakSet();
    // Some pages draw their title a moment later.
    setTimeout(() => (news.textContent = page.querySelector('h1')?.textContent ?? ''), 100);
    const holder = focused();
    // A field of this page that the user has chosen meanwhile keeps the focus, and so does a dialog.
    const isLost = holder === document.body || (holder.closest('ion-router-outlet') && !page.contains(holder));
    if (!isLost) return;
    returnedTo = openers.get(page);
    returnedTo?.focus();
  };
  const move = (): void => {
    const from = focused();
    // The browser moves the focus after this event. Arrow keys often only scroll, and leave it where a tap has set it.
    setTimeout(() => focused() !== from && reached?.add(focused()));
  };
  const open = (isScan: boolean): void => {
    const opener = focused();
    const page = opener.closest(pages);
    if (page && reached?.has(opener) && !isScan) openers.set(page, opener);
    else if (page) openers.delete(page);
  };
  const type = ({ timeStamp, target }: KeyboardEvent): void => {
    typedAt = timeStamp;
    // Only scanners type on a button. Their Enter would press it.
    if (target === returnedTo && !returnedTo?.matches('input, select, textarea')) returnedTo?.blur();
  };
  const press = (event: KeyboardEvent): void => {
    // Scanners end a code with Enter or Tab, right after its last character.
    const isScan = event.timeStamp - typedAt <= scannerGap;
    if (/^(Tab|Arrow)/.test(event.key) && !isScan) move();
    if (/^(Enter| )$/.test(event.key)) open(isScan);
    if (/^\S$/.test(event.key)) type(event);
    // The Enter that pressed Back may still be held down, and would open the row again.
    if (event.key !== 'Enter' || !event.repeat || event.target !== returnedTo) return;
    event.preventDefault();
    event.stopPropagation();
  };
  const tap = (): void => {
    reached = undefined;
    openers = new WeakMap();
  };

  document.addEventListener('keydown', press, true);
  document.addEventListener('pointerdown', tap, true);
  // Ionic's events don't bubble.
  document.addEventListener('ionViewWillLeave', leave, true);
  document.addEventListener('ionViewDidEnter', ({ target }) => enter(target as Element), true);
}
