import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { GmapPage } from './gmap.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: GmapPage }])] })
export class GmapPageModule {}
