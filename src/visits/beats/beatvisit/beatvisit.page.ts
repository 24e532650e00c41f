import { Component, computed, inject, OnInit, signal } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import type { ViewWillEnter } from '@ionic/angular';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { firstValueFrom, skip } from 'rxjs';
import { filled } from '../../../platform/form';
import { businessDay } from '../../../platform/today';
import { StatusReply } from '../../../session/rows';
import { BeatRow } from '../../../session/rows/visits';
import { AppStorage } from '../../../session/storage';
import { UserService } from '../../../session/user/user.service';
import { BottomBarComponent } from '../../../shared/bottom-bar/bottom-bar.component';
import { FieldComponent } from '../../../shared/controls/field.component';
import { MarkDirective } from '../../../shared/table/mark.directive';
import { NetworkBannerComponent } from '../../../shared/network-banner/network-banner.component';
import { Overlays } from '../../../shared/picker/overlays.service';
import { SearchFieldComponent } from '../../../shared/search-field/search-field.component';
import { asOfNow, beatsOf, isDone, shownRows } from './beat-rows';

/** "BEATLIST" asks for the beats, "DET" for the parties in them. */
type BeatType = 'BEATLIST' | 'DET';
type BeatReply = StatusReply & { BEAT?: BeatRow[]; DATA?: BeatRow[] };

/** Lists the parties of a beat, and which of them the user has visited. */
@Component({
  selector: 'app-beatvisit',
  templateUrl: './beatvisit.page.html',
  styleUrl: './beatvisit.page.scss',
  imports: [
    BottomBarComponent,
    FieldComponent,
    IonContent,
    IonHeader,
    IonToolbar,
    MarkDirective,
    NetworkBannerComponent,
    SearchFieldComponent,
  ],
})
export class BeatvisitPage implements OnInit, ViewWillEnter {
  private readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);
  private readonly overlays = inject(Overlays);
  private readonly nav = inject(NavController);

  protected readonly isDone = isDone;
  protected readonly beatnm = signal('');
  protected readonly all = signal(false);
  protected readonly srchTerm = signal('');
  protected readonly spin = signal(0);
  private readonly again = { BEATLIST: () => this.call_beat('BEATLIST'), DET: () => this.call_beat('DET') };
  /** Whether the rows couldn't be loaded. Otherwise an empty list means that there are none. */
  protected readonly failed = signal(false);
  private readonly beat_list = signal<BeatRow[]>([]);
  private readonly beat_det1 = signal<BeatRow[]>([]);
  /** The rows of the chosen beat, before the search is applied. */
  private readonly filter_list = computed(() => shownRows(this.beat_det1(), this.beatnm(), this.all(), ''));
  protected readonly beat_det = computed(() => shownRows(this.beat_det1(), this.beatnm(), this.all(), this.srchTerm()));
  protected readonly cnt = computed(() => this.filter_list().filter(isDone).length);
  protected readonly tot_cnt = computed(() => this.filter_list().length);
  protected readonly entday = computed(() => (this.all() ? '' : (this.filter_list().at(-1)?.ENTDAY ?? '')));

  constructor() {
    // On a new business day parties may be due again.
    toObservable(businessDay)
      .pipe(skip(1), takeUntilDestroyed())
      .subscribe(() => void this.load());
  }

  ngOnInit(): void {
    if (this.live) void this.call_beat('BEATLIST');
  }

  /** Loads the list each time the page is shown, because a visit that began here may have been saved. */
  ionViewWillEnter(): void {
    void this.slt_beat();
  }

  private get live(): boolean {
    return this.user.live_offline === 'LIVE';
  }

  private slt_beat(): Promise<void> {
    this.all.set(false);
    return this.load();
  }

  private async load(): Promise<void> {
    if (this.live) return this.call_beat('DET');
    const rows = ((await this.storage.get<BeatRow[]>('BEATVISIT')) ?? []).map(asOfNow);
    this.beat_list.set(beatsOf(rows));
    this.beat_det1.set(rows);
  }

  private async call_beat(type: BeatType): Promise<void> {
    this.spin.update(count => count + 1);
    const { failures } = this.user;
    const request = this.user.p_service<BeatReply>('beatvisit.php', filled({ type, loginusr: this.user.varUsr }));
    const answer = await firstValueFrom(request).catch(() => undefined);
    this.spin.update(count => count - 1);
    if (answer) this.user.forgetFailed(this.again[type]);
    else failures.loads.add(this.again[type]);
    if (type === 'DET') this.failed.set(!answer);
    if (!answer) return this.user.showtoast('Unable to get data');
    if (answer.STATUS !== 'success') return answer.STATUS ? this.user.showtoast(answer.MESSAGE ?? '') : undefined;
    if (type === 'BEATLIST') this.beat_list.set(answer.BEAT ?? []);
    else this.beat_det1.set(answer.DATA ?? []);
  }

  protected async beat(): Promise<void> {
    const list = this.beat_list();
    const inputs = { list, pageLabel: 'Select Beat', colnm: '', colValue: '', cols: ['BEATNM'], bgrp: '' };
    const picked = await this.overlays.modal<BeatRow[]>('lists', inputs);
    if (!picked?.length) return;
    this.beatnm.set(picked[0].BEATNM ?? '');
    this.srchTerm.set('');
    await this.slt_beat();
  }

  protected all_list(): void {
    this.all.set(true);
  }

  protected move({ SNO, VISIT_DAY, PARTYNM }: BeatRow, action: 'VISIT' | 'ORD'): void {
    const { user } = this;
    user.calledfrom = 'BEATVISIT';
    user.beat_sno = SNO ?? '';
    user.beat_vday = VISIT_DAY ?? '';
    if (action === 'VISIT') {
      user.varParty = PARTYNM ?? '';
      void this.nav.navigateForward(this.live ? '/checkin' : '/checkin-offline');
      return;
    }
    user.partynm = PARTYNM ?? '';
    user.TYPE = '';
    user.sale_purchase = 'SALE';
    user.k_calledfrom = 'RETAILPOS';
    void this.nav.navigateForward('/kot');
  }
}
