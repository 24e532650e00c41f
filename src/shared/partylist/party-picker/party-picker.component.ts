import { Component, computed, inject, input, linkedSignal, OnInit, output, signal } from '@angular/core';
import { tenDigits } from '../../../platform/phone';
import { foldText, wantedText } from '../../../platform/rows';
import { changedParties } from '../../../session/offline/newer-here';
import { OfflineService } from '../../../session/offline/offline.service';
import { Parties, PartyMaster, withTexts } from '../../../session/party-master';
import { PartyRow } from '../../../session/rows';
import { PickedParty, pickedParty } from '../../../session/user/party';
import { UserService } from '../../../session/user/user.service';
import { answerOf } from '../../request/answer';
import { IconButtonComponent } from '../../controls/icon-button.component';
import { MoreRowsComponent, pageSize, rowsToDraw } from '../../table/more-rows.component';
import { worksOnOwn } from '../../task/own-work';
import { newParty } from '../../picker/pickers.service';
import { ListFrameComponent } from '../frame/list-frame.component';
import { Mode } from '../modes';
import { PartyRowsComponent } from './party-rows.component';
import { withWaiting } from './queued-party';

/** Some users have this row in their party list. It stands for the start of a day, so it can't be visited. */
const startOfDay = ' start of day';

const isPlace = (value: unknown): boolean => value != null && value !== 'undefined';

/** Lets the user pick a party from the party master on the device. */
@Component({
  selector: 'app-party-picker',
  imports: [IconButtonComponent, ListFrameComponent, MoreRowsComponent, PartyRowsComponent],
  templateUrl: './party-picker.component.html',
  styleUrl: './party-picker.component.scss',
})
export class PartyPickerComponent implements OnInit {
  protected readonly user = inject(UserService);
  private readonly master = inject(PartyMaster);
  private readonly offservice = inject(OfflineService);

  readonly mode = input.required<Mode>();
  /** "CHECKIN" if a check-in opens the picker: the company may then allow only parties with a position. */
  readonly dis_Party = input('');
  /** "Y" lists parties before the user has searched. */
  readonly popparty = input('');
  readonly picked = output<PickedParty | typeof newParty | undefined>();

  protected readonly term = signal('');
  protected readonly waiting = signal(true);
  /** Whether a search starts with the first letter instead of the third. */
  protected readonly showAll = signal(false);
  /** Whether parties are listed before the user has searched. */
  private readonly listed = signal(false);
  protected readonly allListed = computed(() => this.listed() && !this.located);
  protected located = false;
  private alwaysAll = false;
  /** Set if the list has arrived, but no work is allocated to the user. */
  private isIdle = false;

  private readonly parties = signal<Parties>({ rows: [], texts: [] });
  private readonly reached = linkedSignal({ source: this.term, computation: () => pageSize });
  private readonly drawn = computed(() => rowsToDraw(this.reached()));
  /** The searched text, or "" until it has enough letters. Blanks don't count. */
  private readonly wanted = computed(() => {
    const wanted = wantedText(this.term());
    const letters = wanted.trim().length;
    return letters > 2 || (letters && this.showAll()) ? wanted : '';
  });
  /** The parties to draw, and one more to know whether there are others. The search stops there to save time. */
  private readonly found = computed(() => {
    const { rows, texts } = this.parties();
    const wanted = this.wanted();
    if (!wanted) return this.listed() ? rows.slice(0, this.drawn() + 1) : [];
    // Phone numbers that are copied from a call or a chat have a country code and blanks.
    const phone = /^[+\d\s()-]{10,}$/.test(wanted) ? tenDigits(wanted) : undefined;
    const found: PartyRow[] = [];
    for (let i = 0; i < rows.length && found.length <= this.drawn(); i++) {
      if (texts[i].includes(wanted) || (phone && texts[i].includes(phone))) found.push(rows[i]);
    }
    return found;
  });
  protected readonly shown = computed(() => this.found().slice(0, this.drawn()));
  protected readonly hasMore = computed(() => this.found().length > this.drawn());
  protected readonly count = computed(() => `Loaded ${this.shown().length} of ${this.parties().rows.length}`);

