import { firstValueFrom, Observable } from 'rxjs';
import { pairs } from '../platform/form';
import { downloadFile } from '../platform/windows';
import { SaveReply, StatusReply } from '../session/rows';
import { UserService } from '../session/user/user.service';

/** Downloads the spreadsheet that a report script answers by its name; what else it answers is told. */
export async function downloadSheet(user: UserService, report: Observable<unknown>): Promise<void> {
  try {
    const answer = await firstValueFrom(report);
    if (typeof answer === 'string' && /^\w[\w.-]*$/.test(answer)) {
      downloadFile(`${user.varUrl}download.php?${pairs({ file: answer }).slice(1)}`);
      return;
    }
    const { message, MESSAGE } = (answer ?? {}) as SaveReply & StatusReply;
    user.showtoast(message || MESSAGE || 'Some error occurred in service');
  } catch {
    user.internetchecker();
  }
}
