import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { ProductdashPage } from './productdash.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: ProductdashPage }])] })
export class ProductdashPageModule {}
