import { Component, inject } from '@angular/core';
import { IonContent, IonHeader, IonTitle, IonToolbar, NavController, ViewWillEnter } from '@ionic/angular';
import { AppStorage } from '../../platform/storage';
import { PartyRow } from '../../session/rows';
import { Session } from '../../session/session.service';
import { UserService } from '../../session/user/user.service';
import { LoadingComponent } from '../../shared/loading/loading.component';

@Component({
  selector: 'app-new-task-in',
  templateUrl: './new-task-in.page.html',
  imports: [IonContent, IonHeader, IonTitle, IonToolbar, LoadingComponent],
})
export class NewTaskInPage implements ViewWillEnter {
  protected readonly user = inject(UserService);
  protected readonly nav = inject(NavController);
  protected readonly session = inject(Session);
  private readonly storage = inject(AppStorage);
  protected parties = 0;

  async ionViewWillEnter(): Promise<void> {
    this.user.getparty_loadinfo().subscribe(rows => (this.parties = rows.length));
    if (!this.user.varUsr) await this.user.getstore();
    this.parties = (await this.storage.get<PartyRow[]>('PARTYLIST'))?.length ?? 0;
  }
}
