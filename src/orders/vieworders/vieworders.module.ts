import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { ViewordersPage } from './vieworders.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: ViewordersPage }])] })
export class ViewordersPageModule {}
