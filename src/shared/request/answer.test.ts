import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { ToastController } from '@ionic/angular/toast-controller';
import { from } from 'rxjs';
import { answerOf, answerToSave } from './answer';
import { NewestRequest } from './newest-request';
import { UserService } from '../../session/user/user.service';

const failure = Promise.reject(new Error('offline'));
failure.catch(() => undefined);

describe('what the user is told', () => {
  const create = vi.fn();
  let user: UserService;

  beforeEach(() => {
    vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
    create.mockReset();
    TestBed.configureTestingModule({
      providers: [provideHttpClient(), { provide: ToastController, useValue: { create } }],
    });
    user = TestBed.inject(UserService);
    user.live_offline = 'LIVE';
  });
  afterEach(() => vi.restoreAllMocks());

  it('comes one message after another, and none twice at a time', async () => {
    const closes: (() => void)[] = [];
    const onDidDismiss = () => new Promise<void>(done => closes.push(done));
    create.mockResolvedValue({ present: vi.fn(), onDidDismiss });
    for (const message of ['Saved', 'Saved', '', 'Mail sent']) user.showtoast(message);
    const shown = (): string[] => create.mock.calls.map(([{ message }]) => message);
    await vi.waitFor(() => expect(closes).toHaveLength(1));
    expect(shown()).toEqual(['Saved']);
    closes[0]();
    await vi.waitFor(() => expect(shown()).toEqual(['Saved', 'Mail sent']));
  });

  it('a refusal gives way to what comes next, shown or still waiting', async () => {
    const said: string[] = [];
    create.mockImplementation(({ message }: { message: string }) => {
      let close: () => void;
      const closed = new Promise<void>(done => (close = done));
      const present = (): number => said.push(message);
      return Promise.resolve({ present, dismiss: () => close(), remove: vi.fn(), onDidDismiss: () => closed });
    });
    const refuse = (text: string): void => {
      user.showtoast(text);
      user.giveWay(text);
    };
    refuse('Enter Amount');
    await vi.waitFor(() => expect(said).toHaveLength(1));
    refuse('Enter Remark');
    refuse('Enter Amount');
    const answer = await answerToSave(user, [{ status: 'Error', message: 'The day is over' }]);
    user.showtoast(answer?.message ?? '');
    user.showtoast('Saved');
    await vi.waitFor(() => expect(said).toEqual(['Enter Amount', 'Saved']));
    user.showtoast('Mail sent');
    await new Promise(done => setTimeout(done, 20));
    expect(said).toHaveLength(2);
  });

  it('nothing of a null, with which the service says that there is nothing', async () => {
    expect(await answerOf(user, [null], vi.fn())).toEqual([]);
    expect(user.netstatus).toBe('');
  });

  it('Retry repeats what still fails, once', async () => {
    const [load, other, save] = [vi.fn(), vi.fn(), vi.fn()];
    await answerOf(user, failure, load);
    await answerOf(user, failure, load);
    await answerOf(user, failure, other);
    await answerToSave(user, failure, save);
    await answerOf(user, [['rows']], other);
    expect(user.netstatus).toBe('NOT CONNECTED');
    user.retryFailed();
    expect([load, other, save].map(again => again.mock.calls.length)).toEqual([1, 0, 1]);
    expect(user.netstatus).toBe('');
  });

  it('a failure that comes late, when the network is back, takes no Retry away', async () => {
    const [load, late] = [vi.fn(), vi.fn()];
    vi.useFakeTimers();
    await answerOf(user, failure, load);
    const online = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(true);
    await answerOf(user, failure, late);
    await vi.advanceTimersByTimeAsync(5000);
    vi.useRealTimers();
    online.mockRestore();
    expect(user.netstatus).toBe('NOT CONNECTED');
    user.retryFailed();
    expect([load, late].map(again => again.mock.calls.length)).toEqual([1, 1]);
  });

  it('a dialog has failures of its own, and the page gets back what it had', async () => {
    const [load, save] = [vi.fn(), vi.fn()];
    await answerOf(user, failure, load);
    const restore = user.setFailuresAside();
    expect(user.netstatus).toBe('');
    await answerToSave(user, failure, save);
    restore();
    user.retryFailed();
    expect([load, save].map(again => again.mock.calls.length)).toEqual([1, 0]);
  });

  describe('Retry repeats a save only while the page shows what failed:', () => {
    const page = `<a>Tab</a><button><i>Tab</i></button><select></select><table><tr tabindex="0"><td>Row</td></tr></table>
      <input type="checkbox" /><input /><p>Text</p><button id="save">Save</button><ion-alert><button>Yes</button></ion-alert>
      <app-network-banner><button>Retry</button></app-network-banner>`;
    const fire = (selector: string, event: Event): unknown => document.querySelector(selector)?.dispatchEvent(event);
    const tap = (selector: string) => () => fire(selector, new MouseEvent('click', { bubbles: true, composed: true }));
    const press = (selector: string, key: string) => () =>
      fire(selector, new KeyboardEvent('keydown', { key, bubbles: true }));

    it.each<[what: string, act: () => unknown, stays: boolean]>([
      ['a link', tap('a'), false],
      ['a picture in a button', tap('i'), false],
      ['a choice', tap('select'), false],
      ['a row', tap('td'), false],
      ['Enter on a row', press('tr', 'Enter'), false],
      ['a tick', tap('input'), false],
      ['typing', () => fire('input + input', new InputEvent('input', { bubbles: true })), false],
      ['Back', () => window.dispatchEvent(new PopStateEvent('popstate')), false],
      ['a tap into a text field', tap('input + input'), true],
      ['a tap beside everything', tap('p'), true],
      ['another key on a row', press('tr', 'ArrowDown'), true],
      ['an answer to a question', tap('ion-alert button'), true],
      ['the banner itself', tap('app-network-banner button'), true],
    ])('%s', async (_, act, stays) => {
      document.body.innerHTML = page;
      const [save, load, next] = [vi.fn(), vi.fn(), vi.fn()];
      await answerOf(user, failure, load);
      await answerToSave(user, failure, save);
      act();
      user.retryFailed();
      expect([load, save].map(again => again.mock.calls.length)).toEqual([1, Number(stays)]);
      // What is done while one request of a Save waits counts for the next one.
      tap('#save')();
      const first = answerToSave(user, Promise.resolve({}), next);
      act();
      await first;
      tap('ion-alert button')();
      await answerToSave(user, failure, next);
      expect(user.canRetry).toBe(stays);
      document.body.innerHTML = '';
    });
  });

  it('a double tap on Save leaves its Retry', async () => {
    document.body.innerHTML = '<button>Save</button>';
    const tap = (): void => document.querySelector('button')?.click();
    tap();
    const late = new Promise((_, fail) => setTimeout(fail));
    const saved = answerToSave(user, late, vi.fn());
    tap();
    await saved;
    expect(user.canRetry).toBe(true);
    document.body.innerHTML = '';
  });

  it('Retry does nothing for a page that the user has left', async () => {
    const [load, save] = [vi.fn(), vi.fn()];
    const asked = [answerOf(user, failure, load), answerToSave(user, failure, save)];
    history.pushState(null, '', '/elsewhere');
    await Promise.all(asked);
    user.retryFailed();
    expect([load, save].map(again => again.mock.calls.length)).toEqual([0, 0]);
  });
});

it('what a page asks behind a dialog, as on a new day, is still offered once the dialog is closed', async () => {
  TestBed.configureTestingModule({ providers: [provideHttpClient(), NewestRequest] });
  const user = TestBed.inject(UserService);
  const request = TestBed.inject(NewestRequest);
  const close = user.setFailuresAside();
  request.ask(from(failure), vi.fn());
  await vi.waitFor(() => expect(request.failed).toBeDefined());
  expect(user.lacksAnswers).toBe(false);
  close();
  expect(user.lacksAnswers).toBe(true);
});
