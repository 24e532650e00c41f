import { queueOwner } from '../session/queues';
import { PartyRow } from '../session/rows';
import type { PosDepartmentRow } from '../session/rows/pos';
import { UserService } from '../session/user/user.service';
import type { Bill } from './bill';
import type { Masters } from './masters';
import type { Opener } from './opener';

interface Kept {
  /** The whole row, because scanning may begin before the list arrives. Older releases stored only its code. */
  department: PosDepartmentRow | string;
  /** The party of the open visit. The lines must not get onto the bill of the next party. */
  visited?: string | null;
  bill: Bill['fields'];
}

/** The `SAVE_KEY`s of the last saved bills. They are in the local storage, which all tabs share. */
const savedBills = 'kot_saved';
const savedKeys = (): string[] => localStorage.getItem(savedBills)?.split(' ') ?? [];

/** Remembers that the bill is saved. A duplicated tab has the same bill open, and must not save it again. */
export const noteSaved = ({ SAVE_KEY }: Bill): void =>
  localStorage.setItem(savedBills, [SAVE_KEY, ...savedKeys()].slice(0, 100).join(' '));

export const isNoted = ({ SAVE_KEY = '' }: Bill['fields']): boolean => savedKeys().includes(SAVE_KEY);

/**
 * Stores the open bill while it isn't visible: while the user looks at another page, during a reload, or while another
 * app is in front, when a phone may close this one. The bill keeps its `SAVE_KEY`, so that the server doesn't book it
 * twice if its response was lost.
 */
export class KeptBill {
  constructor(
    private readonly bill: Bill,
    private readonly masters: Masters,
    private readonly user: UserService,
    private readonly opener: Opener,
  ) {}

  /**
   * The storage key. It contains the user, so that the next cashier doesn't get this bill, and the context, so that the
   * counter's own bill and an order from a beat visit are kept apart.
   */
  private get place(): string {
    const { varCusr, varUsr } = this.user;
    return `kot_bill ${queueOwner(varCusr, varUsr)} ${this.opener.context}`;
  }

  keep(visited?: PartyRow): void {
    const { bill, masters, place } = this;
    // An empty bill must not remove the stored one. After an order from a beat, `place` is the counter's again, where
    // its own bill still waits.
    if (!bill.noofitems) return;
    // A saved bill is finished, and after a logout there is no user to keep it for.
    if (bill.saved || !this.user.varUsr) return this.forget();
    const { department } = masters;
    const kept: Kept = { department, visited: visited?.PARTY, bill: bill.fields };
    sessionStorage.setItem(place, JSON.stringify(kept));
  }

  forget(): void {
    sessionStorage.removeItem(this.place);
  }

  resume(visited?: PartyRow): void {
    const kept = JSON.parse(sessionStorage.getItem(this.place) ?? 'null') as Kept | null;
    // A tab that loads in the background keeps the stored bill, because it may be closed before anybody sees it.
    if (!document.hidden) this.forget();
    if (!kept || isNoted(kept.bill) || (visited && kept.visited && visited.PARTY !== kept.visited)) return;
    this.bill.resume(kept.bill);
    const { department } = kept;
    this.masters.resume(typeof department === 'string' ? { CODE: department } : department);
  }
}
