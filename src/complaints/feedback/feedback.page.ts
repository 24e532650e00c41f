import { Component, inject, OnInit } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { ActivatedRoute } from '@angular/router';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { filled } from '../../platform/form';
import { VisitRow } from '../../session/rows';
import { FeedbackReply } from '../../session/rows/complaints';
import { UserService } from '../../session/user/user.service';
import { BackComponent } from '../../shared/bar/back.component';
import { answerOf, answerToSave } from '../../shared/request/answer';
import { FieldComponent } from '../../shared/controls/field.component';
import { IconComponent } from '../../shared/controls/icon.component';
import { NetworkBannerComponent } from '../../shared/network-banner/network-banner.component';

/** Lets the customer of a closed complaint rate how it was handled. The page opens from a link, without a login. */
@Component({
  selector: 'app-feedback',
  templateUrl: './feedback.page.html',
  styleUrl: './feedback.page.scss',
  imports: [
    BackComponent,
    FieldComponent,
    FormsModule,
    IconComponent,
    IonButtons,
    IonContent,
    IonHeader,
    IonToolbar,
    NetworkBannerComponent,
  ],
})
export class FeedbackPage implements OnInit {
  protected readonly user = inject(UserService);
  private readonly query = inject(ActivatedRoute).snapshot.queryParamMap;

  /** "X" if the page was opened from the link. Inside the app the opener passes another mode. */
  protected mode = 'X';
  protected list: VisitRow = {};
  /** Whether the link leads to no complaint. */
  protected missing = false;
  /** Whether the complaint couldn't be loaded. Then it may exist all the same. */
  protected failed = false;
  private complaint_no = '';
  private unm = '';
  /** "Y" once the server has accepted a rating. */
  protected marked = 'N';
  protected collected_amount?: number | null;
  protected stars = 0;
  protected readonly places = [1, 2, 3, 4, 5, 6, 7, 8, 9, 10];

  ngOnInit(): void {
    const [id, unm] = [this.query.get('id'), this.query.get('unm')];
    const { mode, list } = (history.state ?? {}) as { mode?: string; list?: VisitRow };
    if (id && unm) {
      [this.complaint_no, this.unm] = [id, unm];
      void this.get_detail();
    } else if (mode) {
      this.mode = mode;
      if (list) this.show(list);
      this.complaint_no = list?.COMPLAINT_BLNO ?? '';
    } else this.missing = true;
  }

  private readonly get_detail = async (): Promise<void> => {
    const asked = filled({ complaint_no: this.complaint_no, unm: this.unm });
    const request = this.user.p_service<VisitRow[]>('get_complaint_no.php', asked);
    const rows = await answerOf(this.user, request, this.get_detail);
    const row = rows?.[0];
    this.failed = !rows;
    this.missing = !!rows && !row?.PARTY;
    if (row?.PARTY) this.show(row);
  };

  private show(row: VisitRow): void {
    this.list = row;
    this.stars = Number(row.FEEDBACK) || 0;
  }

  protected get number(): string | null | undefined {
    const { COMPLAINT_NO, CUST_COMPLAINT_NO } = this.list;
    return this.mode !== 'X' && this.user.cust_complaint_show === 'Y' ? CUST_COMPLAINT_NO : COMPLAINT_NO;
  }

  protected async update_rating(stars: number): Promise<void> {
    const { user, collected_amount } = this;
    if (collected_amount == null) return user.showtoast('Please Enter Collected Amount and Provide feedback');
    if (collected_amount < 0) return user.showtoast('Please Provide valid Amount');
    if (this.marked === 'Y') return;
    if (user.rating !== '0') return user.showtoast('please wait');
    user.paid_amount = collected_amount;
    const before = this.stars;
    this.stars = stars;
    if (!(await this.start_update(stars, collected_amount))) this.stars = before;
  }

  /** Sends a rating. `UserService` holds it for the lists of the app, unless the server doesn't accept it. */
  private async start_update(feedback: number, COLLECTED_AMOUNT: number): Promise<boolean> {
    const { user, complaint_no, unm } = this;
    user.rating = String(feedback);
    user.rating_complaint = complaint_no;
    const rated = filled({ feedback, complaint_no, unm, COLLECTED_AMOUNT });
    const request = user.p_service<FeedbackReply>('update_feedback.php', rated);
    const answer = await answerToSave(user, request, () => this.update_rating(feedback));
    const taken = ['NOTICE', 'SUCCESS'].includes(answer?.status ?? '');
    // The complaint was rated before, maybe on another device. Load that rating, because it stays.
    if (answer?.status === 'NOTICE' && unm) void this.get_detail();
    if (taken) this.marked = 'Y';
    else {
      user.rating = '0';
      user.rating_complaint = '';
    }
    if (taken) await user.showAlert(undefined, answer?.message ?? '');
    else if (answer) user.showtoast(answer.message ?? '');
    return taken;
  }
}
