import { pairs } from '../platform/form';

const newKey = (): string =>
  Array.from(crypto.getRandomValues(new Uint8Array(12)), byte => byte.toString(16).padStart(2, '0')).join('');

/**
 * What a form saves under. An answer can get lost, and the browser itself repeats a request when a connection drops:
 * the service keeps one record for each key, so the same save sent again changes that record.
 */
export class SaveKey {
  private key = newKey();

  /** The last pair of the body. */
  get pair(): string {
    return pairs({ SAVE_KEY: this.key });
  }

  /** After a success: what the form saves next is another record. */
  renew(): void {
    this.key = newKey();
  }
}
