import { Observable } from 'rxjs';
import { downloadFile } from '../platform/windows';
import { ErrocrRow, StatusReply } from '../session/rows';
import { UserService } from '../session/user/user.service';
import { answerOf } from './answer';

/** Downloads the file that a spreadsheet script names, or says why there is none. */
export function downloadReport(user: UserService, answer: unknown): void {
  if (typeof answer === 'string' && /^\w[\w.-]*$/.test(answer)) {
    downloadFile(`${user.varUrl}download.php?file=${answer}`);
    return;
  }
  const [reply] = [answer].flat() as (Partial<ErrocrRow & StatusReply> | null)[];
  user.showtoast(reply?.message || reply?.MESSAGE || 'Some error occurred in service');
}

/** Asks a report script for its spreadsheet and downloads it. */
export async function downloadSheet(user: UserService, report: Observable<unknown>): Promise<void> {
  const answer = await answerOf(user, report, () => downloadSheet(user, report));
  if (answer) downloadReport(user, answer);
}
