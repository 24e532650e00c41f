import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { ResetpwdPage } from './resetpwd.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: ResetpwdPage }])] })
export class ResetpwdPageModule {}
