import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { CheckinprojectPage } from './checkinproject.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: CheckinprojectPage }])] })
export class CheckinprojectPageModule {}
