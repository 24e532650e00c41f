import { Type } from '@angular/core';
import { ChoiceComponent } from './additions/choice.component';
import { PartyListComponent } from './additions/party-list.component';
import { RenameComponent } from './additions/rename.component';
import { VerifyCloseComponent } from './close/verify-close.component';
import { LeaveDatesComponent } from './dates/leave-dates.component';
import { TargetDateComponent } from './dates/target-date.component';
import { TaskDetailsComponent } from './dates/task-details.component';
import { DateFilterComponent } from './filters/date-filter.component';
import { DaysFilterComponent } from './filters/days-filter.component';
import { ProjectFilterComponent } from './filters/project-filter.component';
import { InfoComponent } from './info/info.component';
import { EmptyListComponent } from './menu/empty-list.component';
import { MenuComponent } from './menu/menu.component';
import { UpdateComponent } from './menu/update.component';
import { AnalysisOptionsComponent } from './options/analysis-options.component';
import { PartySheetComponent } from './sheet/party-sheet.component';
import { AllocateComponent } from './task/allocate.component';
import { CloseRemarkComponent } from './task/close-remark.component';
import { OtpComponent } from './task/otp.component';
import { ReopenComponent } from './task/reopen.component';
import { WhatsappComponent } from './whatsapp/whatsapp.component';

/** The component for each value of `calledfor`. */
export const panels = new Map<string, Type<unknown>>([
  ['DASHMENU', MenuComponent],
  ['UPDATE', UpdateComponent],
  ['INFO', InfoComponent],
  ['ADD_GENTBL', ChoiceComponent],
  ['Add Station', PartyListComponent],
  ['Add State', PartyListComponent],
  ['Add CTG TYPE', PartyListComponent],
  ['Change Party Name', RenameComponent],
  ['OPEN CHECKIN', ReopenComponent],
  ['ASK OTP', OtpComponent],
  ['WHATSAPP_INFO', WhatsappComponent],
  ['Filter Followup', DaysFilterComponent],
  ['PROJECT DATA FILTER', ProjectFilterComponent],
  ['EXPCONSOLE DATA FILTER', DateFilterComponent],
  ['TASK STATUS DATA FILTER', DateFilterComponent],
  ['Change Target date', TargetDateComponent],
  ['LEAVE_DATE', LeaveDatesComponent],
  ['TASK DETAILS', TaskDetailsComponent],
  ['PARTYEXCEL', PartySheetComponent],
  ['VODASH_MORE', AnalysisOptionsComponent],
  ['VODASH_DAYOPT', AnalysisOptionsComponent],
  ['VODASH_FLTOPT', AnalysisOptionsComponent],

  // Nothing opens these yet
  ['VISITCONSOLE', EmptyListComponent],
  ['ALLOCATE_TO', AllocateComponent],
  ['ASK CLOSE REMARK', CloseRemarkComponent],
  ['Verify & Close', VerifyCloseComponent],
]);
