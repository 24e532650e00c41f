/** The types of the stored data. These files contain only types, and import nothing from the rest of the server. */
export type * from './admin';
export type * from './analysis';
export type * from './billing';
export type * from './company';
export type * from './complaints';
export type * from './expenses';
export type * from './orders';
export type * from './party';
