import { Component, ElementRef, inject, OnInit, viewChild } from '@angular/core';
import type { ViewWillEnter } from '@ionic/angular';
import { IonContent } from '@ionic/angular/ion-content';
import { pairs, stamp } from '../../platform/form';
import { inReportWindow } from '../../platform/windows';
import { StationRow, StatusReply } from '../../session/rows';
import { AgentUserRow, StateMarkEntry, UserStateRow } from '../../session/rows/parties';
import { SaveKey } from '../../session/save-key';
import { UserService } from '../../session/user/user.service';
import { formParts } from '../../shared/form/form-parts';
import { answerOf, answerToSave } from '../../shared/request/answer';
import { BarComponent } from '../../shared/bar/bar.component';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';
import { Pickers } from '../../shared/picker/pickers.service';
import { agreesToLeave, MayBeLeft } from '../../shared/form/leaving';
import { refuse } from '../../shared/form/refuse';
import { askStations, statesOf } from '../stations';

/**
 * Splits a user's comma-separated text into states and stations, all of them ticked. A known name may itself contain
 * commas.
 */
export function marksOf({ STATE }: UserStateRow, places: StationRow[]): StateMarkEntry[] {
  const names = new Set(places.flatMap(place => [place.STATION, place.STATE]));
  const parts = STATE ? STATE.split(',') : [];
  const marks: StateMarkEntry[] = [];
  while (parts.length) {
    let length = parts.length;
    while (length > 1 && !names.has(parts.slice(0, length).join(','))) length--;
    marks.push({ STATE: parts.splice(0, length).join(','), MARKSTATETF: true, MARKSTATEYN: 'Y' });
  }
  return marks;
}

/**
 * The current list, in which colleagues may have added or removed entries. What this user has unticked stays unticked.
 */
const withMarks = (now: StateMarkEntry[], held: StateMarkEntry[]): StateMarkEntry[] =>
  now.map(entry => held.find(({ STATE }) => STATE === entry.STATE) ?? entry);

/** Assigns stations and states to users. */
@Component({
  selector: 'app-partymarking',
  templateUrl: './partymarking.page.html',
  styleUrl: './partymarking.page.scss',
  imports: [formParts, BarComponent, IonContent, NetworkBannerComponent],
})
export class PartymarkingPage implements OnInit, ViewWillEnter {
  protected readonly user = inject(UserService);
  private readonly pickers = inject(Pickers);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly content = viewChild.required(IonContent);

  protected usernm = '';
  private usercode = '';
  protected storst: '' | 'station' | 'state' = '';
  protected mapstt = '';
  protected showgrid = false;
  /** The user whose stations are being changed. */
  protected agent = '';
  protected agent_list: StateMarkEntry[] = [];
  protected users_state: UserStateRow[] = [];
  /** Whether the users' stations and states couldn't be loaded. Otherwise an empty list means that there are none. */
  protected lacksStates = false;
  /** Undefined until loaded. */
  private userlist_m?: AgentUserRow[];
  /** Undefined if they couldn't be loaded. */
  protected stations_all?: StationRow[];
  protected skeletonscr = false;
  protected disable_save = false;
  private readonly key = new SaveKey();

  ngOnInit(): void {
    void this.getstationstate();
  }

  ionViewWillEnter(): void {
    void this.users();
    void this.usernstate();
  }

  closesByBack(): boolean {
    const isOpen = !!this.agent;
    if (isOpen) void this.backtogrid();
    return isOpen;
  }

  mayBeLeft(): MayBeLeft {
    if (!this.usernm && !this.mapstt) return this.marksMayBeLeft();
    return this.disable_save ? false : 'ask';
  }

  private marksMayBeLeft(): MayBeLeft {
    if (!this.agent_list.some(({ MARKSTATEYN }) => MARKSTATEYN === 'N')) return true;
    return this.disable_save ? false : 'ask';
  }

  // Loading

  protected readonly getstationstate = async (): Promise<void> => {
    this.skeletonscr = !this.stations_all;
    const rows = await askStations(this.user, this.getstationstate);
    this.skeletonscr = false;
    if (!rows?.length) return void (this.stations_all ??= rows);
    this.stations_all = this.user.stationlist = this.user.stationlist1 = rows;
  };

  private async places(): Promise<StationRow[] | undefined> {
    if (!this.stations_all) await this.getstationstate();
    return this.stations_all;
  }

  private readonly users = async (): Promise<void> => {
    const answer = await answerOf(this.user, this.user.agentusers(), this.users);
    if (!answer?.STATUS) return;
    if (answer.STATUS === 'success') this.userlist_m = (answer.DATA ?? []) as object[] as AgentUserRow[];
    else this.user.showtoast(answer.MESSAGE ?? '');
  };

  protected readonly usernstate = async (): Promise<void> => {
    const answer = await answerOf(this.user, this.user.party_gent(), this.usernstate);
    this.lacksStates = !answer;
    if (answer?.USR_STATES === undefined) return;
    this.users_state = (answer.USR_STATES ?? []) as object[] as UserStateRow[];
    this.showMarks();
  };

