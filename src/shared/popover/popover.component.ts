import { NgComponentOutlet } from '@angular/common';
import { Component, inject, OnInit, ViewEncapsulation } from '@angular/core';
import { UserService } from '../../session/user/user.service';
import { PanelInputs } from './panel';
import { panels } from './panels';

/** The distance in pixels between a panel and the window's edge */
const gap = 12;

/** The only popover of the app. Openers set `calledfor` to the name of the panel that it should show. */
@Component({
  selector: 'app-popover',
  template: `<ng-container [ngComponentOutlet]="panel" />`,
  styleUrl: './popover.component.scss',
  // All panels share these styles, which also set the size of Ionic's popover around them.
  encapsulation: ViewEncapsulation.None,
  imports: [NgComponentOutlet],
  providers: [{ provide: PanelInputs, useExisting: PopoverComponent }],
  host: { '(window:resize)': 'keepInWindow()' },
})
export class PopoverComponent extends PanelInputs implements OnInit {
  /** Read only once, as the next popover's `calledfor` must not change this one. */
  protected readonly panel = panels.get(inject(UserService).calledfor) ?? null;

  ngOnInit(): void {
    this.popover?.addEventListener?.('didPresent', () => this.keepInWindow());
  }

  /**
   * Moves the panel up if it is too long for the room below its opener, or if a phone's keyboard covers it. Ionic
   * places a panel only once, and squeezes a long one. A panel that grows later scrolls at the window's edge.
   */
  protected keepInWindow(): void {
    const frame = this.popover?.shadowRoot?.querySelector<HTMLElement>('[part="content"]');
    if (!this.popover || !frame) return;
    const { style } = this.popover;
    for (const name of ['--max-height', '--offset-y']) style.removeProperty(name);
    frame.style.bottom = '';
    const { top, bottom } = frame.getBoundingClientRect();
    const raised = Math.max(Math.min(top, gap), Math.min(top, top - bottom + innerHeight - gap));
    style.setProperty('--offset-y', `${raised - top}px`);
    style.setProperty('--max-height', `${innerHeight - raised - gap}px`);
  }
}
