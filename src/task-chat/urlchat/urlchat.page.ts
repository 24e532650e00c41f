import { Component, inject, OnInit } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonContent, IonHeader, IonTitle, IonToolbar } from '@ionic/angular';
import { UserService } from '../../session/user/user.service';

@Component({
  selector: 'app-urlchat',
  templateUrl: './urlchat.page.html',
  imports: [IonContent, IonHeader, IonTitle, IonToolbar],
})
export class UrlchatPage implements OnInit {
  protected readonly user = inject(UserService);
  private readonly route = inject(ActivatedRoute);
  protected task = '';

  ngOnInit(): void {
    this.task = this.route.snapshot.queryParamMap.get('id1') ?? '';
  }
}
