import type { LoginRow, PartyRow } from '../src/session/rows';
import type { Company, Data, Message, User } from './tables';

/** Reads a posted JSON value as text. Anything but a string or a number becomes "", since lists expect text. */
export const word = (value: unknown): string =>
  typeof value === 'string' || typeof value === 'number' ? String(value) : '';

/** Reads a posted JSON row with all its values as text. */
export const words = <T extends object>(row: T | null | undefined): Record<keyof T, string> =>
  Object.fromEntries(Object.entries(row ?? {}).map(([key, value]) => [key, word(value)])) as Record<keyof T, string>;

/** One request to a script: its posted values, and the company and user for whom it runs. */
export class Call {
  private readonly values: URLSearchParams;

  constructor(
    readonly data: Data,
    readonly company: Company,
    /** The user who is logged in, or for whom the opened share link was made. */
    readonly user: User,
    body: string,
    /** The task number of the opened share link, which gives access to this task alone; "" after a login. */
    readonly link = '',
    /** The company where the user logged in. It differs from `company` after a switch to another edition. */
    readonly home = company,
  ) {
    this.values = new URLSearchParams(body);
  }

  /** Returns the first value of a key, since a request may carry a common parameter twice. */
  text = (key: string): string => this.values.get(key) ?? '';

  has = (key: string): boolean => this.values.has(key);

  /** Parses a value that holds JSON. Invalid JSON throws, and the request is answered with an error. */
  json = <T>(key: string): T => JSON.parse(this.text(key) || 'null') as T;

  /** Splits a list that arrives either quoted for SQL, as 'A','B', or plain, as A,B. */
  list = (key: string): string[] =>
    this.text(key)
      .split(',')
      .map(value => value.trim().replace(/^'|'$/g, ''))
      .filter(Boolean);

  send(channel: Message['channel'], to: string, text: string): void {
    this.data.outbox.unshift({ at: new Date().toISOString(), channel, to, text });
  }

  /** Takes the next number of a counter. No number is given twice. */
  next(counter: string): string {
    const { counters } = this.company;
    counters[counter] = (counters[counter] ?? 0) + 1;
    return String(counters[counter]);
  }

  /** Identifies a save by its user and key. Older apps send no key, so their repeated saves can't be recognised. */
  private saveName = (what: string, key = this.text('SAVE_KEY')): string => key && `${this.user.USR}/${what}/${key}`;

  /** Returns what an earlier attempt of this save noted. A save is sent again if its response got lost. */
  noted = (what: string, key?: string): string | undefined => this.company.saves[this.saveName(what, key)];

  note(what: string, value: string, key?: string): void {
    const save = this.saveName(what, key);
    if (save) this.company.saves[save] = value;
  }

  /** Returns the record that this save made on an earlier attempt. `rows` is one of the company's tables. */
  earlier<T extends object>(rows: T[], number: keyof T & string, key?: string): T | undefined {
    const held = this.noted(this.tableName(rows), key);
    return held ? rows.find(row => row[number] === held) : undefined;
  }

  /** Adds the record of a save, or updates it if the save is repeated. `number` is the column with its number. */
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
   * Writes posted values into a record. A repeated save writes only those that differ from the attempt before, since
   * colleagues may have changed the others in the meantime.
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

  /** Save keys are noted by table, since records of different tables can have the same number. */
  private tableName(rows: unknown): string {
    const [table] = Object.entries(this.company).find(([, held]) => held === rows) ?? [];
    if (!table) throw new Error('A save key needs one of the tables of the company.');
    return table;
  }

  /** Whether a name is taken. An entry that an earlier attempt of this save added doesn't count. */
  isTaken(name: string, isThere: boolean): boolean {
    if (!isThere) this.note(name, name);
    return isThere && this.noted(name) !== name;
  }

  /** The company's rights and login settings, overridden by the user's own. */
  get rights(): LoginRow {
    return { ...this.company.login, ...this.user.login };
  }

  /** The parties that the user may use: all, or with the right `fix_party` only the first one assigned to them. */
  get parties(): PartyRow[] {
    const { company, user } = this;
    if (this.rights['fix_party'] !== 'Y') return company.parties;
    return company.parties.filter(({ AGENT }) => AGENT === user.USR).slice(0, 1);
  }

  findUser = (name: string): User | undefined => this.company.users.find(user => user.USR === name);

  settings = (type: string) => this.company.settings.filter(row => row.TYPE === type);
}

/** A script of the server. Its return value is sent as JSON, and undefined as null. */
export type Script = (call: Call) => unknown;
export type Scripts = Record<string, Script>;

const changing = new Map<unknown, (call: Call) => boolean>();

/**
 * Marks a script that changes data, so that the server responds only after the change is written to disk. If the script
 * also serves reads, `when` tells which requests change something, since reads needn't wait for the disk.
 */
export function changes<S extends (...request: never[]) => unknown>(script: S, when = (_: Call): boolean => true): S {
  changing.set(script, when);
  return script;
}

export const isChanging = (script: unknown, call: Call): boolean => changing.get(script)?.(call) ?? false;
