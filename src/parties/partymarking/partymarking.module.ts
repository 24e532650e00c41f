import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { PartymarkingPage } from './partymarking.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: PartymarkingPage }])] })
export class PartymarkingPageModule {}
