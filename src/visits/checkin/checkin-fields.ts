import { Directive, inject } from '@angular/core';
import { UserService } from '../../session/user/user.service';
import { isOfDay } from '../../shared/attendance/base-party';
import { WorkingDay } from '../../shared/attendance/working-day';
import { CurrentParty, openParties } from '../../shared/party/current-party';
import { distanceText } from '../../shared/party/distance';
import { Overlays } from '../../shared/picker/overlays.service';
import { PartyPosition } from '../../shared/party/party-position';
import { Pickers } from '../../shared/picker/pickers.service';
import { Refusal, refuse } from '../../shared/form/refuse';
import { UnsavedForm } from '../../shared/form/unsaved-form';
import { CheckinRules, hasFollowup, refusals, showsTransport } from './checkin-checks';
import { CheckinEntry, dayAhead, emptyEntry, knownOf } from './checkin-entry';
import { CheckinLists } from './checkin-lists';
import { CheckinParty } from './checkin-party';
import { VisitButtons } from './visit-buttons';

/** An entry that is set aside and shown again later. `filled` holds the values that the form itself proposed. */
export interface HeldVisit {
  entry: CheckinEntry;
  filled: object;
}

/** The fields of the check-in form: their values, their choices, and which of them are still missing. */
@Directive()
export abstract class CheckinFields {
  protected readonly user = inject(UserService);
  protected readonly lists = inject(CheckinLists);
  protected readonly place = inject(PartyPosition);
  protected readonly day = inject(WorkingDay);
  protected readonly party = inject(CheckinParty);
  protected readonly unsaved = inject(UnsavedForm);
  protected readonly overlays = inject(Overlays);
  protected readonly pickers = inject(Pickers);
  protected readonly buttons = inject(VisitButtons);
  private readonly current = inject(CurrentParty);

  /** Whether the company's settings can make a photo and a remark mandatory. They can't in the offline check-in. */
  protected readonly mandatory: boolean = true;

  protected entry = emptyEntry();
  /** "Y" while the form marks the working day instead of a visit. */
  protected ATTENDANCE_DASH = 'N';
  /** The party that the form filled in from the open visit. */
  private visited = '';

  protected begin(entry: CheckinEntry): void {
    this.entry = entry;
    this.unsaved.begin(entry);
  }

  protected async show({ entry, filled }: HeldVisit): Promise<void> {
    this.entry = entry;
    this.unsaved.filled = filled;
    this.renewDay();
    if (entry.party) await this.party.named(entry.party, knownOf(entry));
  }

  protected clear(): void {
    const { calltype, visit_phone } = this.entry;
    this.ATTENDANCE_DASH = this.user.ATTENDANCE_DASH = 'N';
    this.visited = '';
    this.begin(emptyEntry());
    this.fill({ calltype, visit_phone, paymt: 'CASH', ...this.lists.presets() });
    this.party.forget();
    this.takeTransport();
  }

  // What the form fills in by itself

  /** Fills in the company's default values, but only where a field is still empty. */
  protected preset(): void {
    const presets = Object.entries(this.lists.presets());
    this.fill(Object.fromEntries(presets.filter(([name]) => !this.entry[name as keyof CheckinEntry])));
  }

  /** Fills in values that don't count as the user's own input. */
  protected fill(values: Partial<CheckinEntry>): void {
    this.unsaved.fill(this.entry, values);
  }

  /** Copies the transport that the user chose at the start of the day into the visit. */
  protected takeTransport(): void {
    const { shwmeter, shwtransport, transport_attendance_checkin, transport_login_detail } = this.user;
    const ofDay = [shwmeter, shwtransport, transport_attendance_checkin].every(flag => flag === 'Y');
    const [held] = transport_login_detail;
    if (!ofDay || !held || isOfDay(this.entry.action) || this.entry.mode_transport) return;
    this.fill({
      mode_transport: String(held['TRANSPORT_MODE'] ?? ''),
      mode_transport_rs: Number(held['TRANSPORT_MODE_RS']) || 0,
    });
  }

