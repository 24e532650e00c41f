import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { VstconsolePage } from './vstconsole.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: VstconsolePage }])] })
export class VstconsolePageModule {}
