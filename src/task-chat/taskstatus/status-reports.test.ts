import { HttpErrorResponse, provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { Observable, of, throwError } from 'rxjs';
import { UserService } from '../../session/user/user.service';
import { segments } from './status-lists';
import { StatusReports } from './status-reports';

describe('the mail of a status list', () => {
  const IDS = [
    { USR: 'RAVI', EMAIL: 'old@velmora.example' },
    { USR: 'RAVI', EMAIL: 'ravi+tasks@velmora.example' },
    { USR: 'MEENA', EMAIL: '' },
  ];
  const refused = new HttpErrorResponse({ status: 403, error: '{"MESSAGE":"Mailbox full"}' });

  it.each<[string, number, string, Observable<string>, string[] | undefined]>([
    ['is sent for pending tasks', 0, 'RAVI', of(''), ['Success', 'E-Mail Sent Successfully']],
    ['shows why the server refuses it', 1, 'RAVI', throwError(() => refused), ['error', 'Mailbox full']],
    ['has a Retry if the network fails', 1, 'RAVI', throwError(() => new HttpErrorResponse({ status: 0 })), undefined],
    ['is unavailable for allocations', 2, 'RAVI', of(''), ['Notice !!!', 'Email send only for Pendency and closures']],
    ['is not sent without an address', 0, 'MEENA', of(''), ['Notice!!!', 'Email not defined for selected user.']],
  ])('%s', async (_, segment, usernm, answer, told) => {
    TestBed.configureTestingModule({ providers: [provideHttpClient(), StatusReports] });
    const user = TestBed.inject(UserService);
    const reports = TestBed.inject(StatusReports);
    const alert = vi.spyOn(user, 'showAlert').mockResolvedValue();
    vi.spyOn(user, 'showLoading_msg').mockResolvedValue({ dismiss: vi.fn() } as never);
    const dismissed = vi.spyOn(user, 'dismiss').mockResolvedValue();
    vi.spyOn(user, 'p_service').mockReturnValue(of({ STATUS: 'SUCCESS', IDS }) as never);
    const sent = vi.fn((_body: string, _script: string) => answer);
    user.callservice_mail = sent;

    await reports.getEmails();
    const rows = [{ REMARKS: 'Pump & seal' }];
    await reports.sendEmail({ segment: segments[segment], rows, fdt: '', tdt: '', usernm });
    expect(alert.mock.lastCall).toEqual(told);
    expect([user.netstatus, dismissed.mock.calls.length]).toEqual([told ? '' : 'SERVER', sent.mock.calls.length]);
    if (!sent.mock.calls.length) return;
    expect(Object.fromEntries(new URLSearchParams(sent.mock.calls[0][0]))).toEqual({
      vtype: segments[segment].code,
      usr: 'RAVI',
      to: 'ravi+tasks@velmora.example',
      data: JSON.stringify(rows),
    });
  });
});
