import { renamed } from './party-rename.service';

it.each([
  ['a visit', { PARTY: 'Old', SNO: '1' }, { PARTY: 'New', SNO: '1' }],
  ['a party', { party: 'Old', remark: 'Old' }, { party: 'New', remark: 'Old' }],
  ['a bill', { data: [{ party: 'Old', blamt: 3 }] }, { data: [{ party: 'New', blamt: 3 }] }],
  ['no record of another party', { party: 'Older' }, { party: 'Older' }],
])('renames the party in %s', (_, record, wanted) => expect(renamed(record, 'Old', 'New')).toEqual(wanted));
