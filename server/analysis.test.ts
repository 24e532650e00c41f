import { getFormatDt } from '../src/platform/dates';
import type {
  AnalysisReply,
  AttendanceDayRow,
  CollectionReply,
  DayCountRow,
  MapRow,
  PerformanceReply,
  ReportUserBlock,
} from '../src/session/rows/analysis';
import type { AnyRow } from '../src/session/rows/common';
import type { ExpenseMode } from '../src/session/rows/expenses';
import type { VisitRow } from '../src/session/rows/visits';
import { Call } from './call';
import { freshData } from './data';
import { namesIn } from './scripts/analysis-rows';
import { scripts } from './scripts';
import type { Company } from './tables';

const data = freshData();
const company = data.companies.find(({ edition }) => edition === 'DORVIK') as Company;
/** Runs a script for a user, by default of the field company, and returns its response. */
function ask<T>(name: string, script: string, fields: Record<string, string> = {}, of = company): T {
  const user = of.users.find(({ USR }) => USR === name);
  if (!user) throw new Error(`There is no ${name}.`);
  return scripts[script](new Call(data, of, user, String(new URLSearchParams(fields)))) as T;
}
const day = (ago: number): string => getFormatDt(Date.now() - ago * 86_400_000);
const month = { fdt: day(60), tdt: day(30) };

it.each([
  ["'A','B'", ['A', 'B']],
  ["'Service, Repair','R&D'", ['Service, Repair', 'R&D']],
  ["'MEENA',AMIT,SUNIL", ['MEENA', 'AMIT', 'SUNIL']],
  ["'O'Brien'", ["O'Brien"]],
  ['', []],
])('reads the list %s as %o', (list, names) => expect(namesIn(list)).toEqual(names));

it.each([
  ['ADMIN', 10],
  ['MEENA', 3],
  ['RAVI', 1],
])('limits the attendance report for %s to %i users', (name, people) => {
  const answer = ask<{ DATA: { USER: string }[] }>(name, 'userAttendReport.php', { ...month, visituser: 'ALL' });
  expect(answer.DATA).toHaveLength(people);
  const other = ask<{ DATA: unknown[] }>(name, 'userAttendReport.php', { ...month, visituser: "'KAVITA'" });
  expect(other.DATA).toHaveLength(name === 'ADMIN' ? 1 : 0);
});

it('counts the visits that it lists, and none if the period ends before it starts', () => {
  const { USRWISECOUNT, DATEUSRWISECOUNT, VISITS } = ask<{
    USRWISECOUNT: { FDO: string; CNT: number }[];
    DATEUSRWISECOUNT: { FDO: string; FMTDT: string; CNT: number }[];
    VISITS: VisitRow[];
  }>('ADMIN', 'dashboard_vpfo_complaint.php', { ...month, calltypefltr: "'R&D'" });
  const [{ FDO, CNT }] = USRWISECOUNT;
  expect(VISITS.filter(({ USR }) => USR === FDO)).toHaveLength(CNT);
  const days = DATEUSRWISECOUNT.filter(row => row.FDO === FDO);
  expect(days.reduce((sum, row) => sum + row.CNT, 0)).toBe(CNT);
  expect(new Set(VISITS.map(({ CURRENTCALL_TYPE }) => CURRENTCALL_TYPE))).toEqual(new Set(['R&D']));
  expect(ask('ADMIN', 'countBasedReport.php', { fdt: month.tdt, tdt: month.fdt })).toEqual({ DATA: [] });
});

it.each([
  ['got, by giver', 'MYTASK', 'OPENED', 'SUNIL'],
  ['gave, by receiver', 'ALLOCATION', 'CLOSED', 'MEENA'],
  ['is copied on, by giver', 'CC', 'OPENED', 'RAVI'],
])('counts the tasks that a user %s', (_, segment_val, task_mode, FDO) => {
  const tasks = data.companies.find(({ edition }) => edition === 'TASK') as Company;
  const DT = '05-FEB-2020';
  tasks.visits.push(
    { DT, USR: 'SUNIL', ALLOCATE_TO: 'AMIT', FOLLOWACTION: 'TASK' },
    { DT, USR: 'AMIT', ALLOCATE_TO: 'MEENA', FOLLOWACTION: 'CLOSE' },
    { DT, USR: 'RAVI', ALLOCATE_TO: 'SUNIL', FOLLOWACTION: 'TASK', FOLLOWUP_USER: 'MEENA,AMIT' },
  );
  const asked = { fdt: DT, tdt: DT, segment_val, task_mode };
  const { USRWISECOUNT } = ask<AnalysisReply>('AMIT', 'dashboard_vpfo_complaint.php', asked, tasks);
  tasks.visits.splice(-3);
  expect(USRWISECOUNT).toEqual([{ FDO, CNT: 1 }]);
});

