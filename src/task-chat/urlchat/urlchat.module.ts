import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { UrlchatPage } from './urlchat.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: UrlchatPage }])] })
export class UrlchatPageModule {}
