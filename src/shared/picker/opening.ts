import { signal } from '@angular/core';

/** Whether a dialog or panel was asked for and is still on its way. */
export const isOpening = signal(false);
