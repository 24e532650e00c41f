import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { TaskstatusPage } from './taskstatus.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: TaskstatusPage }])] })
export class TaskstatusPageModule {}
