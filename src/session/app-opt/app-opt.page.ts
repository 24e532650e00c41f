import { Component, inject } from '@angular/core';
import { IonContent, IonHeader, IonTitle, IonToolbar } from '@ionic/angular';
import { UserService } from '../user/user.service';

@Component({
  selector: 'app-app-opt',
  templateUrl: './app-opt.page.html',
  imports: [IonContent, IonHeader, IonTitle, IonToolbar],
})
export class AppOptPage {
  protected readonly user = inject(UserService);
}
