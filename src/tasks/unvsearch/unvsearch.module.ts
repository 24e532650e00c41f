import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { UnvsearchPage } from './unvsearch.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: UnvsearchPage }])] })
export class UnvsearchPageModule {}
