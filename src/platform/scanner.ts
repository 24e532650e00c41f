/** The most that lies between two keys of a barcode scanner. No hand types four characters and Enter that fast. */
export const scannerGap = 50;

const isField = (target: EventTarget | null): target is HTMLInputElement =>
  target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement;

/** Tells a barcode scanner from the user. It types like one, into whichever field has the focus. */
export class Scanner {
  private code = '';
  private last = -scannerGap;
  /** Where the code is running into, and what stood there before. */
  private field?: HTMLInputElement;
  private held = '';

  /** The code that ends with this key, where a scanner sent it. Its field gets back what it held. */
  read({ key, timeStamp, repeat, altKey, ctrlKey, metaKey, target }: KeyboardEvent): string | undefined {
    // It comes with capitals.
    if (key === 'Shift') return undefined;
    const { code } = this;
    const follows = timeStamp - this.last <= scannerGap && !repeat;
    this.last = timeStamp;
    if (key.length === 1 && !repeat && !altKey && !ctrlKey && !metaKey) {
      this.code = follows ? code + key : key;
      if (this.code === key) this.hold(target);
      return undefined;
    }
    this.code = '';
    // Some are set up to end with Tab.
    if (!['Enter', 'Tab'].includes(key) || !follows || code.length < 4) return undefined;
    this.giveBack();
    return code;
  }

  private hold(target: EventTarget | null): void {
    this.field = isField(target) ? target : undefined;
    this.held = this.field?.value ?? '';
  }

  /** As if the user had left the field before the scan: what was typed there counts. */
  private giveBack(): void {
    const { field, held } = this;
    if (!field || field.value === held) return;
    field.value = held;
    for (const type of ['input', 'change']) field.dispatchEvent(new Event(type, { bubbles: true }));
  }
}
