/**
 * The service's rows and records, as its scripts send them. A script sends only the columns that its list needs. What
 * several features use is named here; the rows of one feature are imported from its own file beside this one.
 */
export * from './common';
export * from './login';
export * from './orders';
export * from './parties';
export * from './tasks';
export * from './visits';