it('adds the dates of a leave to its remark', () => {
  const leave = { FOLLOWACTION: 'ON LEAVE', DT: day(0), dttm: `${day(0)} 9:00`, REMARKS: 'RAVI is on Leave' };
  ask('RAVI', 'visitat_leave.php', { ...leave, LEAVE_FROM: '25-JAN-2030', LEAVE_TO: '26-JAN-2030' });
  const { VISITS } = ask<{ VISITS: VisitRow[] }>('RAVI', 'vstconsole.php', { fdt: day(0), tdt: day(0) });
  expect(VISITS.map(({ REMARKS }) => REMARKS)).toContain('RAVI is on Leave (25-JAN-2030 to 26-JAN-2030)');
});

it.each([
  ['on its first day', '05-MAR-2020', '05-MAR-2020', '05-MAR-2020'],
  ['once in a longer period', '01-MAR-2020', '31-MAR-2020', '05-MAR-2020'],
  ['if only its end is in the period', '06-MAR-2020', '09-MAR-2020', '06-MAR-2020'],
  ['on the day when it was entered', '02-MAR-2020', '02-MAR-2020', '02-MAR-2020'],
  ['only until its end', '08-MAR-2020', '09-MAR-2020', undefined],
])('reports a leave %s, and never as work', (_, fdt, tdt, DT) => {
  const leave = { FOLLOWACTION: 'ON LEAVE', DT: '02-MAR-2020', DTTM: '02-MAR-2020 9:00:00', INTIME: '9:00:00' };
  const row = { ...leave, SNO: 'L', USR: 'PRIYA', AMT: '1', LEAVE_FROM: '05-MAR-2020', LEAVE_TO: '07-MAR-2020' };
  company.visits.push(row);
  const asked = { fdt, tdt, visituser: "'PRIYA'" };
  const { DATA } = ask<{ DATA: ReportUserBlock[] }>('ADMIN', 'dorvik_dtwiseRprt.php', asked);
  const silent = ask<{ USERLIST: { USR: string }[] }>('ADMIN', 'dorvik_usrNillEntry.php', asked).USERLIST;
  const worked = [ask('ADMIN', 'attendanceReport.php', asked), ask('ADMIN', 'dayEndSumm.php', asked)];
  const { VISITS: collected } = ask<CollectionReply>('ADMIN', 'collection.php', asked);
  company.visits.splice(company.visits.indexOf(row), 1);
  const rows = DATA.flatMap(({ USRDET }) => USRDET.flatMap(({ DETAILS }) => DETAILS));
  expect(rows.map(({ DT, AMT, RECEIPT_NO }) => [DT, AMT, RECEIPT_NO])).toEqual(DT ? [[DT, '', '']] : []);
  expect(silent.some(({ USR }) => USR === 'PRIYA')).toBe(!DT);
  expect(worked).toEqual([[], { DATA: [], METER_EXIST: 'N' }]);
  expect(collected).toEqual([]);
});

it.each([
  ['at 0 for a free transport', { TRANSPORT_MODE: 'BUS', TRANSPORT_MODE_RS: '0' }, 0],
  ['at the company rate for a transport without a rate', { TRANSPORT_MODE: 'BUS' }, 200],
  ['at the company rate without a transport', { TRANSPORT_MODE_RS: '0' }, 200],
])('pays 50 km by meter %s', (_, transport, METER_RS) => {
  const DT = '10-MAR-2020';
  const start = { SNO: 'M', USR: 'PRIYA', DT, DTTM: `${DT} 9:00`, FOLLOWACTION: 'ATTENDANCE', METER_DIFF: '50' };
  company.visits.push({ ...start, ...transport });
  company.login['comp_travel_rate_km'] = '4';
  const asked = { fdt: DT, tdt: DT, visituser: "'PRIYA'" };
  const { DATA } = ask<{ DATA: { USERDET: AttendanceDayRow[] }[] }>('ADMIN', 'userAttendReport.php', asked);
  company.visits.pop();
  expect(DATA[0].USERDET[0].METER_RS).toBe(METER_RS);
});

