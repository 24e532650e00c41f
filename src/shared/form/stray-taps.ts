const gap = 400;

/**
 * When a line goes, the next one moves up under the finger. Taps that still come quickly were meant for the line that
 * went, not for that one.
 */
export class StrayTaps {
  private last = -gap;

  /** Lets a tap take from a list, which `count` measures, unless it is a stray one. */
  remove(count: () => number, take: () => void, now = performance.now()): void {
    const isStray = now - this.last < gap;
    const before = count();
    if (!isStray) take();
    if (isStray || count() < before) this.last = now;
  }
}
