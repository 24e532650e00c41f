import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormsModule } from '@angular/forms';
import { FieldComponent } from './field.component';

@Component({
  template: `
    <label appField="Typed"><input [(ngModel)]="value" /></label>
    <label appField="Day"><input type="date" [(ngModel)]="value" /></label>
    <label appField="Listed">
      <select [(ngModel)]="value">
        <option value=""></option>
        <option>2026-01-05</option>
      </select>
    </label>
    <button appField="Picked">
      <output>{{ value }}</output>
    </button>
  `,
  imports: [FieldComponent, FormsModule],
})
class FormComponent {
  value = '';
}

it('shows the label in place of a missing value, for every kind of control', async () => {
  const fixture = TestBed.createComponent(FormComponent);
  const blank = async (): Promise<string[]> => {
    fixture.changeDetectorRef.markForCheck();
    fixture.autoDetectChanges();
    await fixture.whenStable();
    const fields = (fixture.nativeElement as HTMLElement).querySelectorAll('.field.blank > span');
    return [...fields].map(label => label.textContent);
  };
  expect(await blank()).toEqual(['Typed', 'Day', 'Listed', 'Picked']);
  fixture.componentInstance.value = '2026-01-05';
  expect(await blank()).toEqual([]);
  fixture.componentInstance.value = '';
  expect(await blank()).toEqual(['Typed', 'Day', 'Listed', 'Picked']);
});
