import { getFormatDt, inputDate, readDate } from '../../platform/dates';
import { filled } from '../../platform/form';
import { VisitRow } from '../../session/rows';
import { ComplaintFieldRow } from '../../session/rows/complaints';
import { PickedParty } from '../../session/user/party';
import { UserService } from '../../session/user/user.service';

/** The user's rights for the company's questions: to register complaints, and to answer some questions later. */
export type DetailUser = Pick<UserService, 'complaint_allowed' | 'complaint_det_other' | 'comdetail_allowed'>;

const registers = ({ complaint_allowed }: DetailUser): boolean => complaint_allowed === 'Y';
/** Whether the user works on complaints of others, and may answer the questions that are marked for it. */
const answersLater = (user: DetailUser): boolean => !registers(user) && user.complaint_det_other === 'Y';

const isShown = ({ SHOW_FOR_BOTH, HIDEME }: ComplaintFieldRow, user: DetailUser): boolean =>
  (SHOW_FOR_BOTH === 'OTHER' && answersLater(user)) || (SHOW_FOR_BOTH === 'BOTH' && HIDEME === 'N');

/** The questions that the user sees. Only these have to be answered. */
export const shownFields = (fields: ComplaintFieldRow[], user: DetailUser): ComplaintFieldRow[] =>
  fields.filter(field => isShown(field, user));

export const isReadonly = ({ OU_DISABLE }: ComplaintFieldRow, user: DetailUser): boolean =>
  !registers(user) && (!answersLater(user) || OU_DISABLE === 'N');

export const opensList = ({ INPUTTYPE, OU_DISABLE }: ComplaintFieldRow, user: DetailUser): boolean =>
  INPUTTYPE === 'LIST' && (registers(user) || (answersLater(user) && OU_DISABLE === 'EDIT'));

/** Whether the user can't change the answer. Then it isn't required either. */
const isLocked = (field: ComplaintFieldRow, user: DetailUser): boolean =>
  field.INPUTTYPE === 'LIST' ? !opensList(field, user) : isReadonly(field, user);

export const isRequired = (field: ComplaintFieldRow, user: DetailUser): boolean =>
  (field.REQUIRED_FIELD === 'Y' && registers(user)) ||
  (field.OU_REQUIRED === 'Y' && answersLater(user) && !isLocked(field, user));

const isEmpty = ({ FVALUE }: ComplaintFieldRow): boolean => !String(FVALUE ?? '').trim();

/** Whether a save checks the details: not if the call type has none, or if the user can't answer them. */
export const asksDetails = (enqDetail: string, user: DetailUser): boolean =>
  enqDetail !== 'NO DETAIL' &&
  (user.complaint_det_other === 'Y' || (user.comdetail_allowed === 'Y' && registers(user)));

/** The first required question without an answer. */
export const missingDetail = (fields: ComplaintFieldRow[], user: DetailUser): ComplaintFieldRow | undefined =>
  fields.find(field => isRequired(field, user) && isEmpty(field));

/** The first date that the user has set to a day before today. Dates that came with the complaint are valid. */
export const pastDetail = (fields: ComplaintFieldRow[], today = inputDate(Date.now())): ComplaintFieldRow | undefined =>
  fields.find(
    ({ INPUTTYPE, FVALUE, loaded }) => INPUTTYPE === 'DATE' && !!FVALUE && FVALUE !== loaded && `${FVALUE}` < today,
  );

const decides = ({ CHECKONFIELD }: ComplaintFieldRow): boolean => CHECKONFIELD === 'HIDESHOW';
const dependents = (fields: ComplaintFieldRow[], { NAME }: ComplaintFieldRow): ComplaintFieldRow[] =>
  fields.filter(({ CHECKONFIELD }) => CHECKONFIELD === NAME);

/** Shows the questions that follow from the new answer, and hides the others that depend on it. */
export function hideshow(fields: ComplaintFieldRow[], decided: ComplaintFieldRow, user: DetailUser): void {
  if (!decides(decided)) return;
  const resets = registers(user) && user.complaint_det_other === 'Y' && decided.OU_DISABLE === 'EDIT';
  for (const field of dependents(fields, decided)) {
    if (resets) field.FVALUE = field.INPUTTYPE === 'NUMBER' ? 0 : '';
    field.HIDEME = String(decided.FVALUE ?? '') === field.CCHECK ? 'N' : 'Y';
  }
}

