import * as texts from './notices';

const task = {
  complaintno: 'TSK-RAVI-1',
  allocated_by: 'RAVI',
  allocated_to: 'AMIT',
  remarks: 'Fix "west" gate',
  dt: '05-JAN-2026',
  party: 'Kapoor & Sons',
};
const plain = { user: 'RAVI', text: 'Done & dusted', quote: '' };
const reply = { ...plain, quote: 'AMIT\r\nReady?' };

/** The texts of the two pages differ on purpose, even in their spaces: recipients are used to them. */
describe('the notices of a chat message', () => {
  it.each([
    [
      'messenger',
      texts.messageNews(task, reply, 'Velmora').messenger,
      '[Velmora (Communication)] \n \nTSK-RAVI-1 \nAllocated By : RAVI \nAllocated To : AMIT \n' +
        'Task Date : 05-JAN-2026 \nTask : Fix "west" gate \nRAVI replied to - [ AMIT\r\nReady? ] : Done & dusted',
    ],
    [
      'WhatsApp',
      texts.messageNews(task, plain, null).whatsapp,
      'TSK-RAVI-1\nAllocated By : RAVI \nAssigned To : AMIT \nTask Date : 05-JAN-2026 \nTask : Fix "west" gate \n' +
        'RAVI  *Done & dusted*',
    ],
    [
      'the complainant, without later remarks',
      texts.complaintNews({ ...task, remarks: `${task.remarks}\nHe never pays` }, plain),
      '(Communication)\n Complaint No :TSK-RAVI-1\nAllocated By : Kapoor & Sons \nAssigned To : AMIT \n' +
        'Complaint Date : 05-JAN-2026 \nComplaint : Fix "west" gate \nRAVI  *Done & dusted*',
    ],
    [
      'messenger, from a link',
      texts.linkMessageNews(task, reply).messenger,
      '(Communication)\n Task No : TSK-RAVI-1 \nAssigned By:RAVI \nAssigned To:AMIT \nRemark:"Fix \\"west\\" gate" \n' +
        'Date:05-JAN-2026 \nRAVI replied to - [ AMIT\r\nReady? ] : "Done & dusted"',
    ],
    [
      'WhatsApp, from a link',
      texts.linkMessageNews(task, plain).whatsapp,
      '(Communication)\n Task No :TSK-RAVI-1\nAssigned By : RAVI \nAssigned To : AMIT \nRemark : Fix "west" gate \n' +
        'Date : 05-JAN-2026 \nRAVI  *Done & dusted*',
    ],
    [
      'the complainant, from a link',
      texts.linkComplaintNews(task, reply),
      '(Communication)\n Complaint No :TSK-RAVI-1\nAssigned By : Kapoor & Sons \nAssigned To : AMIT \n' +
        'Remark : Fix "west" gate \nDate : 05-JAN-2026 \nRAVI*Done & dusted*',
    ],
  ])('are worded for %s', (_, text, expected) => expect(text).toBe(expected));
});
