import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { TaskdashDetPage } from './taskdash-det.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: TaskdashDetPage }])] })
export class TaskdashDetPageModule {}