it("lets managers, but not the user, correct a day's distances", () => {
  const { VISITS } = ask<{ VISITS: MapRow[] }>('ADMIN', 'vstconsole.php', { fdt: day(6), tdt: day(1) });
  // The newest rows may be tasks from a Sunday, when nobody works, so a day that a user started is chosen.
  const { DT, USR } = VISITS.find(({ FOLLOWACTION }) => FOLLOWACTION === 'ATTENDANCE') ?? {};
  const rows = VISITS.filter(row => row.DT === DT && row.USR === USR).reverse();
  const [first, second] = rows;
  expect(second.DIST_MTR).toBeNull();
  const post = (name: string, metres: number) =>
    ask(name, 'upd_distance.php', { data: JSON.stringify([{ DIST_MTR: 1 }, { ...second, DIST_MTR: metres }]) });
  const stranger = USR === 'RAVI' ? 'KAVITA' : 'RAVI';
  post(stranger, 9900);
  post('ADMIN', 4200);
  post('ADMIN', 5100);
  const total = (): string | null | undefined => {
    const asked = { fdt: DT ?? '', tdt: DT ?? '', visituser: `'${USR}'` };
    type Days = { DATA: { USERDET: AttendanceDayRow[] }[] };
    return ask<Days>('ADMIN', 'userAttendReport.php', asked).DATA[0].USERDET[0].TOTAL_DISTANCE;
  };
  expect(total()).toBe('4.2 km');
  const save = (manual_total_distance: string, by = 'ADMIN') =>
    ask(by, 'update_distance.php', {
      // The rows name no user or day: the server finds them by the numbers.
      maparr: JSON.stringify([{ SNO: first.SNO }, { SNO: second.SNO, MANUAL_DISTANCE: 5 }]),
      manual_total_distance,
    });
  expect(save('90', USR ?? '')).toMatchObject({ status: 'Error' });
  save('');
  expect(total()).toBe('5 km');
  save('7.5');
  expect([save('-3'), total()]).toEqual([expect.objectContaining({ status: 'Error' }), '7.5 km']);
  save('');
  expect(total()).toBe('5 km');
  // Another manager saves without touching the distance: the row is sent without it, so the correction stays.
  const correct = (row: MapRow) => ask('ADMIN', 'update_distance.php', { maparr: JSON.stringify([row]) });
  correct({ SNO: second.SNO });
  expect(total()).toBe('5 km');
  correct({ SNO: second.SNO, MANUAL_DISTANCE: 0 });
  expect(total()).toBe('0 km');
});

it('lets only administrators see the day-end report by team and compute distances', () => {
  const asked = { fdt: day(15), tdt: day(10) };
  const { DATA } = ask<{ DATA: { USERS: ReportUserBlock[] }[] }>('ADMIN', 'disTravelAmtRprt.php', {
    ...asked,
    visituser: 'ALL',
  });
  expect(DATA.flatMap(({ USERS }) => USERS.map(({ USR }) => USR))).toContain('KAVITA');
  const own = ask<{ DATA: ReportUserBlock[] }>('RAVI', 'disTravelAmtRprt.php', { ...asked, visituser: "'RAVI'" });
  expect(own.DATA.map(({ USR }) => USR)).toEqual(['RAVI']);

  const usr = JSON.stringify([{ USR: 'KAVITA' }]);
  const compute = { ...asked, type: 'DIRECTION', usr };
  expect(ask('RAVI', 'distance_matrix_all.php', compute)).toMatchObject({ STATUS: 'error' });
  expect(ask('ADMIN', 'distance_matrix_all.php', compute)).toMatchObject({ STATUS: 'success' });
  const stored = ask<{ DATA: { DETAIL: unknown[] }[] }>('ADMIN', 'datewise_distance.php', { ...asked, usr: 'KAVITA' });
  expect(stored.DATA[0].DETAIL.length).toBeGreaterThan(2);
});

