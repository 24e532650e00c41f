import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { BeatplanPage } from './beatplan.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: BeatplanPage }])] })
export class BeatplanPageModule {}
