import { inject, Injectable } from '@angular/core';
import { today } from '../../platform/today';
import { presetAction } from '../../session/company-settings';
import { OfflineService } from '../../session/offline/offline.service';
import { GentblRow, VisitRow } from '../../session/rows';
import { AppStorage } from '../../session/storage';
import { UserService } from '../../session/user/user.service';
import { answerOf, answerToSave } from '../../shared/request/answer';
import { isSameParty } from '../../shared/attendance/base-party';
import { ReceiptBook } from '../../shared/payment/payment';
import { readVisibility } from '../../shared/visit/visibility';
import { CheckinEntry } from './checkin-entry';

/** What the company's settings say about the check-in: choices, default values, visible fields and mandatory proofs. */
@Injectable()
export class CheckinLists {
  private readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);
  private readonly offservice = inject(OfflineService);

  productList: GentblRow[] = [];
  followList: GentblRow[] = [];
  paymentList: GentblRow[] = [];
  currentcalltype: GentblRow[] = [];
  travel_rate_list: GentblRow[] = [];
  user_receipt_no: ReceiptBook[] = [];
  private hasReceipts = false;
  /** The Telegram chats that are told of a check-in. */
  telegram_usr: GentblRow[] = [];
  todaystation_list: VisitRow[] = [];

  visible = { vis_calltype: 'N', vis_followdt: 'N', vis_followaction: 'N', vis_remarks: 'N' };
  visit_image_mandatory = 'N';
  visit_remark_mandatory = 'N';
  remark_disable = 'N';
  disable_followdt = 'N';
  /** The allowed distance in metres for all parties; if it is empty, each party has its own. */
  allowed_mtr_default = '';
  required_meter_range = 'N';
  required_meter_range_attendance = 'N';

  private get live(): boolean {
    return this.user.live_offline === 'LIVE';
  }

  load(): void {
    this.listCall();
    void readVisibility(this.user, 'N').then(visible => (this.visible = visible));
    void this.storage.get<VisitRow[]>('todaystation').then(rows => (this.todaystation_list = rows ?? []));
    if (this.live) {
      void this.getReceipts();
      void this.getRecipients();
    } else void this.getStoredRecipients();
  }

  private listCall(): void {
    const of = (type: string): GentblRow[] => this.user.filter_gentbl(type);
    const first = (type: string): GentblRow => of(type)[0] ?? {};
    this.productList = of('PRODUCT');
    this.followList = of('FOLLOWUP ACTION');
    this.paymentList = of('PAYMENT');
    this.currentcalltype = of('CURRENT CALL TYPE');
    this.travel_rate_list = of('TRAVEL RATE');
    this.visit_image_mandatory = first('VISIT IMAGE MANDATORY').NAME ?? 'N';
    this.remark_disable = first('DISABLE REMARK').NAME === 'Y' ? 'Y' : 'N';
    // A mandatory remark shows its field, unless the company has set the field's visibility itself or disabled it.
    const isDecided = of('CHECKIN VISIBLE ONOFF').some(({ NAME }) => NAME === 'REMARKS') || this.remark_disable === 'Y';
    this.visit_remark_mandatory = isDecided ? 'N' : (first('VISIT REMARK MANDATORY').NAME ?? 'N');
    this.disable_followdt = this.locksFollowup() ? 'Y' : 'N';
    const { NAME, PRODISC, PRODCONS } = first('ALLOWED METER CHECK');
    this.allowed_mtr_default = NAME ?? '';
    this.required_meter_range = PRODISC ?? 'N';
    this.required_meter_range_attendance = PRODCONS ?? 'N';
  }

  private locksFollowup = (): boolean =>
    this.user.filter_gentbl('CHECKIN DISABLE').some(({ NAME, YREGISTER }) => NAME === 'FOLLOWDT' && YREGISTER === 'Y');

  /** Whether the company has follow-ups for parties of this territory. */
  hasFollowups = (territory: string): boolean =>
    this.user
      .filter_gentbl('WEBDEALER CTG')
      .some(({ NAME, YREGISTER }) => YREGISTER === 'Y' && isSameParty(NAME, territory));

  /** The company's default values for a new visit. */
  presets(): Partial<CheckinEntry> {
    const action = this.user.shwfollowdt === 'Y' && presetAction(this.followList);
    const calltype = this.currentcalltype.findLast(({ COPYREG }) => COPYREG === 'Y')?.NAME;
    return {
      ...(action && { action }),
      ...(calltype && { calltype }),
      ...(this.disable_followdt === 'Y' && { followdt: today() }),
    };
  }

  /** Loads the receipt books. Each saved receipt changes a book's next number, so they are loaded again after it. */
  getReceipts = async (): Promise<void> => {
    if (this.usesReceipts) await this.askReceipts(answerOf, this.getReceipts);
  };

  /** Makes sure that the receipt books are loaded: a payment saved without them would never get its receipt. */
  async knowsReceipts(save: () => unknown): Promise<boolean> {
    if (this.hasReceipts || !this.usesReceipts) return true;
    await this.askReceipts(answerToSave, save);
    return this.hasReceipts;
  }

  private get usesReceipts(): boolean {
    return this.live && this.user.shwpymt === 'Y';
  }

  private async askReceipts(ask: typeof answerOf, again: () => unknown): Promise<void> {
    const answer = await ask(this.user, this.user.getgentbltype('USER RECEIPT NO', 'Y', this.user.varUsr), again);
    if (!answer) return;
    this.hasReceipts = true;
    this.user_receipt_no = (answer['USER RECEIPT NO'] as ReceiptBook[] | undefined) ?? [];
  }

  private getRecipients = async (): Promise<void> => {
    const answer = await answerOf(this.user, this.user.gettelegram('TELEGRAM CHATID'), this.getRecipients);
    this.telegram_usr = answer?.['TELEGRAM_USR'] ?? [];
  };

  private async getStoredRecipients(): Promise<void> {
    const rows = await this.offservice.getGentbl('CHECKIN TELEGRAM');
    this.telegram_usr = rows.filter(({ ERROR }) => !ERROR);
  }

  /** A device that was never synchronised knows no chats. The user is told after an offline save. */
  async tellMissingChats(): Promise<void> {
    if ((await this.storage.get<unknown[]>('GENTBL'))?.length) return;
    this.user.showtoast('Telegram Chat ids not Found.');
    this.user.showtoast('Telegram Users not Found.');
  }
}
