import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { SaleordViewPage } from './saleord-view.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: SaleordViewPage }])] })
export class SaleordViewPageModule {}
