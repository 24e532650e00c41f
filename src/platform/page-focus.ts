interface Opener {
  element: HTMLElement;
  isTapped: boolean;
}

const focused = (): HTMLElement => (document.activeElement as HTMLElement | null) ?? document.body;

/** The element that got the focus from the app. */
let given: HTMLElement | undefined;

function give(element: HTMLElement, isQuiet = false): void {
  given = element;
  element.focus({ preventScroll: true });
  if (!isQuiet || focused() !== element) return;
  // Otherwise, browsers would outline the element if the user typed on the page before.
  element.classList.add('quiet');
  // If the user only switches to another window, the element stays the active one, and gets the focus back.
  element.onblur = () => element.classList.toggle('quiet', focused() === element);
}

/**
 * Keeps Enter and Space from pressing a row that got the focus without an outline, or that gets it while the key that
 * pressed Back is still held down. A title can be part of a button, which the keys would press, too.
 */
function refusePress(event: KeyboardEvent): void {
  const { key, repeat, target } = event;
  if (target !== given || !['Enter', ' '].includes(key) || !(repeat || given.matches('h1, .quiet'))) return;
  event.preventDefault();
  event.stopPropagation();
}

/**
 * Moves the focus to each page that opens, since it would be lost with the page before: to the page's title, which
 * screen readers then announce, or back to the button or row that led away from it. A field doesn't get it back,
 * because a phone would open its keyboard or list. The first page gets no focus: screen readers begin to read it
 * themselves, and a slow phone would show it later.
 */
export function focusPages(): void {
  const openers = new WeakMap<Element, Opener>();
  let isFirst = true;

  const leave = (page: Element): void => {
    isFirst = false;
    const element = focused();
    openers.set(page, { element, isTapped: !element.matches(':focus-visible') });
  };
  const enter = (page: Element): void => {
    const holder = focused();
    // After a login, the loading message closes later than the next page opens, and keeps the focus until then.
    if (holder.matches('ion-loading')) {
      const afterwards = (): unknown => setTimeout(() => focused() === document.body && enter(page));
      return document.addEventListener('ionLoadingDidDismiss', afterwards, { capture: true, once: true });
    }
    // Somebody who is in a field of this page, or in a dialog, stays there.
    const isLost = holder === document.body || (holder.closest('ion-router-outlet') && !page.contains(holder));
    if (isFirst || !isLost || !page.matches('ion-router-outlet > *')) return;
    const { element, isTapped = false } = openers.get(page) ?? {};
    if (element && page.contains(element) && !element.matches('input, select, textarea, .field'))
      give(element, isTapped);
    const title = page.querySelector<HTMLElement>('h1');
    if (!title || page.contains(focused())) return;
    title.tabIndex = -1;
    give(title);
  };
  document.addEventListener('keydown', refusePress, true);
  // Ionic's events don't bubble.
  document.addEventListener('ionViewWillLeave', ({ target }) => leave(target as Element), true);
  document.addEventListener('ionViewDidEnter', ({ target }) => enter(target as Element), true);
}
