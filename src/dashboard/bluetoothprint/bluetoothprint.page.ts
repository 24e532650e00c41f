import { Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { refreshOutline } from 'ionicons/icons';
import { BarComponent } from '../../shared/bar/bar.component';

interface Printer {
  name: string;
  id: string;
}

/** Where a Bluetooth printer will be chosen. No printer is looked for yet, and nothing is printed. */
@Component({
  selector: 'app-bluetoothprint',
  imports: [BarComponent, IonContent, IonIcon],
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
        }
      }
      <p>
        Selected Printer : <b>{{ selected_printer }}</b>
        <button class="icon-button" type="button" aria-label="Choose another printer" (click)="refresh_bl()">
          <ion-icon name="refresh-outline" aria-hidden="true" />
        </button>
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

  constructor() {
    addIcons({ refreshOutline });
  }

  protected selectPrinter(id: string): void {
    this.selected_printer = id;
    this.hide_bllist = true;
  }

  protected refresh_bl(): void {
    this.selected_printer = '';
    this.hide_bllist = false;
  }
}
