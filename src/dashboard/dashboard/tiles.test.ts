import { UserService } from '../../session/user/user.service';
import { mayAddParty, tilesOf } from './tiles';

const user = (own: Partial<UserService>) =>
  ({
    app_type: 'DORVIK',
    nomachine: 'N',
    disable_checkout: 'N',
    disable_expense: 'N',
    sale_order: 'N',
    complaint_allowed: 'N',
    ...own,
  }) as UserService;
const shown = (own: Partial<UserService>, names: Parameters<typeof tilesOf>[1] = []) =>
  tilesOf(user(own), names).map(({ caption, dimmed }) => (dimmed ? `(${caption})` : caption));

describe('the tiles', () => {
  it.each<[Partial<UserService>, string[]]>([
    [{}, ['Check-In', 'Check-Out', 'Attendance', 'My Expense']],
    [{ app_type: 'TASK', sale_order: 'Y' }, ['Task', 'Follow-up', 'Analysis', 'Task Status', 'Sale/View Order']],
    [{ app_type: 'MARKETING' }, ['Check-In', 'Check-Out', 'Attendance', 'My Expense', 'Messages']],
    [{ app_type: 'COMPLAINT', disable_checkout: 'Y' }, ['Complaint', '(Check-Out)', 'Attendance', '(My Expense)']],
    [{ nomachine: 'Y' }, ['(Check-In)', '(Check-Out)', 'Attendance', '(My Expense)']],
    [{ app_type: 'OPTION' }, ['Project', 'Check-Out', 'Attendance', 'My Expense']],
  ])('with %o are %o', (own, tiles) => expect(shown(own)).toEqual(tiles));

  it('carry the company’s own names', () => {
    const names = [
      { PRODISC: '4', NAME: 'Collection', PRODCONS: 'collection' },
      { PRODISC: '3', NAME: 'Nowhere' },
    ];
    expect(shown({}, names)).toEqual(['Check-In', 'Check-Out', 'Attendance', 'Collection']);
  });

  it.each<[Partial<UserService>, boolean]>([
    [{}, true],
    [{ app_type: 'PROJECT' }, false],
    [{ app_type: 'PROJECT', complaint_allowed: 'Y' }, true],
    [{ nomachine: 'Y' }, false],
  ])('come with "Add Party" for %o: %s', (own, may) => expect(mayAddParty(user(own))).toBe(may));
});
