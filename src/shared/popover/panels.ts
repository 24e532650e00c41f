import { Type } from '@angular/core';
import { AnalysisOptionsComponent } from './options/analysis-options.component';
import { VerifyCloseComponent } from './close/verify-close.component';
import { LeaveDatesComponent } from './dates/leave-dates.component';
import { TargetDateComponent } from './dates/target-date.component';
import { TaskDetailsComponent } from './dates/task-details.component';
import { DateFilterComponent } from './filters/date-filter.component';
import { DaysFilterComponent } from './filters/days-filter.component';
import { ProjectFilterComponent } from './filters/project-filter.component';
import { InfoComponent } from './info/info.component';
import { PartySheetComponent } from './sheet/party-sheet.component';

/** Each panel's name in `calledfor`, letter for letter, and the component that shows it. */
export const panels = new Map<string, Type<unknown>>([
  ['INFO', InfoComponent],
  ['Filter Followup', DaysFilterComponent],
  ['PROJECT DATA FILTER', ProjectFilterComponent],
  ['EXPCONSOLE DATA FILTER', DateFilterComponent],
  ['TASK STATUS DATA FILTER', DateFilterComponent],
  ['Change Target date', TargetDateComponent],
  ['LEAVE_DATE', LeaveDatesComponent],
  ['TASK DETAILS', TaskDetailsComponent],
  ['Verify & Close', VerifyCloseComponent],
  ['PARTYEXCEL', PartySheetComponent],
  ['VODASH_MORE', AnalysisOptionsComponent],
  ['VODASH_DAYOPT', AnalysisOptionsComponent],
  ['VODASH_FLTOPT', AnalysisOptionsComponent],
]);
