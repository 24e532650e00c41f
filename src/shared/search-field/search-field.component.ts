import { Component, input, model } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { searchOutline } from 'ionicons/icons';

/** The search field above a list. */
@Component({
  selector: 'app-search-field',
  imports: [IonIcon],
  styleUrl: './search-field.component.scss',
  template: `
    <label>
      <ion-icon name="search-outline" aria-hidden="true" />
      <span class="hidden-text">Search</span>
      <input
        type="search"
        autocomplete="off"
        spellcheck="false"
        enterkeyhint="search"
        [placeholder]="placeholder() || 'Search'"
        [value]="term()"
        (input)="term.set($any($event.target).value)"
      />
    </label>
  `,
})
export class SearchFieldComponent {
  readonly placeholder = input('');
  readonly term = model('');

  constructor() {
    addIcons({ searchOutline });
  }
}
