import { Component, computed, ElementRef, inject, OnDestroy, OnInit, signal } from '@angular/core';
import type { ViewDidEnter } from '@ionic/angular';
import { AppStorage } from '../../session/storage';
import { AnyRow, StationRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { leaveModal } from '../picker/leave-modal';
import { Column } from '../table/column';
import { matchRows } from '../table/match-rows';
import { PickTableComponent } from '../table/pick-table.component';
import { ListFrameComponent } from '../partylist/frame/list-frame.component';

const state: Column = { heading: 'State', show: 'STATE' };
const station: Column = { heading: 'Station', show: 'STATION' };

/** The title and the columns for each value of the user's `label`. */
const labels: Record<string, { title: string; columns: Column[] } | undefined> = {
  state: { title: 'Select State', columns: [state] },
  station: { title: 'Select Station', columns: [station] },
  both: { title: 'Select Station/State', columns: [state, station] },
};

/** Picks a state, a station or both, as the opener has set it in the user's shared fields. */
@Component({
  selector: 'app-stationlist',
  imports: [ListFrameComponent, PickTableComponent],
  template: `
    <app-list-frame
      [heading]="layout.title"
      placeholder="Search"
      [waiting]="waiting()"
      [(term)]="term"
      (closed)="close({ state: '', station: '' })"
    >
      <app-pick-table
        empty="No stations yet."
        [columns]="layout.columns"
        [rows]="found()"
        [term]="term()"
        (picked)="pick($event)"
      />
    </app-list-frame>
  `,
})
export class StationlistPage implements OnInit, ViewDidEnter, OnDestroy {
  private readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);
  protected readonly close = leaveModal();
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected readonly layout = labels[this.user.label] ?? { title: '', columns: [] };
  /** Whether the user only looks at the list that is stored on the device for offline users, and picks nothing. */
  private readonly shownOnly = this.user.onlyshow_offline === 'YES';
  protected readonly waiting = signal(true);
  protected readonly term = signal('');
  protected readonly rows = signal<AnyRow[]>([]);
  protected readonly found = computed(() => matchRows(this.rows(), ['STATION', 'STATE'], this.term()));

  ngOnInit(): void {
    void this.load();
  }

  ionViewDidEnter(): void {
    this.element.querySelector<HTMLInputElement>('input[type="search"]')?.focus();
  }

  async load(): Promise<void> {
    const { label, stationorstate, live_offline } = this.user;
    const prepared = !this.shownOnly && this.user.stationlist1.length;
    if (!prepared && (live_offline === 'OFFLINE' || this.shownOnly)) {
      this.term.set('');
      this.user.stationlist1 = (await this.storage.get<StationRow[]>('STATIONSTATELIST')) ?? [];
    } else {
      const fromCurrent = stationorstate === 'state' || stationorstate === 'station' || label !== 'state';
      this.term.set((fromCurrent && this.user.station) || '');
    }
    this.rows.set(this.user.stationlist1.map(row => ({ ...row })));
    this.waiting.set(false);
  }

  pick({ STATE, STATION }: AnyRow): void {
    this.close(this.shownOnly ? undefined : { state: STATE ?? '', station: STATION ?? '' });
  }

  ngOnDestroy(): void {
    this.user.stationorstate = '';
  }
}
