import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { CheckoutOfflinePage } from './checkout-offline.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: CheckoutOfflinePage }])] })
export class CheckoutOfflinePageModule {}
