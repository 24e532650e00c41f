import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { AndroidHomePage } from './android-home.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: AndroidHomePage }])] })
export class AndroidHomePageModule {}
