import { queueOwner } from '../session/queues';
import { UserService } from '../session/user/user.service';

/** The fields that the page that opens the counter sets: the kind of bill, and for an order the row of its beat. */
const names = ['k_calledfrom', 'calledfrom', 'partynm', 'beat_sno'] as const;
type HandOver = Pick<UserService, (typeof names)[number] | 'TYPE' | 'sale_purchase'>;

/** The kind of bill for each form that a company may use (`app_form`). */
const forms: Record<string, Partial<HandOver>> = {
  PKG: { TYPE: 'PKG', k_calledfrom: '' },
  KOT: { TYPE: '', k_calledfrom: 'RESTAURANTS' },
  POS: { TYPE: '', k_calledfrom: '' },
  RETAILPOS: { TYPE: '', k_calledfrom: 'RETAILPOS' },
};

/**
 * Keeps these fields while the cashier looks at other pages. They are stored in the counter's own entry of the browser
 * history: Back and a reload find them there, but a counter that is opened anew doesn't.
 */
export class Opener {
  private held?: HandOver;

  constructor(private readonly user: UserService) {
    this.held = this.left();
  }

  private get owner(): string {
    return queueOwner(this.user.varCusr, this.user.varUsr);
  }
  /** What the open bill belongs to: the counter, or a row of a beat. */
  get context(): string {
    return names.map(name => this.held?.[name]).join();
  }

  private left(): HandOver | undefined {
    const { counter } = (history.state ?? {}) as { counter?: { owner: string; held: HandOver } };
    return counter?.owner === this.owner ? counter.held : undefined;
  }

  enter(): void {
    // Analysis pages use the same field, and may have left their own name in it.
    if (this.user.calledfrom !== 'BEATVISIT') this.user.calledfrom = '';
    // This field is empty if the user comes back to the counter, because `leave` has cleared it. The forms PKG and POS
    // also open a new counter without it, but then nothing is held yet.
    if (!this.user.k_calledfrom) Object.assign(this.user, this.held);
    this.hold();
  }

  private hold(): void {
    const { k_calledfrom, calledfrom, partynm, beat_sno, TYPE, sale_purchase } = this.user;
    this.held = { k_calledfrom, calledfrom, partynm, beat_sno, TYPE, sale_purchase };
    history.replaceState({ ...history.state, counter: { owner: this.owner, held: this.held } }, '');
  }

  /** Clears the fields, because other pages read them, too. */
  leave(): void {
    for (const name of names) this.user[name] = '';
  }

  /** Prepares the next bill, which is of the company's usual kind, even after an order from a beat. */
  forget(): void {
    const { user, held } = this;
    Object.assign(user, held, { calledfrom: '', partynm: '', beat_sno: '' }, forms[user.app_form]);
    this.hold();
  }
}
