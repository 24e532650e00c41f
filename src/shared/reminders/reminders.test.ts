import { of } from 'rxjs';
import { getFormatDt } from '../../platform/dates';
import { ReminderRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { dayOf, ReminderLists } from './reminder-lists';
import { chatLine, reminderNews } from './reminder-texts';

const day = 86_400_000;
const on = (days: number, REMARKS: string): ReminderRow => ({ DT: getFormatDt(Date.now() + days * day), REMARKS });

function lists(mine: ReminderRow[], others: ReminderRow[] = []): ReminderLists {
  const answers = [mine, others].map(MESSAGE => of({ STATUS: 'success', MESSAGE }));
  const user = { varUsr: 'RAVI', p_service: () => answers.shift(), forgetFailed: () => undefined };
  const held = new ReminderLists(user as unknown as UserService);
  held.getAllReminders();
  return held;
}
const shown = (held: ReminderLists): unknown[] => held.View_reminders.map(({ REMARKS }) => REMARKS);

describe('reminders', () => {
  it("open with today's, else with past ones, else with future ones", () => {
    expect(shown(lists([on(1, 'next'), on(0, 'today'), on(-1, 'past')]))).toEqual(['today']);
    expect(shown(lists([on(1, 'next'), on(-1, 'past')]))).toEqual(['past']);
    expect(shown(lists([on(1, 'next')]))).toEqual(['next']);
    expect(shown(lists([]))).toEqual([]);
  });

  it('are searched on all days, but only in the chosen segment', () => {
    const held = lists([on(0, 'call Anil'), on(5, 'CALL Divya')], [on(0, 'call George')]);
    held.rem_search('call');
    expect(shown(held)).toEqual(['call Anil', 'CALL Divya']);
    held.changeSegment('OTHERS');
    expect(shown(held)).toEqual(['call George']);
  });

  it('without a readable date belong to no day', () => {
    expect(dayOf({ DT: '05-FOO-2026' })).toBeUndefined();
  });

  it('notify their users of a change', () => {
    const remind = { DT: '05-MAR-2026', TM: '14:05', REMARKS: 'Call', PERIOD: 'TSK-1', TOUSR: 'AMIT', TASKREM: 'Pump' };
    const line = chatLine(remind, 'RAVI', 'AMIT');
    expect(line).toBe('RAVI has reset a reminder Call for AMIT scheduled at 05-Mar-2026 02:05 PM');
    const news = reminderNews(remind, { varUsr: 'RAVI', tele_compname: 'Velmora' } as UserService, 'AMIT, LEELA', line);
    expect(news.names).toEqual(['AMIT', 'LEELA']);
    expect(news.messenger).toBe(
      `[Velmora (Communication)] \n \nTSK-1 \nAllocated By : RAVI \nAllocated To : AMIT \nTask : Pump \nRAVI  ${line}`,
    );
    expect(news.whatsapp).toBe(`TSK-1\nAllocated By : RAVI \nAssigned To : AMIT \nTask : Pump \nRAVI  *${line}*`);
  });
});
