/** From a panel to the window's edge, as the kit places it */
const margin = 12;

const within = (start: number, length: number, room: number): string =>
  `${Math.max(margin, Math.min(start, room - length - margin))}px`;

/** The kit places a panel once. A keyboard that opens would cover it, and a device that is turned leave it outside. */
export function keepPopoversInside(): void {
  addEventListener('resize', () => {
    for (const { shadowRoot } of document.querySelectorAll('ion-popover')) {
      const panel = shadowRoot?.querySelector<HTMLElement>('[part="content"]');
      if (!panel) continue;
      const { left, top, width, height } = panel.getBoundingClientRect();
      panel.style.left = within(left, width, innerWidth);
      panel.style.top = within(top, height, innerHeight);
    }
  });
}
