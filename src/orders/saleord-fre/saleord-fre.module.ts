import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { SaleordFrePage } from './saleord-fre.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: SaleordFrePage }])] })
export class SaleordFrePageModule {}
