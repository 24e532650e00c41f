import { signal } from '@angular/core';

const wide = matchMedia('(min-width: 1200px)');
const room = signal(wide.matches);
wide.addEventListener('change', () => room.set(wide.matches));

/** Whether the window is wide enough for a table with many columns. If not, pages show cards instead. */
export const hasTableRoom = room.asReadonly();
