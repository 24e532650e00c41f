/** The longest pause between two keys of a barcode scanner, in ms. Nobody types four characters and Enter that fast. */
export const scannerGap = 50;

const isField = (target: EventTarget | null): target is HTMLInputElement =>
  target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement;

/** Recognises a barcode scanner by its speed: it types like a keyboard, into whichever field has the focus. */
export class Scanner {
  private code = '';
  private last = -scannerGap;
  /** The field that the code is typed into, and the text that it held before. */
  private field?: HTMLInputElement;
  private held = '';

  /** Returns the code if this key ends one from a scanner, and gives the field back the text that it held before. */
  read({ key, timeStamp, repeat, altKey, ctrlKey, metaKey, target }: KeyboardEvent): string | undefined {
    // Scanners send Shift before capital letters.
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
    // Some scanners are set up to end a code with Tab.
    if (!['Enter', 'Tab'].includes(key) || !follows || code.length < 4) return undefined;
    this.giveBack();
    return code;
  }

  private hold(target: EventTarget | null): void {
    this.field = isField(target) ? target : undefined;
    this.held = this.field?.value ?? '';
  }

  /** Fires the field's events as if the user had left it before the scan, so that what they typed there counts. */
  private giveBack(): void {
    const { field, held } = this;
    if (!field || field.value === held) return;
    field.value = held;
    for (const type of ['input', 'change']) field.dispatchEvent(new Event(type, { bubbles: true }));
  }
}
