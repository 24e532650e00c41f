import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { ViewbeatPage } from './viewbeat.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: ViewbeatPage }])] })
export class ViewbeatPageModule {}
