/** "My task" for "MY TASK" */
export const toInitialCap = (text?: string | null): string =>
  text ? text[0].toUpperCase() + text.slice(1).toLowerCase() : '';

/** The form in which typed names are compared: letter case and blanks around them don't matter. */
export const folded = (text: unknown): string =>
  String(text ?? '')
    .trim()
    .toUpperCase();

/**
 * The value of a digit, found by counting the digits before it: Unicode lists the digits of each alphabet in order,
 * starting with 0.
 */
const digitAt = (code: number): number => (/\p{Nd}/u.test(String.fromCodePoint(code - 1)) ? digitAt(code - 1) + 1 : 0);

/** Replaces the digits of other alphabets, which phones in Hindi or Bengali may type: "१२५०" becomes "1250". */
export const ownDigits = (text: string): string =>
  text.replace(/(?!\d)\p{Nd}/gu, digit => String(digitAt(digit.codePointAt(0) ?? 0) % 10));

/** The first line that isn't blank. */
export const firstLine = (text: string): string => text.trimStart().split('\n', 1)[0];

/** Whether the key types a letter or a digit and isn't part of a shortcut. */
export const writesLetter = ({ key, altKey, ctrlKey, metaKey }: KeyboardEvent): boolean =>
  /^[\p{L}\p{N}]$/u.test(key) && !altKey && !ctrlKey && !metaKey;
