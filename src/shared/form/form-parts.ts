import { FormsModule } from '@angular/forms';
import { BusyDirective } from '../controls/busy.directive';
import { FieldComponent } from '../controls/field.component';
import { IconButtonComponent } from '../controls/icon-button.component';
import { IconComponent } from '../controls/icon.component';
import { FormFootComponent } from './form-foot.component';

/** The imports of every page with a form. */
export const formParts = [
  BusyDirective,
  FieldComponent,
  FormFootComponent,
  FormsModule,
  IconButtonComponent,
  IconComponent,
] as const;
