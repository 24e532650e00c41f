import { Component, ElementRef, inject, OnDestroy, OnInit, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { ViewDidEnter, ViewDidLeave } from '@ionic/angular';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonPopover } from '@ionic/angular/ion-popover';
import { firstValueFrom } from 'rxjs';
import { money } from '../../platform/money';
import { Scanner } from '../../platform/scanner';
import { toInitialCap, writesLetter } from '../../platform/text';
import { ItemMaster } from '../../session/item-master';
import { OfflineService } from '../../session/offline/offline.service';
import { PartyMaster } from '../../session/party-master';
import { PartyRow } from '../../session/rows';
import { Session } from '../../session/session.service';
import { emptiesForm } from '../../session/user/question';
import { UserService } from '../../session/user/user.service';
import { BottomBarComponent } from '../../shared/bottom-bar/bottom-bar.component';
import { IconComponent } from '../../shared/controls/icon.component';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { CurrentParty, openParties } from '../../shared/party/current-party';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';
import { Pickers } from '../../shared/picker/pickers.service';
import { TotalComponent } from '../../shared/table/total.component';
import { Batches } from '../batches';
import { Bill } from '../bill';
import { applyParty, applyUnknown, partyFields, pickedFields } from '../bill-party';
import { isNoted, KeptBill } from '../kept-bill';
import { Lines } from '../lines';
import { Masters } from '../masters';
import { Opener } from '../opener';
import { Payment } from '../payment';
import { Picking } from '../picking';
import { Printing } from '../printing';
import { SaveBill } from '../save-bill';
import { StockCheck } from '../stock';
import { BillLinesComponent } from './bill-lines/bill-lines.component';
import { CategoriesComponent } from './categories/categories.component';
import { FastSearchComponent, notBilled } from './fast-search/fast-search.component';
import { LineSheetComponent } from './line-sheet/line-sheet.component';
import { PaymentComponent } from './payment/payment.component';

/**
 * The milliseconds after Back in which a second tap is ignored. After a double tap, the first one closes a panel, and
 * the second one would leave the bill.
 */
const doubleTap = 400;

/** The page of the counter: the cashier picks products, takes the payment, and saves the bill. */
@Component({
  selector: 'app-kot',
  templateUrl: './kot.page.html',
  styleUrl: './kot.page.scss',
  imports: [
    BillLinesComponent,
    BottomBarComponent,
    CategoriesComponent,
    FastSearchComponent,
    IconButtonComponent,
    IconComponent,
    IonContent,
    IonFooter,
    IonHeader,
    IonPopover,
    LineSheetComponent,
    NetworkBannerComponent,
    PaymentComponent,
    TotalComponent,
  ],
  providers: [Batches, Bill, CurrentParty, Lines, Masters, Payment, Picking, Printing, SaveBill, StockCheck],
  host: {
    '(document:keyup)': 'onKey($event)',
    '(document:visibilitychange)': 'onHidden()',
  },
})
export class KotPage implements OnInit, OnDestroy, ViewDidEnter, ViewDidLeave {
  protected readonly user = inject(UserService);
  protected readonly bill = inject(Bill);
  protected readonly lines = inject(Lines);
  protected readonly masters = inject(Masters);
  protected readonly payment = inject(Payment);
  protected readonly picking = inject(Picking);
  private readonly batches = inject(Batches);
  private readonly stock = inject(StockCheck);
  private readonly saving = inject(SaveBill);
  private readonly items = inject(ItemMaster);
  private readonly parties = inject(PartyMaster);
  private readonly pickers = inject(Pickers);
  private readonly session = inject(Session);
  private readonly current = inject(CurrentParty);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly opener = new Opener(this.user);
  private readonly kept = new KeptBill(this.bill, this.masters, this.user, this.opener);

