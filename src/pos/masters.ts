import { DestroyRef, inject, Injectable } from '@angular/core';
import { from, map, Observable } from 'rxjs';
import { foldText, wantedText } from '../platform/rows';
import { PosBill, PosQueueEntry } from '../session/offline/entries';
import { charged } from '../session/offline/newer-here';
import { StatusReply } from '../session/rows';
import type { BankRow, CashCardRow, PosCategoryRow } from '../session/rows/pos';
import type { PosDepartmentRow, PosDepartments, PosSettings, PrinterRow } from '../session/rows/pos';
import { UserService } from '../session/user/user.service';
import { answerOf } from '../shared/request/answer';
import { Bill } from './bill';
import { Amount, discountWithin } from './bill-math';

type Categories = PosCategoryRow[] | StatusReply;

/** The lists and settings of the counter. New bills use those that are loaded, until newer ones arrive. */
@Injectable()
export class Masters {
  private readonly user = inject(UserService);
  private readonly bill = inject(Bill);
  /** Counts how often the lists were requested. Responses to older requests are ignored. */
  private turn = 0;

  // Categories: all of them, and those that match the search
  master1: PosCategoryRow[] = [];
  master: PosCategoryRow[] = [];

  // Settings
  disc_limit: Amount = 0;
  veg_flg = 'N';
  retail_pos_qnty = 'Y';
  packing_dinetake = 'Y';
  dx_membertype = 'N';
  disable_quantity = 'N';
  printerlist: PrinterRow[] = [];
  cashcard_list: CashCardRow[] = [];
  /** The chats that are told about each bill. */
  telegram_list: { PRODISC?: string | null }[] = [];

  /** The bills in the queue. The server doesn't know yet what they sold, and what they charged to cash cards. */
  waiting: PosBill[] = [];

  // Departments, and what else their response contains
  private asking = 0;
  dept_code?: PosDepartmentRow[];
  bank_list: BankRow[] = [];
  stockchk = '';
  stockval = '';
  discount_pwd = '';
  cust_chk = '';

  // The bill's department; "" if there is none
  selectedcode = '';
  chk3 = '';
  add_rate = '';
  mxdt = '';
  pos_payment: 'Y' | 'N' = 'N';

