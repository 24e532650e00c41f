import { Component, computed, inject, input, OnInit, output, signal } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { addOutline, refreshOutline } from 'ionicons/icons';
import { firstValueFrom } from 'rxjs';
import { isBuilt } from '../../../pages';
import { foldText } from '../../../platform/rows';
import { Parties, PartyMaster, withTexts } from '../../../session/party-master';
import { GentblGroup, PartyRow } from '../../../session/rows';
import { PickedParty, pickedParty } from '../../../session/user/party';
import { UserService } from '../../../session/user/user.service';
import { MoreRowsComponent, pagesOf } from '../../more-rows.component';
import { ListFrameComponent } from '../frame/list-frame.component';
import { Mode } from '../modes';
import { PartyRowsComponent } from './party-rows.component';
import { QueuedParty, rowOfQueued } from './queued-party';

/** The day's own entry stands among the parties of some users; it can't be visited. */
const startOfDay = ' start of day';

const isPlace = (value: unknown): boolean => value != null && value !== 'undefined';

/** The party picker, over the master that the device holds. */
@Component({
  selector: 'app-party-picker',
  imports: [IonIcon, ListFrameComponent, MoreRowsComponent, PartyRowsComponent],
  templateUrl: './party-picker.component.html',
  styleUrl: './party-picker.component.scss',
})
export class PartyPickerComponent implements OnInit {
  protected readonly user = inject(UserService);
  private readonly master = inject(PartyMaster);

  readonly mode = input.required<Mode>();
  /** "CHECKIN" where a check-in asks: the company may want parties with a position only. */
  readonly dis_Party = input('');
  /** "Y" lists the parties at once. */
  readonly popparty = input('');
  readonly picked = output<PickedParty | undefined>();

  protected readonly term = signal('');
  protected readonly waiting = signal(true);
  /** Every party is listed, and one letter is enough to search. */
  protected readonly showAll = signal(false);
  /** Whether parties stand in the list before anything is searched. */
  private readonly listed = signal(false);
  protected located = false;
  private alwaysAll = false;

  private readonly parties = signal<Parties>({ rows: [], texts: [] });
  protected readonly found = computed(() => {
    const { rows, texts } = this.parties();
    const wanted = foldText(this.term());
    if (wanted.length > 2 || (wanted && this.showAll())) return rows.filter((_, i) => texts[i].includes(wanted));
    return this.listed() ? rows : [];
  });
  protected readonly pages = pagesOf(this.found);
  protected readonly count = computed(() => `Loaded ${this.pages.rows().length} of ${this.parties().rows.length}`);

  protected readonly isTask = this.user.app_type === 'TASK';
  protected readonly mayAdd = mayAddParty(this.user) && isBuilt(this.partyForm());

  constructor() {
    addIcons({ addOutline, refreshOutline });
  }

  async ngOnInit(): Promise<void> {
    await this.readSettings();
    const byOpener = this.popparty() === 'Y';
    const all = this.isTask || this.alwaysAll;
    this.showAll.set(all || (this.user.showparty === 'Y' && !byOpener));
    this.listed.set(this.isLive() && (all || this.user.showparty === 'Y' || byOpener || this.located));
    await this.load();
  }

  private isLive(): boolean {
    return this.user.live_offline !== 'OFFLINE';
  }

  private partyForm(): string {
    return this.isLive() ? '/newparty' : '/new-party-offline';
  }

  private async readSettings(): Promise<void> {
    const setting = (type: string): string | null | undefined => this.user.filter_gentbl(type)[0]?.NAME;
    this.located = this.dis_Party() === 'CHECKIN' && setting('PARTIES WITH LOCATION') === 'Y';
    const viewAll = 'DEFAULT VIEW ALLPARTY';
    this.alwaysAll = (this.isLive() ? setting(viewAll) : await this.storedSetting(viewAll)) === 'Y';
  }

