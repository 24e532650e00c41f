import { NgComponentOutlet } from '@angular/common';
import { Component, inject, ViewEncapsulation } from '@angular/core';
import { UserService } from '../../session/user/user.service';
import { PanelInputs } from './panel';
import { panels } from './panels';

/** The one popover of the app. A page names the panel in `calledfor` before it opens it. */
@Component({
  selector: 'app-popover',
  template: `<ng-container [ngComponentOutlet]="panel" />`,
  styleUrl: './popover.component.scss',
  // The panels share these styles, and the kit's frame around them takes its size from here.
  encapsulation: ViewEncapsulation.None,
  imports: [NgComponentOutlet],
  providers: [{ provide: PanelInputs, useExisting: PopoverComponent }],
})
export class PopoverComponent extends PanelInputs {
  /** Chosen once: the next popover's `calledfor` must not change this one. */
  protected readonly panel = panels.get(inject(UserService).calledfor) ?? null;
}
