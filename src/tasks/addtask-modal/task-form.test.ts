import { generateHours, readDate } from '../../platform/dates';
import { existingTask, hourOfNewTask, isCopied, newTask, refusal, TaskForm, timeOf } from './task-form';

const day = readDate('05-MAR-2026');
const at = (hour: number): Date => new Date(2026, 2, 5, hour, 30);

describe("a task's form", () => {
  it.each([
    ['2 PM', 14, '3 PM'],
    ['9 AM', 14, '3 PM'],
    ['5 PM', 14, '5 PM'],
    ['11 PM', 23, '12 AM'],
    ['12 AM', 0, '1 AM'],
    ['12 PM', 11, '12 PM'],
  ])('opened for %s at %i:30 proposes %s', (chosen, hour, expected) => {
    expect(hourOfNewTask(chosen, day, at(hour))).toBe(expected);
    // On another day no hour has passed yet.
    expect(hourOfNewTask(chosen, readDate('06-MAR-2026'), at(hour))).toBe(chosen);
  });

  it("proposes midnight in the day's last hour", () => {
    const proposed = (hour: number) =>
      newTask({ called_from: 'MAIN_TASK', currentHour: '11 PM' }, day, 'RAVI', at(hour));
    const tomorrow = 'Mar 06, 2026';
    expect(proposed(23)).toMatchObject({ currentHour: '12 AM', followdt: tomorrow, targetdt: tomorrow });
    expect(proposed(22)).toMatchObject({ currentHour: '11 PM', followdt: 'Mar 05, 2026' });
  });

  it('keeps the minutes if the hour is not changed', () => {
    const row = { FOLLOW_TM: '02:58:11' };
    const task = existingTask(row, day);
    expect([timeOf(task, row), timeOf({ ...task, currentHour: '3 AM' }, row)]).toEqual(['02:58:00', '03:00:00']);
  });

  it('reads rows with different or missing columns', () => {
    const row = { COMPLAINT_NO: 'COM-RAVI-7', CURRENTCALL_TYPE: 'R&D', TARGET_DT: '9-MAR-2026', FOLLOWACTION: 'TASK' };
    expect(existingTask({ ...row, DD: '2 PM', FOLLOWUPDT: '06-MAR-2026 10:00' }, day)).toMatchObject({
      task_status: 'OLD',
      calltype: 'R&D',
      comp_seq: 'COM',
      followdt: 'Mar 06, 2026',
      targetdt: 'Mar 09, 2026',
      currentHour: '2 PM',
    });
    const sparse = existingTask({ FOLLOW_TM: '17:00:00', FOLLOWDT: '04-MAR-2026' }, day);
    expect(sparse).toMatchObject({ currentHour: '5 PM', followdt: 'Mar 04, 2026', targetdt: '' });
    const spoilt = existingTask({ DD: 'soon', FOLLOWDT: '00-000-0000', TARGET_DT: '00-000-0000' }, day);
    expect(spoilt).toMatchObject({ followdt: 'Mar 05, 2026', targetdt: '' });
    expect(generateHours()).toContain(spoilt.currentHour);
  });

  it('names the first field that prevents saving', () => {
    const task = newTask({ called_from: 'MAIN_TASK' }, day, 'RAVI');
    const steps: [Partial<TaskForm>, string | undefined][] = [
      [{ party: ' ' }, 'Please select Party.'],
      [{ party: 'Lotus Traders' }, 'Please select user to allocate task.'],
      [{ allocate_to: 'AMIT' }, 'Please enter Remark.'],
      [{ remark: 'Fix pump', followdt: 'Mar 06, 2026' }, 'Target Date must be greater than equal to Follow date.'],
      [{ targetdt: 'Mar 06, 2026' }, undefined],
      [{ targetdt: '' }, undefined],
    ];
    for (const [change, expected] of steps) expect(refusal(Object.assign(task, change))?.[1]).toBe(expected);
  });

  it.each([
    ['MEENA', true],
    ['RAVI', false],
    ['AMIT', false],
    ['MEE', false],
  ])('has %s only in CC: %s', (name, expected) => {
    const task = { usr: 'RAVI', allocate_to: 'AMIT', followup_usr: 'MEENA,RAVI,AMIT,' } as TaskForm;
    expect(isCopied(task, name)).toBe(expected);
  });
});
