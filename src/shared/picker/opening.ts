import { signal } from '@angular/core';

/** Whether a dialog or panel has been requested but isn't open yet. */
export const isOpening = signal(false);
