import { Observable } from 'rxjs';
import { downloadFile } from '../../platform/windows';
import { ErrocrRow, StatusReply } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { answerToSave } from '../request/answer';

/** A plain name of a file that people read; an error's text is none. */
const fileName = /^[^/\\]+\.(xlsx?|csv|pdf|zip)$/i;

/** Some scripts answer the name alone, others as their message, of a file that lies under "files/". */
function fileOf(answer: unknown): string | undefined {
  if (typeof answer === 'string') return /^\w[\w.-]*$/.test(answer) ? answer : undefined;
  const { STATUS, MESSAGE = '' } = (answer ?? {}) as StatusReply;
  const isDone = !STATUS || STATUS.toLowerCase() === 'success';
  return isDone && fileName.test(MESSAGE) ? `files/${encodeURIComponent(MESSAGE)}` : undefined;
}

/** Downloads the file that a spreadsheet script names, or says why there is none. */
export function downloadReport(user: UserService, answer: unknown): void {
  const file = fileOf(answer);
  if (file) return downloadFile(`${user.varUrl}download.php?file=${file}`);
  const [reply] = [answer].flat() as (Partial<ErrocrRow & StatusReply> | null | undefined)[];
  user.showtoast(reply?.message || reply?.MESSAGE || 'Some error occurred in service');
}

/** Asks a report script for its spreadsheet and downloads it. */
export async function downloadSheet(user: UserService, report: Observable<unknown>): Promise<void> {
  const answer = await answerToSave(user, report, () => downloadSheet(user, report));
  if (answer) downloadReport(user, answer);
}