  private showMarks(): void {
    const row = this.users_state.find(({ AGENT }) => AGENT === this.agent);
    this.agent_list = row ? withMarks(marksOf(row, this.stations_all ?? []), this.agent_list) : [];
  }

  /**
   * Reloads the stations as well, since a colleague may have assigned one that was only just added. The users' lists
   * are shown with the known stations first, and again with the new ones.
   */
  private async renew(): Promise<void> {
    const stations = this.getstationstate();
    await this.usernstate();
    await stations;
    if (!this.lacksStates) this.showMarks();
  }

  // Giving a station or a state to a user

  protected async suser(): Promise<void> {
    if (!this.userlist_m) await this.users();
    const rows = this.userlist_m;
    const picked = rows && (await this.pickers.oneUser(rows));
    if (!picked) return;
    this.usernm = picked.USR ?? '';
    this.usercode = rows.find(({ USR }) => USR === picked.USR)?.PRODCONS ?? '';
  }

  protected showlist(): void {
    this.mapstt = '';
  }

  protected async poptype(): Promise<void> {
    if (!this.usernm) return refuse(this.user, ['usernm', 'Please select User.']);
    if (!this.storst) return refuse(this.user, ['storst', 'Please select type.']);
    const stations_all = await this.places();
    if (!stations_all) return;
    const rows = this.storst === 'state' ? statesOf(stations_all) : stations_all;
    const picked = await this.pickers.place(rows, this.label, this.mapstt);
    if (picked) this.mapstt = this.storst === 'state' ? picked.state : picked.station;
  }

  /** The server's name for the chosen type, whether the value was picked or typed. */
  private get label(): 'state' | 'both' {
    return this.storst === 'state' ? 'state' : 'both';
  }

  protected async save(): Promise<void> {
    const { user, usernm, usercode, mapstt } = this;
    if (this.disable_save) return;
    // An empty field is only marked, without a message.
    if (!usernm || !mapstt) return refuse(user, [usernm ? 'mapstt' : 'usernm', '']);
    if (!this.storst) return refuse(user, ['storst', 'Please select type.']);
    this.disable_save = true;
    const text = pairs({ agent: usernm, code: usercode, state: mapstt, type: this.label });
    const answer = await answerToSave(user, user.sttmarking(text + this.key.pairFor(usernm, mapstt)), () =>
      this.save(),
    );
    this.disable_save = false;
    if (!answer) return;
    if (answer.message) user.showtoast(answer.message);
    if (answer.status !== 'SUCCESS') return;
    this.key.renew();
    this.usernm = this.usercode = this.mapstt = this.storst = '';
    await this.usernstate();
  }

  // What each user has

  protected turngrid(): void {
    this.showgrid = !this.showgrid;
    if (this.showgrid) void this.renew();
  }

  /** Waits for the known stations and states, which are needed to split the user's text into names. */
  protected async seluser_grid(row: UserStateRow): Promise<void> {
    const places = await this.places();
    if (!places || !this.showgrid) return;
    this.agent = row.AGENT;
    this.agent_list = marksOf(row, places);
    void this.content().scrollToTop();
  }

  /** Returns to the list of users, and focuses the row that the user came from. */
  protected async backtogrid(): Promise<void> {
    if (!(await agreesToLeave(this.user, this.marksMayBeLeft()))) return;
    const place = this.users_state.findIndex(({ AGENT }) => AGENT === this.agent);
    this.agent = '';
    this.agent_list = [];
    setTimeout(() => this.element.querySelectorAll<HTMLElement>('tbody tr')[place]?.focus());
  }

  protected unmarkstate(entry: StateMarkEntry): void {
    entry.MARKSTATEYN = entry.MARKSTATETF ? 'Y' : 'N';
  }

  protected async modify_state(): Promise<void> {
    const { user, agent, agent_list } = this;
    if (this.disable_save) return;
    this.disable_save = true;
    const text = pairs({ agent, states: JSON.stringify(agent_list) });
    const answer = await answerToSave(user, user.removestate(text), () => this.modify_state());
    this.disable_save = false;
    if (!answer) return;
    user.showtoast(answer.message ?? '');
    if (answer.status !== 'SUCCESS') return;
    // A removed station may be assigned again. That needs a new key, or the server could take it for a repetition of an
    // earlier assignment whose response got lost.
    this.key.renew();
    if (this.agent === agent) this.agent_list = agent_list.filter(({ MARKSTATEYN }) => MARKSTATEYN === 'Y');
    await this.renew();
  }

  protected callPdf = (): Promise<void> =>
    inReportWindow(async () => {
      const { user } = this;
      const text = pairs({ LLUSR: user.varUsr, COMPNM: user.varComp, mode: 'REPORT' }) + stamp();
      const request = user.p_service<StatusReply & { DATA?: object[] }>('userRightsReport.php', text);
      const answer = await answerToSave(user, request, this.callPdf);
      if (answer?.STATUS !== 'success' || !answer.DATA?.length) return false;
      const address = [user.varCompAdd1, user.varCompAdd2, user.varCompAdd3].filter(line => line != null).join('');
      user.userDetPdf({
        data: JSON.stringify(answer.DATA),
        topheader: user.varCompany,
        subheader1: address,
        subheader2: 'User wise Area Allocation',
      });
      return true;
    });
}