  protected readonly isTask = this.user.app_type === 'TASK';
  /** In projects without complaints only an administrator can add a party. The button's cursor hints at that. */
  protected readonly unusual = this.user.app_type === 'PROJECT' && this.user.complaint_allowed === 'N';
  protected readonly mayAdd = mayAddParty(this.user);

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

  private async readSettings(): Promise<void> {
    const [onlyLocated] = this.user.filter_gentbl('PARTIES WITH LOCATION');
    this.located = this.dis_Party() === 'CHECKIN' && onlyLocated?.NAME === 'Y';
    const viewAll = 'DEFAULT VIEW ALLPARTY';
    const [stored] = this.isLive() ? this.user.filter_gentbl(viewAll) : await this.offservice.getGentbl(viewAll);
    this.alwaysAll = stored?.NAME === 'Y';
  }

  /** Reads the parties from the device, or from the server if the device has none. */
  async load(): Promise<void> {
    this.waiting.set(true);
    const master = await this.master.read();
    if (this.isLive() && !master.rows.length) return this.reload();
    await this.offer(master);
    this.waiting.set(false);
  }

  /** Lists the parties. In offline mode, those that wait for upload are included. */
  private async offer(master: Parties): Promise<void> {
    const { rows, texts: known } = this.isLive() ? master : await withWaiting(master, this.user.storage);
    // Users who pick from their own work can also search for what it is about.
    const texts = worksOnOwn(this.user) ? known.map((text, i) => `${text}\n${foldText(rows[i].REMARKS)}`) : known;
    if (!this.located) return this.parties.set({ rows, texts });
    const near = rows.map(({ LATITUDE, LONGITUDE }) => isPlace(LATITUDE) && isPlace(LONGITUDE));
    this.parties.set({ rows: rows.filter((_, i) => near[i]), texts: texts.filter((_, i) => near[i]) });
  }

  /** Loads the parties from the server again. If the server refuses, the current list stays. */
  readonly reload = async (): Promise<void> => {
    this.waiting.set(true);
    if (this.isTask) this.user.allparty = 'Y';
    const answer = await answerOf(this.user, this.user.callpartyList(), this.reload);
    if (Array.isArray(answer)) this.user.showtoast(answer[0]?.message ?? 'Please Try again later');
    else if (answer) {
      const rows = answer.data ?? [];
      this.isIdle = !rows.length && worksOnOwn(this.user);
      const newer = await changedParties(this.user.storage);
      if (rows.length) void this.user.storage.set('PARTYLIST', newer(rows));
      await this.offer(rows.length ? await this.master.read() : withTexts([]));
    }
    this.waiting.set(false);
  };

  /** Switches the "All" button. On, it lists all parties; off, only a search lists any, and needs three letters. */
  toggleAll(): void {
    const on = !this.listed() || this.isTask || this.alwaysAll || this.located;
    this.listed.set(on);
    if (this.located) return;
    if (this.isTask && !this.parties().rows.length) void this.reload();
    this.user.allparty = 'Y';
    this.showAll.set(on);
  }

  protected hint(): string {
    const add = this.mayAdd ? ' or add one' : '';
    const kind = this.located ? 'parties with a location' : 'parties';
    if (this.isIdle) return 'No work is allocated to you.';
    if (!this.parties().rows.length) return `There are no ${kind} on this device yet. Reload them${add}.`;
    if (!this.wanted()) return 'Type a name, a town or a phone number.';
    // Doesn't suggest adding a party: a new one has no position yet, so it wouldn't be listed either.
    if (this.located) return 'No party with a location matches. Others can be visited once they have one.';
    return `No party matches. Check the spelling${add}.`;
  }

  more(): void {
    this.reached.update(count => count + pageSize);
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

  /** Closes the picker. `Pickers` then opens the form, since the opener's page may have to ask the user first. */
  addparty(): void {
    if (this.user.varUsr !== 'C.TOLVANEK') this.picked.emit(newParty);
  }
}

function mayAddParty({ app_type, complaint_allowed, agent_dealer }: UserService): boolean {
  const byComplaint = ['COMPLAINT', 'PROJECT'].includes(app_type) && complaint_allowed === 'Y';
  const byTask = ['DORVIK', 'TASK', 'MARKETING'].includes(app_type) && complaint_allowed === 'N';
  return byComplaint || byTask || agent_dealer === 'ADMIN';
}
