import { Injectable } from '@angular/core';
import { MayBeLeft } from './leaving';

type Values = Record<string, unknown>;

/** A field without a value shows as an empty one. */
const same = (a: unknown, b: unknown): boolean => JSON.stringify(a ?? '') === JSON.stringify(b ?? '');

/**
 * Knows what a form began with, and so what its user has changed: only that would be lost with the form, and only that
 * may take the place of what others have stored meanwhile. Each form provides its own.
 */
@Injectable()
export class UnsavedForm {
  /** By the names of the fields. A form that waits behind the camera takes it along. */
  filled: object = {};
  /** What is stored, or an empty form: without what the form proposed. */
  private stored: object = {};

  /** The form begins with these values: they are empty, or those of a stored record. */
  begin(entry: object): void {
    this.filled = this.stored = structuredClone(entry);
  }

  /** Writes what the form itself puts into some of its fields. */
  fill<Entry extends object>(entry: Entry, values: Partial<Entry>): void {
    Object.assign(entry, values);
    this.filled = { ...this.filled, ...values };
  }

  /** What the user left alone follows: the stored record as it is now, or the days of a new form. */
  renew<Entry extends object>(entry: Entry, now: Partial<Entry>): void {
    const [held, filled] = [entry as Values, this.filled as Values];
    const untouched = Object.entries(now).filter(([field]) => same(held[field], filled[field]));
    this.fill(entry, Object.fromEntries(untouched) as Partial<Entry>);
  }

  /** An emptied field is a change where something was stored; an emptied proposal is none. */
  isEntered(entry: object): boolean {
    const [filled, stored] = [this.filled as Values, this.stored as Values];
    return Object.entries(entry).some(
      ([field, value]) => !same(value, filled[field]) && (!!value || !same(stored[field], '')),
    );
  }

  mayBeLeft(entry: object, saving = false): MayBeLeft {
    if (!this.isEntered(entry)) return true;
    return saving ? false : 'ask';
  }
}
