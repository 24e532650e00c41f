import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { MytestPage } from './mytest.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: MytestPage }])] })
export class MytestPageModule {}
