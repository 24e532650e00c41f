import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { Fields, filled } from '../platform/form';
import { UserService } from '../session/user/user.service';
import { downloadReport } from '../shared/report/report-file';
import { NewestRequest } from '../shared/request/newest-request';

/** Makes the server write the rows of a page into a spreadsheet, and downloads it. */
@Injectable()
export class RowsExport {
  private readonly user = inject(UserService);
  private readonly request = inject(NewestRequest);
  running = false;

  async download(script: string, rows: object[], fields: Fields): Promise<void> {
    if (this.running) return;
    const { waiting, failed } = this.request;
    if (!rows.length && (waiting || failed))
      return this.user.showtoast('The list did not arrive yet. Please try again in a moment.');
    this.running = true;
    const request = this.user.p_service(script, filled({ data: JSON.stringify(rows), ...fields }));
    const answer = await firstValueFrom(request).catch(() => undefined);
    this.running = false;
    downloadReport(this.user, answer);
  }
}
