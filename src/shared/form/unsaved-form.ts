import { Injectable } from '@angular/core';
import { ObservableInput } from 'rxjs';
import { UserService } from '../../session/user/user.service';
import { answerToSave } from '../request/answer';
import { MayBeLeft } from './leaving';

type Values = Record<string, unknown>;

/** Compares two values. A missing value equals an empty text, since the user sees no difference. */
const same = (a: unknown, b: unknown): boolean => JSON.stringify(a ?? '') === JSON.stringify(b ?? '');

/**
 * Returns those values of `now` whose fields the user hasn't changed since they were filled in. For a table, call this
 * for each row.
 */
export const untouched = <Entry extends object>(held: Entry, filled: object, now: Partial<Entry>): Partial<Entry> =>
  Object.fromEntries(
    Object.entries(now).filter(([field]) => same((held as Values)[field], (filled as Values)[field])),
  ) as Partial<Entry>;

export const isGone = 'This record does not exist any more.';
/** For tasks, complaints and milestones: nobody deletes these, so a missing one was given to somebody else. */
export const isPassedOn = 'This was given to a colleague meanwhile.';
export const isClosed = 'This record was closed meanwhile.';

/** How a form gets the current version of the record that it changes. */
export interface StoredRecord<Answer, Entry> {
  request: ObservableInput<Answer>;
  /** The form's own Save, which the banner's Retry runs. */
  again: () => unknown;
  /** Returns the record's values by the form's fields, or why the record can't be changed any more. */
  read: (answer: Answer) => Partial<Entry> | typeof isGone | typeof isPassedOn | typeof isClosed;
}

/**
 * Remembers the values that a form began with, to know what the user has changed. Only those changes would be lost with
 * the form, and only they may overwrite what others have saved meanwhile. Each form provides its own instance.
 */
@Injectable()
export class UnsavedForm {
  /** The values that were filled in, by field. A form at the camera is stored together with them. */
  filled: object = {};
  /** The stored record or the empty form, without the values that the form proposed. */
  private stored: object = {};
  /** The fields that a Save has sent. Its response may get lost, so they count as changed by the user from then on. */
  private readonly sent = new Set<string>();

  /** Starts with the values of an empty form or of a stored record. */
  begin(entry: object): void {
    this.filled = this.stored = structuredClone(entry);
    this.sent.clear();
  }

  /** Fills in values that the form proposes, which don't count as the user's changes. */
  fill<Entry extends object>(entry: Entry, values: Partial<Entry>): void {
    Object.assign(entry, values);
    this.filled = { ...this.filled, ...values };
  }

  /** Updates the fields that the user hasn't changed, from the stored record or from today's defaults. */
  renew<Entry extends object>(entry: Entry, now: Partial<Entry>): void {
    const free = Object.entries(now).filter(([field]) => !this.sent.has(field));
    this.fill(entry, untouched(entry, this.filled, Object.fromEntries(free) as Partial<Entry>));
  }

  /**
   * Every Save of a stored record calls this first. It loads the record again, so that only the user's own changes are
   * saved. Returns false if nothing may be saved; the user has been told why.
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

  /** The fields that a Save has to write: those that the user changed, and those that an earlier Save has sent. */
  noteChanges(entry: object): string[] {
    const filled = this.filled as Values;
    for (const [field, value] of Object.entries(entry)) if (!same(value, filled[field])) this.sent.add(field);
    return [...this.sent];
  }

  /** Whether an earlier Save has sent this field. A record that is closed now may have been closed by that Save. */
  wasSent = (field: string): boolean => this.sent.has(field);

  /** Whether the user has entered anything. Emptying a field counts only if its value was stored, not just proposed. */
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
