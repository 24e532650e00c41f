import { Call } from './call';
import { freshData } from './data';
import { scripts } from './scripts';

const data = freshData();
const [company] = data.companies;

function save(user: number, SAVE_KEY: string, REMARKS: string) {
  const [from, to] = [company.users[user], company.users[1]];
  const fields = { PARTY: company.parties[0].PARTY ?? '', REMARKS, ALLOCATE_TO: to.USR, SAVE_KEY };
  const body = new URLSearchParams({ ...fields, FOLLOWDT: '05-JAN-2030', TARGETDT: '05-JAN-2030' });
  return scripts['visitat_task.php'](new Call(data, company, from, `&${body}`)) as { sno: string };
}

it('a save that is sent again changes the record of the first time, for the same user alone', () => {
  const before = company.visits.length;
  const { sno } = save(0, 'k1', 'Paint the door');
  expect(save(0, 'k1', 'Paint the gate')).toMatchObject({ sno, rows: 1 });
  const others = [
    save(0, 'k2', 'Another key'),
    save(2, 'k1', 'Somebody else'),
    save(0, '', 'Old app'),
    save(0, '', ''),
  ];
  expect(others.map(answer => answer.sno === sno)).toEqual([false, false, false, false]);
  expect(company.visits.length).toBe(before + 4);
  expect(company.visits.find(({ SNO }) => SNO === sno)?.REMARKS).toBe('Paint the gate');
});

it('a choice that is sent again after a lost answer is in its list once, and no other save adds it', () => {
  const add = (SAVE_KEY: string) => {
    const body = new URLSearchParams({ type: 'PRODUCT', name: 'Wax', SAVE_KEY });
    return scripts['cre_gentype.php'](new Call(data, company, company.users[0], `&${body}`)) as { status: string };
  };
  expect(['c1', 'c1', 'c2', 'c2', ''].map(key => add(key).status)).toEqual([
    'success',
    'success',
    'error',
    'error',
    'error',
  ]);
  expect(company.settings.filter(({ NAME }) => NAME === 'Wax')).toHaveLength(1);
});
