/** What the company keeps. These files hold types alone and import nothing of the server. */
export type * from './admin';
export type * from './analysis';
export type * from './billing';
export type * from './company';
export type * from './complaints';
export type * from './expenses';
export type * from './orders';
export type * from './party';
