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

/** Shows a visit's picture with what belongs to it, or one just taken, which "NOIMAGE" throws away. */
@Component({
  selector: 'app-vstconzoom',
  imports: [BarComponent, FieldComponent, IconComponent, IonContent],
  templateUrl: './vstconzoom.page.html',
  styleUrl: './vstconzoom.page.scss',
  // The modal around it fills the screen.
  encapsulation: ViewEncapsulation.None,
})
export class VstconzoomPage implements OnInit {
  protected readonly close = leaveModal();

  // What an opener may set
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
