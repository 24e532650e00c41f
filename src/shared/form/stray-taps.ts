const gap = 400;

/**
 * When a line is removed, the next one moves up under the user's finger. Taps that follow quickly are ignored, since
 * they were meant for the removed line.
 */
export class StrayTaps {
  private last = -gap;

  /** Calls `take` to remove a line, unless the tap is a stray one. `count` returns the length of the list. */
  remove(count: () => number, take: () => void, now = performance.now()): void {
    const isStray = now - this.last < gap;
    const before = count();
    if (!isStray) take();
    if (isStray || count() < before) this.last = now;
  }
}
