import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { provideIonicAngular } from '@ionic/angular';
import { of, Subject } from 'rxjs';
import { VisitRow } from '../../../../session/rows';
import { UserService } from '../../../../session/user/user.service';
import { Overlays } from '../../../picker/overlays.service';
import { AnalysisListComponent } from './analysis-list.component';

const tasks = (): VisitRow[] => [
  { SNO: '1', USR: 'RAVI', ALLOCATE_TO: 'AMIT', PARTY: 'Kapoor & Sons', REMARKS: 'Fix pump', COMPLAINT_NO: 'TSK-1' },
  { SNO: '2', USR: 'MEENA', ALLOCATE_TO: 'RAVI', PARTY: 'Orchid', REMARKS: 'Send quotation', COMPLAINT_NO: 'TSK-2' },
];

function open(rows = tasks()) {
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideIonicAngular()] });
  const user = TestBed.inject(UserService);
  Object.assign(user, { app_type: 'TASK', varUsr: 'RAVI', varplatform: 'core', partydata: rows, partyusr: 'ALL' });
  const answers: Subject<unknown>[] = [];
  const service = vi.spyOn(user, 'p_service').mockImplementation(() => {
    answers.push(new Subject());
    return answers[answers.length - 1] as never;
  });
  const toast = vi.spyOn(user, 'showtoast').mockReturnValue();
  const goBack = vi.spyOn(user.navCtrl, 'back').mockReturnValue();
  const fixture = TestBed.createComponent(AnalysisListComponent);
  fixture.detectChanges();
  const page = fixture.nativeElement as HTMLElement;
  const settle = async () => {
    await new Promise(done => setTimeout(done));
    fixture.detectChanges();
  };
  const press = (name: string) => {
    const buttons = [...page.querySelectorAll('button')];
    const label = (button: HTMLElement) => button.getAttribute('aria-label') ?? button.textContent?.trim();
    buttons.find(button => label(button) === name)?.click();
    return settle();
  };
  const answer = (value: unknown) => {
    const last = answers[answers.length - 1];
    last.next(value);
    last.complete();
    return settle();
  };
  const shown = () =>
    [...page.querySelectorAll('tbody tr')].map(row => row.querySelectorAll('td')[5].textContent?.trim());
  const heading = () => page.querySelector('h1')?.textContent?.replaceAll('\u200b', '').trim();
  return { user, fixture, answers, service, toast, goBack, press, settle, answer, shown, heading };
}

describe('the analysis list', () => {
  it("opens a task's history by the allocatee's name, and returns to the same rows", async () => {
    const { fixture, service, press, answer, shown, heading, goBack, user } = open();
    fixture.componentInstance['list']().filter.set({ column: 'USR', value: 'RAVI' });
    await press('AMIT');
    const [script, body] = service.mock.calls[0];
    const asked = new URLSearchParams(body);
    expect([script, asked.get('party'), asked.get('complaint_no'), asked.get('visituser')]).toEqual([
      'dashboard_vpfo_complaint.php',
      'Kapoor & Sons',
      'TSK-1',
      'RAVI',
    ]);
    await answer({ STATUS: 'success', VISITS: [{ SNO: '7', REMARKS: 'Bought a seal' }] });
    expect([heading(), shown(), user.chat_comp_id]).toEqual(['Task History', ['Bought a seal'], undefined]);

    fixture.componentInstance.enter();
    fixture.detectChanges();
    expect(shown()).toEqual(['Bought a seal']);
    await press('Back');
    expect(shown()).toEqual(['Fix pump']);
    expect(goBack).not.toHaveBeenCalled();

    user.partydata = tasks();
    fixture.componentInstance.enter();
    fixture.detectChanges();
    expect(shown()).toHaveLength(2);
  });

  it('says that a history is empty or refused, and keeps the rows', async () => {
    const { press, answer, shown, toast } = open();
    await press('AMIT');
    await answer({ STATUS: 'success', VISITS: [] });
    expect([shown().length, toast.mock.lastCall]).toEqual([2, ['No data found.']]);
    await press('AMIT');
    await answer([{ errocr: 'error', message: 'Not allowed' }]);
    expect([shown().length, toast.mock.lastCall]).toEqual([2, ['Not allowed']]);
  });

  it('offers Retry if a history fails to load, and ignores its response after Back', async () => {
    const { answers, press, answer, settle, shown, user, heading } = open();
    await press('AMIT');
    answers[0].error(new Error('no network'));
    await settle();
    expect([shown().length, user.netstatus]).toEqual([2, 'SERVER']);
    user.retryFailed();
    await settle();
    expect([answers.length, heading()]).toEqual([2, 'Task History']);
    await press('Back');
    await answer({ STATUS: 'success', VISITS: [{ SNO: '7' }] });
    expect([shown().length, heading()]).toEqual([2, 'Analysis Detail : ALL']);
  });

  it('updates a saved task, removes a closed one, and goes back after the last', async () => {
    const { fixture, settle, shown, user, goBack } = open();
    const editor = vi.spyOn(TestBed.inject(Overlays), 'modal');
    const edit = async (result: unknown) => {
      editor.mockResolvedValueOnce(result);
      await fixture.componentInstance['edit'](fixture.componentInstance['list']().rows()[0]);
      await settle();
    };
    await edit(undefined);
    expect(user.refreshanalysis).toBe('NO');
    user.p_getvisitbysno = () => of([{ SNO: '1', REMARKS: 'Fix both pumps', PARTY: 'Kapoor' }]);
    await edit({ outcome: 'SAVED' });
    expect([shown(), user.refreshanalysis]).toEqual([['Fix both pumps', 'Send quotation'], 'YES']);
    await edit({ outcome: 'CLOSED' });
    expect([shown(), goBack.mock.calls]).toEqual([['Send quotation'], []]);
    await edit({ outcome: 'OPENED' });
    expect(goBack).toHaveBeenCalledTimes(1);
  });
});
