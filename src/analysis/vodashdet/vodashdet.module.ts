import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { VodashdetPage } from './vodashdet.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: VodashdetPage }])] })
export class VodashdetPageModule {}
