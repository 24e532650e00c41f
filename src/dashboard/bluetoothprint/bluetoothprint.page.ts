import { Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { BarComponent } from '../../shared/bar/bar.component';
import { IconButtonComponent } from '../../shared/controls/icon-button.component';

interface Printer {
  name: string;
  id: string;
}

/** A placeholder for the choice of a Bluetooth printer. It doesn't search for printers yet, and prints nothing. */
@Component({
  selector: 'app-bluetoothprint',
  imports: [BarComponent, IconButtonComponent, IonContent],
  template: `
    <app-bar heading="Bluetoothprint" home="/dashboard" />
    <ion-content>
      @if (!hide_bllist) {
        <h2>Paired Devices</h2>
        @for (printer of bl_list; track printer.id) {
          <button class="row" type="button" (click)="selectPrinter(printer.id)">
            <span class="grow">
              <strong>{{ printer.name }}</strong>
              <span class="faint">{{ printer.id }}</span>
            </span>
          </button>
        } @empty {
          <p class="faint">No printer is paired with this device.</p>
        }
      }
      <p>
        Selected Printer : <b>{{ selected_printer }}</b>
        @if (selected_printer) {
          <button appIconButton="Choose another printer" icon="refresh-outline" (click)="refresh_bl()"></button>
        }
      </p>
      <button class="main-action" type="button" disabled>Print</button>
    </ion-content>
  `,
  styles: 'ion-content { --padding-top: 16px; --padding-start: 16px; --padding-end: 16px; }',
})
export class BluetoothprintPage {
  protected readonly bl_list: Printer[] = [];
  protected selected_printer = '';
  protected hide_bllist = false;

  protected selectPrinter(id: string): void {
    this.selected_printer = id;
    this.hide_bllist = true;
  }

  protected refresh_bl(): void {
    this.selected_printer = '';
    this.hide_bllist = false;
  }
}
