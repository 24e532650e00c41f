import { ChatMessageRow } from './records';
import { addresseeOf, excerpt, formatDates, forCustomer, quoteOf, suggestedUsers, taskUsers } from './thread';

describe('the chat', () => {
  it.each([
    ['80 characters in full', 'x'.repeat(80), 'x'.repeat(80)],
    ['only the beginning of a longer text', 'x'.repeat(81), `${'x'.repeat(80)}...`],
    ['no half of an emoji', `${'x'.repeat(79)}😀`, `${'x'.repeat(79)}...`],
  ])('quotes %s', (_, REMARK, shown) => {
    expect(excerpt(REMARK, 80)).toBe(shown);
    expect(quoteOf({ FROM_USR: 'AMIT', REMARK } as ChatMessageRow)).toBe(`AMIT\r\n${shown}`);
  });

  it.each([
    ['A,B,', 'C', 'D', ['A', 'B', 'D', 'C'], 'D', 'C'],
    ['A,B,', 'C', 'C', ['A', 'B', 'C'], 'C', 'C'],
    ['D,', 'C', 'D', ['D', 'D', 'C'], 'D', 'C'],
    [null, 'C', 'D', ['D', 'C'], 'D', 'C'],
  ])(
    'finds the users of a task: CC %j, created by %s, allocated to %s',
    (FOLLOWUP_USER, USR, ALLOCATE_TO, users, creators, others) => {
      const task = { FOLLOWUP_USER, USR, ALLOCATE_TO };
      expect(taskUsers(task)).toEqual(users);
      expect([addresseeOf(task, USR), addresseeOf(task, 'A')]).toEqual([creators, others]);
    },
  );

  it('hides reminders and quotes of them from the customer', () => {
    const said = (FROM_USR: string, REMARK: string, TAG_PREFIX = ''): ChatMessageRow =>
      ({ FROM_USR, REMARK, TAG_PREFIX }) as ChatMessageRow;
    const reminder = said('AMIT', 'AMIT has set a reminder He owes us 5,000 for RAVI');
    // The colleague's name is as long as the writer's, so that comparing their lengths isn't enough.
    const question = said('RAVI', 'Amit has set a reminder for your pump. At noon?');
    const answer = said('AMIT', 'Yes', quoteOf(question));
    const data = [reminder, question, answer, said('RAVI', 'He has paid', quoteOf(reminder))];
    expect(forCustomer([{ dt: '05-JAN-2026', data }])[0].data).toEqual([question, answer, said('RAVI', 'He has paid')]);
  });

  it.each([
    ['05-JAN-2026', '05 Jan 2026'],
    ['05-jan-26', '05 Jan 2026'],
    ['05-JAX-2026', ''],
    ['2026-01-05', ''],
    [null, ''],
  ])('shows the date %s as "%s"', (text, shown) => expect(formatDates(text)).toBe(shown));

  it.each([
    ['Ask @', ['AMIT', 'AMINA', 'RAVI']],
    ['Ask @am', ['AMIT', 'AMINA']],
    ['@AMIT and @r', ['RAVI']],
    ['@AMIT ', []],
    ['No tag', []],
  ])('suggests users for "%s"', (text, users) =>
    expect(suggestedUsers(text, ['AMIT', 'AMINA', 'RAVI', 'AMIT'])).toEqual(users),
  );
});
