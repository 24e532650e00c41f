import { queueOwner } from '../session/queues';
import { UserService } from '../session/user/user.service';

/** What the page that opens the counter hands over: the kind of bill, and the beat row of an order. */
const names = ['k_calledfrom', 'calledfrom', 'partynm', 'beat_sno'] as const;
type HandOver = Pick<UserService, (typeof names)[number] | 'TYPE' | 'sale_purchase'>;

/** The company's forms, each with its kind of bill. */
const forms: Record<string, Partial<HandOver>> = {
  PKG: { TYPE: 'PKG', k_calledfrom: '' },
  KOT: { TYPE: '', k_calledfrom: 'RESTAURANTS' },
  POS: { TYPE: '', k_calledfrom: '' },
  RETAILPOS: { TYPE: '', k_calledfrom: 'RETAILPOS' },
};

/**
 * Keeps the hand-over while the cashier looks at other pages. It stands in the counter's own entry of the browser's
 * history: a way back and a reload find it there, a new opening doesn't.
 */
export class Opener {
  private held?: HandOver;

  constructor(private readonly user: UserService) {
    this.held = this.left();
  }

  private get owner(): string {
    return queueOwner(this.user.varCusr, this.user.varUsr);
  }
  /** What the open bill is for: the counter, or a row of a beat. */
  get context(): string {
    return names.map(name => this.held?.[name]).join();
  }

  private left(): HandOver | undefined {
    const { counter } = (history.state ?? {}) as { counter?: { owner: string; held: HandOver } };
    return counter?.owner === this.owner ? counter.held : undefined;
  }

  enter(): void {
    // An analysis leaves its own name there.
    if (this.user.calledfrom !== 'BEATVISIT') this.user.calledfrom = '';
    // Nobody has opened the counter anew.
    if (!this.user.k_calledfrom) Object.assign(this.user, this.held);
    this.hold();
  }

  private hold(): void {
    const { k_calledfrom, calledfrom, partynm, beat_sno, TYPE, sale_purchase } = this.user;
    this.held = { k_calledfrom, calledfrom, partynm, beat_sno, TYPE, sale_purchase };
    history.replaceState({ ...history.state, counter: { owner: this.owner, held: this.held } }, '');
  }

  /** Other pages read the same fields. */
  leave(): void {
    for (const name of names) this.user[name] = '';
  }

  /** The next bill is of the company's own kind, whoever opened the counter for this one. */
  forget(): void {
    const { user, held } = this;
    Object.assign(user, held, { calledfrom: '', partynm: '', beat_sno: '' }, forms[user.app_form]);
    this.hold();
  }
}
