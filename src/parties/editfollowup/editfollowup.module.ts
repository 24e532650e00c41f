import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { EditfollowupPage } from './editfollowup.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: EditfollowupPage }])] })
export class EditfollowupPageModule {}
