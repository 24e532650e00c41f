import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { CompliancePage } from './compliance.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: CompliancePage }])] })
export class CompliancePageModule {}
