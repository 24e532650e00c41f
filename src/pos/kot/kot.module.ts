import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { KotPage } from './kot.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: KotPage }])] })
export class KotPageModule {}
