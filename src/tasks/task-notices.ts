import { GentblRow } from '../session/rows';
import { UserService } from '../session/user/user.service';
import { audienceOf, complaintLine, fitting, TaskNews, tellComplainant, tellUsers } from '../shared/task/notices';
import { TaskToSave } from './task-body';

type ToldTask = Pick<TaskToSave, 'party' | 'remark' | 'allocate_to' | 'followup_usr' | 'targetdt' | 'complaint_no'>;

/** The users who are notified of a task, in this order: its creator, the assignee, then the users in copy. */
export const toldUsers = (usr: string, { allocate_to, followup_usr }: ToldTask): string[] => [
  usr,
  allocate_to,
  ...followup_usr.split(','),
];

/** A notification in its three wordings: for the messenger, for WhatsApp, and for a complaint's customer. */
export interface News extends Pick<TaskNews, 'messenger' | 'whatsapp'> {
  complainant: string;
}

export interface Audience {
  /** The task's number on the server. The links in notifications contain it. */
  taskNo: string;
  /** The company's rows that say how each user is reached. */
  rows: GentblRow[];
  communication: string;
  phone: string;
}

/** Notifies the users of a task. For a complaint, only its customer is notified, and only if the company wants that. */
export function tellOfTask(
  user: UserService,
  task: ToldTask & { usr: string },
  { taskNo, rows, communication, phone }: Audience,
  news: News,
) {
  const audience = audienceOf(user, task.complaint_no, communication);
  if (audience === 'users') {
    tellUsers(user, rows, { taskNo, names: toldUsers(task.usr, task), ...news });
  } else if (audience === 'complainant' && phone) {
    tellComplainant(user, { taskNo, allocatedTo: task.allocate_to, phone, text: news.complainant });
  }
}

/** The lines about assignee, copies and target date, for all notifications of a new or changed task. */
export const details = ({ allocate_to, followup_usr, targetdt }: ToldTask, line: string): string =>
  [`Allocate to : ${allocate_to}`, `CC : ${followup_usr}`, `Target Date : ${targetdt}`].join(line);

export function newTaskNews(task: ToldTask, by: string): News {
  const { party, remark } = task;
  const head = 'New Task has been assigned by';
  const lines = details(task, '\n');
  return {
    messenger: fitting(
      (text, followup_usr) =>
        `${head} ${by}\n ${details({ ...task, followup_usr }, '\n ')}\n Remark : ${JSON.stringify(text)}` +
        `\n Project/Department : ${party}`,
      [remark, task.followup_usr],
    ),
    whatsapp: `${head} ${by}\n\n${lines}\nTask : *${remark}*\nProject/Department : ${party}`,
    complainant:
      `New Complaint has been assigned by ${party}\n\n${lines}` +
      `\n Complaint : *${remark}*\nProject/Department/Complainant : ${party}`,
  };
}

export function editedTaskNews(task: ToldTask, by: string): News {
  const { party, remark } = task;
  const lines = details(task, '\n');
  return {
    messenger: fitting(
      (text, followup_usr) =>
        `${by} has modified task ${JSON.stringify(text)}\n Task Detail: ` +
        `\n ${details({ ...task, followup_usr }, '\n ')}\n Project/Department : ${party}`,
      [remark, task.followup_usr],
    ),
    whatsapp: `${by} has modified task ${remark}\nTask Detail:\n\n${lines}*\nProject/Department : ${party}`,
    complainant:
      `${by} has modified Complaint ${complaintLine(remark)}Complaint Detail:` +
      `\n\n${lines}*\nProject/Department/Complainant : ${party}`,
  };
}

export function statusNews(taskNo: string, remark: string, status: 'closed' | 'opened', by: string): News {
  const news = (text: string): string => `No :${taskNo} ( ${text} )  has been ${status} by ${by}`;
  return {
    messenger: fitting(text => `Task ${news(JSON.stringify(text))}`, [remark]),
    whatsapp: `Task ${news(remark)}`,
    complainant: `Complaint ${news(complaintLine(remark))}`,
  };
}
