import { getDtTmNew1 } from '../../platform/dates';
import { AttendanceState } from '../rows/attendance';
import { AppStorage } from '../storage';
import { endedDay, visitedBeats } from './newer-here';

it('adds queued visits and orders to all beats of the party, until it is due again', async () => {
  const [today, before] = [0, 3].map(days => getDtTmNew1(Date.now() - days * 86_400_000));
  const queues: Record<string, object[]> = {
    formData: [
      { PARTY: 'Delta', beat_sno: '1', dttm: today },
      { PARTY: 'Echo', beat_sno: '3', dttm: before },
      { PARTY: 'Foxtrot', beat_sno: '', dttm: today },
    ],
    vts_kotretail: [{ data: [{ party: 'CASH', beat_sno: '3', dttm: today }] }],
  };
  const storage = { get: async (key: string) => queues[key] ?? null } as unknown as AppStorage;
  const rows = [
    { SNO: '1', PARTYNM: 'Delta' },
    { SNO: '2', PARTYNM: 'Delta' },
    { SNO: '3', PARTYNM: 'Echo', VISIT_DAY: '2' },
    { SNO: '4', PARTYNM: 'Echo', VISIT_DAY: '7' },
    { SNO: '5', PARTYNM: 'Foxtrot' },
  ];
  const visited = (await visitedBeats(storage))(rows).map(row => [row.SNO, row.VISIT_CNT ?? 0, row.PM_CNT ?? 0]);
  expect(visited).toEqual([
    ['1', 1, 0],
    ['2', 1, 0],
    ['3', 0, 1],
    ['4', 1, 1],
    ['5', 0, 0],
  ]);
});

it.each([
  ['stored on the server', { SNO: '7' }],
  ['whose upload got no response', { SNO_LOCAL: 5 }],
])('shows a day %s as ended while its end is queued', async (_, start) => {
  const end = { ...start, COUTDEVDT: '05-JAN-2026 18:09:00' };
  const storage = { get: async () => [{ SNO: '6' }, end] } as unknown as AppStorage;
  const state = { status: 'Error', time: '9:07 AM', data: { SNO: '7', SNO_LOCAL: '5' } } as unknown as AttendanceState;
  expect((await endedDay(storage))(state)).toEqual({ status: 'Success', time: '6:09 PM', data: end });
});
