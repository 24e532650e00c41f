import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { ExpconsolePage } from './expconsole.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: ExpconsolePage }])] })
export class ExpconsolePageModule {}
