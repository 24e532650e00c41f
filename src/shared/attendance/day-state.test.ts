import { AttendanceState } from '../../session/rows/attendance';
import { baseName, baseParty } from './base-party';
import { DayRecords, dayState } from './day-state';
import { UserService } from '../../session/user/user.service';

const now = new Date(2026, 2, 5, 18, 0);
const entry = (PARTY: string, own: object = {}) => ({
  PARTY,
  FOLLOWACTION: 'ATTENDANCE',
  DT: '05-MAR-2026',
  dttm: '05-MAR-2026 9:07',
  SNO_LOCAL: 1,
  ...own,
});
const row = (own: object = {}) => ({ SNO: '7', FOLLOWACTION: 'ATTENDANCE', DT: '05-MAR-2026 8:30:00', ...own });
const ended = { COUTDEVDT: '05-MAR-2026 17:20:00' };
const visit = entry('Delta', { FOLLOWACTION: 'CALL BACK', SNO_LOCAL: 2 });
const stored = (status: string, own: object = {}): AttendanceState => ({
  status,
  message: 'From the service',
  datetime: '05-MAR-2026 8:30:00',
  time: '8:30:00',
  ...own,
});

describe('the working day without a network', () => {
  it.each<[string, Partial<DayRecords>, string | undefined, string | undefined]>([
    ['is unknown if there are no records', {}, undefined, undefined],
    ['has not begun if only a visit is queued', { queue: [visit] }, 'Mark Attendance - First Time', undefined],
    ['runs if it began at the base party', { queue: [entry(' head office')] }, 'Please Mark Timeout', '9:07 AM'],
    ['runs if it began at the fallback party', { queue: [entry(' Start of Day')] }, 'Please Mark Timeout', '9:07 AM'],
    ['has ended if its end is queued', { queue: [entry('Head Office', ended)] }, 'Mark New Attendance', '5:20 PM'],
    [
      'runs if it was started again after its end',
      { queue: [entry('Head Office', ended), entry('Head Office', { SNO_LOCAL: 3, dttm: '05-MAR-2026 17:30' })] },
      'Please Mark Timeout',
      '5:30 PM',
    ],
    [
      'has not begun if the last start was yesterday',
      { queue: [entry('Head Office', { DT: '04-MAR-2026', dttm: '04-MAR-2026 9:07' })] },
      'Mark Attendance - First Time',
      undefined,
    ],
    ['runs if it began online', { queue: [visit], open: [row()] }, 'Please Mark Timeout', '8:30 AM'],
    [
      'is the latest one even if an older one was never ended',
      { open: [row(), row({ SNO: '6', DT: '05-MAR-2026 1:30:00' })] },
      'Please Mark Timeout',
      '8:30 AM',
    ],
    [
      'follows the stored state if its start is unknown',
      { queue: [visit], stored: stored('Error') },
      'From the service',
      '8:30:00',
    ],
    [
      'has ended if it began online and ended on this device',
      { open: [row(ended)], stored: stored('Error', { data: row() }) },
      'Mark New Attendance',
      '5:20 PM',
    ],
    [
      'has not begun if the stored state is from yesterday',
      { stored: stored('Error', { datetime: '04-MAR-2026' }) },
      'Mark Attendance - First Time',
      undefined,
    ],
    ['is refused by the server', { stored: stored('Error2', { datetime: undefined }) }, 'From the service', '8:30:00'],
  ])('%s', (_, records, message, time) => {
    const state = dayState({ queue: [], open: [], stored: null, ...records }, now);
    expect([state?.message, state?.time]).toEqual([message, time]);
  });

  it('still runs after midnight, but not the next evening', () => {
    const queue = [entry('Head Office', { DT: '04-MAR-2026', dttm: '04-MAR-2026 20:00' })];
    const online = stored('Error', { datetime: '04-MAR-2026 20:00', time: '8:00 PM' });
    for (const records of [
      { queue, open: [], stored: null },
      { queue: [], open: [], stored: online },
    ]) {
      const times = [1, 20].map(hour => dayState(records, new Date(2026, 2, 5, hour))?.time);
      expect(times).toEqual(['8:00 PM', undefined]);
    }
  });

  it('stays ended even if the server still reports it as running', () => {
    const data = row({ DT: '04-MAR-2026 20:00' });
    const online = stored('Error', { datetime: data.DT, data });
    const open = [{ ...data, COUTDEVDT: '05-MAR-2026 4:00' }];
    expect(dayState({ queue: [], open, stored: online }, new Date(2026, 2, 5, 5))?.status).toBe('Success');
  });
});

it("days begin at the company's base party, else at the fallback party", () => {
  const rows = [{ TYPE: 'FOLLOWUP ACTION', NAME: 'ATTENDANCE', PRODISC: ' Head Office ' }];
  const user = { base_location: '', filter_gentbl: () => rows } as unknown as UserService;
  expect([baseName(user, 'ATTENDANCE'), baseName(user, 'ON LEAVE')]).toEqual(['Head Office', '']);
  expect(baseName(Object.assign(user, { base_location: 'Delta' }), 'ATTENDANCE')).toBe('Delta');
  const parties = [{ PARTY: 'Delta' }, { PARTY: ' Start of Day' }];
  expect(baseParty([...parties, { PARTY: 'HEAD OFFICE' }], 'Head Office')?.PARTY).toBe('HEAD OFFICE');
  expect(baseParty(parties, 'Head Office')?.PARTY).toBe(' Start of Day');
  expect(baseParty([{ PARTY: 'Delta' }], '')).toBeUndefined();
});
