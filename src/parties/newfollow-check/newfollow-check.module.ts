import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { NewfollowCheckPage } from './newfollow-check.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: NewfollowCheckPage }])] })
export class NewfollowCheckPageModule {}
