import { Component } from '@angular/core';

/** The visit console's list, without an entry. */
@Component({ selector: 'app-empty-list-panel', template: `<div class="row"></div>` })
export class EmptyListComponent {}
