import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { AppOptPage } from './app-opt.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: AppOptPage }])] })
export class AppOptPageModule {}
