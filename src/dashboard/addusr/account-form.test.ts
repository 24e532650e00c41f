import { accountData, AccountForm, accountOf, accountRefusal, emptyAccount } from './account-form';

const full = { ...emptyAccount(), usr: 'NINA', pwd: 'x', activedt: '01-JAN-2026', expdt: 'Dec 31,2035' };

it.each<[string, Partial<AccountForm>, string | undefined]>([
  ['', {}, 'Select Company'],
  ['Northwind', { usr: ' ' }, 'Enter Username'],
  ['Northwind', { pwd: '' }, 'Enter Password'],
  ['Northwind', { pwd: 'Rain ' }, 'A password can not begin or end with a space.'],
  ['Northwind', { activedt: '' }, 'Enter active date of user account'],
  ['Northwind', { expdt: '' }, 'Enter deactivative date of user account'],
  ['Northwind', { phone: '981100000' }, 'Contact No. should be 10 digits.'],
  ['Northwind', { phone: '' }, undefined],
])('validates an account of "%s" with %o: %s', (company, own, reason) => {
  expect(accountRefusal(company, { ...full, ...own })?.[1]).toBe(reason);
});

it('saves an unchanged account as it was', () => {
  const listed = {
    USR: 'AMIT',
    PWD: 'unchanged/AMIT',
    COMPANY: 'Northwind',
    ACTIVEDT: '05-JAN-2026',
    EXPIRYDT: '31-DEC-2035',
    AGENT_DEALER: 'SUBADMIN',
    ACTIVEYN: 'Y',
    ALLOWED_WITHOUTGPS: 'N',
    PHONE: '9811000000',
    VIEWALLPARTY: 'Y',
    DISTANCE_YN: 'Y',
    ALLOWED_GPSSAVE: 'N',
  };
  expect(accountData('Northwind', 'ADMIN', accountOf(listed))).toEqual({
    company: 'Northwind',
    usr: 'AMIT',
    pwd: btoa('unchanged/AMIT'),
    activedt: '05-JAN-2026',
    expdt: '31-DEC-2035',
    agent_dealer: 'SUBADMIN',
    alwgps: 'N',
    activeyn: 'Y',
    entusr: 'ADMIN',
    phone: '9811000000',
    allparty: 'Y',
    gpsallowed: 'N',
    distance_yn: 'Y',
  });
});
