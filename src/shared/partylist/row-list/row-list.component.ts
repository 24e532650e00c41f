import { Component, computed, inject, input, OnInit, output, signal } from '@angular/core';
import { AnyRow } from '../../../session/rows';
import { UserService } from '../../../session/user/user.service';
import { answerOf } from '../../request/answer';
import { matchRows, searchedColumns } from '../../table/match-rows';
import { PickTableComponent } from '../../table/pick-table.component';
import { ListFrameComponent } from '../frame/list-frame.component';
import { Mode } from '../modes';

/** The modes that show one table of rows. */
@Component({
  selector: 'app-row-list',
  imports: [ListFrameComponent, PickTableComponent],
  templateUrl: './row-list.component.html',
})
export class RowListComponent implements OnInit {
  private readonly user = inject(UserService);
  readonly mode = input.required<Mode>();
  readonly picked = output<unknown>();

  protected readonly term = signal('');
  protected readonly waiting = signal(false);
  private readonly rows = signal<AnyRow[]>([]);
  private readonly searched = computed(() => searchedColumns(this.mode().columns ?? [], this.mode().search));
  protected readonly found = computed(() => matchRows(this.rows(), this.searched(), this.term()));

  protected readonly missing = signal(false);
  protected readonly hint = computed(() => {
    if (this.mode().pick) return this.mode().empty ?? 'There is nothing to choose from yet.';
    return this.missing() ? 'This list is not on the device yet. Sync Data loads it.' : 'This list has no entries.';
  });

  ngOnInit(): void {
    void this.load();
  }

  readonly load = async (): Promise<void> => {
    const { rows: handed = [], load, pick } = this.mode();
    this.rows.set(handed);
    if (!load) return;
    this.waiting.set(true);
    // Lists without `pick` are read from the device's storage, so no request can fail.
    const rows = await (pick ? answerOf(this.user, load(), this.load) : load());
    this.missing.set(!rows);
    this.rows.set(rows ?? []);
    this.waiting.set(false);
  };

  pick(row: AnyRow): void {
    this.picked.emit(this.mode().pick?.(row));
  }
}
