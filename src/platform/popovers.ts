/** The distance in pixels that Ionic keeps between a popover and the window's edge. */
const margin = 12;

const within = (start: number, length: number, room: number): number =>
  Math.max(margin, Math.min(start, room - length - margin));

/** Where Ionic would place the popover if it opened now: beside the control that opened it, else in the middle. */
function wanted({ trigger, event }: HTMLIonPopoverElement, panel: DOMRect): Pick<DOMRect, 'left' | 'top'> {
  const opener = (trigger && document.getElementById(trigger)) || (event as Event | undefined)?.target;
  if (!(opener instanceof Element)) {
    return { left: (innerWidth - panel.width) / 2, top: (innerHeight - panel.height) / 2 };
  }
  const button = opener.getBoundingClientRect();
  // After the device was turned, the page may hide that button. The popover then stays where it is.
  if (!button.width) return panel;
  const above = button.top - panel.height;
  const hasRoom = button.bottom + panel.height + margin <= innerHeight;
  return { left: button.left, top: hasRoom || above < margin ? button.bottom : above };
}

function place(popover: HTMLIonPopoverElement): void {
  const panel = popover.shadowRoot?.querySelector<HTMLElement>('[part="content"]');
  if (!panel) return;
  // Where room was short, Ionic tied the popover to the window's bottom edge, which would now squeeze or stretch it.
  panel.style.bottom = '';
  for (const limit of ['--max-height', '--offset-y']) popover.style.removeProperty(limit);
  const { x, y } = panel.getBoundingClientRect();
  // The opening animation draws the popover smaller than it will be, so its size comes from the layout.
  const measured = new DOMRect(x, y, panel.offsetWidth, panel.offsetHeight);
  const { left, top } = wanted(popover, measured);
  panel.style.left = `${within(left, measured.width, innerWidth)}px`;
  panel.style.top = `${within(top, measured.height, innerHeight)}px`;
}

/**
 * Moves open popovers whenever the window changes its size. Ionic places them only once, so a keyboard that opens would
 * cover them, and a device that is turned could leave them outside the window.
 */
export function keepPopoversInside(): void {
  addEventListener('resize', ({ isTrusted }) => {
    const open = document.querySelectorAll<HTMLIonPopoverElement>('ion-popover:not(.overlay-hidden)');
    open.forEach(place);
    // The page may change its layout and move the buttons only after this event. A second one places the popovers
    // again, also for the app's own panels, which listen to it.
    if (open.length && isTrusted) requestAnimationFrame(() => dispatchEvent(new Event('resize')));
  });
}
