import { catchError, map, Observable, of } from 'rxjs';
import { Fields, pairs } from '../../platform/form';
import { firstLine } from '../../platform/text';
import { GentblRow, StatusReply } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { prefixOf } from './task-number';

/** One WhatsApp message of a batch that the server sends. */
export interface WhatsappNotice {
  NAME: string;
  PHONE: string;
  MSG: string;
}

/** The signature that makes a user's link to the task valid. */
export interface LinkMark {
  USR: string;
  MARK: string;
}

/** The script that receives the batch, with its additional fields. Pages without a login have their own script. */
interface BatchScript {
  script: string;
  own?: Fields;
}
const loggedIn: BatchScript = { script: 'task_wmsg.php' };

export interface TaskNews {
  taskNo: string;
  /** The users to notify, in this order. A name that occurs twice is notified twice. */
  names: string[];
  /** Plain texts. Each recipient's own link to the task is appended. */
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
 * Whether a task has a complainant, which is the customer of a complaint. The prefix of its number tells, except in the
 * project edition: there it is the project's short name, which may be "COM", too.
 */
export const hasComplainant = ({ app_type }: Pick<UserService, 'app_type'>, taskNo: string): boolean =>
  app_type !== 'PROJECT' && prefixOf(taskNo) === 'COM';

/**
 * Who is notified about a task: its users, or the complainant of a complaint. Undefined if the company doesn't write to
 * complainants.
 */
export function audienceOf(
  user: Pick<UserService, 'app_type'>,
  taskNo: string,
  communication: string,
): 'users' | 'complainant' | undefined {
  if (!hasComplainant(user, taskNo)) return 'users';
  return communication === 'YES' ? 'complainant' : undefined;
}

/**
 * Notifies each user in every way that the company's "TASK TELEGRAM" rows name: chats one by one, phones in one batch.
 */
export function tellUsers(user: UserService, rows: GentblRow[], news: TaskNews, batch = loggedIn): void {
  const told = news.names.flatMap(name => rows.filter(row => row.NAME === name).map(row => ({ ...row, name })));
  if (!told.length) return;
  const messenger = fitting(text => text, [news.messenger]);
  const isComplaint = hasComplainant(user, news.taskNo);
  withLinks(user, news.taskNo, linkOf => {
    const notices: WhatsappNotice[] = [];
    for (const { name, EXPTYP, PRODISC, PRODCONS } of told) {
      // A complaint's link belongs to its customer. What a colleague wrote there would go to the customer, and
      // appear as the customer's words.
      const link = isComplaint ? '' : linkOf(name);
      if (EXPTYP === 'T') send(user, PRODISC, `${messenger} \n${link}`.trimEnd());
      else if (PRODCONS) notices.push({ NAME: name, PHONE: PRODCONS, MSG: `${news.whatsapp} \n \n${link}`.trimEnd() });
    }
    if (notices.length) sendBatch(user, notices, batch);
  });
}

/** The part of a complaint's text that its customer reads. The remarks below it are for the users who work on it. */
export const complaintLine = firstLine;

/** Notifies a complainant. Their link opens the task as the user to whom it is allocated. */
export function tellComplainant(user: UserService, news: ComplaintNews, batch = loggedIn): void {
  withLinks(user, news.taskNo, linkOf => {
    const MSG = `${news.text} \n \n${linkOf(news.allocatedTo)}`;
    sendBatch(user, [{ NAME: news.allocatedTo, PHONE: news.phone, MSG }], batch);
  });
}

/**
 * Calls `send` with a function that makes each user's link to the task. If the server doesn't sign links or doesn't
 * answer, they have no signature.
 */
function withLinks(user: UserService, taskno: string, send: (linkOf: (name: string) => string) => void): void {
  user
    .p_service<StatusReply & { DATA?: LinkMark[] }>('task_linkmarks.php', pairs({ taskno }))
    .pipe(
      map(answer => answer?.DATA ?? []),
      catchError(() => of<LinkMark[]>([])),
    )
    .subscribe(marks => send(name => user.urlForwhatsapp(taskno, name, marks.find(({ USR }) => USR === name)?.MARK)));
}

/** The messenger accepts 4096 characters, in a web address of about 8000. These limits leave room for a link. */
const fits = (text: string): boolean => text.length <= 3700 && encodeURIComponent(text).length <= 7000;

const beginning = (text: string, most: number): string => {
  const signs = [...text];
  return signs.length > most ? `${signs.slice(0, most).join('')}…` : text;
};

/** Makes a text for the messenger. If it is too long, its long parts are cut after their beginning. */
export function fitting<Parts extends string[]>(write: (...parts: Parts) => string, parts: [...Parts]): string {
  let text = write(...parts);
  for (let most = 3600; most > 1 && !fits(text); most *= 0.8) {
    text = write(...(parts.map(part => beginning(part, most)) as Parts));
  }
  return text;
}

/** Sends the text to each row's chat, with the company's name before it. */
export function tellChats(user: UserService, rows: GentblRow[], text: string): void {
  const head = user.tele_compname == null ? '' : `[${user.tele_compname}]`;
  for (const { PRODISC } of rows) tellChat(user, PRODISC, head + text);
}

/** Sends a plain text to a messenger chat; does nothing without a chat id. */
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

/** Sends a notice without waiting for the answer, and ignores failures: they must not delay the user's work. */
const unheard = (request: Observable<unknown>): void => void request.subscribe({ error: () => undefined });
