import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { TaskInPage } from './task-in.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: TaskInPage }])] })
export class TaskInPageModule {}
