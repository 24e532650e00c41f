import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { RenamestatePage } from './renamestate.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: RenamestatePage }])] })
export class RenamestatePageModule {}