  protected readonly title = toInitialCap;
  protected readonly money = money;
  protected readonly kinds = ['CREDIT', 'CASH'] as const;
  /** 1 shows the lines as cards, 2 as a table. */
  protected grid_no = 1;
  protected show_info_div = false;
  private shown = false;
  private closedByBack = -doubleTap;
  private readonly scanner = new Scanner();
  /** The codes that were scanned while a bill was being saved. They belong to the next customer. */
  private readonly early: string[] = [];
  private readonly search = viewChild(FastSearchComponent);

  constructor() {
    const { uploaded } = inject(OfflineService);
    uploaded.pipe(takeUntilDestroyed()).subscribe(queue => {
      if (queue !== 'vts_kotretail' || !this.shown || this.user.live_offline === 'LIVE') return;
      // The uploaded bills have left the queue, and their sales are now in the stored lists.
      void this.masters.loadSettings();
      void this.readItems();
    });
  }

  // Entering and leaving the page

  ngOnInit(): void {
    if (this.user.sale_order_type === 'ORDER') this.grid_no = 2;
    this.bill.takeDefaults();
    document.addEventListener('keydown', this.onScan, true);
  }

  ngOnDestroy(): void {
    document.removeEventListener('keydown', this.onScan, true);
    this.dropEarly();
    this.kept.keep(this.visited);
  }

  protected onHidden(): void {
    if (document.hidden) return this.kept.keep(this.visited);
    if (!this.bill.noofitems) return;
    this.kept.forget();
    this.endsSaved();
  }

  /** Clears the bill if it was saved in a duplicated tab in the meantime. Returns whether it was. */
  private endsSaved(): boolean {
    const { bill } = this;
    if (bill.saved || bill.show_save_load || !isNoted(bill)) return false;
    this.user.showtoast('This bill was saved in another tab.');
    this.clear();
    return true;
  }

  ionViewDidEnter(): void {
    this.shown = true;
    this.opener.enter();
    if (!this.user.validTimezone()) return void this.session.logout();
    if (!this.bill.noofitems) this.kept.resume(this.visited);
    void this.readItems();
    this.begin();
  }

  ionViewDidLeave(): void {
    this.shown = false;
    this.opener.leave();
  }

  private async readItems(): Promise<void> {
    this.picking.filter_productlist();
    const held = this.items.items;
    await this.items.read().catch(() => undefined);
    if (this.items.items === held) return;
    this.picking.filter_productlist();
    if (this.user.live_offline !== 'LIVE') this.stock.renew();
  }

  protected async products(): Promise<void> {
    this.show_info_div = false;
    if (this.user.live_offline !== 'LIVE') return;
    await this.items.load().catch(() => this.user.showtoast('Unable to get master data'));
    this.picking.filter_productlist();
  }

  /** Prepares the counter for a new bill, or for continuing the open one. */
  private begin(): void {
    const { bill, user } = this;
    bill.type = user.TYPE;
    if (bill.packing) {
      user.k_calledfrom = '';
      bill.prfsbi ||= 'DINEIN';
      // The department of an open bill may have this label, too.
      if (bill.home_del === 'DINE IN' && !bill.noofitems) bill.appname = bill.home_del = 'PACKING';
    } else if (!['CONSUMPTION', 'PURCHASE'].includes(bill.home_del)) bill.takeLabel();
    void this.setselected_party();
    void this.beatParty();
    this.masters.ionLoad();
    if (bill.retail) void this.batches.callLotLis_once();
  }

  /** Whether the bill has lines, or a customer that the cashier has chosen. */
  protected get isBegun(): boolean {
    const { current_party, calledfrom } = this.user;
    return !!this.bill.noofitems || (!this.bill.isWalkIn && current_party !== 'Y' && calledfrom !== 'BEATVISIT');
  }

  protected async askToClear(): Promise<void> {
    if (await emptiesForm(this.user)) this.clear();
  }

