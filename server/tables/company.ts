import type {
  AnyRow,
  BeatRow,
  CompanyRow,
  GentblRow,
  ItemRow,
  LoginRow,
  PartyRow,
  ReminderRow,
  StationRow,
  VisitRow,
} from '../../src/session/rows';
import type { AdminTables } from './admin';
import type { AnalysisTables } from './analysis';
import type { BillingTables } from './billing';
import type { ComplaintTables } from './complaints';
import type { ExpenseTables } from './expenses';
import type { OrderTables } from './orders';
import type { PartyTables } from './party';

/** A user of a company. Their rights are always read from here, never from a request. */
export interface User {
  USR: string;
  /** Salt and hash of the upper-case password. */
  password: string;
  agent_dealer: 'ADMIN' | 'SUBADMIN' | 'AGENT' | 'DEALER';
  designation: string;
  EMAIL: string;
  PHONE: string;
  ACTIVEYN: 'Y' | 'N';
  IMGPATH: string;
  /** The first and last day of the account. Without them it doesn't expire, and its form shows the company's dates. */
  ACTIVEDT?: string;
  EXPIRYDT?: string;
  /** How the user is notified: "T" by messenger (TELE_ID), "W" by WhatsApp, "M" by mail, or several, as in "TM". */
  EXPTYP: string;
  TELE_ID: string;
  /** The WhatsApp number, if it differs from PHONE. */
  WHATSAPP?: string;
  /** The rights and settings of this user that differ from the company's. */
  login?: LoginRow;
  /** The tenants to which a user of the edition "OPTION" may switch. */
  companies?: string[];
}

/** All data of a company. Tables that only one feature uses are declared in that feature's file. */
export interface Company
  extends PartyTables, AdminTables, ComplaintTables, OrderTables, AnalysisTables, ExpenseTables, BillingTables {
  tenant: string;
  edition: string;
  /** The database user, which the app sends along with the connection string: base64 of "name@host". */
  connusr: string;
  login: LoginRow;
  info: CompanyRow;
  users: User[];
  parties: PartyRow[];
  settings: GentblRow[];
  stations: StationRow[];
  items: ItemRow[];
  /** The visit table: visits, working days, leaves, tasks, follow-ups, complaints and milestones. */
  visits: VisitRow[];
  beats: BeatRow[];
  /** The counter's bills, as the app sent them. */
  bills: AnyRow[];
  chats: ChatLine[];
  reminders: ReminderRow[];
  /** Places that users shared by WhatsApp. */
  locations: VisitRow[];
  /** The last number that each counter has given. */
  counters: Record<string, number>;
  /** What saves have noted, mostly the number of the record that they made, by user, table and save key. */
  saves: Record<string, string>;
}

/** One message of a task's chat. */
export interface ChatLine {
  SNO: string;
  /** The number of the task. */
  CALLNO: string;
  FROM_USR: string;
  REMARK: string;
  TAG_PREFIX: string;
  TAG_PREFIX_SNO: string;
  at: number;
  /** When each user has seen the message. */
  seen: Record<string, number>;
}

/** The access that a connection string gives. */
export interface Handle {
  tenant: string;
  user: string;
  /**
   * The task number, if this is a share link's connection. It then opens only scripts for links, and only this task.
   */
  link?: string;
  /** The tenant where the user logged in, if they have switched from there. */
  home?: string;
  /** The connection string of the login, if this one was issued to a user who was logged in already. */
  login?: string;
  /** The only script that this connection string opens, if it is limited to one. */
  script?: string;
}

export interface Message {
  at: string;
  channel: 'messenger' | 'whatsapp' | 'sms' | 'mail' | 'printer' | 'call';
  to: string;
  text: string;
}

export interface Data {
  secret: string;
  companies: Company[];
  handles: Record<string, Handle>;
  outbox: Message[];
  files: Files;
}

/** Generated and uploaded files by name. `put` stores a file at once, so that the response can refer to it. */
export interface Files {
  put(name: string, content: Buffer): void;
  get(name: string): Buffer | undefined;
}
