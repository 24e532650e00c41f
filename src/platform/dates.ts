/** Dates as the server writes and reads them, always in the device's own time zone. */
import { toInitialCap } from './text';

export type DateLike = Date | number | string;

export const monthNames = ['JAN', 'FEB', 'MAR', 'APR', 'MAY', 'JUN', 'JUL', 'AUG', 'SEP', 'OCT', 'NOV', 'DEC'];
const dayNames = ['SUN', 'MON', 'TUE', 'WED', 'THU', 'FRI', 'SAT'];

export const two = (number: number): string => String(number).padStart(2, '0');

const withMonthName =
  /^(\d{1,2})[- ]([a-z]{3})[a-z]*[- ](\d{4})(?:\s+(\d{1,2}):(\d{2})(?::(\d{2}))?(?:\s*([AP]M))?)?$/i;
const monthFirst = /^([a-z]{3})[a-z]* (\d{1,2}), ?(\d{4})$/i;

/** The hour from 0 to 23. With `half`, AM or PM, the given hour is that of a twelve-hour clock. */
const hourOfDay = (hour: string, half?: string): number =>
  half ? (+hour % 12) + (half.toUpperCase() === 'PM' ? 12 : 0) : +hour;

/**
 * The device's time zone. `Temporal` tells it at once; the formatter that older browsers need takes a slow phone 150
 * ms.
 */
export function timeZone(): string {
  const { Temporal } = globalThis as { Temporal?: { Now: { timeZoneId(): string } } };
  return Temporal?.Now.timeZoneId() ?? Intl.DateTimeFormat().resolvedOptions().timeZone ?? '';
}

/** Parses a date. A text without a time means midnight in the device's time zone. */
export function readDate(date: DateLike): Date {
  if (typeof date !== 'string') return new Date(date);
  const text = date.trim();
  const dayOnly = /^(\d{4})-(\d{2})-(\d{2})$/.exec(text);
  if (dayOnly) return new Date(+dayOnly[1], +dayOnly[2] - 1, +dayOnly[3]);
  const shown = withMonthName.exec(text.replace(monthFirst, '$2 $1 $3'));
  if (!shown) return new Date(text);
  const [, day, name, year, hour = '0', minute = '0', second = '0', half] = shown;
  const month = monthNames.indexOf(name.toUpperCase());
  return month < 0 ? new Date(NaN) : new Date(+year, month, +day, hourOfDay(hour, half), +minute, +second);
}

/** Whether the text is a valid date. Forms may have sent "NaN-undefined-NaN" for a date that was left empty. */
export const isDate = (text?: string | null): text is string => !!text && !isNaN(readDate(text).getTime());

/** 05-JAN-2026, the form that the server sends and expects for nearly all dates */
export function getFormatDt(date: DateLike): string {
  const at = readDate(date);
  return `${two(at.getDate())}-${monthNames[at.getMonth()]}-${at.getFullYear()}`;
}

export const formatDt = (date?: DateLike | null): string | undefined => (date == null ? undefined : getFormatDt(date));

const monthInWords = (at: Date): string => toInitialCap(monthNames[at.getMonth()]);

/** 05-Jan-2026 */
export function wireDay(date: DateLike): string {
  const at = readDate(date);
  return `${two(at.getDate())}-${monthInWords(at)}-${at.getFullYear()}`;
}

/** 05 Jan 2026 */
export const dayForm = (date: DateLike): string => wireDay(date).replaceAll('-', ' ');

/** Jan 05, 2026 */
export function displayForm(date: DateLike): string {
  const at = readDate(date);
  return `${monthInWords(at)} ${two(at.getDate())}, ${at.getFullYear()}`;
}

// Written out, because getting them from the browser would noticeably slow down the start on a slow phone.
const longMonths = [
  'January',
  'February',
  'March',
  'April',
  'May',
  'June',
  'July',
  'August',
  'September',
  'October',
  'November',
  'December',
];

/** 05 January 2026 */
export function longForm(date: DateLike): string {
  const at = readDate(date);
  return `${two(at.getDate())} ${longMonths[at.getMonth()]} ${at.getFullYear()}`;
}

/** 05 January 2026 for a list's 05-JAN-2026 or 05-JAN-26; empty for any other text */
export function formatDates(text?: string | null): string {
  const [, day, month, year] = /^([^-]*)-([A-Z]{3})-(\d{2}|\d{4})$/.exec(text ?? '') ?? [];
  const name = longMonths[monthNames.indexOf(month)];
  return name ? `${day} ${name} ${year.length === 2 ? '20' : ''}${year}` : '';
}

/** 05-JAN-2026 9:07:03 */
export function getDtTmNew(date: DateLike): string {
  return `${getDtTmNew1(date)}:${two(readDate(date).getSeconds())}`;
}

