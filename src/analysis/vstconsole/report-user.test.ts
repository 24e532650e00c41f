import { chosenUser, dayEndUser, generalUser, shownUser } from './report-user';

const admin = { agent_dealer: 'ADMIN', SUBADMINYN: 'Y', SUBUSERS: '', varUsr: 'Boss' };
const lead = { agent_dealer: 'AGENT', SUBADMINYN: 'Y', SUBUSERS: "'Amit','Sunil'", varUsr: 'Meena' };
const agent = { ...lead, SUBADMINYN: 'N', varUsr: 'Ravi' };

it.each([
  ['an administrator who chose a user', admin, 'Amit', 'ALL/ALL', "'Amit'/Amit", "'AMIT'", 'Amit'],
  ['an administrator', admin, '', 'ALL/ALL', 'ALL/ALL', 'ALL', 'ALL'],
  ['a sub-admin who chose a user', lead, 'Amit', 'Meena/SUBADMIN', "'Amit'/SUBADMIN", "'AMIT'", 'Amit'],
  ['a sub-admin', lead, '', 'Meena/SUBADMIN', "'Meena','Amit','Sunil'/SUBADMIN", "'MEENA','AMIT','SUNIL'", 'ALL'],
  ['another user', agent, 'Amit', 'Ravi/Ravi', "'Ravi'/'Ravi'", "'RAVI'", 'Ravi'],
])('picks the users of a report for %s', (_, caller, chosen, general, others, dayEnd, shown) => {
  const inOne = ({ asked, printed }: { asked: string; printed: string }): string => `${asked}/${printed}`;
  expect(inOne(generalUser(caller))).toBe(general);
  expect(inOne(chosenUser(caller, chosen))).toBe(others);
  expect(inOne(dayEndUser(caller, chosen))).toBe(`${dayEnd}/${dayEnd}`);
  expect(shownUser(caller, chosen)).toBe(shown);
});
