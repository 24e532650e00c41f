import { Component, input, OnInit, output, signal } from '@angular/core';
import { GentblGroup } from '../../../../session/rows';
import { IconComponent } from '../../../controls/icon.component';
import { MoreRowsComponent, pagesOf } from '../../../table/more-rows.component';
import { ListFrameComponent } from '../../frame/list-frame.component';
import { Mode } from '../../modes';
import { SettingsRowsComponent } from './settings-rows.component';

/** The rows of this group aren't shown, since they mean nothing to a reader. */
const closedGroup = 'Attendance tagging Requirement';

/** The settings that the device holds for work without a network, group by group. */
@Component({
  selector: 'app-settings',
  imports: [IconComponent, ListFrameComponent, MoreRowsComponent, SettingsRowsComponent],
  templateUrl: './settings.component.html',
  styleUrl: './settings.component.scss',
})
export class SettingsComponent implements OnInit {
  readonly mode = input.required<Mode>();
  readonly picked = output<unknown>();
  protected readonly groups = signal<GentblGroup[]>([]);
  protected readonly pages = pagesOf(this.groups);
  protected readonly open = signal(new Set<GentblGroup>());
  protected readonly waiting = signal(true);
  protected missing = false;

  async ngOnInit(): Promise<void> {
    const groups = await this.mode().load?.();
    this.missing = !groups;
    this.groups.set((groups ?? []) as unknown as GentblGroup[]);
    this.waiting.set(false);
  }

  protected toggle(group: GentblGroup): void {
    const others = this.mode().several ? [...this.open()].filter(held => held !== group) : [];
    this.open.set(new Set(this.open().has(group) ? others : [...others, group]));
  }

  protected rowsOf = ({ NAME, DATA }: GentblGroup) => (NAME === closedGroup ? [] : DATA);
}
