/** "My task" of "MY TASK" */
export const toInitialCap = (text?: string | null): string =>
  text ? text[0].toUpperCase() + text.slice(1).toLowerCase() : '';

/** For comparing names that people type: in any case, with or without blanks around them. */
export const folded = (text: unknown): string =>
  String(text ?? '')
    .trim()
    .toUpperCase();

/** The first words of what people write. A blank line above them tells nothing. */
export const firstLine = (text: string): string => text.trimStart().split('\n', 1)[0];

/** Whether a key writes a letter or a digit, and is no shortcut. */
export const writesLetter = ({ key, altKey, ctrlKey, metaKey }: KeyboardEvent): boolean =>
  /^[\p{L}\p{N}]$/u.test(key) && !altKey && !ctrlKey && !metaKey;
