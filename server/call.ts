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

  /** By the user and the key of the save. Older apps send none: theirs is never known again. */
  private saveName = (what: string, key = this.text('SAVE_KEY')): string => key && `${this.user.USR}/${what}/${key}`;

  /** What this save has noted before, where it comes again: its first answer got lost. */
  noted = (what: string, key?: string): string | undefined => this.company.saves[this.saveName(what, key)];

  note(what: string, value: string, key?: string): void {
    const save = this.saveName(what, key);
    if (save) this.company.saves[save] = value;
  }

  /** The record that this save made before. `rows` is a company's table. */
  earlier<T extends object>(rows: T[], number: keyof T & string, key?: string): T | undefined {
    const held = this.noted(this.tableName(rows), key);
    return held ? rows.find(row => row[number] === held) : undefined;
  }

  /** Keeps the record of a save, made once for each user and key. `number` is the column with the record's number. */
  once<T extends object>(
    rows: T[],
    number: keyof T & string,
    make: () => T,
    written: Partial<T> = {},
    key?: string,
  ): T {
    const known = this.earlier(rows, number, key);
    const record = known ?? make();
    if (!known) rows.push(record);
    const table = this.tableName(rows);
    this.write(record, table, written, key);
    this.note(table, String(record[number]), key);
    return record;
  }

  /**
   * Writes what a save brings over its record. One that comes again writes only what differs from its first time:
   * colleagues may have worked on the record since.
   */
  write<T extends object>(record: T, what: string, written: Partial<T>, key?: string): void {
    const sent = `${what}/SENT`;
    const first = JSON.parse(this.noted(sent, key) ?? 'null') as Partial<T> | null;
    const isSame = (column: string, value: unknown): boolean =>
      !!first && JSON.stringify(value) === JSON.stringify(first[column as keyof T]);
    const news = Object.entries(written).filter(([column, value]) => !isSame(column, value));
    Object.assign(record, Object.fromEntries(news));
    this.note(sent, JSON.stringify(written), key);
  }

  /** Keys belong to their table: the numbers of two of them say nothing of each other. */
  private tableName(rows: unknown): string {
    const [table] = Object.entries(this.company).find(([, held]) => held === rows) ?? [];
    if (!table) throw new Error('A save key needs one of the tables of the company.');
    return table;
  }

  /** Whether something is there already, so that it can't be made. The save that made it may come again. */
  isTaken(name: string, isThere: boolean): boolean {
    if (!isThere) this.note(name, name);
    return isThere && this.noted(name) !== name;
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
