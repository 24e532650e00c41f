import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { defineCustomElement } from 'ionicons/components/ion-icon.js';
import type { IconName } from './icons';
import './icons';

defineCustomElement();

/** The kit's icon, by a name that the app has. It is mute beside words; where it stands alone, its label says what it is. */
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
  // eslint-disable-next-line @angular-eslint/no-input-rename -- Templates say it as for any other element.
  readonly label = input<string | null>('', { alias: 'aria-label' });
}