it('shows the same distance, allowance and expenses in every report, also after a correction', () => {
  const USR = 'IMRAN';
  const asked = { ...month, visituser: `'${USR}'` };
  const { VISITS } = ask<{ VISITS: MapRow[] }>('ADMIN', 'vstconsole.php', asked);
  const maparr = JSON.stringify(VISITS.filter(({ DT }) => DT === VISITS[0].DT).reverse());
  ask('ADMIN', 'update_distance.php', { maparr, manual_total_distance: '33.33' });

  const sum = (values: unknown[]): string =>
    values.reduce<number>((total, value) => total + (parseFloat(String(value)) || 0), 0).toFixed(2);
  const days = ask<{ DATA: { USERDET: AttendanceDayRow[] }[] }>('ADMIN', 'userAttendReport.php', asked).DATA[0].USERDET;
  const blocks = ask<{ DATA: ReportUserBlock[] }>('ADMIN', 'disTravelAmtRprt.php', asked).DATA[0].USRDET;
  const visits = blocks.flatMap(({ DETAILS }) => DETAILS);
  const [line] = ask<{ DATA: AnyRow[] }>('ADMIN', 'dayEndSumm.php', { ...asked, type: 'USERWISE' }).DATA;
  const told = [sum(days.map(day => day.TOTAL_DISTANCE)), sum(days.map(day => day.DISTANCE_AMT))];
  expect([sum(visits.map(row => row.DIST_MTR)), sum(visits.map(row => row.DISTANCE_AMT))]).toEqual(told);
  expect([sum([line['KM']]), sum([line['AMT']])]).toEqual(told);
  expect(days.at(-1)?.TOTAL_DISTANCE).toBe('33.33 km');

  const { EXPENSE_SUM } = ask<CollectionReply>('ADMIN', 'collection.php', asked);
  expect(sum(blocks.flatMap(({ EXPENSES }) => EXPENSES?.map(({ AMT }) => AMT) ?? []))).toBe(sum([EXPENSE_SUM]));
});

it('adds up the meters of a day started twice, and shows its end on the next morning', () => {
  const [DT, next] = [day(-1), day(-2)];
  const start = { USR: 'PRIYA', DT, FOLLOWACTION: 'ATTENDANCE', TRANSPORT_MODE_RS: '9', METER_DIFF: '10' };
  company.visits.push(
    { ...start, SNO: 'A', DTTM: `${DT} 9:00:00`, CHECKOUTDT: `${DT} 9:05:00` },
    {
      ...start,
      SNO: 'B',
      DTTM: `${DT} 9:10:00`,
      CHECKOUTDT: `${next} 8:30:00`,
      METER_DIFF: '30',
      TRANSPORT_MODE_RS: '4',
    },
  );
  const asked = { fdt: DT, tdt: DT, visituser: "'PRIYA'" };
  const { DATA } = ask<{ DATA: { USERDET: AttendanceDayRow[] }[] }>('ADMIN', 'userAttendReport.php', asked);
  const ended = `${next.slice(0, 6)} 8:30 AM`;
  expect(DATA[0].USERDET).toMatchObject([{ INTIME: '9:00 AM', OUTTIME: ended, METER_RS: 210 }]);
  const { DATA: lines } = ask<{ DATA: AnyRow[] }>('ADMIN', 'dayEndSumm.php', { ...asked, type: 'USERWISE' });
  expect(lines[0]['METER_KM']).toBe(40);
});

