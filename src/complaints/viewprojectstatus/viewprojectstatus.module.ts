import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { ViewprojectstatusPage } from './viewprojectstatus.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: ViewprojectstatusPage }])] })
export class ViewprojectstatusPageModule {}
