import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IconComponent } from './icon.component';
import type { IconName } from './icons';

/** A round button that shows only an icon. Its text is both the accessible name and the tooltip. */
@Component({
  selector: 'button[appIconButton]',
  imports: [IconComponent],
  template: '<ion-icon [name]="icon()" /><ng-content />',
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { class: 'icon-button', type: 'button', '[title]': 'name()', '[attr.aria-label]': 'name()' },
})
export class IconButtonComponent {
  readonly name = input.required<string>({ alias: 'appIconButton' });
  readonly icon = input.required<IconName>();
}