it.each<[name: string, entries: [moment: string, action: string, km: number, until?: string][], days: unknown[]]>([
  [
    'a shift over midnight',
    [
      ['01-JAN-2020 20:00', 'ATTENDANCE', 0, '02-JAN-2020 1:08'],
      ['01-JAN-2020 22:00', 'CALL BACK', 10],
      ['01-JAN-2020 23:50', 'CALL BACK', 20],
      ['02-JAN-2020 0:50', 'CALL BACK', 35],
    ],
    [['01-JAN-2020', 3, 35, '02-JAN 01:08:00']],
  ],
  [
    'a day without an end before the next start',
    [
      ['11-JAN-2020 20:00', 'ATTENDANCE', 0],
      ['12-JAN-2020 0:50', 'CALL BACK', 35],
      ['12-JAN-2020 9:00', 'ATTENDANCE', 85, '12-JAN-2020 17:00'],
      ['12-JAN-2020 10:00', 'CALL BACK', 90],
    ],
    [
      ['11-JAN-2020', 1, 35, '12-JAN 00:50:00'],
      ['12-JAN-2020', 1, 5, '17:00:00'],
    ],
  ],
  [
    'a leave marked from home, and a visit checked out days later',
    [
      ['21-JAN-2020 9:00', 'ATTENDANCE', 0, '21-JAN-2020 18:18'],
      ['21-JAN-2020 10:00', 'CALL BACK', 15, '23-JAN-2020 9:00'],
      ['21-JAN-2020 20:00', 'ON LEAVE', 40],
    ],
    [['21-JAN-2020', 1, 15, '18:18:00']],
  ],
  [
    'visits before the start of a day, whether or not the last day was ended',
    [
      ['03-FEB-2020 9:00', 'ATTENDANCE', 0, '03-FEB-2020 18:00'],
      ['03-FEB-2020 10:00', 'CALL BACK', 15],
      ['04-FEB-2020 7:00', 'CALL BACK', 30],
      ['04-FEB-2020 9:00', 'ATTENDANCE', 40],
      ['06-FEB-2020 7:00', 'CALL BACK', 70],
      ['06-FEB-2020 9:00', 'ATTENDANCE', 75, '06-FEB-2020 17:00'],
    ],
    [
      ['03-FEB-2020', 1, 15, '18:00:00'],
      ['04-FEB-2020', 1, 10, '09:00:00'],
      ['06-FEB-2020', 1, 5, '17:00:00'],
    ],
  ],
])('shows the same calls and kilometres in every report for %s', (_, entries, days) => {
  const USR = 'PRIYA';
  for (const [DTTM, FOLLOWACTION, km, CHECKOUTDT] of entries) {
    const [DT, INTIME] = DTTM.split(' ');
    const place = { CHECKINLAT: String(28 + km / 111.195), CHECKINLONG: '77' };
    company.visits.push({
      SNO: `N${company.visits.length}`,
      USR,
      DT,
      DTTM,
      INTIME,
      FOLLOWACTION,
      CHECKOUTDT,
      ...place,
    });
  }
  const [fdt, tdt] = [entries[0][0], entries[entries.length - 1][0]].map(moment => moment.split(' ')[0]);
  const asked = { fdt, tdt, visituser: `'${USR}'` };
  ask('ADMIN', 'distance_matrix_all.php', { ...asked, type: 'DIRECTION', usr: JSON.stringify([{ USR }]) });

  const attendance = ask<{ DATA: { USERDET: AttendanceDayRow[] }[] }>('ADMIN', 'userAttendReport.php', asked);
  const summary = ask<{ DATA: AnyRow[] }>('ADMIN', 'dayEndSumm.php', { ...asked, type: 'DATEWISE' });
  const timing = ask<AnyRow[]>('ADMIN', 'attendanceReport.php', asked);
  const counts = ask<{ DATA: { USERDET: DayCountRow[] }[] }>('ADMIN', 'countBasedReport.php', asked);
  const told = attendance.DATA[0].USERDET.map((day, i) => [
    day.DATE,
    day.NO_OF_CALLS,
    day.CAL_DISTANCE,
    timing[i]['OUTTIME'],
  ]);
  expect(told).toEqual(days);
  expect(summary.DATA.map(line => [line['DT'], line['CALLS'], line['KM']])).toEqual(told.map(day => day.slice(0, 3)));
  expect(timing.map(line => [line['DT'], line['CALLS']])).toEqual(told.map(day => day.slice(0, 2)));
  expect(counts.DATA[0].USERDET.map(({ CALLS }) => CALLS)).toEqual(told.map(([, calls]) => calls));
});

it('gives a leader the report of the whole team or of one user, and names only users without entries', () => {
  const general = { ...month, subadmin: 'Y', visituser: 'MEENA' };
  const { DATA } = ask<{ DATA: ReportUserBlock[] }>('MEENA', 'dorvik_dtwiseRprt.php', general);
  expect(DATA.map(({ USR }) => USR).sort()).toEqual(['AMIT', 'MEENA', 'SUNIL']);
  expect(ask('MEENA', 'dorvik_usrNillEntry.php', general)).toEqual({ USERLIST: [] });
  const one = ask<{ DATA: ReportUserBlock[] }>('MEENA', 'dayEnd_withoutSubAdm.php', {
    ...general,
    visituser: "'AMIT'",
  });
  expect(one.DATA.map(({ USR }) => USR)).toEqual(['AMIT']);
});

