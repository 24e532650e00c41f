import type { Company, User } from '../tables';

/** The users whom a sub-admin leads; nobody for all other users. */
export const ledBy = ({ subadmins }: Company, name: string): string[] =>
  Object.hasOwn(subadmins, name) ? subadmins[name] : [];

/** Whether a user is an administrator or marked as a sub-admin. */
export const leadsOthers = ({ subadmins }: Company, { USR, agent_dealer }: User): boolean =>
  agent_dealer === 'ADMIN' || Object.hasOwn(subadmins, USR);
