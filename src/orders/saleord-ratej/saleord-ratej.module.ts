import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { SaleordRatejPage } from './saleord-ratej.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: SaleordRatejPage }])] })
export class SaleordRatejPageModule {}
