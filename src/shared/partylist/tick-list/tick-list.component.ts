import { Component, computed, inject, input, OnInit, output, signal } from '@angular/core';
import { AnyRow } from '../../../session/rows';
import { UserService } from '../../../session/user/user.service';
import { MarkDirective } from '../../table/mark.directive';
import { matchRows } from '../../table/match-rows';
import { MoreRowsComponent, pagesOf } from '../../table/more-rows.component';
import { ListFrameComponent } from '../frame/list-frame.component';
import { Mode } from '../modes';

/** Lists in which the user ticks several rows: the users who get a copy, and two filters. */
@Component({
  selector: 'app-tick-list',
  imports: [ListFrameComponent, MarkDirective, MoreRowsComponent],
  templateUrl: './tick-list.component.html',
  styleUrl: './tick-list.component.scss',
})
export class TickListComponent implements OnInit {
  private readonly user = inject(UserService);
  readonly mode = input.required<Mode>();
  readonly picked = output<unknown>();

  protected readonly term = signal('');
  /** In the order in which they were ticked. */
  private readonly ticked = signal<ReadonlySet<AnyRow>>(new Set());
  protected readonly users = computed(() => this.mode().placeholder !== undefined);
  protected readonly name = computed(() => (this.users() ? 'USR' : 'NAME'));
  private readonly rows = computed(() => this.mode().rows ?? []);
  protected readonly found = computed(() => matchRows(this.rows(), [this.name()], this.term()));
  protected readonly pages = pagesOf(this.found);
  protected readonly all = computed(() => this.found().length > 0 && this.found().every(row => this.isTicked(row)));
  protected readonly names = computed(() => {
    const names = this.users() ? this.found().filter(row => this.isTicked(row)) : [];
    return names.length ? `(${names.map(({ USR }) => USR).join(', ')})` : '';
  });

  ngOnInit(): void {
    if (this.users()) this.tick(this.followers(), true);
  }

  /** The users who already get a copy: those that the opener names, maybe none, else those who were ticked before. */
  private followers(): AnyRow[] {
    const { followers } = this.user;
    this.user.followers = [];
    if (typeof followers !== 'string') return this.rows().filter(({ CHK }) => CHK);
    const named = followers
      .toLowerCase()
      .split(',')
      .map(name => name.trim());
    return this.rows().filter(({ USR }) => named.includes(String(USR).toLowerCase()));
  }

  protected isTicked = (row: AnyRow): boolean => this.ticked().has(row);

  tick(rows: readonly AnyRow[], on: boolean): void {
    const ticked = new Set(this.ticked());
    for (const row of rows) {
      if (on) ticked.add(row);
      else ticked.delete(row);
    }
    this.ticked.set(ticked);
  }

  done(): void {
    if (!this.users()) return this.picked.emit(this.asFilter());
    // The ticks are kept on the opener's rows, for the next time.
    for (const row of this.rows()) row['CHK'] = this.isTicked(row);
    this.picked.emit(this.rows().filter(({ CHK }) => CHK));
  }

  /** The ticked names: `data` with quotes for the server's scripts, `data1` for the user to read. */
  private asFilter(): { data: string; data1: string } {
    const names = [...new Set([...this.ticked()].map(({ NAME }) => NAME))];
    return { data: names.map(name => `'${name}'`).join(','), data1: names.join(',') };
  }
}
