import { Component, inject, OnInit } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { filled } from '../../platform/form';
import { sort_data } from '../../platform/rows';
import { toInitialCap } from '../../platform/text';
import { MilestoneHistoryRow } from '../../session/rows/complaints';
import { UserService } from '../../session/user/user.service';
import { answerOf } from '../../shared/request/answer';
import { BarComponent } from '../../shared/bar/bar.component';
import { IconComponent } from '../../shared/controls/icon.component';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';

/** Lists what was done on one milestone of a project, and by whom. */
@Component({
  selector: 'app-projectdetail',
  templateUrl: './projectdetail.page.html',
  styleUrl: './projectdetail.page.scss',
  imports: [BarComponent, IconComponent, IonContent, NetworkBannerComponent],
})
export class ProjectdetailPage implements OnInit {
  protected readonly user = inject(UserService);
  protected readonly milestone = this.user.SelectedProjectdet;
  protected pro_detail: MilestoneHistoryRow[] = [];
  protected sortdt = true;
  protected loading = false;
  protected failed = false;

  protected readonly toInitialCap = toInitialCap;

  ngOnInit(): void {
    if (this.milestone?.COMPLAINT_NO) void this.load();
  }

  protected readonly load = async (): Promise<void> => {
    this.loading = true;
    const request = this.user.getpro_detail(filled({ project_no: this.milestone?.COMPLAINT_NO }));
    const answer = await answerOf(this.user, request, this.load);
    this.failed = !answer;
    this.pro_detail = (answer?.data ?? []) as MilestoneHistoryRow[];
    this.loading = false;
  };

  protected sortlist(): void {
    this.sortdt = !this.sortdt;
    sort_data(this.pro_detail, 'DT', 'date', this.sortdt);
  }
}
