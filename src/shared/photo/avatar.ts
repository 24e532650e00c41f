const colours = ['#4a5a9b', '#8a5a0e', '#7a3f8f', '#0b6b6a', '#9a3a3a', '#31668c'];

/**
 * The colour behind a name's first letter. A letter always has the same one, and all of them occur across the alphabet.
 */
export const avatarColour = (name?: string | null): string =>
  colours[(((((name ?? '').toUpperCase().charCodeAt(0) || 0) * 12) % 53) + 4) % 6];
