import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { SyncdataPage } from './syncdata.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: SyncdataPage }])] })
export class SyncdataPageModule {}
