import { queueOwner } from '../session/queues';
import { PartyRow } from '../session/rows';
import type { PosDepartmentRow } from '../session/rows/pos';
import { newKey } from '../session/save-key';
import { UserService } from '../session/user/user.service';
import type { Bill } from './bill';
import type { Masters } from './masters';
import type { Opener } from './opener';

interface Kept {
  /** By which a copy is known. Former versions kept none. */
  key?: string;
  /** Its list comes later than the next scan. Former versions kept its code alone. */
  department: PosDepartmentRow | string;
  /** The party of the open visit: the next one must not get its lines. */
  visited?: string | null;
  bill: Bill['fields'];
}

/** The kept bills that came back last, in whichever tab. */
const returned = 'kot_returned';

/** A duplicated tab has the other one's bill as well. The first that asks gets it, or it would be booked twice. */
function isCopy({ key }: Kept): boolean {
  if (!key) return false;
  const keys = localStorage.getItem(returned)?.split(' ') ?? [];
  localStorage.setItem(returned, [key, ...keys].slice(0, 100).join(' '));
  return keys.includes(key);
}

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
    const { department } = masters;
    const kept: Kept = { key: newKey(), department, visited: visited?.PARTY, bill: bill.fields };
    sessionStorage.setItem(place, JSON.stringify(kept));
  }

  forget(): void {
    sessionStorage.removeItem(this.place);
  }

  private take(): Kept | null {
    const kept = JSON.parse(sessionStorage.getItem(this.place) ?? 'null') as Kept | null;
    this.forget();
    return kept;
  }

  /** The bill stands here still. Tells whether a duplicated tab goes on with it: then this one must not book it, too. */
  wasTaken(): boolean {
    const kept = this.take();
    return !!kept && isCopy(kept);
  }

  resume(visited?: PartyRow): void {
    const kept = this.take();
    if (!kept || isCopy(kept) || (visited && kept.visited && visited.PARTY !== kept.visited)) return;
    this.bill.resume(kept.bill);
    const { department } = kept;
    this.masters.resume(typeof department === 'string' ? { CODE: department } : department);
  }
}