/** The labels of the numbers that the answers require, or "" if one of them was entered. */
export function openNumbers(fields: ComplaintFieldRow[]): string {
  const numbers = fields.filter(decides).flatMap(decided => {
    return dependents(fields, decided).filter(
      ({ INPUTTYPE, CCHECK }) => INPUTTYPE === 'NUMBER' && CCHECK === decided.FVALUE,
    );
  });
  return numbers.every(({ FVALUE }) => FVALUE === 0) ? numbers.map(({ LABEL }) => LABEL).join(', ') : '';
}

export type Answers = Record<string, ComplaintFieldRow['FVALUE']>;

export const answersOf = (fields: ComplaintFieldRow[] = []): Answers =>
  Object.fromEntries(fields.map(({ NAME, FVALUE }) => [NAME, FVALUE]));

/** The value for the question's input. Dates come in the server's format, or as people have typed them. */
function answerOf({ INPUTTYPE }: ComplaintFieldRow, value: unknown): string {
  const text = String(value ?? '');
  if (INPUTTYPE !== 'DATE' || !text) return text;
  return isNaN(readDate(text).getTime()) ? '' : inputDate(text);
}

/** Shows the questions that follow from the present answers, and hides the others that depend on them. */
function showDependents(fields: ComplaintFieldRow[]): void {
  for (const decided of fields.filter(field => decides(field) && field.FVALUE)) {
    for (const field of dependents(fields, decided)) field.HIDEME = decided.FVALUE === field.CCHECK ? 'N' : 'Y';
  }
}

/** Fills in the answers that a picked complaint brings. */
export function takeValues(fields: ComplaintFieldRow[], picked: PickedParty): void {
  const held = picked as Record<string, string | null | undefined>;
  for (const field of fields) {
    field.FVALUE = field.loaded = answerOf(field, held[`c${(field.NAME ?? '').toLowerCase()}`]);
  }
  showDependents(fields);
}

/** The answers that the server has stored by now, if the complaint has any. */
export const storedAnswers = (fields: ComplaintFieldRow[], { COMP_DETAIL: [details] = [] }: VisitRow): Answers =>
  details ? Object.fromEntries(fields.map(field => [field.NAME, answerOf(field, details[field.NAME ?? ''])])) : {};

export function takeAnswers(fields: ComplaintFieldRow[], answers: Answers): void {
  for (const field of fields) field.FVALUE = answers[field.NAME ?? ''];
  showDependents(fields);
}

/** The answer as the server stores it and as people read it: "05-JAN-2026", not "2026-01-05". */
export const textOf = ({ INPUTTYPE, FVALUE }: ComplaintFieldRow): string =>
  INPUTTYPE === 'DATE' && FVALUE ? getFormatDt(FVALUE) : String(FVALUE ?? '');

/** The answers in the format of the server: a list of names, a list of quoted values, and both combined. */
export function detailPairs(fields: ComplaintFieldRow[], saved: { sno?: string; indbl?: string }): string {
  const quoted = fields.map(field => `'${textOf(field).replaceAll("'", "''")}'`);
  return filled({
    com_sno: saved.sno,
    com_call: saved.indbl,
    fieldnm: fields.map(({ NAME }) => `, ${NAME}`).join(''),
    fieldvl: quoted.map(value => `, ${value}`).join(''),
    field_update: fields.map(({ NAME }, i) => `${NAME}=${quoted[i]}`).join(','),
  });
}

/** The answers by question, to store the form when it is left, and to restore it later. */
export type HeldDetails = Pick<ComplaintFieldRow, 'NAME' | 'FVALUE' | 'loaded' | 'HIDEME'>[];
export const heldDetails = (fields: ComplaintFieldRow[]): HeldDetails =>
  fields.map(({ NAME, FVALUE, loaded, HIDEME }) => ({ NAME, FVALUE, loaded, HIDEME }));
export function restoreDetails(fields: ComplaintFieldRow[], held: HeldDetails): void {
  for (const field of fields)
    Object.assign(
      field,
      held.find(({ NAME }) => NAME === field.NAME),
    );
}
