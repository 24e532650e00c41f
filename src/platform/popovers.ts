/** From a panel to the window's edge, as the kit places it */
const margin = 12;

const within = (start: number, length: number, room: number): string =>
  `${Math.max(margin, Math.min(start, room - length - margin))}px`;

/** The kit places a panel once. A keyboard that opens would cover it, and a device that is turned leave it outside. */
export function keepPopoversInside(): void {
  addEventListener('resize', () => {
    for (const popover of document.querySelectorAll('ion-popover')) {
      const panel = popover.shadowRoot?.querySelector<HTMLElement>('[part="content"]');
      if (!panel) continue;
      // One that had too little room ends where the window does, and would be pressed flat or drawn out.
      panel.style.bottom = '';
      const { left, top, width, height } = panel.getBoundingClientRect();
      panel.style.left = within(left, width, innerWidth);
      // The app's own panels rise by themselves, and come back beside their button.
      if (!popover.querySelector('app-popover')) panel.style.top = within(top, height, innerHeight);
    }
  });
}
