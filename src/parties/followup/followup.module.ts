import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { FollowupPage } from './followup.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: FollowupPage }])] })
export class FollowupPageModule {}
