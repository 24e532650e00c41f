import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { VstconzoomPage } from './vstconzoom.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: VstconzoomPage }])] })
export class VstconzoomPageModule {}