/** 05-JAN-2026 9:07 */
export function getDtTmNew1(date: DateLike): string {
  const at = readDate(date);
  return `${getFormatDt(at)} ${at.getHours()}:${two(at.getMinutes())}`;
}

/** 05-JAN-2026 09:07 AM, with seconds if `withSeconds` is "Y" */
export function getDtTm12(date: DateLike, withSeconds?: string): string {
  const at = readDate(date);
  const seconds = withSeconds === 'Y' ? `:${two(at.getSeconds())}` : '';
  return `${getFormatDt(at)} ${clock(at)}${seconds} ${half(at)}`;
}

const clock = (at: Date): string => `${two(at.getHours() % 12 || 12)}:${two(at.getMinutes())}`;
/** 09:07 AM */
export const time12 = (at: Date): string => `${clock(at)} ${half(at)}`;

const half = (at: Date): string => (at.getHours() < 12 ? 'AM' : 'PM');

/** 2026-01-05, the value of date inputs */
export function inputDate(date: DateLike): string {
  const at = readDate(date);
  return `${at.getFullYear()}-${two(at.getMonth() + 1)}-${two(at.getDate())}`;
}

/** 05-JAN-26 */
export function s_dtformat_sim(date: DateLike): string {
  const at = readDate(date);
  return `${getFormatDt_s(at)}-${two(at.getFullYear() % 100)}`;
}

/** 05-JAN */
export const getFormatDt_s = (date: DateLike): string => getFormatDt(date).slice(0, 6);

/** Jan 5,2026 */
export function getdtonly(date: DateLike): string {
  const at = readDate(date);
  return `${monthInWords(at)} ${at.getDate()},${at.getFullYear()}`;
}

export const onlyMonth = (date: DateLike): string => monthNames[readDate(date).getMonth()];
export const onlyYear = (date: DateLike): number => readDate(date).getFullYear();
export const getday = (date: DateLike): string => dayNames[readDate(date).getDay()];

/** 9:07 AM */
export const gettmonlyAMPM = (at: Date): string => `${at.getHours() % 12 || 12}:${two(at.getMinutes())} ${half(at)}`;
/** 09:07:03 */
export const onlyTime = (at: Date): string => [at.getHours(), at.getMinutes(), at.getSeconds()].map(two).join(':');
/** 09-07-03 */
export const onlyTimeH = (at: Date): string => onlyTime(at).replaceAll(':', '-');
/** 09.07 */
export const p_timeformat2 = (at: Date): string => `${two(at.getHours())}.${two(at.getMinutes())}`;

/** 05-JAN-2026 for a date input's 2026-01-05; anything after the day is ignored */
export const k_dt = (text: string): string => getFormatDt(text.slice(0, 10));

export function getmonthnum(month: string): string | undefined {
  const index = monthNames.indexOf(month);
  return index < 0 ? undefined : String(index + 1);
}

/** "12 AM", "1 AM" ... "11 PM": the hours of a day as the task grid labels them */
export const generateHours = (): string[] =>
  Array.from({ length: 24 }, (_, hour) => `${hour % 12 || 12} ${hour < 12 ? 'AM' : 'PM'}`);

/** The label of the hour in which a moment lies */
export const hourLabel = (at: Date): string => generateHours()[at.getHours()];

/** 14:00:00 for "2 PM", and 14:30:00 for a time of day such as 14:30 */
export function labelTime(label: string): string {
  const [, hour, minute = '00', half] = /^(\d{1,2})(?::(\d{2}))?(?::\d{2})?\s*([AP]M)?$/i.exec(label.trim()) ?? [];
  return hour ? `${two(hourOfDay(hour, half))}:${minute}:00` : '';
}

/** The label of the hour in which a time of day lies; undefined if the text is no time */
export const hourOf = (time: string): string | undefined => generateHours()[parseInt(labelTime(time))];

/** The date for shops, whose day ends at six in the morning. */
export function businessDate(now = new Date()): string {
  const day = new Date(now);
  if (day.getHours() < 6) day.setDate(day.getDate() - 1);
  return getFormatDt(day);
}

/**
 * When the current round of visits began, for parties that are due every `days` days, or daily without it. Rounds begin
 * at six in the morning, so that a party is due again from then on, not only from the hour of its last visit.
 */
export function roundBegan(days?: string | null, now = new Date()): number {
  const day = readDate(businessDate(now));
  return new Date(day.getFullYear(), day.getMonth(), day.getDate() - (Number(days) || 1) + 1, 6).getTime();
}

/**
 * The dates that pickers allow if the company has set none: from 2021 to the end of the month eleven months from now.
 */
export function defaultDateRange(now = new Date()): { START_DATE: string; END_DATE: string } {
  return { START_DATE: '01-JAN-2021', END_DATE: getFormatDt(new Date(now.getFullYear() + 1, now.getMonth(), 0)) };
}
