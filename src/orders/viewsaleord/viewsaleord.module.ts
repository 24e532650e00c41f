import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { ViewsaleordPage } from './viewsaleord.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: ViewsaleordPage }])] })
export class ViewsaleordPageModule {}
