import type { Choice } from '../choices/choices.page';

export const periodStates: Choice[] = [
  { value: 'DAY', label: 'Today' },
  { value: 'WEEK', label: 'Week' },
  { value: 'MONTH', label: 'Month' },
  { value: 'ALL', label: 'ALL' },
];

/** The entries of the "More" menu. Only administrators get the summary of the whole company. */
export const moreActions = (app_type: string, isAdmin: boolean): Choice[] => [
  { value: 'CALL', label: 'Filter By Call Type' },
  { value: 'FOLLOWUP', label: app_type === 'PROJECT' ? 'Projects' : 'Filter By Followup Act' },
  { value: 'USER', label: 'Filter By User' },
  { value: 'DL_MKT_RPT', label: 'Daily Mkt Report' },
  ...(isAdmin ? [{ value: 'SUM_MKT_RPT', label: 'Summary Mkt Report' }] : []),
  { value: 'R1', label: 'General Report' },
  { value: 'R2', label: 'Day End Report (With Subadmin)' },
  { value: 'R5', label: 'Day End Report (Without Subadmin)' },
  { value: 'R3', label: 'Day End Summary (Datewise)' },
  { value: 'R4', label: 'Day End Summary (Userwise)' },
  { value: 'DER', label: 'Day End Report' },
  { value: 'DATEWISE', label: 'Date-wise Report' },
];
