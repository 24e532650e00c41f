import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { BeatvisitPage } from './beatvisit.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: BeatvisitPage }])] })
export class BeatvisitPageModule {}