  /** Ends the bill. The next one starts with the loaded lists and settings, and gets newer ones when they arrive. */
  clear(): void {
    const { calledfrom, current_party } = this.user;
    this.stock.forgetAll();
    this.bill.reset();
    this.picking.close_search();
    this.kept.forget();
    this.opener.forget();
    if (!this.shown || calledfrom === 'BEATVISIT') this.dropEarly();
    if (!this.shown) return this.opener.leave();
    if (calledfrom === 'BEATVISIT') return void this.user.navCtrl.navigateRoot('/beatvisit');
    this.bill.type = this.user.TYPE;
    this.masters.again();
    this.begin();
    if (current_party === 'Y') this.movetocheck_in();
    // The page can't take the focus while the overlay of the save still covers it.
    setTimeout(() => {
      if (this.hears) this.element.querySelector<HTMLElement>('.fast')?.focus();
      this.billEarly();
    });
  }

  private movetocheck_in(): void {
    setTimeout(() => this.shown && void this.user.navCtrl.navigateForward('/checkin'), 500);
  }

  protected view_orders(): void {
    void this.user.navCtrl.navigateForward('/viewsaleord');
  }

  protected create_pro(): void {
    void this.user.navCtrl.navigateForward('/productmaster');
  }

  protected back_form(): void {
    void this.user.navCtrl.back();
  }

  // Customer

  protected async partyList(): Promise<void> {
    const picked = await this.pickers.party();
    if (picked) applyParty(this.bill, pickedFields(picked));
  }

  /** Whether the company bills only the party of the open visit. An order from a beat has its own party. */
  private get billsVisited(): boolean {
    return this.user.current_party === 'Y' && this.user.calledfrom !== 'BEATVISIT';
  }

  private get visited(): PartyRow | undefined {
    return this.billsVisited ? openParties(this.user)[0] : undefined;
  }

  private readonly setselected_party = async (): Promise<void> => {
    const late = this.billsVisited && !this.visited;
    // After a reload, or a quick tap on the dashboard, the open visit hasn't been requested yet.
    if (late) await this.current.getcurrent_party(this.setselected_party);
    if (this.visited && (!late || this.bill.isWalkIn)) applyParty(this.bill, partyFields(this.visited));
  };

  /** Makes an order from a beat visit out to the visited party, unless the cashier has chosen another one. */
  private async beatParty(): Promise<void> {
    const { calledfrom, partynm, live_offline } = this.user;
    if (calledfrom !== 'BEATVISIT') return;
    const isMeant = ({ PARTY }: PartyRow): boolean => (PARTY ?? '') === partynm;
    let rows: readonly PartyRow[] | null | undefined = (await this.parties.read()).rows;
    if (live_offline === 'LIVE' && !rows.some(isMeant)) {
      const answer = await firstValueFrom(this.user.callpartyList()).catch(() => undefined);
      rows = Array.isArray(answer) ? undefined : answer?.data;
    } else if (!rows.length) return;
    if (!rows || !this.bill.isWalkIn) return;
    const row = rows.find(isMeant);
    if (row) applyParty(this.bill, partyFields(row));
    else applyUnknown(this.bill, partynm);
  }

  // Saving

  /** Saves the bill. Some packing counters first ask whether the customer eats in or takes out. */
  protected async has_pass(): Promise<void> {
    const { bill, masters } = this;
    if (this.lines.disabled_kot || this.endsSaved()) return;
    bill.show_save_load = true;
    if (bill.packing && masters.packing_dinetake === 'Y' && !(await this.get_biltyp())) {
      bill.show_save_load = false;
      return;
    }
    await this.saving.save(() => this.clear());
  }

  private async get_biltyp(): Promise<boolean> {
    const types = ['DINEIN', 'TAKEOUT'];
    const buttons = types.map(text => ({ text, role: text }));
    const alert = await this.user.alertCtrl.create({ header: 'Type', buttons });
    await alert.present();
    const { role = '' } = await alert.onDidDismiss();
    if (types.includes(role)) this.bill.prfsbi = role;
    return types.includes(role);
  }

