import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { CheckinOfflinePage } from './checkin-offline.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: CheckinOfflinePage }])] })
export class CheckinOfflinePageModule {}
