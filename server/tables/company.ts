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

/** A user of a company. What a user may do stands here, never in a request. */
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
  /** The days between which the account is open, where they aren't the company's own. */
  ACTIVEDT?: string;
  EXPIRYDT?: string;
  /** "T" for the messenger with its chat id, "W" for WhatsApp by phone, "M" for mail; any of them together. */
  EXPTYP: string;
  TELE_ID: string;
  /** Where it isn't the phone's number. */
  WHATSAPP?: string;
  /** Settings of this user that differ from the company's. */
  login?: LoginRow;
  /** The tenants that are open to a user of the edition "OPTION". */
  companies?: string[];
}

/** What a feature keeps for itself stands in a file of its own. */
export interface Company
  extends PartyTables, AdminTables, ComplaintTables, OrderTables, AnalysisTables, ExpenseTables, BillingTables {
  tenant: string;
  edition: string;
  /** The database user, as logins and share links carry it: base64 of "name@host". */
  connusr: string;
  login: LoginRow;
  info: CompanyRow;
  users: User[];
  parties: PartyRow[];
  settings: GentblRow[];
  stations: StationRow[];
  items: ItemRow[];
  /** The visit table: tasks, visits, follow-ups and complaints. */
  visits: VisitRow[];
  beats: BeatRow[];
  /** Retail bills as the app sent them. */
  bills: AnyRow[];
  chats: ChatLine[];
  reminders: ReminderRow[];
  /** Places that users shared by WhatsApp. */
  locations: VisitRow[];
  /** Numbers given so far, by what they number. */
  counters: Record<string, number>;
  /** What each save made, mostly a record of that number, by its user and key. */
  saves: Record<string, string>;
}

/** One message of a task's chat. */
export interface ChatLine {
  SNO: string;
  /** The number of its task. */
  CALLNO: string;
  FROM_USR: string;
  REMARK: string;
  TAG_PREFIX: string;
  TAG_PREFIX_SNO: string;
  at: number;
  /** Who has seen it, and when. */
  seen: Record<string, number>;
}

/** What a connection string stands for. */
export interface Handle {
  tenant: string;
  user: string;
  /** The number of the task whose share link it belongs to: it opens only the link's scripts, for this task alone. */
  link?: string;
  /** The tenant of the login that has changed over to this one. */
  home?: string;
  /** The connection string of the login, where this one was issued to who had it already. */
  login?: string;
  /** The one script that it opens. */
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

/** What scripts wrote and users uploaded, by name. It is kept before the answer that names it goes out. */
export interface Files {
  put(name: string, content: Buffer): void;
  get(name: string): Buffer | undefined;
}
