import { getFormatDt } from '../../src/platform/dates';
import type { VisitRow } from '../../src/session/rows';
import { Call, changes, Scripts } from '../call';
import { actingOn } from './chat';
import { isConcerned, lacksCode, markClosing } from './complaint-entries';
import { complaintPartyScripts } from './complaint-parties';
import { complaintSmsScripts } from './complaint-sms';
import { complaintVisitScripts } from './complaint-visits';

const find = ({ company }: Call, sno?: string | null): VisitRow | undefined =>
  company.visits.find(({ SNO }) => SNO === sno);

const refuse = (status: string, message: string) => ({ status, message });

/** Scripts for complaints, from the registration to the bill, and for the target dates of project tasks. */
export const complaintScripts: Scripts = {
  ...complaintVisitScripts,
  ...complaintPartyScripts,
  ...complaintSmsScripts,

  'savetargetdate.php': changes(call => {
    const row = find(call, call.json<VisitRow | null>('project_record')?.SNO);
    if (!row) return refuse('error', 'This task does not exist any more.');
    if (call.user.agent_dealer !== 'ADMIN') return refuse('error', 'Only an administrator can move a target date.');
    row.TARGET_DT = getFormatDt(call.text('targetdt'));
    return { status: 'success', message: 'Updated Successfully' };
  }),

  'savecomplaintbills.php': changes(call => {
    const row = find(call, call.text('sno'));
    if (!row) return refuse('Error', 'This complaint does not exist any more.');
    if (!row.COMPLAINT_NO || !isConcerned(call, row)) return refuse('Error', 'This complaint is not yours to close.');
    // Proposing the bill closes the complaint, which needs the customer's code. Approving it later needs none.
    const refusal = row.FOLLOWACTION === 'CLOSE' ? undefined : lacksCode(call, row);
    if (refusal) return refusal;
    Object.assign(row, {
      PARTS_USED: call.text('PARTS_USED'),
      AMT_PROPOSED: call.text('AMT_PROPOSED'),
      AMT_APPROVED: call.text('AMT_APPROVED'),
      BILLPROPOSED_REM: call.text('proposed_rem'),
      BILLAPPROVED_REM: call.text('approved_rem'),
      BILLCLOSE_TYPE: call.text('BILL_TYPE').toUpperCase(),
      FOLLOWACTION: 'CLOSE',
    } satisfies VisitRow);
    markClosing(call, row);
    return { status: 'Success', message: 'Saved Successfully' };
  }),

  'billclose_info.php': call => {
    const [complaint, type] = [call.text('complaint_no'), call.text('bill_type').toUpperCase()];
    const info = call.company.visits
      .filter(row => row.COMPLAINT_NO === complaint && row.BILLCLOSE_TYPE === type && actingOn(call, row))
      .map(({ BILLCLOSE_TYPE: BILL_TYPE, PARTS_USED, AMT_PROPOSED, BILLPROPOSED_REM: PROPOSED_REM }) => ({
        BILL_TYPE,
        PARTS_USED,
        AMT_PROPOSED,
        PROPOSED_REM,
      }));
    return info.length ? { status: 'Success', info } : refuse('Error', 'No bill was raised for this complaint.');
  },
};
