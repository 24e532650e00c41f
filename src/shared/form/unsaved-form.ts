import { Injectable } from '@angular/core';
import { ObservableInput } from 'rxjs';
import { UserService } from '../../session/user/user.service';
import { answerToSave } from '../request/answer';
import { MayBeLeft } from './leaving';

type Values = Record<string, unknown>;

/** A field without a value shows as an empty one. */
const same = (a: unknown, b: unknown): boolean => JSON.stringify(a ?? '') === JSON.stringify(b ?? '');

/** What others have stored in the fields that stand as they were filled in. For a table: row by row. */
export const untouched = <Entry extends object>(held: Entry, filled: object, now: Partial<Entry>): Partial<Entry> =>
  Object.fromEntries(
    Object.entries(now).filter(([field]) => same((held as Values)[field], (filled as Values)[field])),
  ) as Partial<Entry>;

export const isGone = 'This record does not exist any more.';
/** Of tasks, complaints and milestones, which nobody deletes. */
export const isPassedOn = 'This was given to a colleague meanwhile.';
export const isClosed = 'This record was closed meanwhile.';

/** The record that a form changes, as it is stored now. */
export interface StoredRecord<Answer, Entry> {
  request: ObservableInput<Answer>;
  /** The form's own Save, which the banner's Retry runs. */
  again: () => unknown;
  /** The record's fields as the form has them, or why it can't be changed any more. */
  read: (answer: Answer) => Partial<Entry> | typeof isGone | typeof isPassedOn | typeof isClosed;
}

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
  /** The fields that a Save has changed. Its answer may be lost: what stands there stays the user's own. */
  private readonly sent = new Set<string>();

  /** The form begins with these values: they are empty, or those of a stored record. */
  begin(entry: object): void {
    this.filled = this.stored = structuredClone(entry);
    this.sent.clear();
  }

  /** Writes what the form itself puts into some of its fields. */
  fill<Entry extends object>(entry: Entry, values: Partial<Entry>): void {
    Object.assign(entry, values);
    this.filled = { ...this.filled, ...values };
  }

  /** What the user left alone follows: the stored record as it is now, or the days of a new form. */
  renew<Entry extends object>(entry: Entry, now: Partial<Entry>): void {
    const free = Object.entries(now).filter(([field]) => !this.sent.has(field));
    this.fill(entry, untouched(entry, this.filled, Object.fromEntries(free) as Partial<Entry>));
  }

  /**
   * Each Save of a stored record begins here: it asks for the record once more, so that it changes only what its user
   * has changed. False where nothing may be sent, which the user is told.
   */
  async catchUp<Answer, Entry extends object>(
    user: UserService,
    entry: Entry,
    { request, again, read }: StoredRecord<Answer, Entry>,
  ): Promise<boolean> {
    const answer = await answerToSave(user, request, again);
    const now = answer && read(answer);
    if (typeof now === 'string') user.showtoast(`${now} Nothing was saved.`);
    if (!now || typeof now === 'string') return false;
    this.renew(entry, now);
    this.noteChanges(entry);
    return true;
  }

  /** What a Save has to write: the fields that differ, and those that one without an answer may have written. */
  noteChanges(entry: object): string[] {
    const filled = this.filled as Values;
    for (const [field, value] of Object.entries(entry)) if (!same(value, filled[field])) this.sent.add(field);
    return [...this.sent];
  }

  /** Whether an earlier Save has changed the field, as one that closed the record itself. */
  wasSent = (field: string): boolean => this.sent.has(field);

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
