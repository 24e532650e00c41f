import { NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { CompliancedonePage } from './compliancedone.page';

@NgModule({ imports: [RouterModule.forChild([{ path: '', component: CompliancedonePage }])] })
export class CompliancedonePageModule {}
