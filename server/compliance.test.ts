import { getFormatDt } from '../src/platform/dates';
import type { ComplianceRow } from '../src/session/rows/complaints';
import { Call } from './call';
import { freshData } from './data';
import { scripts } from './scripts';

it('keeps the person who did a task if it is marked done again without a name, and asks for it again next week', () => {
  const data = freshData();
  const company = data.companies.find(({ checklists }) => checklists.length) ?? data.companies[0];
  const admin = company.users.find(({ agent_dealer }) => agent_dealer === 'ADMIN') ?? company.users[0];
  const [task] = company.checklists;
  const { SNO } = task;
  const ask = (fields: Record<string, string>) =>
    scripts['compliance_done.php'](new Call(data, company, admin, `&${new URLSearchParams(fields)}`)) as {
      DATA?: ComplianceRow[];
    };
  const stored = () => ask({ type: 'DET' }).DATA?.find(row => row.SNO === SNO);
  const doneBy = (val: string, allocate_to: string) => {
    ask({ type: 'UPDATE', sno: SNO ?? '', val, allocate_to });
    return stored()?.ALLOCATE_TO;
  };
  expect(doneBy('Y', 'Night team')).toBe('Night team');
  expect([doneBy('Y', ''), stored()?.DONE_YN]).toEqual(['Night team', 'Y']);
  task.DONE_DT = getFormatDt(Date.now() - 7 * 86_400_000);
  expect(stored()?.DONE_YN).toBe('N');
  expect(doneBy('N', '')).toBe('');
});
