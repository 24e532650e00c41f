import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { UsermarkingPage } from './usermarking.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: UsermarkingPage }])] })
export class UsermarkingPageModule {}
