/** Readable on white, and told apart at a glance. */
const colours = ['#31668c', '#9a3a3a', '#7a3f8f', '#4a5a9b', '#2f6b2f', '#8a5a0e', '#0b6b6a', '#8c2f5c'];

/** The same colour for a name wherever it stands. */
export function nameColour(name: string): string {
  let sum = 0;
  for (let i = 0; i < name.length; i++) sum = (sum * 31 + name.charCodeAt(i)) % 9973;
  return colours[sum % colours.length];
}
