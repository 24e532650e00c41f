import { firstValueFrom, Observable } from 'rxjs';
import { UserService } from '../session/user/user.service';
import { downloadReport } from '../shared/report-file';

/** Downloads the spreadsheet that a report script answers by its name; what else it answers is told. */
export async function downloadSheet(user: UserService, report: Observable<unknown>): Promise<void> {
  try {
    downloadReport(user, await firstValueFrom(report));
  } catch {
    user.internetchecker();
  }
}
