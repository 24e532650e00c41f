import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { SendwhatsappPage } from './sendwhatsapp.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: SendwhatsappPage }])] })
export class SendwhatsappPageModule {}
