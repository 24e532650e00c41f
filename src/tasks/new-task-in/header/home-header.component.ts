import { NgTemplateOutlet } from '@angular/common';
import { Component, inject, input, output } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { time12 } from '../../../platform/dates';
import { toInitialCap } from '../../../platform/text';
import { UserService } from '../../../session/user/user.service';
import { IconComponent } from '../../../shared/controls/icon.component';
import { IconButtonComponent } from '../../../shared/controls/icon-button.component';
import { LogoComponent } from '../../../shared/login/logo.component';
import { TaskView } from '../task-view';

@Component({
  selector: 'app-home-header',
  templateUrl: './home-header.component.html',
  styleUrl: './home-header.component.scss',
  imports: [IconButtonComponent, IconComponent, IonButtons, IonHeader, IonToolbar, LogoComponent, NgTemplateOutlet],
})
export class HomeHeaderComponent {
  protected readonly user = inject(UserService);
  protected readonly view = inject(TaskView);
  readonly todayreminder_count = input.required<number>();
  readonly refreshed = output();
  /** Opens the task dashboard with its counts */
  readonly dashboard = output();
  /** Opens the main dashboard, from which users start visits and their working day */
  readonly fieldWork = output();
  readonly reminders = output();
  readonly menu = output<Event>();

  protected readonly toInitialCap = toInitialCap;

  protected get refreshedAt(): string {
    return this.view.refreshedAt ? time12(this.view.refreshedAt) : '';
  }
}
