import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { AddusrPage } from './addusr.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: AddusrPage }])] })
export class AddusrPageModule {}