  private answer: PosDepartments[] = [];
  /** Whether the cashier or a restored bill has set the department. Then a later response doesn't change it. */
  private chosen = false;
  /** The restored bill's department, with its own prices: some counters bill to one at the prices of another. */
  private restored?: PosDepartmentRow;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.turn++);
  }

  /** Requests all lists again. Responses to earlier requests are ignored from now on. */
  ionLoad(): void {
    this.turn++;
    void this.loadCategories();
    void this.loadSettings();
    void this.loadDepartments();
  }

  get loadingdepart(): boolean {
    return this.asking > 0;
  }

  private get live(): boolean {
    return this.user.live_offline === 'LIVE';
  }

  private readonly loadCategories = async (): Promise<void> => {
    const request = this.live ? this.user.k_posmaster<Categories>() : this.stored<Categories>('CTGLIST', []);
    await this.take(request, answer => this.takeCategories(answer), this.loadCategories, 'Unable to get master data');
  };

  readonly loadSettings = async (): Promise<void> => {
    const request = this.live ? this.user.k_pos_param<PosSettings>() : from(this.storedSettings());
    await this.take(request, answer => this.assign_gentbl(answer), this.loadSettings);
  };

  private async storedSettings(): Promise<PosSettings> {
    const { storage } = this.user;
    const queue = (await storage.get<PosQueueEntry[]>('vts_kotretail')) ?? [];
    // If the app was closed during a save, the open bill is in the queue, too. Its own sales must not count against it.
    const isOther = ({ SNO_LOCAL }: PosBill): boolean => !SNO_LOCAL || SNO_LOCAL !== this.bill.SNO_LOCAL;
    this.waiting = queue.flatMap(({ data }) => data ?? []).filter(isOther);
    return charged((await storage.get<PosSettings>('POSGENTBLLIST')) ?? {}, this.waiting);
  }

  private readonly loadDepartments = async (): Promise<void> => {
    const take = (answer: PosDepartments[]): void => this.depart_det(answer);
    this.asking++;
    await this.take(this.departments(), take, this.loadDepartments, 'Unable to get department list');
    this.asking--;
  };

  /** Requests the departments again when the user opens their list and they haven't arrived. */
  openDepartments(): void {
    if (!this.dept_code && !this.loadingdepart) void this.loadDepartments();
  }

  private departments(): Observable<PosDepartments[]> {
    const kotyn = this.bill.restaurant ? 'Y' : 'N';
    if (this.user.substorechk === 'Y') return this.user.k_departpossubstr('KOT', kotyn);
    return this.live ? this.user.k_departpos(this.user.sale_purchase, kotyn) : this.stored('DEPARTLIST', []);
  }

  private stored = <T>(key: string, none: T): Observable<T> =>
    from(this.user.storage.get<T>(key).then(value => value ?? none));

  private async take<T>(request: Observable<T>, keep: (answer: T) => void, again: () => unknown, failed = '') {
    const { turn } = this;
    // The wrapper distinguishes an empty response from a failed request.
    const arrived = await answerOf(this.user, request.pipe(map(answer => ({ answer }))), again);
    if (turn !== this.turn) return;
    if (arrived) keep(arrived.answer);
    else this.user.showtoast(failed);
  }

  private takeCategories(answer: Categories): void {
    if (Array.isArray(answer)) this.master = this.master1 = answer;
    else if (/^(error|notice)$/i.test(answer?.STATUS ?? '')) this.user.showtoast(answer.MESSAGE ?? '');
  }

  assign_gentbl(answer: PosSettings | null): void {
    if (answer?.STATUS === 'success') this.takeSettings(answer);
    const [quantity] = this.user.filter_gentbl('QUANTITY DISABLE SALE ORDER');
    if (quantity) this.disable_quantity = quantity.NAME ?? 'N';
  }

  /** A setting that the response lacks keeps its value. A setting without rows gets its default, if it has one. */
  private takeSettings(answer: PosSettings): void {
    const named = (
      type: 'SELECT VEGGIES' | 'RETAIL POS QUANTITY' | 'PACKING' | 'MEMBER TYPE',
      held: string,
      none = held,
    ) => (answer[type] ? (answer[type][0]?.NAME ?? none) : held);
    if (answer['DISCOUNT LIMIT']) this.disc_limit = discountWithin(answer['DISCOUNT LIMIT'][0]?.PERCENT ?? 100, 100);
    this.veg_flg = named('SELECT VEGGIES', this.veg_flg);
    this.retail_pos_qnty = named('RETAIL POS QUANTITY', this.retail_pos_qnty);
    this.packing_dinetake = named('PACKING', this.packing_dinetake, 'Y');
    this.dx_membertype = named('MEMBER TYPE', this.dx_membertype, 'N');
    this.printerlist = answer.PRINTER ?? this.printerlist;
    this.telegram_list = answer['TELEGRAM_CHATID'] ?? this.telegram_list;
    if (this.user.cashcardyn === 'Y' && answer.CASHCARD_LIST?.length) this.cashcard_list = answer.CASHCARD_LIST;
  }

  depart_det(answer: PosDepartments[]): void {
    const row = answer?.[0] as PosDepartments | undefined;
    if (row?.errocr === 'Error Occurred') this.user.showtoast(row.message ?? '');
    if (!row || row.errocr === 'Error Occurred') return;
    this.answer = answer;
    this.dept_code = row.DEPART ?? [];
    this.bank_list = row.BANK_LIST ?? [];
    if (row.STOCKCHK !== undefined) [this.stockchk, this.stockval] = [row.STOCKCHK, row.VAL ?? ''];
    this.discount_pwd = row.POS_DISCPWD?.[0]?.NAME ?? '';
    this.cust_chk = row.POS_CUST_CHK?.[0]?.NAME ?? '';
    // An open bill stays in its department, at its prices, even if another one comes first now.
    if (!this.chosen && this.selectedcode && this.bill.noofitems) this.resume(this.department);
    const held = this.chosen && this.dept_code?.find(({ CODE }) => CODE === this.selectedcode);
    // The latest bill date isn't the bill's own: others may have saved bills, or the office corrected a wrong date.
    if (held) this.applyDepartment({ ...held, ...this.restored, MXDT: held.MXDT });
    else this.takeFirst();
  }

  private takeFirst(): void {
    const [first, second] = this.dept_code ?? [];
    if (!first) return;
    // If the bill's department no longer exists, later responses must not bring it back.
    this.chosen = false;
    this.applyDepartment(first);
    if (this.bill.packing) this.bill.appname = this.bill.home_del = first.DEPTT ?? '';
    if (this.user.notrestisurcpt === 'RECEIPT' && second) this.selectedcode = second.CODE ?? '';
    else if (this.user.notrestisurcpt !== 'ISSUE' && ['DIRECT ISSUES', 'RECEIPT'].includes(first.PICK ?? '')) {
      this.labelStock(first);
    }
  }

  private applyDepartment({ CODE, CHK3, FLD3, MXDT, PYMT }: PosDepartmentRow): void {
    this.selectedcode = CODE ?? '';
    this.chk3 = CHK3 ?? '';
    this.add_rate = FLD3 ?? '';
    this.mxdt = MXDT ?? '';
    this.pos_payment = PYMT === 'Y' ? 'Y' : 'N';
  }

  /** Called when the cashier chooses a department. */
  slt_dept(row: PosDepartmentRow): void {
    this.bill.close_pop = undefined;
    this.applyDepartment(row);
    this.labelStock(row);
    this.chosen = true;
    this.restored = undefined;
  }

  /** The fields of the bill's department that decide about prices, payment and date. */
  get department(): PosDepartmentRow {
    const { selectedcode: CODE, chk3: CHK3, add_rate: FLD3, mxdt: MXDT, pos_payment: PYMT } = this;
    return { CODE, CHK3, FLD3, MXDT, PYMT };
  }

  /** Restores the department of an open bill, even if another one is the first in the response. */
  resume(department: PosDepartmentRow): void {
    this.applyDepartment(department);
    this.chosen = true;
    this.restored = department;
  }

  /** Sets the label in `home_del`. Departments that issue or receive stock without a sale have labels of their own. */
  private labelStock({ CODE, PICK }: PosDepartmentRow): void {
    const substore = this.user.substorechk === 'Y';
    if (substore ? PICK === 'DIRECT ISSUES' : CODE === 'ISS') this.bill.home_del = 'CONSUMPTION';
    else if (substore ? PICK === 'RECEIPT' : CODE === 'RCP') this.bill.home_del = 'PURCHASE';
    else this.bill.takeLabel();
  }

  /** Resets the department and the categories for a new bill from the loaded lists, until newer ones arrive. */
  again(): void {
    this.chosen = false;
    this.depart_det(this.answer);
    this.cancel_ctg();
  }

  search_ctg(text: string): void {
    const wanted = wantedText(text);
    this.master = this.master1.filter(({ CTG }) => foldText(CTG).includes(wanted));
  }

  cancel_ctg(): void {
    this.master = this.master1;
  }

  /** Whether the discount fields are unlocked. Their password arrives with the departments. */
  get mayDiscount(): boolean {
    return !!this.dept_code && this.bill.disc_pass.toUpperCase() === this.discount_pwd.toUpperCase();
  }
}
