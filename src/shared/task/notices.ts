import { catchError, map, Observable, of } from 'rxjs';
import { Fields, pairs } from '../../platform/form';
import { firstLine } from '../../platform/text';
import { GentblRow, StatusReply } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { prefixOf } from './task-number';

/** One message of the batch that the service sends by WhatsApp. */
export interface WhatsappNotice {
  NAME: string;
  PHONE: string;
  MSG: string;
}

/** What makes the link of one of a task's people valid. */
export interface LinkMark {
  USR: string;
  MARK: string;
}

/** The script that takes the batch, with what it needs besides; a page without a login has its own. */
interface BatchScript {
  script: string;
  own?: Fields;
}
const loggedIn: BatchScript = { script: 'task_wmsg.php' };

export interface TaskNews {
  taskNo: string;
  /** User ids in the order of telling; a name that stands twice is told twice. */
  names: string[];
  /** Plain texts. Each recipient's own link to the task is added below. */
  messenger: string;
  whatsapp: string;
}

export interface ComplaintNews {
  taskNo: string;
  allocatedTo: string;
  phone: string;
  text: string;
}

/**
 * Whether a task has a complainant, by its number. Projects have no complaints: there a number begins with the short name
 * of its project, which may be "COM".
 */
export const hasComplainant = ({ app_type }: Pick<UserService, 'app_type'>, taskNo: string): boolean =>
  app_type !== 'PROJECT' && prefixOf(taskNo) === 'COM';

/** Who hears of a task: its users, or of a complaint the complainant, and nobody where the company doesn't write to them. */
export function audienceOf(
  user: Pick<UserService, 'app_type'>,
  taskNo: string,
  communication: string,
): 'users' | 'complainant' | undefined {
  if (!hasComplainant(user, taskNo)) return 'users';
  return communication === 'YES' ? 'complainant' : undefined;
}

/** Tells each user by every way that the company's "TASK TELEGRAM" rows name: by chat id at once, by phone in one batch. */
export function tellUsers(user: UserService, rows: GentblRow[], news: TaskNews, batch = loggedIn): void {
  const told = news.names.flatMap(name => rows.filter(row => row.NAME === name).map(row => ({ ...row, name })));
  if (!told.length) return;
  const messenger = fitting(text => text, [news.messenger]);
  const isComplaint = hasComplainant(user, news.taskNo);
  withLinks(user, news.taskNo, linkOf => {
    const notices: WhatsappNotice[] = [];
    for (const { name, EXPTYP, PRODISC, PRODCONS } of told) {
      // A complaint's link is its customer's: whatever is answered there goes to him, and is told as his.
      const link = isComplaint ? '' : linkOf(name);
      if (EXPTYP === 'T') send(user, PRODISC, `${messenger} \n${link}`.trimEnd());
      else if (PRODCONS) notices.push({ NAME: name, PHONE: PRODCONS, MSG: `${news.whatsapp} \n \n${link}`.trimEnd() });
    }
    if (notices.length) sendBatch(user, notices, batch);
  });
}

/** What a customer reads of his complaint. The remarks below it are meant for those who work on it. */
export const complaintLine = firstLine;

/** The complainant's link opens the task as the user to whom it is allocated. */
export function tellComplainant(user: UserService, news: ComplaintNews, batch = loggedIn): void {
  withLinks(user, news.taskNo, linkOf => {
    const MSG = `${news.text} \n \n${linkOf(news.allocatedTo)}`;
    sendBatch(user, [{ NAME: news.allocatedTo, PHONE: news.phone, MSG }], batch);
  });
}

/** Hands over how the task's links read. A service that doesn't mark links, or doesn't answer, gets them without marks. */
function withLinks(user: UserService, taskno: string, send: (linkOf: (name: string) => string) => void): void {
  user
    .p_service<StatusReply & { DATA?: LinkMark[] }>('task_linkmarks.php', pairs({ taskno }))
    .pipe(
      map(answer => answer?.DATA ?? []),
      catchError(() => of<LinkMark[]>([])),
    )
    .subscribe(marks => send(name => user.urlForwhatsapp(taskno, name, marks.find(({ USR }) => USR === name)?.MARK)));
}

/** The messenger takes 4096 letters, in an address of some 8000 characters. Both have room for a link besides. */
const fits = (text: string): boolean => text.length <= 3700 && encodeURIComponent(text).length <= 7000;

const beginning = (text: string, most: number): string => {
  const signs = [...text];
  return signs.length > most ? `${signs.slice(0, most).join('')}…` : text;
};

/** A text for the messenger. Where it gets too long, only the beginning of its long parts is written. */
export function fitting<Parts extends string[]>(write: (...parts: Parts) => string, parts: [...Parts]): string {
  let text = write(...parts);
  for (let most = 3600; most > 1 && !fits(text); most *= 0.8) {
    text = write(...(parts.map(part => beginning(part, most)) as Parts));
  }
  return text;
}

/** Tells every chat of the rows, under the company's name. */
export function tellChats(user: UserService, rows: GentblRow[], text: string): void {
  const head = user.tele_compname == null ? '' : `[${user.tele_compname}]`;
  for (const { PRODISC } of rows) tellChat(user, PRODISC, head + text);
}

/** Sends one plain text to a messenger chat; a row without a chat id is left out. */
export const tellChat = (user: UserService, chatId: string | null | undefined, text: string): void =>
  send(
    user,
    chatId,
    fitting(whole => whole, [text]),
  );

function send(user: UserService, chatId: string | null | undefined, text: string): void {
  if (chatId) unheard(user.sendtelegram(encodeURIComponent(text), chatId));
}

function sendBatch(user: UserService, notices: WhatsappNotice[], { script, own = {} } = loggedIn): void {
  unheard(user.p_service(script, pairs({ arr: JSON.stringify(notices), ...own })));
}

/** A notice never holds up the work that it tells of, so nobody waits for its answer or hears of its failure. */
const unheard = (request: Observable<unknown>): void => void request.subscribe({ error: () => undefined });
