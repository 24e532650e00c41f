import { inject, Injectable } from '@angular/core';
import { monthNames } from '../platform/dates';
import { Overlays } from '../shared/picker/overlays.service';
import { monthParts, MonthPart, monthPeriod, partPeriod, Period } from '../shared/report/periods';
import type { Choice } from './choices/choices.page';

export interface ChosenPeriod extends Period {
  month: string;
}

/** Lets the user pick one of the last twelve months, or a part of one. */
@Injectable({ providedIn: 'root' })
export class PeriodChoice {
  private readonly overlays = inject(Overlays);

  async month(value = ''): Promise<ChosenPeriod | undefined> {
    const choices = monthNames.map(name => ({ value: name, label: name }));
    const month = await this.pick('Select Month', choices, value);
    return month ? { ...monthPeriod(month), month } : undefined;
  }

  async partOf(month: string): Promise<ChosenPeriod | undefined> {
    const part = await this.pick<MonthPart>(`Select Week of ${month}`, monthParts(month));
    return part && { ...partPeriod(part, month), month };
  }

  pick<Value extends string>(heading: string, choices: Choice<Value>[], value = ''): Promise<Value | undefined> {
    return this.overlays.modal('choices', { heading, choices, value });
  }
}
