/** "My task" of "MY TASK" */
export const toInitialCap = (text?: string | null): string =>
  text ? text[0].toUpperCase() + text.slice(1).toLowerCase() : '';
