import * as dates from './dates';

const a = new Date(2026, 0, 5, 9, 7, 3);
const b = new Date(2026, 10, 30, 14, 5, 9);
const midnight = new Date(2026, 2, 8, 0, 30);

describe('dates', () => {
  it.each<[string, (date: Date) => unknown, unknown, unknown]>([
    ['getFormatDt', dates.getFormatDt, '05-JAN-2026', '30-NOV-2026'],
    ['getDtTmNew', dates.getDtTmNew, '05-JAN-2026 9:07:03', '30-NOV-2026 14:05:09'],
    ['getDtTmNew1', dates.getDtTmNew1, '05-JAN-2026 9:07', '30-NOV-2026 14:05'],
    ['getDtTm12', dates.getDtTm12, '05-JAN-2026 09:07 AM', '30-NOV-2026 02:05 PM'],
    ['inputDate', dates.inputDate, '2026-01-05', '2026-11-30'],
    ['s_dtformat_sim', dates.s_dtformat_sim, '05-JAN-26', '30-NOV-26'],
    ['getdtonly', dates.getdtonly, 'Jan 5,2026', 'Nov 30,2026'],
    ['getday', dates.getday, 'MON', 'MON'],
    ['gettmonlyAMPM', dates.gettmonlyAMPM, '9:07 AM', '2:05 PM'],
    ['onlyTimeH', dates.onlyTimeH, '09-07-03', '14-05-09'],
    ['p_timeformat2', dates.p_timeformat2, '09.07', '14.05'],
    ['wireDay', dates.wireDay, '05-Jan-2026', '30-Nov-2026'],
    ['dayForm', dates.dayForm, '05 Jan 2026', '30 Nov 2026'],
    ['displayForm', dates.displayForm, 'Jan 05, 2026', 'Nov 30, 2026'],
    ['longForm', dates.longForm, '05 January 2026', '30 November 2026'],
    ['time12', dates.time12, '09:07 AM', '02:05 PM'],
    ['hourLabel', dates.hourLabel, '9 AM', '2 PM'],
  ])('%s', (_, format, first, second) => {
    expect([format(a), format(b)]).toEqual([first, second]);
  });

  it('shows midnight and noon as 12', () => {
    expect(dates.getDtTm12(midnight, 'Y')).toBe('08-MAR-2026 12:30:00 AM');
    expect(dates.gettmonlyAMPM(new Date(2026, 0, 1, 12))).toBe('12:00 PM');
  });

  it.each([
    '2026-01-05',
    '05-JAN-2026',
    '05-Jan-2026 0:00',
    '05-JAN-2026 12:00 AM',
    '2026-01-05T00:00:00',
    '05 January 2026',
    'Jan 05, 2026',
  ])('reads %s as 5 January 2026, local time', text => expect(dates.readDate(text)).toEqual(new Date(2026, 0, 5)));

  it('reads other text as an invalid date', () => {
    expect(['05-FOO-2026', ''].map(text => dates.readDate(text).getTime())).toEqual([NaN, NaN]);
  });

  it('turns hour labels into 24-hour times', () => {
    expect(['12 AM', '2 PM', '12 PM', '14:30:00', '9:05 PM', ''].map(dates.labelTime)).toEqual([
      '00:00:00',
      '14:00:00',
      '12:00:00',
      '14:30:00',
      '21:05:00',
      '',
    ]);
  });

  it('writes out the month of list dates', () => {
    const texts = ['05-MAR-2024', '05-MAR-24', '05-Mar-2024', '5-MAR', '', null];
    expect(texts.map(dates.formatDates)).toEqual(['05 March 2024', '05 March 2024', '', '', '', '']);
  });

  it('limits pickers to a year after the end of last month', () => {
    expect(dates.defaultDateRange(new Date(2026, 11, 19)).END_DATE).toBe('30-NOV-2027');
    expect(dates.defaultDateRange(new Date(2026, 0, 19)).END_DATE).toBe('31-DEC-2026');
  });

  it('ends the business day at six in the morning', () => {
    expect(dates.businessDate(new Date(2026, 0, 1, 5, 59))).toBe('31-DEC-2025');
    expect(dates.businessDate(new Date(2026, 0, 1, 6, 0))).toBe('01-JAN-2026');
  });
});
