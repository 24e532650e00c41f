export type Columns<Name extends string> = { [name in Name]?: string | null };

/** A row whose columns differ between installations of the server. */
export type AnyRow = Record<string, unknown>;

/** A row of the company's settings table. `TYPE` names the setting or list that it belongs to. */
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

/** The first row of a response that is either data or an error. Some scripts set `errocr` to "success", too. */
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
