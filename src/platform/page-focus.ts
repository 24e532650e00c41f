const dialogs = 'ion-modal, ion-popover, ion-alert, ion-loading';

/**
 * Moves the focus to each page that opens, since it would be lost with the page before: to the page's title, which
 * screen readers then announce, or back to the button or row that led away from it. A field doesn't get it back,
 * because a phone would open its keyboard or list.
 */
export function focusPages(): void {
  const openers = new WeakMap<Element, { opener: HTMLElement; focusVisible: boolean }>();
  const focused = (): HTMLElement => (document.activeElement as HTMLElement | null) ?? document.body;

  const leave = (page: Element): void => {
    const opener = focused();
    if (page.contains(opener)) openers.set(page, { opener, focusVisible: opener.matches(':focus-visible') });
  };
  const enter = (page: Element): void => {
    // Dialogs take the focus themselves.
    if (!page.matches('ion-router-outlet > *') || focused().closest(dialogs)) return;
    const title = page.querySelector<HTMLElement>('h1');
    title?.setAttribute('tabindex', '-1');
    const { opener, focusVisible } = openers.get(page) ?? {};
    // Browsers would outline a tapped row after the user has typed on the other page.
    const options = { preventScroll: true, focusVisible };
    for (const element of [opener?.matches('input, select, textarea') ? undefined : opener, title]) {
      if (!page.contains(focused())) element?.focus(options);
    }
  };
  // Ionic's events don't bubble.
  document.addEventListener('ionViewWillLeave', ({ target }) => leave(target as Element), true);
  document.addEventListener('ionViewDidEnter', ({ target }) => enter(target as Element), true);
}
