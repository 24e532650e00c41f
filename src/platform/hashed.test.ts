import { isHashed } from './hashed';

const hash = '0960da77250b75141db9d2f43802956d628e25d719b5aabe74f76e1d6cadd387'; // SHA-256 of "PASS123"

it.each([
  ['pass123', hash, true],
  ['PASS123', hash.toUpperCase(), true],
  ['pass124', hash, false],
  ['', '', false],
])('"%s" has hash %s: %s', async (typed, sha256, expected) => expect(await isHashed(typed, sha256)).toBe(expected));
