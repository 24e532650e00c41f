import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { AddtaskModalPage } from './addtask-modal.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: AddtaskModalPage }])] })
export class AddtaskModalPageModule {}
