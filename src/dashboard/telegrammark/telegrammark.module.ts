import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { TelegrammarkPage } from './telegrammark.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: TelegrammarkPage }])] })
export class TelegrammarkPageModule {}
