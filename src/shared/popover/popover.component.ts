import { NgComponentOutlet } from '@angular/common';
import { Component, inject, OnInit, ViewEncapsulation } from '@angular/core';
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
export class PopoverComponent extends PanelInputs implements OnInit {
  /** Chosen once: the next popover's `calledfor` must not change this one. */
  protected readonly panel = panels.get(inject(UserService).calledfor) ?? null;

  ngOnInit(): void {
    const { popover } = this;
    popover?.addEventListener?.('didPresent', () => keepInWindow(popover));
  }
}

/** The kit places a panel once; one that grows afterwards scrolls before it leaves the window. */
function keepInWindow(popover: HTMLIonPopoverElement): void {
  const top = popover.shadowRoot?.querySelector('[part="content"]')?.getBoundingClientRect().top;
  if (top) popover.style.setProperty('--max-height', `calc(100vh - ${top + 12}px)`);
}
