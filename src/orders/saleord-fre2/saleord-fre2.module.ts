import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { SaleordFre2Page } from './saleord-fre2.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: SaleordFre2Page }])] })
export class SaleordFre2PageModule {}
