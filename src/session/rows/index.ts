/**
 * The rows and records that the server's scripts send and receive. A script sends only the columns that its list needs.
 * This file exports what several features use; the types of a single feature are imported from its own file beside it.
 */
export * from './common';
export * from './login';
export * from './orders';
export * from './parties';
export * from './tasks';
export * from './visits';
