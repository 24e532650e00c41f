import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { PreordersPage } from './preorders.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: PreordersPage }])] })
export class PreordersPageModule {}
