import { finalize, map, Observable, share } from 'rxjs';
import { filled, pairs, stamp } from '../../platform/form';
import { settings } from '../../platform/settings';
import { queueOwner } from '../queues';
import { AnyRow, ErrocrRow, GentblRow, PartyRow, SaveReply, SelectedParty, StatusReply, VisitRow } from '../rows';
import { ProjectSaveReply } from '../rows/complaints';
import { selectedParty } from './party';
import { UserSettingsTable } from './settings-table';

/** The party master is in `data`. An error comes as a list. */
export type PartyListReply = ErrocrRow[] | { data?: PartyRow[] | null };

export interface VisitSaveReply extends SaveReply {
  sno?: string;
  DT?: string;
  indbl?: string;
  blno?: string;
  rows?: VisitRow[];
  response?: AnyRow[];
}

/** Requests for parties, visits, attendance and follow-ups. `text` holds the caller's parameters, made by `pairs`. */
export class UserPartyCalls extends UserSettingsTable {
  private partiesAsked?: { request: string; answer: Observable<PartyListReply> };
  /** Changes that were saved during a download of the party master, whose response may not contain them yet. */
  private savedMeanwhile: ((rows: PartyRow[]) => PartyRow[])[] = [];

  partiesSaved(add: (rows: PartyRow[]) => PartyRow[]): void {
    if (this.partiesAsked) this.savedMeanwhile.push(add);
  }

  private withSaved = (rows: PartyRow[]): PartyRow[] => this.savedMeanwhile.reduce((all, add) => add(all), rows);

  /** Downloads the party master. This takes long, so all who ask for it meanwhile share one request. */
  callpartyList(): Observable<PartyListReply> {
    const script = this.partyScript();
    const asked = pairs({
      AGENT: this.varUsr,
      FIX_PARTY: this.fix_party,
      COMDET_ALLOW: this.comdetail_allowed,
      viewallparty: this.viewallparty,
      app_type: this.app_type,
      subtype_allowed: this.SUBTYPE_ALLOWED,
    });
    const request = this.getvarParam() + script + asked;
    if (this.partiesAsked?.request === request) return this.partiesAsked.answer;
    this.savedMeanwhile = [];
    // Not `storage.owner`: a login may request the parties before the device belongs to its user.
    const whose = (): string => `${queueOwner(this.varCusr, this.varUsr)}/${this.app_type}`;
    const asker = whose();
    const completed = map((reply: PartyListReply) => {
      // If another user has logged in meanwhile, they must not get this company's parties.
      if (asker !== whose()) throw new Error('Asked by another user');
      // The server may send null or an empty list for a company without parties.
      if (!reply || (Array.isArray(reply) && !reply.length)) return { data: this.withSaved([]) };
      if (Array.isArray(reply) || !reply.data) return reply;
      return { ...reply, data: this.withSaved(reply.data) };
    });
    const over = finalize<PartyListReply>(() => (this.partiesAsked = undefined));
    const answer = this.p_service<PartyListReply>(script, asked).pipe(completed, over, share());
    this.partiesAsked = { request, answer };
    return answer;
  }

  private partyScript(): string {
    const byComplaint = ['COMPLAINT', 'PROJECT'].includes(this.app_type) && this.complaint_allowed !== 'Y';
    const byTask = this.app_type === 'TASK' && this.allparty !== 'Y';
    return byComplaint || byTask ? 'devparty_complaint.php' : 'devparty.php';
  }

  setparty(row: PartyRow): void {
    this.party = row.PARTY ?? undefined;
    this.selected_party = { data: selectedParty(row) as SelectedParty };
  }

  /** Selects the party of users who work with a single one. */
  party_list_fix(): void {
    this.callpartyList().subscribe({
      next: answer => {
        const row = Array.isArray(answer) ? undefined : answer.data?.[0];
        if (!row) return;
        // A page may have found the user's open visits by now. They must stay, as the user has to check them out first.
        if (!Array.isArray(this.selected_party) || !this.selected_party.length) this.setparty(row);
        this.varParty = row.PARTY ?? '';
      },
      error: () => undefined,
    });
  }

  newparty_gen = (): Observable<SaveReply & Record<string, GentblRow[]>> => this.p_service('comp_gentbl.php');

  getsubType(mode: string): Observable<Record<'SUBTYPE' | 'OPTION' | 'PARTY_TYPE', GentblRow[]>> {
    return this.p_service('subtype_list.php', pairs({ MODE: mode }));
  }

  renameparty(text: string): Observable<StatusReply> {
    return this.p_service('renameparty.php', text + pairs({ compnm: this.varComp, lgusr: this.varUsr }));
  }

