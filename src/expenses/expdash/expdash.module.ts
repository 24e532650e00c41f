import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { ExpdashPage } from './expdash.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: ExpdashPage }])] })
export class ExpdashPageModule {}
