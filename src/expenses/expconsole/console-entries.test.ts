import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { UserService } from '../../session/user/user.service';
import { NewestRequest } from '../../shared/request/newest-request';
import { ConsoleEntries } from './console-entries';

const march = { from: '01-MAR-2026', to: '31-MAR-2026' };
const april = { from: '01-APR-2026', to: '30-APR-2026' };

function opened(agent_dealer: string) {
  const asked: { script: string; body: URLSearchParams; answer: Subject<unknown> }[] = [];
  const user = {
    agent_dealer,
    varUsr: 'RAVI',
    collection_expense: 'EXPENSE',
    pkgmode: 'REGULAR',
    errtoast: vi.fn(),
    missLoad: vi.fn(),
    forgetFailed: vi.fn(),
    pageFailures: { loads: new Set() },
    p_service: (script: string, body: string) => {
      const answer = new Subject<unknown>();
      asked.push({ script, body: new URLSearchParams(body), answer });
      return answer;
    },
  };
  TestBed.configureTestingModule({
    providers: [ConsoleEntries, NewestRequest, { provide: UserService, useValue: user }],
  });
  const entries = TestBed.inject(ConsoleEntries);
  const answer = (reply: object): void => {
    const { answer: last } = asked[asked.length - 1];
    last.next({ STATUS: 'success', ...reply });
    last.complete();
  };
  return { entries, user, asked, answer };
}

it('loads users, merchants and entries in turn, and selects the only user of a list', () => {
  const { entries, asked, answer } = opened('ADMIN');
  entries.load(march);
  answer({ COUNT: 1, USERS: [{ USR: 'AMIT' }] });
  answer({ COUNT: 2, MERCHANTS: [{ MERCHANTS: 'Sun & Moon' }, { MERCHANTS: 'Amber' }] });
  expect(asked.map(({ script }) => script)).toEqual(['expconuser.php', 'expconmrc.php', 'expconsole.php']);
  const sent = Object.fromEntries(asked[2].body);
  expect(sent).toMatchObject({ mode: 'EXPENSE', fdt: march.from, expuser: 'AMIT', merchant: 'ALL' });

  answer({ EXPENSES: [{ PARTY: 'AMBER', VAR1: 'EXPENSE' }, { PARTY: 'Amber', VAR1: 'STOCK' }, { VAR1: 'EXPENSE' }] });
  expect(entries.shown()).toHaveLength(2);
  entries.searchterm.set('amb');
  expect(entries.shown().map(({ PARTY }) => PARTY)).toEqual(['AMBER']);
});

it('ignores entries of an older period, and goes on after a failed merchants request', () => {
  const { entries, user, asked, answer } = opened('AGENT');
  entries.load(march, 'AMIT');
  expect(asked[0].body.get('expuser')).toBe('RAVI');
  answer({ COUNT: 0 });
  entries.merchantlist1(april);
  asked[1].answer.next({ STATUS: 'success', EXPENSES: [{ PARTY: 'March', VAR1: 'EXPENSE' }] });
  expect(entries.hasAnswer()).toBe(false);

  asked[2].answer.error(new Error('lost'));
  expect(user.errtoast).toHaveBeenCalledWith('Result error while getting Merchants List->lost', false);
  entries.merchantlist1(april);
  answer({ COUNT: 0 });
  answer({ STATUS: 'error', MESSAGE: 'Not allowed', COUNT: 0 });
  expect(user.errtoast).toHaveBeenLastCalledWith('Not allowed->0', false);
  expect([entries.hasAnswer(), entries.shown()]).toEqual([true, []]);
});