it('pays colleagues who worked on the same day each by their own kilometres, rate and expenses', () => {
  const DT = '10-FEB-2020';
  const period = { fdt: DT, tdt: DT };
  const names = ['FARAH', 'KAVITA'];
  const stops = [
    { FOLLOWACTION: 'ATTENDANCE', CHECKINLAT: '28', CHECKINLONG: '77' },
    { FOLLOWACTION: 'CALL BACK', CHECKINLAT: '28', CHECKINLONG: '77', AMT: '250' },
    { FOLLOWACTION: 'MEETING', CHECKINLAT: '', CHECKINLONG: '' },
  ];
  for (const USR of names) {
    company.visits.push(
      ...stops.map((stop, i) => ({ ...stop, SNO: `${USR}${i}`, USR, DT, DTTM: `${DT} ${i + 9}:00` })),
    );
  }
  const entry = (COLLECTION_EXPENSE: ExpenseMode, USR: string, AMT: number) =>
    company.expenses.push({ ...company.expenses[0], COLLECTION_EXPENSE, USR, DT, AMT });
  entry('EXPENSE', 'FARAH', 100);
  entry('COLLECTION', 'FARAH', 50);
  entry('EXPENSE', 'Imran', 30);
  const farah = company.users.find(({ USR }) => USR === 'FARAH');
  Object.assign(farah ?? {}, { login: { ...farah?.login, user_travel_rate_km: '6' } });

  // The way to the first entry doesn't count.
  const measured = [9000, 5000, 15_000].map((DIST_MTR, i) => ({ SNO: `FARAH${i}`, DIST_MTR }));
  ask('ADMIN', 'upd_distance.php', { data: JSON.stringify(measured) });
  const enter = (SNO: string, manual_total_distance: string) =>
    ask('ADMIN', 'update_distance.php', { maparr: JSON.stringify([{ SNO }]), manual_total_distance });
  enter('FARAH0', '40');
  enter('KAVITA0', '12');
  // This computes only distances that are missing.
  const usr = JSON.stringify(names.map(USR => ({ USR })));
  ask('ADMIN', 'distance_matrix_all.php', { ...period, type: 'DIRECTION', usr });

  const paid = (followupfltr: string) => {
    const asked = { ...period, visituser: "'farah','kavita','imran'", followupfltr };
    const { DATA } = ask<{ DATA: AnyRow[] }>('ADMIN', 'dayEndSumm.php', { ...asked, type: 'USERWISE' });
    const lines = DATA.map(line => [line['USR'], line['KM'], line['AMT']]);
    type Days = { DATA: { USER: string; USERDET: AttendanceDayRow[] }[] };
    const days = ask<Days>('ADMIN', 'userAttendReport.php', asked).DATA;
    expect(days.map(({ USER, USERDET: [day] }) => [USER, day.CAL_DISTANCE, day.DISTANCE_AMT])).toEqual(lines);
    const dayEnd = ask<{ DATA: ReportUserBlock[] }>('ADMIN', 'disTravelAmtRprt.php', asked).DATA;
    return [lines, dayEnd.map(({ USR, USRDET: [{ EXPENSES }] }) => [USR, ...(EXPENSES ?? []).map(({ AMT }) => AMT)])];
  };
  expect(paid('')).toEqual([
    [
      ['FARAH', 40, 240],
      ['KAVITA', 12, 48],
    ],
    [['FARAH', 100], ['KAVITA'], ['Imran', 30]],
  ]);
  // A filter leaves out the way to the last visit, and all expenses.
  expect(paid("'ATTENDANCE','CALL BACK'")).toEqual([
    [
      ['FARAH', 10, 60],
      ['KAVITA', 12, 48],
    ],
    [['FARAH'], ['KAVITA']],
  ]);
  const collected = ask<CollectionReply>('ADMIN', 'collection.php', { ...period, visituser: 'FARAH' });
  expect(collected).toMatchObject({ COLLECTION_SUM: 300, EXPENSE_SUM: 100 });
});

it('judges users by the tasks that they got, and calls none late on its target date', () => {
  const [DT, day] = ['20-MAR-2020', '25-MAR-2020'];
  const task = { COMPLAINT_NO: 'T', FOLLOWACTION: 'CLOSE', DT, TARGET_DT: day, CLOSE_DT: day };
  const got = { ...task, USR: 'ADMIN', ALLOCATE_TO: 'NEW' };
  const given = { ...task, USR: 'NEW', ALLOCATE_TO: 'PRIYA' };
  company.visits.push(got, { ...got, CLOSE_DT: '24-MAR-2020' }, { ...got, CLOSE_DT: '26-MAR-2020' }, given);
  const { ON_TIME, NOT_ON_TIME } = ask<PerformanceReply>('ADMIN', 'performance.php', { usr: 'NEW' });
  expect([ON_TIME, NOT_ON_TIME]).toEqual([[{ CNT: 2 }], [{ CNT: 1 }]]);
});
