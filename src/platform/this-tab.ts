import { Injectable } from '@angular/core';

/** This start of the app, and which others stand open beside it: a phone closes them without a word. */
@Injectable({ providedIn: 'root' })
export class ThisTab {
  readonly id = crypto.randomUUID();

  constructor() {
    // The browser gives the lock back when the page ends, however that happens.
    navigator.locks
      .request(this.id, () => new Promise(() => undefined))
      // Who may keep nothing here has no forms to come back to either.
      .catch(() => undefined);
  }

  /** The ids of all that stand open. */
  async open(): Promise<Set<string | undefined>> {
    const { held = [] } = await navigator.locks.query();
    return new Set([this.id, ...held.map(({ name }) => name)]);
  }
}
