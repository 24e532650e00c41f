import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { NewpartyPage } from './newparty.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: NewpartyPage }])] })
export class NewpartyPageModule {}
