import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { NewTaskInPage } from './new-task-in.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: NewTaskInPage }])] })
export class NewTaskInPageModule {}
