import { NgTemplateOutlet } from '@angular/common';
import { AfterViewInit, Component, ElementRef, inject, OnDestroy, viewChild } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonContent } from '@ionic/angular/ion-content';
import { firstValueFrom } from 'rxjs';
import { filled } from '../../platform/form';
import { showPlace } from '../../platform/map';
import type { MapRow } from '../../session/rows/analysis';
import type { SaveReply } from '../../session/rows/common';
import { UserService } from '../../session/user/user.service';
import { MayBeLeft } from '../../shared/form/leaving';
import { BarComponent } from '../../shared/bar/bar.component';
import { BottomBarComponent } from '../../shared/bottom-bar/bottom-bar.component';
import { BusyDirective } from '../../shared/controls/busy.directive';
import { IconComponent } from '../../shared/controls/icon.component';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';
import { Overlays } from '../../shared/picker/overlays.service';
import { refuse } from '../../shared/form/refuse';
import { hasTableRoom } from '../../shared/table/table-room';
import { isPlaced } from '../user-day';
import { calulate_distance, distanceFault, isCorrectable, noteDifferences, withTyped } from './day-distances';
import { DayMap, placeOf } from './day-map';
import { Meter, readingsOf, zoompic } from './meter';

/** Shows a user's day on the map: the places in their order, and their distances, which managers can correct. */
@Component({
  selector: 'app-gmap',
  templateUrl: './gmap.page.html',
  styleUrl: './gmap.page.scss',
  imports: [
    BarComponent,
    BottomBarComponent,
    BusyDirective,
    FormsModule,
    IconButtonComponent,
    IconComponent,
    IonContent,
    NetworkBannerComponent,
    NgTemplateOutlet,
  ],
  providers: [DayMap],
})
export class GmapPage implements AfterViewInit, OnDestroy {
  protected readonly user = inject(UserService);
  protected readonly map = inject(DayMap);
  private readonly overlays = inject(Overlays);
  private readonly canvas = viewChild.required<ElementRef<HTMLElement>>('canvas');
  protected readonly hasTableRoom = hasTableRoom;

  /** The rows of the page that opened the map, not copies, so that measured distances are still there the next time. */
  private readonly gmap_list = (Array.isArray(this.user.gmap_list) ? this.user.gmap_list : []) as MapRow[];
  protected maparr = this.gmap_list;
  protected readonly usr = this.user.gmap_usr;
  protected readonly dt = this.gmap_list[0]?.DT ?? '';
  /** Travel is paid by these distances, so only administrators may correct their own. */
  protected readonly readOnly = this.user.agent_dealer !== 'ADMIN' && this.usr === this.user.varUsr;
  protected readonly title = `${this.user.mapCalled === 'VODASHDET' ? 'Base Location of' : 'Visited Parties of'} ${this.usr}`;
  /** Whether the map shows one user's place, without a route and distances. No page opens it this way yet. */
  protected readonly single = this.user.map_openfrom === 'SUBADMIN';
  private readonly byDistance = isByDistance();

  protected showmapmsg = '';
  protected view_table = !this.single && hasTableRoom() && this.gmap_list.length > 1;
  protected disabled_chk = false;
  protected saving = false;
  protected manual_total?: string;
  /** The total that a manager has entered for the day. It replaces all distances, so it is shown from the start. */
  protected manual_total_km = this.gmap_list[0]?.MANUAL_TOTAL_KM;
  protected meter: Meter = readingsOf(this.gmap_list.at(-1));
  protected readonly hasMeter = this.user.shwmeter === 'Y' && this.gmap_list.at(-1)?.FOLLOWUPACTION === 'ATTENDANCE';

  /**
   * The rows with a typed distance that isn't known to be saved yet, with their previous values. `isTotalTyped` is the
   * same for the total.
   */
  private typed = new Map<MapRow, MapRow>();
  private isTotalTyped = false;

  constructor() {
    this.untick();
  }

  ngAfterViewInit(): void {
    // Changing the page's fields during its first check would be an error in Angular.
    setTimeout(() => this.enter());
  }

  /** Takes unsaved distances out of the rows again, since these belong to the page that opened the map. */
  ngOnDestroy(): void {
    for (const [row, before] of this.typed) Object.assign(row, before);
  }

  mayBeLeft(): MayBeLeft {
    if (this.saving) return false;
    return this.typed.size || this.isTotalTyped ? 'ask' : true;
  }

  private enter(): void {
    const isAttendance = this.gmap_list[0]?.FOLLOWUPACTION === 'ATTENDANCE';
    const last = this.gmap_list.at(-1);
    if (!this.single && isAttendance && last && this.user.shwmeter === 'Y') {
      zoompic(this.user, last, meter => (this.meter = meter));
    }
    void this.draw();
  }

