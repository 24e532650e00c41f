import type { VisitRow } from '../../src/session/rows';
import { Call } from '../call';

/** Returns the serial number for the next task. It skips taken ones, since forms can propose higher numbers. */
export function nextSerial({ company }: Call): string {
  const isTaken = (serial: number): boolean =>
    company.visits.some(
      ({ COMPLAINT_NO, COMPLAINT_BLNO }) => COMPLAINT_BLNO === `${serial}` || COMPLAINT_NO?.endsWith(`-${serial}`),
    );
  let serial = (company.counters['COMPLAINT'] ?? 0) + 1;
  while (isTaken(serial)) serial++;
  return String(serial);
}

export function takeSerial(call: Call): string {
  const serial = nextSerial(call);
  call.company.counters['COMPLAINT'] = Number(serial);
  return serial;
}

/**
 * The numbers of a new task. They begin with the prefix in the call type's column PRODISC. In projects, that column holds
 * the name of a milestone, so "TSK" is used instead.
 */
export function taskNumbers(call: Call): Pick<VisitRow, 'COMPLAINT_NO' | 'COMPLAINT_BLNO'> {
  const type = call.settings('CURRENT CALL TYPE').find(({ NAME }) => NAME === call.text('currentcalltype'));
  const prefix = (call.company.edition !== 'PROJECT' && type?.PRODISC) || 'TSK';
  const COMPLAINT_BLNO = takeSerial(call);
  return { COMPLAINT_BLNO, COMPLAINT_NO: `${prefix}-${call.user.USR}-${COMPLAINT_BLNO}` };
}
