import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { ExpdashdetPage } from './expdashdet.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: ExpdashdetPage }])] })
export class ExpdashdetPageModule {}
