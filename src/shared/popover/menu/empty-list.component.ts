import { Component } from '@angular/core';

/** The empty list of the visit console. */
@Component({
  selector: 'app-empty-list-panel',
  template: `<h2>Visits</h2>
    <p class="faint">No entries.</p>`,
  styles: ':host { display: block; padding: 16px; }',
})
export class EmptyListComponent {}
