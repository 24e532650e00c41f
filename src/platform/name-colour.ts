/** Dark enough for text on white, and easy to tell apart. */
const colours = ['#31668c', '#9a3a3a', '#7a3f8f', '#4a5a9b', '#2f6b2f', '#8a5a0e', '#0b6b6a', '#8c2f5c'];

/** Computes the colour from the name, so that each name has the same one on every page. */
export function nameColour(name: string): string {
  let sum = 0;
  for (let i = 0; i < name.length; i++) sum = (sum * 31 + name.charCodeAt(i)) % 9973;
  return colours[sum % colours.length];
}
