import { Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { BarComponent } from '../../shared/bar/bar.component';

@Component({
  selector: 'app-mytest',
  imports: [BarComponent, IonContent],
  template: `
    <app-bar heading="mytest" home="/dashboard" />
    <ion-content><p class="empty">Nothing can be done on this page yet.</p></ion-content>
  `,
})
export class MytestPage {}
