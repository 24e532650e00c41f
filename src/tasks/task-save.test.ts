import { UserService } from '../session/user/user.service';
import { taskBody } from './task-body';
import { editedTaskNews, newTaskNews, statusNews } from './task-notices';
import { applyType } from './task-type';

const task = {
  party: 'R&D = "Lab"',
  remark: 'Fix #1\n100% + test',
  allocate_to: 'AMIT',
  followup_usr: 'MEENA,SUNIL',
  complaint_no: 'R&D-RAVI-3',
  comp_blno: 3,
  calltype: 'R&D',
  followdt: 'Mar 05, 2026',
  targetdt: '06-Mar-2026',
};

describe('the body of a save', () => {
  const user = { varParam: '&USR=x', varUsr: 'RAVI', app_type: 'TASK', shwfollowdt: 'Y' } as UserService;

  it('has all values as typed, in the order that the server expects', () => {
    const body = taskBody(user, task, { PRODUCT: 'Pump', FOLLOWTM: '14:00:00' });
    expect(body.startsWith('&USR=x&LLUSR=RAVI&PARTY=R%26D%20')).toBe(true);
    const values = new URLSearchParams(body);
    expect(Object.fromEntries(values)).toMatchObject({
      PARTY: task.party,
      REMARKS: task.remark,
      currentcalltype: 'R&D',
      COMPLAINT_NO: 'R&D-RAVI-3',
      GEN_COMPLAINT: 'Y',
      FOLLOWUP_USER: 'MEENA,SUNIL,',
      FOLLOWDT: '05-MAR-2026',
      TARGETDT: '06-MAR-2026',
      LATI: '',
      shwproduct: '',
      PRODUCT: 'Pump',
    });
    const keys = [...values.keys()];
    expect([keys[14], keys[38], keys[39]]).toEqual(['PRODUCT', 'TARGETDT', 'FOLLOWTM']);
  });

  it.each([
    ['TASK', '', 'N'],
    ['COMPLAINT', 'COM-RAVI-1', 'Y'],
    ['PROJECT', 'COM-RAVI-1', 'N'],
  ])('in edition %s with the number "%s", has GEN_COMPLAINT=%s', (app_type, complaint_no, expected) => {
    const body = taskBody({ ...user, app_type } as UserService, { ...task, complaint_no });
    expect(new URLSearchParams(body).get('GEN_COMPLAINT')).toBe(expected);
  });
});

describe('the type of a task', () => {
  it.each([
    [{ NAME: 'Service', PRODISC: 'TSK', BLNO: '12' }, ['TSK', '12', 'TSK-RAVI-12']],
    [{ NAME: 'Service', PRODISC: 'TSK' }, ['TSK', 1, 'TSK-RAVI-1']],
    [{ NAME: 'Service', PRODISC: '', BLNO: '12' }, ['', 0, '']],
  ])('sets the task number: %j', (row, expected) => {
    const { calltype, comp_seq, comp_blno, complaint_no } = applyType(row, 'RAVI');
    expect([calltype, comp_seq, comp_blno, complaint_no]).toEqual(['Service', ...expected]);
  });
});

describe('the notice of a task', () => {
  const told = { ...task, party: 'Lab', remark: 'Fix "A"', followup_usr: 'MEENA,', targetdt: 'Mar 06, 2026' };
  const people = 'Allocate to : AMIT\nCC : MEENA,\nTarget Date : Mar 06, 2026';
  const spaced = ' Allocate to : AMIT\n CC : MEENA,\n Target Date : Mar 06, 2026';

  it.each([
    [
      newTaskNews(told, 'RAVI'),
      `New Task has been assigned by RAVI\n${spaced}\n Remark : "Fix \\"A\\""\n Project/Department : Lab`,
      `New Task has been assigned by RAVI\n\n${people}\nTask : *Fix "A"*\nProject/Department : Lab`,
      `New Complaint has been assigned by Lab\n\n${people}\n Complaint : *Fix "A"*\nProject/Department/Complainant : Lab`,
    ],
    [
      editedTaskNews(told, 'RAVI'),
      `RAVI has modified task "Fix \\"A\\""\n Task Detail: \n${spaced}\n Project/Department : Lab`,
      `RAVI has modified task Fix "A"\nTask Detail:\n\n${people}*\nProject/Department : Lab`,
      `RAVI has modified Complaint Fix "A"Complaint Detail:\n\n${people}*\nProject/Department/Complainant : Lab`,
    ],
    [
      statusNews('TSK-1', 'Fix "A"', 'closed', 'RAVI'),
      'Task No :TSK-1 ( "Fix \\"A\\"" )  has been closed by RAVI',
      'Task No :TSK-1 ( Fix "A" )  has been closed by RAVI',
      'Complaint No :TSK-1 ( Fix "A" )  has been closed by RAVI',
    ],
  ])('is worded for messenger, WhatsApp and customer', (news, messenger, whatsapp, complainant) => {
    expect(news).toEqual({ messenger, whatsapp, complainant });
  });

  it('still names the task in the messenger if hundreds get a copy', () => {
    const crowd = { ...told, followup_usr: 'SANJAY SHARMA,'.repeat(300) };
    for (const news of [newTaskNews, editedTaskNews]) expect(news(crowd, 'RAVI').messenger).toMatch(/…[^]*Lab$/);
    expect(newTaskNews(crowd, 'RAVI').messenger).toContain('Remark : "Fix');
  });
});