  saveparty_type = (text: string): Observable<SaveReply> => this.p_service('newparty_type.php', text);
  savedfstatephp = (text: string): Observable<SaveReply> => this.p_service('savedfstate.php', text);
  party_gent = (): Observable<Record<'AGENT' | 'STATE_NEW' | 'USR_STATES', AnyRow[]>> =>
    this.p_service('party_gentbl.php');
  sttmarking = (text: string): Observable<SaveReply> => this.p_service('usermarking.php', text);
  removestate = (text: string): Observable<SaveReply> => this.p_service('removestate.php', text);
  agentusers = (): Observable<StatusReply & { DATA?: AnyRow[] }> => this.p_service('viewagents.php');

  // The visit pages build the whole body of these requests, including the common parameters.
  saveVisit(body: string, action: string): Observable<VisitSaveReply> {
    return this.servicecall(body, this.varUrl + (action === 'ON LEAVE' ? 'visitat_leave.php' : 'visitat_receipt.php'));
  }
  saveVisit_offline = (body: string): Observable<VisitSaveReply> =>
    this.servicecall(body, this.varUrl + 'visitat_receipt_offline.php');
  saveVisit_comp = (body: string): Observable<VisitSaveReply> =>
    this.servicecall(body, this.varUrl + 'visitat_complaint.php');
  saveVisit_task = (body: string): Observable<VisitSaveReply> =>
    this.servicecall(body, this.varUrl + 'visitat_task.php');
  saveVisit_project = (body: string): Observable<ProjectSaveReply> =>
    this.servicecall(body, this.varUrl + 'visitat_project.php');

  saveVisit_detail = (text: string): Observable<StatusReply> => this.p_service('saveVisit_detail.php', text);

  markAttendParty = (text: string): Observable<SaveReply[]> => this.p_service('attend_party.php', this.base() + text);
  markLeaveParty = (text: string): Observable<SaveReply[]> => this.p_service('markleaveauto.php', this.base() + text);
  private base = (): string => filled({ base_location: this.base_location, compnm: this.varCompany });

  checkattend(): Observable<SaveReply & AnyRow> {
    return this.p_service(
      'check_attend.php',
      pairs({
        METER_ALLOWED: this.shwmeter,
        TRANSPORT_ALLOWED: this.shwtransport,
        attendance_checkin: this.transport_attendance_checkin,
      }),
    );
  }

  GetCheckOutList = <T>(text: string): Observable<T> => this.p_service('vwlastcheckin.php', text);
  p_getvisitbysno = (text: string): Observable<VisitRow[]> => this.p_service('getvisitbysno.php', text);

  savetohalvernlite(text: string): Observable<StatusReply> {
    const own = { compnm: this.varComp, appmode: this.app_type, lguser: this.varUsr, agent_dealer: this.agent_dealer };
    return this.p_service('atdsynclite.php', pairs(own) + text);
  }

  uploadImageToCloud(text: string): Observable<{ url?: string }> {
    return this.servicecall(this.getvarParam() + text, settings.cloud_image);
  }

  update_image_path = (text: string): Observable<SaveReply> => this.p_service('imagepath_update.php', text);

  followup(fdt: string, tdt: string, type: string): Observable<StatusReply & { DATA?: VisitRow[] }> {
    const detailed = ['DORVIK', 'SUPERVISOR', 'MARKETING'].includes(this.app_type);
    return this.stampedFirst(
      detailed ? 'followup.php' : 'followup_complaint.php',
      pairs({
        ALLOW_DETAIL: 'N',
        subadmin: this.SUBADMINYN,
        subusers: this.SUBUSERS,
        fdt,
        tdt,
        type,
        agent_dealer: this.agent_dealer,
        usr: this.varUsr,
        complaint: this.app_type,
        chatallowed: this.chatallowed,
      }),
    );
  }

  /** The follow-up scripts expect the time stamp as bare digits at the start of the body. */
  protected stampedFirst<T>(script: string, text: string): Observable<T> {
    return this.servicecall<T>(Date.now() + this.getvarParam() + text, this.varUrl + script);
  }

  modify_followup = (body: string): Observable<StatusReply> =>
    this.servicecall(body + stamp(), this.varUrl + 'modify_followup_manage.php');

  // Nothing calls these yet

  upd_distance(legs: AnyRow[], total: string | number): Observable<SaveReply> {
    return this.p_service(
      'update_distance.php',
      pairs({
        agent_dealer: this.agent_dealer,
        usr: this.varUsr,
        maparr: JSON.stringify(legs),
        manual_total_distance: total,
      }),
    );
  }

  follow_detail(text: string): Observable<{ DETAIL?: VisitRow[] }> {
    const own = { agent_dealer: this.agent_dealer, usr: this.varUsr, app_type: this.app_type };
    return this.stampedFirst('followup_detail.php', pairs(own) + text);
  }

  upd_followup(
    next_followdt: string,
    prev_followdt: string,
    sno: string,
    type: string,
    remarks: string,
    extrem2: string,
  ): Observable<StatusReply> {
    const change = { next_followdt, prev_followdt, sno, type, remarks, extrem2 };
    const own = { agent_dealer: this.agent_dealer, usr: this.varUsr };
    return this.p_service('update_followup.php', pairs({ ...change, ...own }));
  }
}
