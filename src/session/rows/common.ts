export type Columns<Name extends string> = { [name in Name]?: string | null };

/** A row whose columns only some deployments know. */
export type AnyRow = Record<string, unknown>;

/** A row of the company's settings table, looked up by its type. */
export type GentblRow = Columns<
  | 'TYPE'
  | 'NAME'
  | 'PRODISC'
  | 'PRODCONS'
  | 'YREGISTER'
  | 'PERCENT'
  | 'COPYREG'
  | 'OTHREG'
  | 'PREREG'
  | 'YRNREG'
  | 'BLNO'
  | 'EXPTYP'
  | 'ERROR'
  | 'LABEL'
>;

export interface GentblGroup {
  TYPE: string;
  NAME?: string;
  COUNT?: string | number;
  DATA: GentblRow[];
}

export type ParameterListReply = Record<string, GentblRow[]>[];

export type VisitListsReply = Partial<
  Record<'FOLLOWUP' | 'CURRENT_CALL_TYPE' | 'PRODUCT' | 'PAYMENT' | 'TRAVEL_RATE', GentblRow[]>
>;

/** The first row of an answer that is either an error or data. */
export interface ErrocrRow {
  errocr?: string;
  message?: string;
}

export interface StatusReply {
  STATUS?: string;
  MESSAGE?: string;
}

export interface SaveReply {
  status?: string;
  message?: string;
}

export interface VersionReply extends ErrocrRow {
  showverno?: string;
  link?: string;
}
