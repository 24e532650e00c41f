import { of, throwError } from 'rxjs';
import { GentblRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { audienceOf, complaintLine, fitting, tellComplainant, tellUsers } from './notices';

const rows: GentblRow[] = [
  { NAME: 'RAVI', EXPTYP: 'T', PRODISC: '700100', PRODCONS: '9811' },
  { NAME: 'RAVI', EXPTYP: 'W', PRODISC: '', PRODCONS: '9812' },
  { NAME: 'MEENA', EXPTYP: 'W', PRODCONS: '9813' },
  { NAME: 'AMIT', EXPTYP: 'T', PRODISC: null, PRODCONS: '9814' },
  { NAME: 'FARAH', EXPTYP: 'W', PRODISC: '700105', PRODCONS: null },
];
const news = { taskNo: 'TSK-1', messenger: 'R&D #1\n50% + "tax"', whatsapp: '*R&D*' };

/** Records all messages that the app sends, decoded as the server does it. */
function fakeUser(fails = false) {
  const sent: unknown[][] = [];
  const answer = () => (fails ? throwError(() => new Error('no network')) : of({}));
  const user = {
    urlForwhatsapp: (taskNo: string, name: string, mark = '') => `https://app/?id1=${taskNo}&id2=${name}${mark}`,
    sendtelegram: (text: string, chatId: string) => (sent.push([chatId, decodeURIComponent(text)]), answer()),
    p_service: (script: string, text: string) => {
      const values = new URLSearchParams(text);
      if (script === 'task_linkmarks.php') return fails ? answer() : of({ DATA: [{ USR: 'RAVI', MARK: '&id4=a1' }] });
      sent.push([script, JSON.parse(values.get('arr') ?? ''), values.get('unm')]);
      return answer();
    },
  } as unknown as UserService;
  return { user, sent };
}

describe('notices', () => {
  it('name a complaint by its first line that is not blank', () =>
    expect(complaintLine('\n It drips\nHe never pays')).toBe('It drips'));

  it("go to each user by chat or in one batch by phone, with the user's own link", () => {
    const { user, sent } = fakeUser();
    tellUsers(user, rows, { ...news, names: ['RAVI', 'MEENA', 'AMIT', 'FARAH', 'RAVI', ''] });
    const message = ['700100', 'R&D #1\n50% + "tax" \nhttps://app/?id1=TSK-1&id2=RAVI&id4=a1'];
    const notice = (NAME: string, PHONE: string) => ({
      NAME,
      PHONE,
      MSG: `*R&D* \n \nhttps://app/?id1=TSK-1&id2=${NAME}${NAME === 'RAVI' ? '&id4=a1' : ''}`,
    });
    const batch = [notice('RAVI', '9812'), notice('MEENA', '9813'), notice('RAVI', '9812')];
    expect(sent).toEqual([message, message, ['task_wmsg.php', batch, null]]);
  });

  it.each([
    ['long', 'Fix the pump. '.repeat(700)],
    ['long Hindi', 'पंप ठीक करें। '.repeat(300)],
    ['long emoji', '👍🏽'.repeat(1000)],
  ])('shorten a %s text, but keep the news and the link', (_, long) => {
    const { user, sent } = fakeUser();
    const messenger = fitting((task, line) => `Task : ${task}\nRAVI ${line}`, [long, 'done']);
    for (const text of [messenger, long]) {
      tellUsers(user, rows, { ...news, messenger: text, names: ['RAVI'] });
      const told = String(sent.filter(([chat]) => chat === '700100').at(-1)?.[1]);
      expect(told).toContain(long.slice(0, 400));
      expect(told).toMatch(/…(\nRAVI done)? \nhttps:\S+a1$/);
      expect([told.length < 4096, encodeURIComponent(told).length < 7500]).toEqual([true, true]);
    }
  });

  it('go out even if their links cannot be signed, but never as an empty batch', () => {
    const { user, sent } = fakeUser(true);
    tellUsers(user, rows, { ...news, names: ['AMIT', 'FARAH', 'NOBODY'] });
    expect(sent).toEqual([]);
    tellUsers(user, rows, { ...news, names: ['RAVI'] });
    expect(sent[0]).toEqual(['700100', 'R&D #1\n50% + "tax" \nhttps://app/?id1=TSK-1&id2=RAVI']);
    expect(sent).toHaveLength(2);
  });

  it('give the team no link to a complaint, since that belongs to the customer', () => {
    const { user, sent } = fakeUser();
    tellUsers(user, rows, { ...news, taskNo: 'COM-1', names: ['RAVI'] });
    expect(JSON.stringify(sent)).not.toContain('https://');
  });

  it('go to a complainant even from a page without a login', () => {
    const { user, sent } = fakeUser();
    const complaint = { taskNo: 'COM-1', allocatedTo: 'AMIT', phone: '98 20', text: 'Closed' };
    tellComplainant(user, complaint, { script: 'urlWhatappMsg.php', own: { unm: 'a+b=' } });
    const MSG = 'Closed \n \nhttps://app/?id1=COM-1&id2=AMIT';
    expect(sent).toEqual([['urlWhatappMsg.php', [{ NAME: 'AMIT', PHONE: '98 20', MSG }], 'a+b=']]);
  });

  it.each([
    ['COM-RAVI-1', 'COMPLAINT', 'YES', 'complainant'],
    ['COM-RAVI-1', 'COMPLAINT', 'NO', undefined],
    ['COM-Design-1', 'PROJECT', 'YES', 'users'],
    ['COMP-RAVI-1', 'COMPLAINT', 'NO', 'users'],
    ['', 'TASK', 'YES', 'users'],
  ])('for "%s" in %s with communication %s go to: %s', (taskNo, app_type, communication, audience) => {
    expect(audienceOf({ app_type }, taskNo, communication)).toBe(audience);
  });
});
