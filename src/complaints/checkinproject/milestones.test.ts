import { GentblRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { allocated, callTypeOf, callTypesFor, MilestoneEntry, milestonesOf, numbered, toAllocate } from './milestones';
import { emptyProject, refusal } from './project-entry';

const now = new Date(2026, 2, 5);
const project = { Projectname: 'P1', projecttype: 'CIVIL' };
const rows: GentblRow[] = [
  { NAME: 'DESIGN', PRODISC: 'Survey', YRNREG: null },
  { NAME: 'DESIGN', PRODISC: 'Plan', YRNREG: 'CIVIL' },
  { NAME: 'DESIGN', PRODISC: 'Lights', YRNREG: 'INTERIOR' },
  { NAME: 'DESIGN', PRODISC: 'Permit', YRNREG: null },
  { NAME: 'BUILD', PRODISC: 'Walls', YRNREG: null },
];
const known = [
  {
    NAME: 'Survey',
    CTYPE: 'DESIGN',
    COMPLAINT_NO: 'P1-DESIGN-1',
    ALLOC_DATE: '01-MAR-2026',
    TARGET_DATE: '09-MAR-2026',
  },
  { NAME: 'Plan', CTYPE: 'DESIGN', COMPLAINT_NO: null },
];

it('offers a new project all milestones of the call type, numbered in order', () => {
  const list = milestonesOf('DESIGN', project, rows, [], now);
  expect(list.map(({ CALLNO, REMARKS }) => [CALLNO, REMARKS])).toEqual([
    ['P1-DESIGN-1', '1#Survey'],
    ['P1-DESIGN-2', '2#Plan'],
    ['P1-DESIGN-3', '3#Lights'],
    ['P1-DESIGN-4', '4#Permit'],
  ]);
});

it('offers a started project the milestones of its type, and locks the allocated ones', () => {
  const list = milestonesOf('DESIGN', project, rows, known, now);
  expect(list.map(({ PRODISC, SELECTEDYN, CALLNO }) => [PRODISC, SELECTEDYN, CALLNO])).toEqual([
    ['Survey', 'Y', 'P1-DESIGN-1'],
    ['Plan', 'N', 'P1-DESIGN-2'],
    ['Permit', undefined, undefined],
  ]);
  expect(list[0].TARGET_DT).toBe('2026-03-09');
  const sent = toAllocate(list, now);
  expect(sent).toMatchObject([{ PRODISC: 'Plan', ALLOCATE_DT: '05-MAR-2026', TARGET_DT: '05-MAR-2026' }]);
  expect(Object.keys(sent[0]).join(' ')).toBe(
    'NAME PRODISC YRNREG YRNREG1 ALLOCATE_DT TARGET_DT SELECTEDYN SELECTEDBOOL CALLNO REMARKS FOLLOWUP_DT FOLLOWUP_ACTION CTYPE',
  );
});

it('allocates the ticked milestones, or all if none is ticked', () => {
  const [one, two] = [{ SELECTEDBOOL: true }, { SELECTEDBOOL: false }];
  expect(allocated([one, two])).toEqual([one]);
  expect(allocated([two, two])).toEqual([two, two]);
});

it('uses the numbers from the server in messages about milestones', () => {
  const sent = [
    { NAME: 'DESIGN', PRODISC: 'Plan', CALLNO: 'P1-DESIGN-2' },
    { NAME: 'DESIGN', PRODISC: 'Permit', CALLNO: 'P1-DESIGN-4' },
  ];
  const given = [{ NAME: 'DESIGN', PRODISC: 'Plan', CALLNO: 'P1-DESIGN-5' }];
  expect(numbered(sent, given).map(({ CALLNO }) => CALLNO)).toEqual(['P1-DESIGN-5', 'P1-DESIGN-4']);
});

it('offers a project each call type once, and none if its type is unknown', () => {
  const types = [{ NAME: 'Civil ' }];
  expect(callTypesFor('CIVIL', types, rows).map(({ NAME }) => NAME)).toEqual(['DESIGN', 'BUILD']);
  expect(callTypesFor('ROAD', types, rows)).toEqual([]);
});

it.each<[string, MilestoneEntry[], string?]>([
  ['there is none', [], 'Please Select Milestone.'],
  ['all are allocated', [{ NAME: 'DESIGN', SELECTEDYN: 'Y' }], 'Your Data is Already Saved.'],
  ['one is free', [{ NAME: 'DESIGN', SELECTEDYN: 'N' }]],
])('checks on saving that a milestone is free: %s', (_, milestones, told) => {
  const entry = { ...emptyProject(), party: 'Tower', allocate_to: 'AMIT', calltype: 'DESIGN' };
  expect(refusal(entry, milestones, true, {} as UserService)?.[1]).toBe(told);
});

it.each([
  ['ROT-CIVIL-1', 'ROT', 'CIVIL'],
  ['GATE-2-CIVIL-10', 'GATE-2', 'CIVIL'],
  ['ROT-PRE-DESIGN-1', 'ROT', 'PRE-DESIGN'],
  ['ROT-CIVIL-1', 'RENAMED', 'CIVIL'],
  ['', '', ''],
])('the number %s of the project %s names the call type %s', (number, name, calltype) => {
  expect(callTypeOf(number, name)).toBe(calltype);
});
