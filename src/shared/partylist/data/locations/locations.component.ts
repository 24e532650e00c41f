import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, OnInit, signal } from '@angular/core';
import { readDate } from '../../../../platform/dates';
import { pairs } from '../../../../platform/form';
import { onNewDay, today } from '../../../../platform/today';
import { VisitRow } from '../../../../session/rows';
import { UserService } from '../../../../session/user/user.service';
import { IconComponent } from '../../../controls/icon.component';
import { IconButtonComponent } from '../../../controls/icon-button.component';
import { MarkDirective } from '../../../table/mark.directive';
import { matchRows } from '../../../table/match-rows';
import { MoreRowsComponent, pagesOf } from '../../../table/more-rows.component';
import { NewestRequest } from '../../../request/newest-request';
import { DateRangeComponent } from '../../../report/date-range.component';
import { openMap } from '../../../report/open-map';
import { Overlays } from '../../../picker/overlays.service';
import { ListFrameComponent } from '../../frame/list-frame.component';

const unnamed = 'UNKNOWN';

/** Locations that users in the field have shared by WhatsApp. If the party of one is unknown, it can be named here. */
@Component({
  selector: 'app-locations',
  imports: [
    DateRangeComponent,
    IconButtonComponent,
    IconComponent,
    ListFrameComponent,
    MarkDirective,
    MoreRowsComponent,
    NgTemplateOutlet,
  ],
  templateUrl: './locations.component.html',
  styleUrl: './locations.component.scss',
  providers: [NewestRequest],
})
export class LocationsComponent implements OnInit {
  protected readonly user = inject(UserService);
  private readonly overlays = inject(Overlays);

  protected from = today();
  protected to = today();
  protected readonly term = signal('');
  protected readonly request = inject(NewestRequest);
  /** Kept if a refresh fails. */
  protected readonly rows = signal<VisitRow[]>([]);
  protected readonly found = computed(() => matchRows(this.rows(), ['PARTY', 'USR', 'ENTDT'], this.term()));
  protected readonly pages = pagesOf(this.found);

  constructor() {
    onNewDay(ended => this.newDay(ended));
  }

  /** Dates that were set to today move on to the new day. */
  private newDay(ended: string): void {
    if (this.from === ended) this.from = today();
    if (this.to === ended) this.to = today();
    this.load();
  }

  ngOnInit(): void {
    this.load();
  }

  load(): void {
    if (readDate(this.to) < readDate(this.from)) return this.user.showtoast('To date can not be before From date');
    const period = pairs({ fdt: this.from, tdt: this.to });
    this.request.ask(this.user.p_service<VisitRow[]>('view_social_locations.php', period), rows =>
      this.rows.set(Array.isArray(rows) ? rows.map(row => ({ ...row, PARTY: row.PARTY ?? 'UNKNOWN PARTY' })) : []),
    );
  }

  /** Goes back to the page that opened the list, or to the visit console if the list was opened by its address. */
  back(): void {
    if ((history.state as { partytype?: string } | null)?.partytype) this.user.navCtrl.back();
    else void this.user.navCtrl.navigateBack('/vstconsole');
  }

  protected isUnnamed = ({ PARTY }: VisitRow): boolean => PARTY === unnamed;
  protected isLocated = ({ LONGITUDE }: VisitRow): boolean => LONGITUDE != null && LONGITUDE !== 'undefined';

  protected async name(row: VisitRow, event: Event): Promise<void> {
    const shared = { wa_social_data: row };
    const named = await this.overlays.panel<VisitRow>('WHATSAPP_INFO', event, {}, 'my-custom-class', shared);
    if (!named) return;
    const { PARTY, REMARKS: USR_REMARKS } = named;
    this.rows.update(rows => rows.map(held => (held === row ? { ...held, PARTY, USR_REMARKS } : held)));
  }

  protected openMap(row: VisitRow): void {
    openMap(this.user, { rows: [row], usr: row.USR ?? '', day: row.ENTDT ?? '' });
  }
}
