import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { UserwiserprtPage } from './userwiserprt.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: UserwiserprtPage }])] })
export class UserwiserprtPageModule {}
