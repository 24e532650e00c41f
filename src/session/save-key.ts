import { pairs } from '../platform/form';

export const newKey = (): string =>
  Array.from(crypto.getRandomValues(new Uint8Array(12)), byte => byte.toString(16).padStart(2, '0')).join('');

/**
 * What a record is saved under. An answer can get lost, and the browser itself repeats a request when a connection
 * drops: the service keeps one record for each key, so the same save sent again changes that record.
 */
export class SaveKey {
  private key = newKey();
  private record = '';

  /** The last pair of the body. */
  get pair(): string {
    return pairs({ SAVE_KEY: this.key });
  }

  /**
   * The pair of a page that saves now one record, now another: a visit's action and party, a reply's complaint. What
   * tells them apart is named here, so that the next one never takes the place of one whose answer got lost.
   */
  pairFor(...record: (string | number | null | undefined)[]): string {
    const name = JSON.stringify(record);
    if (this.record && this.record !== name) this.renew();
    this.record = name;
    return this.pair;
  }

  /** Its record was sent, and isn't known to be stored. */
  get isPending(): boolean {
    return !!this.record;
  }

  /** After a success, and when a form is emptied or filled anew: what it saves next is another record. */
  renew(): void {
    this.key = newKey();
    this.record = '';
  }

  /** A form that waited in the storage, as behind the camera, goes on under the key that it left with. */
  resume(left: object | undefined): void {
    Object.assign(this, left);
  }
}
