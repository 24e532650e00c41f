/** "My task" of "MY TASK" */
export const toInitialCap = (text?: string | null): string =>
  text ? text[0].toUpperCase() + text.slice(1).toLowerCase() : '';

/** For comparing names that people type: in any case, with or without blanks around them. */
export const folded = (text: unknown): string =>
  String(text ?? '')
    .trim()
    .toUpperCase();

/** A script's ten digits stand in a row. */
const digitAt = (code: number): number => (/\p{Nd}/u.test(String.fromCodePoint(code - 1)) ? digitAt(code - 1) + 1 : 0);

/** Phones in Hindi or Bengali may write their own digits: "१२५०" is 1250. */
export const ownDigits = (text: string): string =>
  text.replace(/(?!\d)\p{Nd}/gu, digit => String(digitAt(digit.codePointAt(0) ?? 0) % 10));

/** The first words of what people write. A blank line above them tells nothing. */
export const firstLine = (text: string): string => text.trimStart().split('\n', 1)[0];

/** Whether a key writes a letter or a digit, and is no shortcut. */
export const writesLetter = ({ key, altKey, ctrlKey, metaKey }: KeyboardEvent): boolean =>
  /^[\p{L}\p{N}]$/u.test(key) && !altKey && !ctrlKey && !metaKey;
