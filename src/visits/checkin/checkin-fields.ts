import { Directive, inject } from '@angular/core';
import { UserService } from '../../session/user/user.service';
import { isOfDay } from '../../shared/attendance/base-party';
import { WorkingDay } from '../../shared/attendance/working-day';
import { distanceText } from '../../shared/party/distance';
import { Overlays } from '../../shared/picker/overlays.service';
import { PartyPosition } from '../../shared/party/party-position';
import { Pickers } from '../../shared/picker/pickers.service';
import { UnsavedForm } from '../../shared/form/unsaved-form';
import { CheckinRules, hasFollowup, refusals } from './checkin-checks';
import { CheckinEntry, emptyEntry } from './checkin-entry';
import { CheckinLists } from './checkin-lists';
import { CheckinParty } from './checkin-party';

/** The fields of the check-in: what they hold, what they offer, and what they still lack. */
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

  /** Whether the company's wish for a photo and a remark counts here. */
  protected readonly mandatory: boolean = true;

  protected entry = emptyEntry();
  /** "Y" while the form marks the day and not a visit. */
  protected ATTENDANCE_DASH = 'N';

  // What the form fills in by itself

  /** What the user has chosen already stays. */
  protected preset(): void {
    const presets = Object.entries(this.lists.presets());
    this.fill(Object.fromEntries(presets.filter(([name]) => !this.entry[name as keyof CheckinEntry])));
  }

  /** What the form puts in by itself. */
  protected fill(values: Partial<CheckinEntry>): void {
    this.unsaved.fill(this.entry, values);
  }

  /** Whoever named the day's transport in the morning has it in each visit. */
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

  // What follows from the entry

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
      distancem: place.distancem,
      location_msg: place.location_msg,
      allowed_mtr: party.allowed_mtr,
      required_meter_range: lists.required_meter_range,
      required_meter_range_attendance: lists.required_meter_range_attendance,
      located: place.lat !== undefined && place.long !== undefined,
      todaystation_list: lists.todaystation_list,
    };
  }

  protected get followup(): boolean {
    return this.ATTENDANCE_DASH === 'N' && hasFollowup(this.rules);
  }

  protected get showsTransport(): boolean {
    const { shwtransport, transport_attendance_checkin_visible: onlyDay } = this.user;
    return shwtransport === 'Y' && (onlyDay === 'N' || (onlyDay === 'Y' && this.entry.action === 'ATTENDANCE'));
  }

  protected get distance(): string {
    return this.user.allowed_withoutgps === 'Y' ? '' : distanceText(this.place, this.party.allowed_mtr);
  }

  /** What Save would refuse, by the names of the fields. */
  protected get wanted(): Set<string> {
    return new Set(refusals(this.entry, this.rules).map(([field]) => field));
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
    // This edition's visits are all of the company's own type.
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