  private async storedSetting(type: string): Promise<string | null | undefined> {
    const groups = await this.user.storage.get<GentblGroup[]>('GENTBL');
    return groups?.find(({ TYPE }) => TYPE === type)?.DATA[0]?.NAME;
  }

  /** Reads the parties from the device; one that holds none asks the server. */
  async load(): Promise<void> {
    this.waiting.set(true);
    const master = await this.master.read();
    if (this.isLive() && !master.rows.length) return this.reload();
    this.offer(master);
    if (!this.isLive()) await this.addQueued(master);
    this.waiting.set(false);
  }

  private offer({ rows, texts }: Parties): void {
    if (!this.located) return this.parties.set({ rows, texts });
    const near = rows.map(({ LATITUDE, LONGITUDE }) => isPlace(LATITUDE) && isPlace(LONGITUDE));
    this.parties.set({ rows: rows.filter((_, i) => near[i]), texts: texts.filter((_, i) => near[i]) });
  }

  private async addQueued({ rows, texts }: Parties): Promise<void> {
    const queue = await this.user.storage.get<QueuedParty[]>('partyFormData');
    if (!queue?.length) return;
    const queued = withTexts(queue.map(rowOfQueued));
    this.offer({ rows: [...rows, ...queued.rows], texts: [...texts, ...queued.texts] });
  }

  /** Fetches the parties anew. When the server refuses, those in the list stay. */
  async reload(): Promise<void> {
    this.waiting.set(true);
    if (this.isTask) this.user.allparty = 'Y';
    try {
      const answer = await firstValueFrom(this.user.callpartyList());
      if (Array.isArray(answer)) return this.user.showtoast(answer[0]?.message ?? 'Please Try again later');
      const rows = answer.data ?? [];
      if (rows.length) void this.user.storage.set('PARTYLIST', rows);
      this.offer(rows.length ? await this.master.read() : withTexts([]));
    } catch {
      this.user.servicecalltype = 'SELECT';
      this.user.internetchecker();
    } finally {
      this.waiting.set(false);
    }
  }

  /** The "All" button. Parties that it listed stay when it is switched off; the search then wants three letters. */
  toggleAll(): void {
    if (this.located && !this.isTask) return;
    this.user.allparty = 'Y';
    this.showAll.update(on => this.isTask || this.alwaysAll || !on);
    this.listed.set(true);
  }

  protected hint(): string {
    const { rows } = this.parties();
    if (!rows.length) return `There are no parties on this device yet. Reload them${this.mayAdd ? ' or add one' : ''}.`;
    if (this.term().length > 2 || this.showAll()) {
      return `No party matches.${this.mayAdd ? ' Check the spelling, or add the party.' : ' Check the spelling.'}`;
    }
    return 'Type three letters of a name, a town or a phone number.';
  }

  search(term: string): void {
    this.term.set(term);
    if (this.showAll()) this.listed.set(true);
  }

  pick(row: PartyRow): void {
    if (row.PARTY === startOfDay || (!this.isLive() && this.user.onlyshow_offline === 'YES')) return;
    this.user.party = row.PARTY ?? undefined;
    const { comdetail_allowed, complaint_allowed } = this.user;
    this.picked.emit(pickedParty(row, comdetail_allowed === 'Y' && complaint_allowed === 'N'));
  }

  addparty(): void {
    if (this.user.varUsr === 'C.TOLVANEK') return;
    this.user.new_task_dismiss = 'DISMISS';
    this.picked.emit(undefined);
    this.user.calledfrom = 'partylist';
    if (this.isLive()) void this.user.navCtrl.navigateForward(this.partyForm());
    else void this.user.navCtrl.navigateRoot(this.partyForm());
  }
}

function mayAddParty({ app_type, complaint_allowed, agent_dealer }: UserService): boolean {
  const byComplaint = ['COMPLAINT', 'PROJECT'].includes(app_type) && complaint_allowed === 'Y';
  const byTask = ['DORVIK', 'TASK', 'MARKETING'].includes(app_type) && complaint_allowed === 'N';
  return byComplaint || byTask || agent_dealer === 'ADMIN';
}
