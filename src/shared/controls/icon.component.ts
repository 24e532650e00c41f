import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { defineCustomElement } from 'ionicons/components/ion-icon.js';
import type { IconName } from './icons';
import './icons';

defineCustomElement();

/** Ionic's icon, limited to the names in `icons.ts`. Screen readers skip it unless it has an `aria-label`. */
@Component({
  selector: 'ion-icon',
  template: '',
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: {
    '[attr.name]': 'name()',
    '[attr.aria-label]': 'label() || null',
    '[attr.aria-hidden]': 'label() ? null : true',
  },
})
export class IconComponent {
  readonly name = input.required<IconName>();
  // eslint-disable-next-line @angular-eslint/no-input-rename -- Templates write it as on any other element.
  readonly label = input<string | null>('', { alias: 'aria-label' });
}
