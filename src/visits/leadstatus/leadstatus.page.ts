import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { CallLogRow } from '../../session/rows/visits';
import { BarComponent } from '../../shared/bar/bar.component';
import { RowKeysDirective } from '../../shared/table/row-keys.directive';

/** The user's telephone calls. The dialog closes with the call that the user picked as the reason for the visit. */
@Component({
  selector: 'app-leadstatus',
  imports: [BarComponent, IonContent, RowKeysDirective],
  template: `
    <app-bar heading="Lead Status" [home]="overlay ? '' : '/checkin'" (left)="close()" />
    <ion-content>
      @if (list.length) {
        <table class="table" role="grid" appRowKeys>
          <thead>
            <tr>
              <th>Date</th>
              <th>From</th>
              <th>To</th>
              <th>Call Duration</th>
            </tr>
          </thead>
          <tbody>
            @for (row of list; track $index) {
              <tr role="row" tabindex="0" (click)="close(row)" (keydown.enter)="close(row)">
                <td>{{ row.ENTDT }}</td>
                <td>{{ row.CALL_FROM }}</td>
                <td>{{ row.CALL_TO }}</td>
                <td>{{ row.CALL_DURATION }}</td>
              </tr>
            }
          </tbody>
        </table>
      } @else {
        <p class="empty">{{ overlay ? 'No calls yet.' : 'Your calls open from the bell of the Check-In.' }}</p>
      }
    </ion-content>
  `,
  styles: `
    @media (max-width: 440px) {
      th,
      td {
        font-size: 13px;
      }
      :is(th, td):not(:first-child) {
        padding-inline-start: 4px;
      }
      :is(th, td):not(:last-child) {
        padding-inline-end: 4px;
      }
    }
  `,
})
export class LeadstatusPage {
  protected readonly overlay = inject(IonModalToken, { optional: true });

  /** The calls to show, set by the page that opens the dialog. */
  list: CallLogRow[] = [];

  protected close(row?: CallLogRow): void {
    void this.overlay?.dismiss(row);
  }
}
