import { queueOwner } from '../session/queues';
import { UserService } from '../session/user/user.service';

/** What the page that opens the counter hands over: the kind of bill, and the beat row of an order. */
const names = ['k_calledfrom', 'calledfrom', 'partynm', 'beat_sno'] as const;
type HandOver = Pick<UserService, (typeof names)[number] | 'TYPE' | 'sale_purchase'>;

const place = 'kot_opener';

/** Keeps the hand-over while the cashier looks at other pages, and through a reload. */
export class Opener {
  private held?: HandOver;

  constructor(private readonly user: UserService) {}

  private get owner(): string {
    return queueOwner(this.user.varCusr, this.user.varUsr);
  }
  /** What the open bill is for: the counter, or a row of a beat. */
  get context(): string {
    return names.map(name => this.held?.[name]).join();
  }

  /** Nobody has opened the counter since the app started: the same window may have held it before. */
  private stored(): HandOver | undefined {
    const { TYPE, app_form } = this.user;
    if (TYPE !== 'PKG' || app_form === 'PKG') return undefined;
    const { owner, ...held } = JSON.parse(sessionStorage.getItem(place) ?? '{}') as HandOver & { owner?: string };
    return owner === this.owner ? held : undefined;
  }

  enter(): void {
    const { user } = this;
    const none = names.every(name => !user[name]);
    if (none) Object.assign(user, this.held ?? this.stored());
    const { k_calledfrom, calledfrom, partynm, beat_sno, TYPE, sale_purchase } = user;
    this.held = { k_calledfrom, calledfrom, partynm, beat_sno, TYPE, sale_purchase };
    sessionStorage.setItem(place, JSON.stringify({ ...this.held, owner: this.owner }));
  }

  /** Other pages read the same fields. */
  leave(): void {
    for (const name of names) this.user[name] = '';
  }

  /** The next bill is of the company's own kind, whoever opened the counter for this one. */
  forget(): void {
    const forms: Record<string, Partial<HandOver>> = {
      PKG: { TYPE: 'PKG' },
      KOT: { TYPE: '', k_calledfrom: 'RESTAURANTS' },
      POS: { TYPE: '', k_calledfrom: '' },
      RETAILPOS: { TYPE: '', k_calledfrom: 'RETAILPOS' },
    };
    this.held = undefined;
    sessionStorage.removeItem(place);
    Object.assign(this.user, { calledfrom: '', partynm: '', beat_sno: '' }, forms[this.user.app_form]);
  }
}
