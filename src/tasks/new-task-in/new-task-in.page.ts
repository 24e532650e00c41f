import { Component, inject } from '@angular/core';
import { IonButtons, IonContent, IonHeader, IonTitle, IonToolbar, ViewWillEnter } from '@ionic/angular';
import { AppStorage } from '../../platform/storage';
import { PartyRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { LoadingComponent } from '../../shared/loading/loading.component';
import { Overlays } from '../../shared/overlays.service';
import { noPicture, userPicture } from '../../shared/user-picture';

@Component({
  selector: 'app-new-task-in',
  templateUrl: './new-task-in.page.html',
  imports: [IonButtons, IonContent, IonHeader, IonTitle, IonToolbar, LoadingComponent],
})
export class NewTaskInPage implements ViewWillEnter {
  protected readonly user = inject(UserService);
  protected readonly overlays = inject(Overlays);
  private readonly storage = inject(AppStorage);
  protected parties = 0;
  protected picture = noPicture;

  async ionViewWillEnter(): Promise<void> {
    this.user.getparty_loadinfo().subscribe(rows => (this.parties = rows.length));
    if (!this.user.varUsr) await this.user.getstore();
    this.picture = await userPicture(this.storage, this.user.varUsr);
    this.parties = (await this.storage.get<PartyRow[]>('PARTYLIST'))?.length ?? 0;
  }
}
