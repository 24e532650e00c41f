import { Component, inject } from '@angular/core';
import { Panel, PanelInputs } from '../panel';

/** With `VAL1`, `VAL` is the dashboard's new task view; without it, the code of a filter or of a range of days. */
export type AnalysisOptionResult = [{ VAL: string; VAL1?: string }];

const filters = [
  { code: 'C', caption: 'Tags' },
  { code: 'F', caption: 'Follow-Up Type' },
];
const days = [
  { code: 'T', caption: 'Today' },
  { code: 'W', caption: 'Week' },
  { code: 'M', caption: 'Month' },
];
const onPhones = [
  { heading: 'Filter', options: filters },
  { heading: 'Day Filter', options: days },
];

/**
 * The options of the analysis dashboard. On a desktop, each group has its own button there, which opens only that
 * group.
 */
@Component({
  selector: 'app-analysis-options-panel',
  template: `
    <h2>Options</h2>
    @if (withTaskView) {
      <fieldset>
        <legend>Task :</legend>
        @for (view of views; track view.value) {
          <label>
            <input
              type="radio"
              name="task-view"
              [checked]="view.value === taskMode"
              (change)="close([{ VAL: view.value, VAL1: taskInstance }])"
            />
            {{ view.caption }}
          </label>
        }
      </fieldset>
    }
    @for (group of groups; track group) {
      @if (group.heading) {
        <h3>{{ group.heading }}</h3>
      }
      @for (option of group.options; track option.code) {
        <button class="row" type="button" (click)="close([{ VAL: option.code }])">{{ option.caption }}</button>
      }
    }
  `,
  styles: `
    h2 {
      padding: 16px 16px 8px;
    }
    fieldset {
      display: grid;
      grid-template-columns: 1fr 1fr;
      margin: 0;
      padding: 0 16px 8px;
      border: 0;
    }
    legend,
    h3 {
      margin: 0;
      padding: 12px 0 4px;
      color: var(--faint-txt-clr);
      font-size: 13px;
      font-weight: 600;
    }
    h3 {
      padding-inline: 16px;
    }
    label {
      display: flex;
      align-items: center;
      gap: 10px;
      min-height: var(--target);
    }
    input {
      width: 20px;
      height: 20px;
      accent-color: var(--prim-clr);
    }
  `,
})
export class AnalysisOptionsComponent extends Panel<AnalysisOptionResult> {
  private readonly inputs = inject(PanelInputs);
  protected readonly views = [
    { value: 'OPENED', caption: 'Open' },
    { value: 'CLOSED', caption: 'Close' },
  ];
  protected readonly taskMode = this.inputs.TASK_MODE;
  protected readonly taskInstance = this.user.app_type === 'TASK' ? this.inputs.TASK_INSTANCE : 'SINGLE';
  protected readonly withTaskView = this.user.calledfor === 'VODASH_MORE';
  protected readonly groups = this.groupsOf(this.user.calledfor);

  private groupsOf(panel: string): { heading?: string; options: typeof days }[] {
    if (panel === 'VODASH_DAYOPT') return [{ options: days }];
    if (panel === 'VODASH_FLTOPT') return [{ options: filters }];
    return this.user.varplatform === 'core' ? [] : onPhones;
  }
}
