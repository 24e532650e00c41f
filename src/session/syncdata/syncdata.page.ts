import { Component, inject } from '@angular/core';
import { IonContent, IonHeader, IonTitle, IonToolbar } from '@ionic/angular';
import { UserService } from '../user/user.service';

@Component({
  selector: 'app-syncdata',
  templateUrl: './syncdata.page.html',
  imports: [IonContent, IonHeader, IonTitle, IonToolbar],
})
export class SyncdataPage {
  protected readonly user = inject(UserService);
}
