import { getDtTmNew, inputDate } from '../../platform/dates';
import { filled } from '../../platform/form';
import { numeric } from '../../platform/money';
import { DevicePosition } from '../../platform/position';
import { today } from '../../platform/today';
import { ExpenseListRow, ExpenseMode } from '../../session/rows/expenses';
import { UserService } from '../../session/user/user.service';
import { storesPhotos } from '../../shared/photo/photo-store';
import { Refusal } from '../../shared/form/refuse';

/** The fields of the form, for an expense or a collection. */
export interface ExpenseEntry {
  /** The date, such as 05-JAN-2026. */
  udt: string;
  /** The merchant of an expense, or the customer of a collection. */
  name: string;
  ctg: string;
  transport: string;
  amt: number | null;
  pmode: string;
  rmk: string;
}

export const emptyEntry = (): ExpenseEntry => ({
  udt: today(),
  name: '',
  ctg: '',
  transport: '',
  amt: null,
  pmode: '',
  rmk: '',
});

/** Fills the form's fields from an earlier entry. */
export const entryOf = (row: ExpenseListRow): ExpenseEntry => ({
  udt: row.UDT ?? '',
  name: row.PARTY ?? '',
  ctg: row.CTG ?? '',
  transport: row.TRANSACTID ?? '',
  amt: row.AMT == null || row.AMT === '' ? null : numeric(row.AMT),
  pmode: row.PYMTMODE ?? '',
  rmk: row.REMARKS ?? '',
});

const paymentModes = {
  EXPENSE: ['Cash', 'Credit', 'E-wallet'],
  COLLECTION: ['Cash', 'Cheque', 'Online'],
};

/** The payment modes to choose from, and the entry's own, which may belong to the other kind of entry. */
export const modesFor = (mode: ExpenseMode, { pmode }: ExpenseEntry): string[] => [
  ...new Set([...paymentModes[mode], pmode].filter(Boolean)),
];

/** The reason why the entry can't be saved yet, if there is one. */
export function refusal({ udt, ctg, amt, pmode }: ExpenseEntry, mode: ExpenseMode): Refusal | undefined {
  if (!udt) return ['udt', 'Select Date'];
  if (inputDate(udt) > inputDate(today())) return ['udt', 'Enter Valid Date'];
  if (mode === 'EXPENSE' && !ctg) return ['ctg', 'Select Category'];
  if (amt == null) return ['amt', 'Enter Amount'];
  return pmode ? undefined : ['pmode', 'Select Payment Mode'];
}

/** The remark of the entry. That of a collection is written automatically, from its amount and payment mode. */
export const remarkFor = ({ amt, pmode, rmk }: ExpenseEntry, mode: ExpenseMode): string =>
  mode === 'COLLECTION' && amt != null && pmode ? `${pmode} Received for ${amt}` : rmk;

interface Beside {
  mode: ExpenseMode;
  /** The name of the sequence that numbers the collection. */
  seq: string;
  place?: DevicePosition;
  /** The photo as base64 text. */
  photo: string;
}

/** The body of a save request. It contains the photo if there is no picture store, or if `camera_cloud_yn` is "N". */
export function expenseBody(user: UserService, entry: ExpenseEntry, { mode, seq, place, photo }: Beside): string {
  const inside = user.camera_cloud_yn === 'N' || !storesPhotos(user);
  return filled({
    LLUSR: user.varUsr,
    PARTY: entry.name,
    COMPNM: user.varComp,
    LATI: place?.latitude,
    LNG: place?.longitude,
    REMARKS: entry.rmk,
    IMG: inside ? photo : '',
    OPT: 'N',
    DT: getDtTmNew(Date.now()),
    UDT: inputDate(entry.udt),
    CTG: entry.ctg,
    AMT: entry.amt,
    PYMTMODE: entry.pmode,
    PKGMODE: user.pkgmode === 'MEDICAL' ? 'REGULAR' : user.pkgmode,
    VAR1: 'EXPENSE',
    transport: entry.transport,
    collection_allowed: user.expense_colyn,
    seq,
    COLLECTION_EXPENSE: mode,
  });
}
