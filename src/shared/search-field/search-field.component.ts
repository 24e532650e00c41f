import { IconComponent } from '../controls/icon.component';
import { Component, input, model } from '@angular/core';

@Component({
  selector: 'app-search-field',
  imports: [IconComponent],
  styleUrl: './search-field.component.scss',
  template: `
    <label>
      <ion-icon name="search-outline" />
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
}
