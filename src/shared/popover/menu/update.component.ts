import { Component } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { Panel } from '../panel';

/** Announces a newer version. The opener installs it however the user closes this panel. */
@Component({
  selector: 'app-update-panel',
  template: `
    <form (ngSubmit)="close()">
      <h2>Update Available</h2>
      <p>An Update is available, The latest version is now {{ user.version }}. Click to Update the latest version.</p>
      <button class="main-action">Update</button>
    </form>
  `,
  imports: [FormsModule],
})
export class UpdateComponent extends Panel {}
