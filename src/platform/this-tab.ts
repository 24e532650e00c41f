import { Injectable } from '@angular/core';

/**
 * Gives each start of the app an id and tells which others are still open. Phones close tabs without any event, so each
 * start holds a lock under its id.
 */
@Injectable({ providedIn: 'root' })
export class ThisTab {
  readonly id = crypto.randomUUID();

  constructor() {
    // The browser releases the lock when the page ends, however that happens.
    navigator.locks
      .request(this.id, () => new Promise(() => undefined))
      // Fails where the browser blocks storage. No forms are stored there, so nobody asks for the lock.
      .catch(() => undefined);
  }

  /** The ids of all open tabs of the app. */
  async open(): Promise<Set<string | undefined>> {
    const { held = [] } = await navigator.locks.query();
    return new Set([this.id, ...held.map(({ name }) => name)]);
  }
}
