import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { DayendReportPage } from './dayend-report.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: DayendReportPage }])] })
export class DayendReportPageModule {}
