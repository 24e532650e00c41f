import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { ProjectdetailPage } from './projectdetail.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: ProjectdetailPage }])] })
export class ProjectdetailPageModule {}