  /** Whether keys are meant for the counter, and not for something that covers it. */
  private get hears(): boolean {
    return this.isOnTop && !this.isAsking && !this.bill.show_save_load;
  }

  private get isOnTop(): boolean {
    return this.shown && !document.querySelector(':is(ion-modal, ion-popover):not(.overlay-hidden)');
  }

  private get isAsking(): boolean {
    return !!document.querySelector('ion-alert');
  }

  /**
   * Handles barcode scanners, which type wherever the focus is: the code adds the next product. The listener runs
   * before those of the focused field, which would take the code for a quantity at the scanner's Enter.
   */
  private readonly onScan = (event: KeyboardEvent): void => {
    const target = event.target as Element;
    if (!this.isOnTop || target.closest('.takes-scans')) return;
    const typed = target.matches('app-fast-search input') ? (target as HTMLInputElement).value : '';
    const scanned = this.scanner.read(event);
    // A wireless scanner may pause within a code. The part before the pause is then in the search field.
    const code = scanned && this.search()?.knows(typed) ? typed : scanned;
    if (code) {
      event.preventDefault();
      event.stopPropagation();
      // While a message is open, the scanner's Enter would press its button before anybody has read it.
      return this.isAsking ? this.user.showtoast(notBilled(code)) : this.bills(code);
    }
    if (!writesLetter(event) || !this.hears || target.closest('input, textarea') || this.bill.cashcard_detail) return;
    this.openSearch();
    const field = this.element.querySelector<HTMLInputElement>('app-fast-search input');
    field?.focus();
    // Selects text that a slow scanner left here when it ended with Tab, so that the next code replaces it.
    field?.select();
  };

  private bills(code: string): void {
    const { bill, early } = this;
    early.push(code);
    if (bill.show_save_load) return;
    // The save has failed while the cashier went on scanning. These products belong to the next customer's bill.
    if (early.length === 1 || !bill.noofitems) return this.billEarly();
    this.picking.close_search();
    this.user.showtoast(`${code} is for the next bill. Save or clear this one first.`);
  }

  private billEarly(): void {
    for (const code of this.early.splice(0)) {
      this.bill.cashcard_detail = false;
      this.openSearch();
      this.search()?.scan(code);
    }
  }

  /** Reports the codes that get onto no bill, because no next bill begins here. */
  private dropEarly(): void {
    for (const code of this.early.splice(0)) this.user.showtoast(notBilled(code));
  }

  private openSearch(): void {
    this.lines.outfocus();
    this.picking.itmlist_s();
  }

  /** Alt+S saves and Alt+C clears while the lines are visible. Escape closes what covers them. */
  protected onKey(event: KeyboardEvent): void {
    const { cashcard_detail, ctg_div } = this.bill;
    if (!this.hears) return;
    if (event.key === 'Escape') this.closeTop();
    if (!event.altKey || !['KeyS', 'KeyC'].includes(event.code) || cashcard_detail || ctg_div) return;
    // The value that was typed last only takes effect when its field is left.
    (document.activeElement as HTMLElement | null)?.blur();
    this.lines.outfocus();
    if (event.code === 'KeyS') void this.has_pass();
    else this.clear();
  }

  /** Called on Back. Closes what covers the bill, or returns false, so that Back leaves the counter. */
  closesByBack(): boolean {
    if (performance.now() - this.closedByBack < doubleTap) return true;
    const closes = this.closeTop();
    if (closes) this.closedByBack = performance.now();
    return closes;
  }

  /** Closes what covers the lines. Returns false if nothing does. */
  private closeTop(): boolean {
    const { bill, picking } = this;
    if (bill.show_save_load) return true;
    if (bill.close_pop) this.lines.outfocus();
    else if (picking.showpopup) picking.close_search();
    else if (bill.cashcard_detail) bill.cashcard_detail = false;
    else if (bill.ctg_div) bill.ctg_div = false;
    else if (this.show_info_div) this.show_info_div = false;
    else return false;
    return true;
  }
}
