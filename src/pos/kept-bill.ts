import { UserService } from '../session/user/user.service';
import type { Bill } from './bill';
import type { Masters } from './masters';

const place = 'kot_bill';

interface Kept {
  owner: string;
  department: string;
  bill: Bill['fields'];
}

/**
 * Keeps the open bill while nobody sees it: a reload, or a phone that closes the app behind another one, must not lose
 * it. It comes back with its own number, so a bill whose answer was lost on the way isn't booked twice.
 */
export class KeptBill {
  constructor(
    private readonly bill: Bill,
    private readonly masters: Masters,
    private readonly user: UserService,
  ) {}

  private get owner(): string {
    return `${this.user.varCusr}/${this.user.varUsr}`;
  }

  keep(): void {
    const { bill, masters, owner } = this;
    if (document.visibilityState === 'visible' || !bill.noofitems || bill.saved) return this.forget();
    const kept: Kept = { owner, department: masters.selectedcode, bill: bill.fields };
    sessionStorage.setItem(place, JSON.stringify(kept));
  }

  forget(): void {
    sessionStorage.removeItem(place);
  }

  resume(): void {
    const kept = JSON.parse(sessionStorage.getItem(place) ?? 'null') as Kept | null;
    this.forget();
    // Whoever opens the counter anew, perhaps for another party, begins another bill.
    if (kept?.owner !== this.owner || this.user.k_calledfrom || this.user.calledfrom) return;
    this.bill.resume(kept.bill);
    this.masters.resume(kept.department);
  }
}
