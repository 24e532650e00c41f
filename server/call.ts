import type { LoginRow, PartyRow } from '../src/session/rows';
import type { Company, Data, Message, User } from './tables';

/** A text that came in JSON. A value of another kind would break every list that shows it. */
export const word = (value: unknown): string =>
  typeof value === 'string' || typeof value === 'number' ? String(value) : '';

/** A row that came in JSON, with texts alone. */
export const words = <T extends object>(row: T | null | undefined): Record<keyof T, string> =>
  Object.fromEntries(Object.entries(row ?? {}).map(([key, value]) => [key, word(value)])) as Record<keyof T, string>;

/** One request to a script: its values, and whose data it may touch. */
export class Call {
  private readonly values: URLSearchParams;

  constructor(
    readonly data: Data,
    readonly company: Company,
    /** Who logged in, or whose share link was opened. */
    readonly user: User,
    body: string,
    /** The number of the task whose share link was opened: its connection string opens nothing else. */
    readonly link = '',
    /** The company of the login: another one after a change of the edition. */
    readonly home = company,
  ) {
    this.values = new URLSearchParams(body);
  }

  /** The first value of a key; the common parameters may stand twice. */
  text = (key: string): string => this.values.get(key) ?? '';

  has = (key: string): boolean => this.values.has(key);

  /** A value that holds JSON. A damaged one fails the call. */
  json = <T>(key: string): T => JSON.parse(this.text(key) || 'null') as T;

  /** A list that arrives quoted for SQL, as 'A','B', or plain; only its values count. */
  list = (key: string): string[] =>
    this.text(key)
      .split(',')
      .map(value => value.trim().replace(/^'|'$/g, ''))
      .filter(Boolean);

  send(channel: Message['channel'], to: string, text: string): void {
    this.data.outbox.unshift({ at: new Date().toISOString(), channel, to, text });
  }

  /** The next number of its kind, never given twice. */
  next(counter: string): string {
    const { counters } = this.company;
    counters[counter] = (counters[counter] ?? 0) + 1;
    return String(counters[counter]);
  }

  /** The record that this save made before: it comes again where its first answer got lost. `rows` is a company's table. */
  earlier<T extends object>(rows: T[], number: keyof T & string, key = this.text('SAVE_KEY')): T | undefined {
    const held = key && this.company.saves[this.saveName(rows, key)];
    return held ? rows.find(row => row[number] === held) : undefined;
  }

  /**
   * Keeps the record of a save, made once for each user and key. A save that is sent again writes all that it brings
   * over the record of the first time. `number` is the column with the record's number.
   */
  once<T extends object>(
    rows: T[],
    number: keyof T & string,
    make: () => T,
    written: Partial<T> = {},
    key = this.text('SAVE_KEY'),
  ): T {
    const known = this.earlier(rows, number, key);
    const record = known ?? make();
    if (!known) rows.push(record);
    Object.assign(record, written);
    if (key) this.company.saves[this.saveName(rows, key)] = String(record[number]);
    return record;
  }

  /** Keys belong to their table: the numbers of two of them say nothing of each other. */
  private saveName(rows: unknown, key: string): string {
    const [table] = Object.entries(this.company).find(([, held]) => held === rows) ?? [];
    if (!table) throw new Error('A save key needs one of the tables of the company.');
    return `${this.user.USR}/${table}/${key}`;
  }

  /**
   * Whether something is there already, so that it can't be made. The save that made it may come again: its first
   * answer got lost.
   */
  isTaken(name: string, isThere: boolean): boolean {
    const { saves } = this.company;
    const save = `${this.user.USR}/${name}/${this.text('SAVE_KEY')}`;
    if (!isThere && this.text('SAVE_KEY')) saves[save] = name;
    return isThere && saves[save] !== name;
  }

  /** What the company allows its users, and the users table this one. */
  get rights(): LoginRow {
    return { ...this.company.login, ...this.user.login };
  }

  /** The caller's parties: all of the company's, but one for a user whom the users table binds to it. */
  get parties(): PartyRow[] {
    const { company, user } = this;
    if (this.rights['fix_party'] !== 'Y') return company.parties;
    return company.parties.filter(({ AGENT }) => AGENT === user.USR).slice(0, 1);
  }

  findUser = (name: string): User | undefined => this.company.users.find(user => user.USR === name);

  settings = (type: string) => this.company.settings.filter(row => row.TYPE === type);
}

/** A script of the service. What it returns goes out as JSON; nothing returned is the server's null. */
export type Script = (call: Call) => unknown;
export type Scripts = Record<string, Script>;

const changing = new Map<unknown, (call: Call) => boolean>();

/**
 * Marks a script that changes data: its answer goes out once the change is on the disk. One that also reads says when it
 * changes something, since no reader waits for the disk.
 */
export function changes<S extends (...request: never[]) => unknown>(script: S, when = (_: Call): boolean => true): S {
  changing.set(script, when);
  return script;
}

export const isChanging = (script: unknown, call: Call): boolean => changing.get(script)?.(call) ?? false;
