import { Observable } from 'rxjs';
import { downloadFile } from '../../platform/windows';
import { ErrocrRow, StatusReply } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { answerToSave } from '../request/answer';

/** A file name without a path. An error message doesn't match. */
const fileName = /^[^/\\]+\.(xlsx?|csv|pdf|zip)$/i;

/**
 * The file to download, from a script's answer. Some scripts return its name alone, others the name of a file in
 * "files/" as their message.
 */
function fileOf(answer: unknown): string | undefined {
  if (typeof answer === 'string') return /^\w[\w.-]*$/.test(answer) ? answer : undefined;
  const { STATUS, MESSAGE = '' } = (answer ?? {}) as StatusReply;
  const isDone = !STATUS || STATUS.toLowerCase() === 'success';
  return isDone && fileName.test(MESSAGE) ? `files/${encodeURIComponent(MESSAGE)}` : undefined;
}

/** Downloads the file that a report script has made, or shows the script's error message. */
export function downloadReport(user: UserService, answer: unknown): void {
  const file = fileOf(answer);
  if (file) return downloadFile(`${user.varUrl}download.php?file=${file}`);
  const [reply] = [answer].flat() as (Partial<ErrocrRow & StatusReply> | null | undefined)[];
  user.showtoast(reply?.message || reply?.MESSAGE || 'Some error occurred in service');
}

/** Requests a spreadsheet from a report script and downloads it. */
export async function downloadSheet(user: UserService, report: Observable<unknown>): Promise<void> {
  const answer = await answerToSave(user, report, () => downloadSheet(user, report));
  if (answer) downloadReport(user, answer);
}
