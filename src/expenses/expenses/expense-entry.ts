import { getDtTmNew, inputDate } from '../../platform/dates';
import { filled } from '../../platform/form';
import { numeric } from '../../platform/money';
import { DevicePosition } from '../../platform/position';
import { today } from '../../platform/today';
import { ExpenseListRow, ExpenseMode } from '../../session/rows/expenses';
import { UserService } from '../../session/user/user.service';
import { storesPhotos } from '../../shared/photo/photo-store';
import { Refusal } from '../../shared/form/refuse';

/** What the form asks of an expense or a collection. */
export interface ExpenseEntry {
  /** 05-JAN-2026 */
  udt: string;
  /** The merchant, or the customer. */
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

/** An earlier entry in the form's fields. */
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

/** What the user may choose, and what the entry holds already: it may stem from the other mode. */
export const modesFor = (mode: ExpenseMode, { pmode }: ExpenseEntry): string[] => [
  ...new Set([...paymentModes[mode], pmode].filter(Boolean)),
];

/** Why the entry can't be saved yet. */
export function refusal({ udt, ctg, amt, pmode }: ExpenseEntry, mode: ExpenseMode): Refusal | undefined {
  if (!udt) return ['udt', 'Select Date'];
  if (inputDate(udt) > inputDate(today())) return ['udt', 'Enter Valid Date'];
  if (mode === 'EXPENSE' && !ctg) return ['ctg', 'Select Category'];
  if (amt == null) return ['amt', 'Enter Amount'];
  return pmode ? undefined : ['pmode', 'Select Payment Mode'];
}

/** A collection says by itself what was received. */
export const remarkFor = ({ amt, pmode, rmk }: ExpenseEntry, mode: ExpenseMode): string =>
  mode === 'COLLECTION' && amt != null && pmode ? `${pmode} Received for ${amt}` : rmk;

interface Beside {
  mode: ExpenseMode;
  /** The name of the collection's sequence. */
  seq: string;
  place?: DevicePosition;
  /** The photo as base64 text. */
  photo: string;
}

/** The record of a save. A photo that doesn't go to the picture store travels inside it. */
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
