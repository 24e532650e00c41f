import { pairs } from '../platform/form';

export const newKey = (): string =>
  Array.from(crypto.getRandomValues(new Uint8Array(12)), byte => byte.toString(16).padStart(2, '0')).join('');

/**
 * Identifies the record that a form saves. The server keeps one record for each key, so a request that is sent again,
 * by the user after a lost response or by the browser after a dropped connection, updates that record.
 */
export class SaveKey {
  private key = newKey();
  private record = '';

  /** The key as a form parameter, which comes last in the request's body. */
  get pair(): string {
    return pairs({ SAVE_KEY: this.key });
  }

  /**
   * The parameter for a page that saves several records, one after another. `record` holds the values that identify
   * one, such as a visit's action and party. When they change, so does the key: otherwise the new record would
   * overwrite an earlier one that was stored although its response got lost.
   */
  pairFor(...record: (string | number | null | undefined)[]): string {
    const name = JSON.stringify(record);
    if (this.record && this.record !== name) this.renew();
    this.record = name;
    return this.pair;
  }

  /** Whether the record was sent but the server hasn't confirmed that it is stored. */
  get isPending(): boolean {
    return !!this.record;
  }

  /**
   * Call this after a successful save, and when the form is cleared or filled with another record: the next save is
   * then a record of its own.
   */
  renew(): void {
    this.key = newKey();
    this.record = '';
  }

  /** Restores the key of a form that was kept in the storage, for example while the camera was open. */
  resume(left: object | undefined): void {
    Object.assign(this, left);
  }
}
