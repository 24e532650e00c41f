import { scannerGap } from './scanner';

/**
 * Announces each page that opens, because screen readers don't notice it. The focus is lost with the page before: after
 * Back, users who move it by keyboard get it back to the row or button that led away. For all others it stays lost,
 * because a scanner's Enter would press that button, and a dialog that closes would scroll to it.
 */
export function followPages(): void {
  const openers = new WeakMap<Element, HTMLElement>();
  const news = Object.assign(document.createElement('p'), { className: 'hidden-text', role: 'status' });
  let usesKeyboard = false;
  let typedAt = -scannerGap;
  let returnedTo: HTMLElement | undefined;
  const focused = (): HTMLElement => (document.activeElement as HTMLElement | null) ?? document.body;

  const leave = (page: Element): void => {
    if (usesKeyboard) openers.set(page, focused());
    else openers.delete(page);
    news.textContent = '';
    // Screen readers begin to read the first page themselves, so only later ones are announced.
    document.body.append(news);
  };
  const enter = (page: Element): void => {
    if (!page.matches('ion-router-outlet > *')) return;
    // Some pages draw their title a moment later.
    setTimeout(() => (news.textContent = page.querySelector('h1')?.textContent ?? ''), 100);
    const holder = focused();
    // A field of this page that the user has chosen meanwhile keeps the focus, and so does a dialog.
    const isLost = holder === document.body || (holder.closest('ion-router-outlet') && !page.contains(holder));
    if (!usesKeyboard || !isLost) return;
    returnedTo = openers.get(page);
    returnedTo?.focus();
  };
  const press = (event: KeyboardEvent): void => {
    // Scanners end a code with Enter, or with Tab right after its last character. Neither counts.
    if (/^(Tab|Arrow)/.test(event.key) && event.timeStamp - typedAt > scannerGap) usesKeyboard = true;
    if (/^.$/.test(event.key)) typedAt = event.timeStamp;
    // The Enter that pressed Back may still be held down, and would open the row again.
    if (event.key !== 'Enter' || !event.repeat || event.target !== returnedTo) return;
    event.preventDefault();
    event.stopPropagation();
  };

  document.addEventListener('keydown', press, true);
  document.addEventListener('pointerdown', () => (usesKeyboard = false), true);
  // Ionic's events don't bubble.
  document.addEventListener('ionViewWillLeave', ({ target }) => leave(target as Element), true);
  document.addEventListener('ionViewDidEnter', ({ target }) => enter(target as Element), true);
}
