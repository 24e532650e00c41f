import type { Company, User } from '../tables';

/** The users whom somebody leads; nobody for who isn't marked as a sub-admin. */
export const ledBy = ({ subadmins }: Company, name: string): string[] =>
  Object.hasOwn(subadmins, name) ? subadmins[name] : [];

/** Administrators and whoever is marked as a sub-admin. */
export const leadsOthers = ({ subadmins }: Company, { USR, agent_dealer }: User): boolean =>
  agent_dealer === 'ADMIN' || Object.hasOwn(subadmins, USR);
