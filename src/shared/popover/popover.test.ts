import { Component, inject } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { UserService } from '../../session/user/user.service';
import { PanelInputs } from './panel';
import { panels } from './panels';
import { PopoverComponent } from './popover.component';

@Component({ selector: 'app-probe', template: `{{ code }}` })
class ProbeComponent {
  protected readonly code = inject(PanelInputs).OTPTOMATCH;
}

function open(calledfor: string, inputs: object = {}) {
  TestBed.inject(UserService).calledfor = calledfor;
  const popover = TestBed.createComponent(PopoverComponent);
  for (const [name, value] of Object.entries(inputs)) popover.componentRef.setInput(name, value);
  popover.detectChanges();
  return popover;
}

describe('the popover', () => {
  it('shows the panel that was called for, with its inputs, whatever is called for later', () => {
    panels.set('PROBE', ProbeComponent);
    const popover = open('PROBE', { OTPTOMATCH: '0457' });
    TestBed.inject(UserService).calledfor = 'INFO';
    popover.detectChanges();
    expect(popover.nativeElement.textContent).toBe('0457');
  });

  it('is empty for a name that no panel has letter for letter', () => {
    expect(open('info').nativeElement.textContent).toBe('');
  });
});
