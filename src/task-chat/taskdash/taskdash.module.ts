import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { TaskdashPage } from './taskdash.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: TaskdashPage }])] })
export class TaskdashPageModule {}
