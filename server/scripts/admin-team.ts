import type { Company } from '../tables';

/** The users whom somebody leads; nobody for who isn't marked as a sub-admin. */
export const ledBy = ({ subadmins }: Company, name: string): string[] =>
  Object.hasOwn(subadmins, name) ? subadmins[name] : [];
