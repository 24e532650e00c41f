import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { UpldimgPage } from './upldimg.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: UpldimgPage }])] })
export class UpldimgPageModule {}
