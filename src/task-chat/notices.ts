import { complaintLine, fitting, TaskNews } from '../shared/task/notices';

/** The facts about a task that the notifications of its chat contain. */
export interface TaskFacts {
  complaintno: string;
  allocated_by: string;
  allocated_to: string;
  remarks: string;
  dt: string;
  party: string;
}

/** A message that was just saved, with its author and the text that it quotes. */
export interface Said {
  user: string;
  text: string;
  quote: string;
}

export type NewsTexts = Pick<TaskNews, 'messenger' | 'whatsapp'>;

const reply = (quote: string): string => (quote ? ` replied to - [ ${quote} ] : ` : '  ');
const lines = (...texts: string[]): string => texts.join(' \n');

/**
 * The notification of a message on the chat page, for the task's users. If the company name is null, the heading is
 * left out.
 */
export function messageNews(task: TaskFacts, { user, text, quote }: Said, company: string | null): NewsTexts {
  const { complaintno, allocated_by, allocated_to, dt, remarks } = task;
  const by = `Allocated By : ${allocated_by}`;
  const head = company === null ? '' : `[${company} (Communication)]`;
  const told = (remarks: string, quote: string, text: string): string =>
    lines(`Task Date : ${dt}`, `Task : ${remarks}`, `${user}${reply(quote)}${text}`);
  return {
    messenger: fitting(
      (...parts) => lines(head, '', complaintno, by, `Allocated To : ${allocated_to}`, told(...parts)),
      [remarks, quote, text],
    ),
    whatsapp: `${complaintno}\n${lines(by, `Assigned To : ${allocated_to}`, told(remarks, quote, `*${text}*`))}`,
  };
}

/** The notification of a message on the chat page, for a complaint's customer. */
export function complaintNews(task: TaskFacts, { user, text, quote }: Said): string {
  const { complaintno, allocated_to, dt, remarks, party } = task;
  const head = `(Communication)\n Complaint No :${complaintno}\n`;
  const about = [`Allocated By : ${party}`, `Assigned To : ${allocated_to}`, `Complaint Date : ${dt}`];
  return head + lines(...about, `Complaint : ${complaintLine(remarks)}`, `${user}${reply(quote)}*${text}*`);
}

/**
 * The notification of a message in the chat behind a shared link, for the task's users. In the messenger its texts are
 * in quotation marks.
 */
export function linkMessageNews(task: TaskFacts, { user, text, quote }: Said): NewsTexts {
  const { complaintno, allocated_by, allocated_to, remarks, dt } = task;
  return {
    messenger: fitting(
      (remarks, quote, text) =>
        lines(
          `(Communication)\n Task No : ${complaintno}`,
          `Assigned By:${allocated_by}`,
          `Assigned To:${allocated_to}`,
          `Remark:${JSON.stringify(remarks)}`,
          `Date:${dt}`,
          `${user}${reply(quote)}${JSON.stringify(text)}`,
        ),
      [remarks, quote, text],
    ),
    whatsapp: linkText(`Task No :${complaintno}`, allocated_by, task, `${user}${reply(quote)}*${text}*`),
  };
}

/**
 * The notification of a message in the chat behind a shared link, for a complaint's customer. It leaves out the quoted
 * text.
 */
export const linkComplaintNews = (task: TaskFacts, { user, text }: Said): string =>
  linkText(`Complaint No :${task.complaintno}`, task.party, task, `${user}*${text}*`);

const linkText = (head: string, by: string, { allocated_to, remarks, dt }: TaskFacts, said: string): string =>
  `(Communication)\n ${head}\n` +
  lines(`Assigned By : ${by}`, `Assigned To : ${allocated_to}`, `Remark : ${remarks}`, `Date : ${dt}`, said);

/** The notification that the user of a shared link has closed the task, for the task's users. */
export const closingNews = ({ complaintno, remarks }: TaskFacts, user: string): NewsTexts => ({
  messenger: fitting(text => `Task No :${complaintno} ( ${text} )  has been closed by ${user}`, [remarks]),
  whatsapp: `Task No : ${complaintno} (${remarks}) has been closed by ${user}`,
});

export const complaintClosingNews = ({ complaintno, remarks }: TaskFacts, user: string): string =>
  `Complaint No :${complaintno} ( ${remarks} )  has been closed by ${user}`;