  /** Loads the open visit. If the company's setting `current_party` is "Y", its party is filled in. */
  protected readonly getcurrent_party = async (): Promise<void> => {
    const { user, visited } = this;
    this.buttons.show(await this.current.getcurrent_party(this.getcurrent_party));
    const open = (user.current_party === 'Y' && openParties(user).at(-1)?.PARTY) || '';
    // Never replace a party that the user has picked, nor the party of a working day.
    if (this.entry.party !== visited || visited === open || isOfDay(this.entry.action)) return;
    this.visited = open;
    this.party.forget();
    this.fill({ party: open, party_address: '', party_station: '', party_territory: '' });
    if (open) this.fill(await this.party.named(open));
  };

  /** Moves the proposed follow-up date on to the present day's default, unless the user has changed it. */
  protected renewDay(): void {
    const { entry, unsaved, user } = this;
    const { followdt } = unsaved.filled as Partial<CheckinEntry>;
    if (followdt) unsaved.renew(entry, { followdt: dayAhead(entry.calltype === 'BEATVISIT' ? user.beat_vday : 0) });
  }

  // Values that result from the entry

  protected get rules(): CheckinRules {
    const { user, lists, place, party } = this;
    const proof = (wanted: string): string => (this.mandatory ? wanted : 'N');
    return {
      ...lists.visible,
      user,
      dayClosed: this.day.closed && !this.day.unknown,
      ALLOW_FOLLWUP: lists.hasFollowups(this.entry.party_territory) ? 'Y' : 'N',
      visit_image_mandatory: proof(lists.visit_image_mandatory),
      visit_remark_mandatory: proof(lists.visit_remark_mandatory),
      remark_disable: lists.remark_disable,
      distancem: place.distancem,
      location_msg: place.location_msg,
      allowed_mtr: party.allowed_mtr,
      required_meter_range: lists.required_meter_range,
      required_meter_range_attendance: lists.required_meter_range_attendance,
      located: place.lat !== undefined && place.long !== undefined,
      hasBooks: !!lists.user_receipt_no.length,
      todaystation_list: lists.todaystation_list,
    };
  }

  protected get followup(): boolean {
    return this.ATTENDANCE_DASH === 'N' && hasFollowup(this.rules);
  }

  protected get showsRemark(): boolean {
    const { vis_remarks, visit_remark_mandatory } = this.rules;
    return [vis_remarks, visit_remark_mandatory].includes('Y');
  }

  protected get showsTransport(): boolean {
    return showsTransport(this.entry, this.user);
  }

  protected get distance(): string {
    return this.user.allowed_withoutgps === 'Y' ? '' : distanceText(this.place, this.party.allowed_mtr);
  }

  /** The names of the fields for which Save would refuse the entry. */
  protected get wanted(): Set<string> {
    return new Set(refusals(this.entry, this.rules).map(([field]) => field));
  }

  /** Waits until the save has ended: while it runs, the fields are inert and can't take the focus. */
  protected refuse(refused: Refusal): void {
    setTimeout(() => refuse(this.user, refused, reason => this.place.tellRefusal(reason)));
  }

  // What the user picks

  protected async callProduct(): Promise<void> {
    if (!this.lists.productList.length) return;
    const picked = await this.pickers.value('PRODUCTLIST', this.lists.productList);
    if (picked) this.entry.prodpitch = picked.NAME ?? '';
  }

  protected async callctype(): Promise<void> {
    const picked = await this.pickers.value('CURRENTCALLLIST', this.lists.currentcalltype);
    if (!picked) return;
    this.entry.calltype = picked.NAME ?? '';
    // In the marketing edition the call type that the company presets always wins.
    if (this.user.app_type === 'MARKETING') this.fill(this.lists.presets());
  }

  protected addtype(event: Event): Promise<void> {
    return this.pickers.newValue('CURRENT CALL TYPE', event, row => this.lists.currentcalltype.push(row));
  }

  protected async callTransport(): Promise<void> {
    const picked = await this.pickers.value('transport', this.lists.travel_rate_list);
    if (!picked) return;
    this.entry.mode_transport = picked.NAME ?? '';
    this.entry.mode_transport_rs = Number(picked.PRODISC) || 0;
  }
}
