import { getFormatDt, inputDate, readDate } from '../../platform/dates';
import { filled } from '../../platform/form';
import { VisitRow } from '../../session/rows';
import { ComplaintFieldRow } from '../../session/rows/complaints';
import { PickedParty } from '../../session/user/party';
import { UserService } from '../../session/user/user.service';

/** What decides about the company's own questions: who registers complaints, and who may answer some of them later. */
export type DetailUser = Pick<UserService, 'complaint_allowed' | 'complaint_det_other' | 'comdetail_allowed'>;

const registers = ({ complaint_allowed }: DetailUser): boolean => complaint_allowed === 'Y';
/** Works on complaints of others, and answers what is marked for that. */
const answersLater = (user: DetailUser): boolean => !registers(user) && user.complaint_det_other === 'Y';

const isShown = ({ SHOW_FOR_BOTH, HIDEME }: ComplaintFieldRow, user: DetailUser): boolean =>
  (SHOW_FOR_BOTH === 'OTHER' && answersLater(user)) || (SHOW_FOR_BOTH === 'BOTH' && HIDEME === 'N');

/** Nobody can answer a question that he doesn't see, so nothing is asked of it either. */
export const shownFields = (fields: ComplaintFieldRow[], user: DetailUser): ComplaintFieldRow[] =>
  fields.filter(field => isShown(field, user));

export const isReadonly = ({ OU_DISABLE }: ComplaintFieldRow, user: DetailUser): boolean =>
  !registers(user) && (!answersLater(user) || OU_DISABLE === 'N');

export const opensList = ({ INPUTTYPE, OU_DISABLE }: ComplaintFieldRow, user: DetailUser): boolean =>
  INPUTTYPE === 'LIST' && (registers(user) || (answersLater(user) && OU_DISABLE === 'EDIT'));

/** What the company locks for a user isn't asked of him. */
const isLocked = (field: ComplaintFieldRow, user: DetailUser): boolean =>
  field.INPUTTYPE === 'LIST' ? !opensList(field, user) : isReadonly(field, user);

export const isRequired = (field: ComplaintFieldRow, user: DetailUser): boolean =>
  (field.REQUIRED_FIELD === 'Y' && registers(user)) ||
  (field.OU_REQUIRED === 'Y' && answersLater(user) && !isLocked(field, user));

const isEmpty = ({ FVALUE }: ComplaintFieldRow): boolean => !String(FVALUE ?? '').trim();

/** Whether a save asks for the details: not of a call type without any, nor of a user who can't answer them. */
export const asksDetails = (enqDetail: string, user: DetailUser): boolean =>
  enqDetail !== 'NO DETAIL' &&
  (user.complaint_det_other === 'Y' || (user.comdetail_allowed === 'Y' && registers(user)));

/** The first question without the answer that it needs. */
export const missingDetail = (fields: ComplaintFieldRow[], user: DetailUser): ComplaintFieldRow | undefined =>
  fields.find(field => isRequired(field, user) && isEmpty(field));

/** The first date that was set before today. One that the complaint brought along stays valid. */
export const pastDetail = (fields: ComplaintFieldRow[], today = inputDate(Date.now())): ComplaintFieldRow | undefined =>
  fields.find(
    ({ INPUTTYPE, FVALUE, loaded }) => INPUTTYPE === 'DATE' && !!FVALUE && FVALUE !== loaded && `${FVALUE}` < today,
  );

const decides = ({ CHECKONFIELD }: ComplaintFieldRow): boolean => CHECKONFIELD === 'HIDESHOW';
const dependents = (fields: ComplaintFieldRow[], { NAME }: ComplaintFieldRow): ComplaintFieldRow[] =>
  fields.filter(({ CHECKONFIELD }) => CHECKONFIELD === NAME);

/** After a deciding answer: shows the questions that follow from it, and hides the others. */
export function hideshow(fields: ComplaintFieldRow[], decided: ComplaintFieldRow, user: DetailUser): void {
  if (!decides(decided)) return;
  const resets = registers(user) && user.complaint_det_other === 'Y' && decided.OU_DISABLE === 'EDIT';
  for (const field of dependents(fields, decided)) {
    if (resets) field.FVALUE = field.INPUTTYPE === 'NUMBER' ? 0 : '';
    field.HIDEME = String(decided.FVALUE ?? '') === field.CCHECK ? 'N' : 'Y';
  }
}

/** The numbers that the answers ask for, where none of them was entered: their labels, else "". */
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

/** A date comes as the service writes it, or as people do. */
function answerOf({ INPUTTYPE }: ComplaintFieldRow, value: unknown): string {
  const text = String(value ?? '');
  if (INPUTTYPE !== 'DATE' || !text) return text;
  return isNaN(readDate(text).getTime()) ? '' : inputDate(text);
}

/** What follows from the answers shows with them. */
function showDependents(fields: ComplaintFieldRow[]): void {
  for (const decided of fields.filter(field => decides(field) && field.FVALUE)) {
    for (const field of dependents(fields, decided)) field.HIDEME = decided.FVALUE === field.CCHECK ? 'N' : 'Y';
  }
}

/** The answers that a complaint brings along. */
export function takeValues(fields: ComplaintFieldRow[], picked: PickedParty): void {
  const held = picked as Record<string, string | null | undefined>;
  for (const field of fields) {
    field.FVALUE = field.loaded = answerOf(field, held[`c${(field.NAME ?? '').toLowerCase()}`]);
  }
  showDependents(fields);
}

/** The answers as they are stored now, where the complaint has any. */
export const storedAnswers = (fields: ComplaintFieldRow[], { COMP_DETAIL: [details] = [] }: VisitRow): Answers =>
  details ? Object.fromEntries(fields.map(field => [field.NAME, answerOf(field, details[field.NAME ?? ''])])) : {};

export function takeAnswers(fields: ComplaintFieldRow[], answers: Answers): void {
  for (const field of fields) field.FVALUE = answers[field.NAME ?? ''];
  showDependents(fields);
}

const textOf = ({ INPUTTYPE, FVALUE }: ComplaintFieldRow): string =>
  INPUTTYPE === 'DATE' && FVALUE ? getFormatDt(FVALUE) : String(FVALUE ?? '');

/** The answers as the service takes them: lists of names and of quoted values, and both together. */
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

/** The answers by question, for a form that is left and comes back. */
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
