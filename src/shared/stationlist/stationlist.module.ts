import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { StationlistPage } from './stationlist.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: StationlistPage }])] })
export class StationlistPageModule {}
