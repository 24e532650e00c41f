import { Component, computed, inject, OnInit, signal } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { filled } from '../../../platform/form';
import { StatusReply } from '../../../session/rows';
import { BeatRow } from '../../../session/rows/visits';
import { UserService } from '../../../session/user/user.service';
import { BackComponent } from '../../../shared/bar/back.component';
import { BottomBarComponent } from '../../../shared/bottom-bar/bottom-bar.component';
import { IconButtonComponent } from '../../../shared/controls/icon-button.component';
import { MarkDirective } from '../../../shared/table/mark.directive';
import { matchRows } from '../../../shared/table/match-rows';
import { MoreRowsComponent, pagesOf } from '../../../shared/table/more-rows.component';
import { NetworkBannerComponent } from '../../../shared/network-banner/network-banner.component';
import { NewestRequest } from '../../../shared/request/newest-request';
import { SearchFieldComponent } from '../../../shared/search-field/search-field.component';

const searched = ['PARTYNM', 'ENTDAY', 'BEATNM', 'ORDER_BY', 'USERNM'];

/** Lists all beat plans of the company, with a search. */
@Component({
  selector: 'app-viewbeat',
  templateUrl: './viewbeat.page.html',
  styleUrl: './viewbeat.page.scss',
  imports: [
    BackComponent,
    BottomBarComponent,
    IconButtonComponent,
    IonButtons,
    IonContent,
    IonHeader,
    IonToolbar,
    MarkDirective,
    MoreRowsComponent,
    NetworkBannerComponent,
    SearchFieldComponent,
  ],
  providers: [NewestRequest],
})
export class ViewbeatPage implements OnInit {
  private readonly user = inject(UserService);
  private readonly nav = inject(NavController);
  protected readonly request = inject(NewestRequest);

  protected readonly searchTerm = signal('');
  private readonly beatData1 = signal<BeatRow[]>([]);
  protected readonly beatData = computed(() => matchRows(this.beatData1(), searched, this.searchTerm()));
  protected readonly pages = pagesOf(this.beatData);

  ngOnInit(): void {
    const answer = this.user.p_service<StatusReply & { DATA?: BeatRow[] }>(
      'beatPlan.php',
      filled({ data: '', mode: 'LIST' }),
    );
    this.request.ask(answer, ({ STATUS, DATA }) => {
      if (STATUS === 'success' && DATA) this.beatData1.set(DATA);
    });
  }

  protected close(): void {
    void this.nav.navigateRoot('/dashboard');
  }
}
