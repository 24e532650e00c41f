import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { DirectionGeoPage } from './direction-geo.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: DirectionGeoPage }])] })
export class DirectionGeoPageModule {}
