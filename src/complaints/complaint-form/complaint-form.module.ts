import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { ComplaintFormPage } from './complaint-form.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: ComplaintFormPage }])] })
export class ComplaintFormPageModule {}
