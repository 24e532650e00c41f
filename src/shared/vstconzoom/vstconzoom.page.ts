import { Component, OnInit, ViewEncapsulation } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { BarComponent } from '../bar/bar.component';
import { FieldComponent } from '../controls/field.component';
import { IconComponent } from '../controls/icon.component';
import { leaveModal } from '../picker/leave-modal';

interface MeterRecord {
  IMG?: string;
  INITIAL_METER?: string | number;
  METER?: string | number;
  METER_DIFF?: string | number;
}

/**
 * Shows a visit's picture, and its remarks and meter readings if the opener wants them. A photo just taken can be
 * discarded here: then the page closes with "NOIMAGE".
 */
@Component({
  selector: 'app-vstconzoom',
  imports: [BarComponent, FieldComponent, IconComponent, IonContent],
  templateUrl: './vstconzoom.page.html',
  styleUrl: './vstconzoom.page.scss',
  // These styles also make the modal around the page fill the screen.
  encapsulation: ViewEncapsulation.None,
})
export class VstconzoomPage implements OnInit {
  protected readonly close = leaveModal();

  // Set by the opener
  img = '';
  type?: string;
  pagetype?: string;
  INREMARK = '';
  OUTREMARK = '';
  data?: MeterRecord;

  protected kind = '';

  ngOnInit(): void {
    this.kind = this.type ?? this.pagetype ?? '';
  }
}