  private readonly draw = async (): Promise<void> => {
    const rows = this.maparr.filter(isPlaced);
    if (!this.gmap_list.length) this.showmapmsg = "Choose a day in a user's month.";
    else this.showmapmsg = rows.length ? '' : 'Location is not available';
    if (!rows.length) return;
    const element = this.canvas().nativeElement;
    this.user.forgetFailed(this.draw);
    try {
      if (this.single) await showPlace(element, placeOf(rows[0]), this.usr);
      else if (this.byDistance) await this.map.drawDistances(element, rows, this.disabled_chk);
      else await this.drawRoute(element, rows);
    } catch (failure) {
      console.warn('The map could not be drawn.', failure);
      this.user.internetchecker(this.draw);
    }
  };

  private async drawRoute(element: HTMLElement, rows: MapRow[]): Promise<void> {
    const { distance_yn, allowed_withoutgps } = this.user;
    await this.map.drawRoute(element, rows, distance_yn === 'Y' && allowed_withoutgps === 'N');
    this.calulate_distance();
  }

  private calulate_distance(): void {
    this.manual_total = calulate_distance(this.maparr) ?? this.manual_total;
  }

  protected refresh(): void {
    this.disabled_chk = false;
    this.untick();
    this.showOnMap([...this.gmap_list]);
  }

  private untick(): void {
    for (const row of this.gmap_list) row.CHK = false;
  }

  protected show_grid(): void {
    this.view_table = !this.view_table;
  }

  /** Shows only the distance to the ticked row from the one before it. */
  protected get_dist(place: number): void {
    const rows = this.maparr;
    rows[place].CHK = true;
    if (place) rows[place - 1].CHK = true;
    this.disabled_chk = true;
    this.showOnMap(rows.filter(({ CHK }) => CHK));
  }

  /** Shows these rows on the map. A table that covers the map is closed. */
  private showOnMap(rows: MapRow[]): void {
    this.maparr = rows;
    if (!hasTableRoom()) this.view_table = false;
    void this.draw();
  }

  protected typeDistance(row: MapRow, distance: number | null): void {
    const { MANUAL_DISTANCE, KM_DIFF } = row;
    if (!this.typed.has(row)) this.typed.set(row, { MANUAL_DISTANCE, KM_DIFF });
    row.MANUAL_DISTANCE = distance;
  }

  protected typeTotal(total: number | null): void {
    this.isTotalTyped = true;
    this.manual_total_km = total;
  }

  /** Saves only the distances that were typed here, since colleagues may have corrected others of the same day. */
  protected async save_distance(): Promise<void> {
    const { user, manual_total_km, typed, isTotalTyped } = this;
    const fault = distanceFault(this.gmap_list, manual_total_km);
    if (fault) return refuse(user, fault);
    this.calulate_distance();
    noteDifferences(this.gmap_list);
    if (this.gmap_list.length < 2 || this.saving) return;
    this.saving = true;
    // Distances that the user types from now on belong to the next save.
    this.typed = new Map();
    this.isTotalTyped = false;
    const body = filled({
      agent_dealer: user.agent_dealer,
      usr: user.varUsr,
      // All rows of the day, even if the map shows only one distance.
      maparr: JSON.stringify(withTyped(this.gmap_list, typed)),
      ...(isTotalTyped && { manual_total_distance: manual_total_km }),
    });
    const answer = await firstValueFrom(user.p_service<SaveReply>('update_distance.php', body)).catch(() => undefined);
    this.saving = false;
    // Makes other pages load their days again. Also after a failure, since perhaps only the response was lost.
    user.distance_saves++;
    if (answer?.status !== 'Success') {
      this.typed = new Map([...this.typed, ...typed]);
      this.isTotalTyped ||= isTotalTyped;
      const reason = answer ? (answer.message ?? '') : 'Error while saving..';
      user.errtoast(reason, false);
      return user.giveWay(reason);
    }
    if (isTotalTyped) for (const row of this.gmap_list) row.MANUAL_TOTAL_KM = manual_total_km;
    user.showtoast('Saved Successfully.');
  }

  protected opnimg(row: MapRow): void {
    if (!row.IMG) return this.user.errtoast('No image found for this location.', true);
    const remarks = { INREMARK: row.REMARKS, OUTREMARK: row.CHECKOUTRMK };
    void this.overlays.modal('vstconzoom', { img: row.IMG, pagetype: '', ...remarks });
  }

  protected zoomin(): void {
    void this.overlays.modal('vstconzoom', this.meter.zoom);
  }

  protected hasField = (row: MapRow): boolean => isCorrectable(row) && (!this.readOnly || !!row.MANUAL_DISTANCE);
  protected known = (text?: string | null): string => (text === 'undefined' ? '' : (text ?? ''));
}

/** Whether the map was opened for its distances, which the opening page tells in the route's state. */
function isByDistance(): boolean {
  const { MAPTYPE, CALLEDFROM = '' } = (history.state ?? {}) as { MAPTYPE?: string; CALLEDFROM?: string };
  return MAPTYPE === 'DISTANCE' && ['ATTENDANCE', 'PARTYLIST'].includes(CALLEDFROM);
}
