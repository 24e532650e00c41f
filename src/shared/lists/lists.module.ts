import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { ListsPage } from './lists.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: ListsPage }])] })
export class ListsPageModule {}
