import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { LeadstatusPage } from './leadstatus.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: LeadstatusPage }])] })
export class LeadstatusPageModule {}
