import { NgTemplateOutlet } from '@angular/common';
import { Component, inject, input, output } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { addIcons } from 'ionicons';
import { alarmOutline, gridOutline, refreshOutline } from 'ionicons/icons';
import { time12 } from '../../../platform/dates';
import { toInitialCap } from '../../../platform/text';
import { UserService } from '../../../session/user/user.service';
import { LogoComponent } from '../../../shared/logo.component';
import { TaskView } from '../task-view';

@Component({
  selector: 'app-home-header',
  templateUrl: './home-header.component.html',
  styleUrl: './home-header.component.scss',
  imports: [IonButtons, IonHeader, IonIcon, IonToolbar, LogoComponent, NgTemplateOutlet],
})
export class HomeHeaderComponent {
  protected readonly user = inject(UserService);
  protected readonly view = inject(TaskView);
  readonly todayreminder_count = input.required<number>();
  readonly refreshed = output();
  readonly dashboard = output();
  readonly reminders = output();
  readonly menu = output<Event>();

  protected readonly toInitialCap = toInitialCap;

  constructor() {
    addIcons({ alarmOutline, gridOutline, refreshOutline });
  }

  protected get refreshedAt(): string {
    return this.view.refreshedAt ? time12(this.view.refreshedAt) : '';
  }
}
