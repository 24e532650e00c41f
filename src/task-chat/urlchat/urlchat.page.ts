import { Component, inject } from '@angular/core';
import { IonContent, IonHeader, IonTitle, IonToolbar } from '@ionic/angular';
import { UserService } from '../../session/user/user.service';

@Component({
  selector: 'app-urlchat',
  templateUrl: './urlchat.page.html',
  imports: [IonContent, IonHeader, IonTitle, IonToolbar],
})
export class UrlchatPage {
  protected readonly user = inject(UserService);
}
