import { queueOwner } from '../session/queues';
import { PartyRow } from '../session/rows';
import type { PosDepartmentRow } from '../session/rows/pos';
import { UserService } from '../session/user/user.service';
import type { Bill } from './bill';
import type { Masters } from './masters';
import type { Opener } from './opener';

interface Kept {
  /** Its list comes later than the next scan. Former versions kept its code alone. */
  department: PosDepartmentRow | string;
  chosen?: boolean;
  /** The party of the open visit: the next one must not get its lines. */
  visited?: string | null;
  bill: Bill['fields'];
}

/** The keys of the bills that were saved last, in whichever tab. */
const savedBills = 'kot_saved';
const savedKeys = (): string[] => localStorage.getItem(savedBills)?.split(' ') ?? [];

/** A duplicated tab has the same bill open. Whichever saves it ends it in both. */
export const noteSaved = ({ SAVE_KEY }: Bill): void =>
  localStorage.setItem(savedBills, [SAVE_KEY, ...savedKeys()].slice(0, 100).join(' '));

export const isNoted = ({ SAVE_KEY = '' }: Bill['fields']): boolean => savedKeys().includes(SAVE_KEY);

/**
 * Keeps the open bill while nobody sees it: a look at another page, a reload, or a phone that closes the app behind
 * another one must not lose it. It comes back with its own number, so a bill whose answer was lost on the way isn't
 * booked twice.
 */
export class KeptBill {
  constructor(
    private readonly bill: Bill,
    private readonly masters: Masters,
    private readonly user: UserService,
    private readonly opener: Opener,
  ) {}

  /**
   * Who takes over the counter leaves the last cashier's bill alone. The counter's bill is none for the party of a beat
   * visit, and the other way round.
   */
  private get place(): string {
    const { varCusr, varUsr } = this.user;
    return `kot_bill ${queueOwner(varCusr, varUsr)} ${this.opener.context}`;
  }

  keep(visited?: PartyRow): void {
    const { bill, masters, place } = this;
    // After an order from a beat the page is the counter's again, and so would be the bill that it forgets.
    if (!bill.noofitems) return;
    // After a logout there is nobody to keep it for.
    if (bill.saved || !this.user.varUsr) return this.forget();
    const { department, chosen } = masters;
    const kept: Kept = { department, chosen, visited: visited?.PARTY, bill: bill.fields };
    sessionStorage.setItem(place, JSON.stringify(kept));
  }

  forget(): void {
    sessionStorage.removeItem(this.place);
  }

  resume(visited?: PartyRow): void {
    const kept = JSON.parse(sessionStorage.getItem(this.place) ?? 'null') as Kept | null;
    // A tab that loads behind another one may be closed before anybody sees it.
    if (!document.hidden) this.forget();
    if (!kept || isNoted(kept.bill) || (visited && kept.visited && visited.PARTY !== kept.visited)) return;
    this.bill.resume(kept.bill);
    const { department, chosen = true } = kept;
    this.masters.resume(typeof department === 'string' ? { CODE: department } : department, chosen);
  }
}
