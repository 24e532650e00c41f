import { getFormatDt } from '../src/platform/dates';
import type { VisitRow } from '../src/session/rows';
import type { ProjectStatusGroup } from '../src/session/rows/complaints';
import { Call } from './call';
import { freshData } from './data';
import { requestBody } from './request-body';
import { scripts } from './scripts';
import type { User } from './tables';

const data = freshData();
const company = data.companies.find(({ edition }) => edition === 'PROJECT') ?? data.companies[0];
const [first, second, , admin] = company.users;
const day = 86_400_000;

function ask<T>(script: string, fields: object, user = admin): T {
  return scripts[script](new Call(data, company, user, requestBody(fields))) as T;
}
const rowOf = (number: string): VisitRow => company.visits.find(({ COMPLAINT_NO }) => COMPLAINT_NO === number) ?? {};
const listed = (number: string) =>
  ask<ProjectStatusGroup[]>('projectstatus.php', {}).flatMap(({ SPROTYPE, DATA }) =>
    (DATA ?? []).filter(({ COMPLAINT_NO }) => COMPLAINT_NO === number).map(row => ({ ...row, SPROTYPE })),
  );
const reply = (CALLNO: string, user: User) => {
  const sent = { CALLNO, REMARKS: 'Done', FOLLOWUP_ACTION: 'CLOSE' };
  return ask<{ status: string; message: string }>('visitat_project.php', { data: [sent] }, user);
};

it('closes milestones of a project with the short name "COM" without a code', () => {
  const [held] = company.milestones;
  const row = rowOf(held.COMPLAINT_NO);
  Object.assign(row, { COMPLAINT_NO: 'COM-NEW-1', ALLOCATE_TO: first.USR, FOLLOWACTION: 'MEETING' });
  held.COMPLAINT_NO = 'COM-NEW-1';
  // The milestone was given to a colleague while the second user had the form open.
  expect(reply('COM-NEW-1', second).message).toContain('colleague');
  expect(reply('COM-NEW-1', first).status).toBe('Success');
});

it('stops counting the days of a closed milestone', () => {
  const { COMPLAINT_NO } = company.milestones[1];
  const [target, closed] = [5, 3].map(ago => getFormatDt(Date.now() - ago * day));
  Object.assign(rowOf(COMPLAINT_NO), { TARGET_DT: target, FOLLOWACTION: 'CLOSE', CLOSE_DT: closed });
  expect(listed(COMPLAINT_NO)).toMatchObject([{ DAYS: -2, OVERDAYS: 2 }]);
});

it('moves a milestone if the task form changes its project', () => {
  const { COMPLAINT_NO, PARTY: old } = company.milestones[2];
  const { SNO, REMARKS } = rowOf(COMPLAINT_NO);
  rowOf(COMPLAINT_NO).FOLLOWACTION = 'MEETING';
  const PARTY = company.milestones.find(held => held.PARTY !== old)?.PARTY;
  const task = { UPDATE_TASK: 'OLD', SNO, PARTY, REMARKS, ALLOCATE_TO: first.USR };
  expect(ask('visitat_task.php', task)).toMatchObject({ status: 'Success' });
  expect(listed(COMPLAINT_NO)).toMatchObject([{ PARTY, SPROTYPE: PARTY }]);
});
