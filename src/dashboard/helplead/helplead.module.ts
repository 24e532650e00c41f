import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { HelpleadPage } from './helplead.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: HelpleadPage }])] })
export class HelpleadPageModule {}
