import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { ProductmasterPage } from './productmaster.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: ProductmasterPage }])] })
export class ProductmasterPageModule {}
