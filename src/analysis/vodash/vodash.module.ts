import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { VodashPage } from './vodash.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: VodashPage }])] })
export class VodashPageModule {}
