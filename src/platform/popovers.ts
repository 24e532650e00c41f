/** From a panel to the window's edge, as the kit places it */
const margin = 12;

const within = (start: number, length: number, room: number): number =>
  Math.max(margin, Math.min(start, room - length - margin));

/** Where the kit would place a panel now: beside what it was opened from, else in the middle. */
function wanted({ trigger, event }: HTMLIonPopoverElement, panel: DOMRect): Pick<DOMRect, 'left' | 'top'> {
  const opener = (trigger && document.getElementById(trigger)) || (event as Event | undefined)?.target;
  if (!(opener instanceof Element)) {
    return { left: (innerWidth - panel.width) / 2, top: (innerHeight - panel.height) / 2 };
  }
  const button = opener.getBoundingClientRect();
  // A device that is turned may show its page without that button.
  if (!button.width) return panel;
  const above = button.top - panel.height;
  const hasRoom = button.bottom + panel.height + margin <= innerHeight;
  return { left: button.left, top: hasRoom || above < margin ? button.bottom : above };
}

function place(popover: HTMLIonPopoverElement): void {
  const panel = popover.shadowRoot?.querySelector<HTMLElement>('[part="content"]');
  if (!panel) return;
  // One that had too little room ends where the window did, and would be pressed flat or drawn out.
  panel.style.bottom = '';
  for (const limit of ['--max-height', '--offset-y']) popover.style.removeProperty(limit);
  const { x, y } = panel.getBoundingClientRect();
  // While it opens it is drawn smaller than it will be.
  const measured = new DOMRect(x, y, panel.offsetWidth, panel.offsetHeight);
  const { left, top } = wanted(popover, measured);
  panel.style.left = `${within(left, measured.width, innerWidth)}px`;
  panel.style.top = `${within(top, measured.height, innerHeight)}px`;
}

/** The kit places a panel once. A keyboard that opens would cover it, and a device that is turned leave it outside. */
export function keepPopoversInside(): void {
  addEventListener('resize', ({ isTrusted }) => {
    const open = document.querySelectorAll<HTMLIonPopoverElement>('ion-popover:not(.overlay-hidden)');
    open.forEach(place);
    // Where the page then takes another layout, the buttons move once more. The app's own panels look again, too.
    if (open.length && isTrusted) requestAnimationFrame(() => dispatchEvent(new Event('resize')));
  });
}
