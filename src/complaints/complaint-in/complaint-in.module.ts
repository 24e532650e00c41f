import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { ComplaintInPage } from './complaint-in.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: ComplaintInPage }])] })
export class ComplaintInPageModule {}
