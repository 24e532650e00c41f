import { Sample } from '../sample';

const users = ['RAVI', 'AMIT', 'MEENA', 'SUNIL'].map(USR => ({ USR, PHONE: '9811000000' }));

export const partylistSamples: Sample[] = [
  { name: 'LIST', modal: 'partylist', set: user => (user.partytype = '') },
  { name: 'USERS', modal: 'partylist', props: { type: 'USERS' }, set: user => (user.userlist_m = users) },
];
