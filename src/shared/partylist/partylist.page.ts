import { Component, ElementRef, inject, OnInit, viewChild } from '@angular/core';
import type { ViewDidEnter } from '@ionic/angular';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { UserService } from '../../session/user/user.service';
import { AnalysisListComponent } from './data/analysis-list/analysis-list.component';
import { LocationsComponent } from './data/locations/locations.component';
import { SettingsComponent } from './data/settings/settings.component';
import { TaskCardComponent } from './data/task-card/task-card.component';
import { ItemFormComponent } from './forms/item-form.component';
import { SmsGroupComponent } from './forms/sms-group.component';
import { Mode, modesFor } from './modes';
import { newParty, Pickers } from '../picker/pickers.service';
import { PartyPickerComponent } from './party-picker/party-picker.component';
import { PictureComponent } from './picture/picture.component';
import { RowListComponent } from './row-list/row-list.component';
import { TickListComponent } from './tick-list/tick-list.component';
import { ValueListComponent } from './value-list/value-list.component';

/**
 * The picker for parties and most other lists. A modal gets its mode as `type`, a page from the route's state or
 * `user.partytype`. The rows come from fields of `user`, and the modal closes with what the user has picked.
 */
@Component({
  selector: 'app-partylist',
  imports: [
    AnalysisListComponent,
    ItemFormComponent,
    LocationsComponent,
    PartyPickerComponent,
    PictureComponent,
    RowListComponent,
    SettingsComponent,
    SmsGroupComponent,
    TaskCardComponent,
    TickListComponent,
    ValueListComponent,
  ],
  templateUrl: './partylist.page.html',
  styleUrl: './partylist.page.scss',
})
export class PartylistPage implements OnInit, ViewDidEnter {
  private readonly user = inject(UserService);
  private readonly pickers = inject(Pickers);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly overlay = inject(IonModalToken, { optional: true });
  private readonly view = viewChild<{ enter?: () => void; closeHistory?: () => boolean }>('view');

  // What an opener may set
  type = (history.state as { partytype?: string } | null)?.partytype || this.user.partytype || 'LIST';
  label = '';
  dis_Party = '';
  popparty = '';

  protected mode: Mode = {};

  ngOnInit(): void {
    this.user.refresh_newtask = 'Y';
    this.mode = modesFor(this.user, this.label)[this.type] ?? {};
  }

  ionViewDidEnter(): void {
    this.view()?.enter?.();
    this.element.querySelector<HTMLInputElement>('input[type="search"]')?.focus();
  }

  /** Closes an open history within the page, so that the device's Back doesn't leave the page. */
  closesByBack = (): boolean => this.view()?.closeHistory?.() ?? false;

  close(result?: unknown): void {
    if (this.overlay) void this.overlay.dismiss(result);
    else if (result === newParty) this.pickers.addParty();
    else void this.user.navCtrl.navigateRoot('/new-task-in');
  }
}
