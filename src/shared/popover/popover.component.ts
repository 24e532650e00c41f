import { NgComponentOutlet } from '@angular/common';
import { Component, inject, OnInit, ViewEncapsulation } from '@angular/core';
import { UserService } from '../../session/user/user.service';
import { PanelInputs } from './panel';
import { panels } from './panels';

/** Between a panel and the window's edge */
const gap = 12;

/** The one popover of the app. A page names the panel in `calledfor` before it opens it. */
@Component({
  selector: 'app-popover',
  template: `<ng-container [ngComponentOutlet]="panel" />`,
  styleUrl: './popover.component.scss',
  // The panels share these styles, and the kit's frame around them takes its size from here.
  encapsulation: ViewEncapsulation.None,
  imports: [NgComponentOutlet],
  providers: [{ provide: PanelInputs, useExisting: PopoverComponent }],
  host: { '(window:resize)': 'keepInWindow()' },
})
export class PopoverComponent extends PanelInputs implements OnInit {
  /** Chosen once: the next popover's `calledfor` must not change this one. */
  protected readonly panel = panels.get(inject(UserService).calledfor) ?? null;

  ngOnInit(): void {
    this.popover?.addEventListener?.('didPresent', () => this.keepInWindow());
  }

  /**
   * The kit places a panel once, and squeezes one that is too long for the room below. Here it rises instead, also above
   * a phone's keyboard; one that grows afterwards scrolls before it leaves the window.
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
