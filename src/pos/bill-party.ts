import { PartyRow } from '../session/rows';
import type { BankRow } from '../session/rows/pos';
import type { PickedParty } from '../session/user/party';
import type { Bill } from './bill';

type Named = Pick<Bill, 'srchTerm' | 'gstin' | 'state' | 'add1' | 'add2' | 'pm_phno'>;

const filled = (texts: { [key in keyof Named]: string | null | undefined }): Named =>
  Object.fromEntries(Object.entries(texts).map(([key, text]) => [key, text ?? ''])) as Named;

/** A bill has only two address lines. They get the party's first and third, which contain the street and the town. */
export const partyFields = ({ PARTY, GSTIN, STATE, ADD1, ADD3, PHONE }: PartyRow): Named =>
  filled({ srchTerm: PARTY, gstin: GSTIN, state: STATE, add1: ADD1, add2: ADD3, pm_phno: PHONE });

export const pickedFields = ({ party, gstin, state, add, add3, phone }: PickedParty): Named =>
  filled({ srchTerm: party, gstin, state, add1: add, add2: add3, pm_phno: phone });

/** Makes the bill out to a customer. */
export const applyParty = (bill: Bill, party: Named): void =>
  bill.write({ ...party, manual_party: 'N', ofBank: false, slt_party: 'Select Party' });

/** Makes the bill out to a name that isn't in the party master. */
export const applyUnknown = (bill: Bill, srchTerm: string): void =>
  bill.write({ srchTerm, manual_party: 'Y', ofBank: false });

/** Removes the customer from the bill. A credit bill needs a party, so its name becomes "" instead of "CASH". */
export const applyNobody = (bill: Bill, srchTerm: 'CASH' | '' = 'CASH'): void =>
  applyParty(bill, { srchTerm, gstin: '', state: '', add1: '', add2: '', pm_phno: '' });

/** Enters the bank of a card payment. A bill without a customer is made out to the bank's account. */
export function applyBank(bill: Bill, { PARTY, GSTIN, STATE, ADD1, ADD2, CARDNAME, CARDBANK }: BankRow): void {
  bill.rm1 = CARDNAME ?? '';
  bill.bankname = CARDBANK ?? '';
  if (!bill.isWalkIn && !bill.ofBank) return;
  applyParty(bill, filled({ srchTerm: PARTY, gstin: GSTIN, state: STATE, add1: ADD1, add2: ADD2, pm_phno: '' }));
  bill.ofBank = true;
}

/** Removes the bank when the card payment is cancelled, and also the bill's party if that was the bank's account. */
export function dropBank(bill: Bill): void {
  bill.rm1 = bill.bankname = '';
  if (bill.ofBank) applyNobody(bill);
}
