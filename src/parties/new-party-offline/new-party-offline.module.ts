import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { NewPartyOfflinePage } from './new-party-offline.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: NewPartyOfflinePage }])] })
export class NewPartyOfflinePageModule {}
