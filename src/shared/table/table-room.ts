import { signal } from '@angular/core';

const wide = matchMedia('(min-width: 1200px)');
const room = signal(wide.matches);
wide.addEventListener('change', () => room.set(wide.matches));

/** Whether the window has room for a table of many columns. Where it hasn't, cards stand instead. */
export const hasTableRoom = room.asReadonly();
