import { HttpInterceptorFn, provideHttpClient, withInterceptors } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { NavController, provideIonicAngular } from '@ionic/angular';
import { localServer } from '../../../tests/local-server';
import { UserService } from '../../session/user/user.service';
import { Overlays } from '../../shared/picker/overlays.service';
import { LeftForms } from '../../shared/form/left-forms.service';
import { emptyEntry } from './task-entry';
import { TaskInPage } from './task-in.page';

/** Opens the page for a user of the complaint edition, with the local server as its backend. */
async function enter(fields: object) {
  const { company, interceptor } = localServer('COMPLAINT', 'RAVI');
  const sent: Record<string, URLSearchParams> = {};
  const listen: HttpInterceptorFn = (request, next) => {
    sent[request.url.slice(request.url.lastIndexOf('/') + 1)] = new URLSearchParams(String(request.body));
    return next(request);
  };
  const modal = vi.fn();
  const nav = { navigateRoot: vi.fn().mockResolvedValue(true), navigateBack: vi.fn() };
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(withInterceptors([listen, interceptor])),
      provideIonicAngular(),
      { provide: NavController, useValue: nav },
      { provide: Overlays, useValue: { modal } },
    ],
  });
  const user = TestBed.inject(UserService);
  vi.spyOn(user, 'showtoast').mockReturnValue();
  Object.assign(user, { varUsr: 'RAVI', app_type: 'COMPLAINT', fix_party: 'N', allowed_withoutgps: 'Y' }, fields);
  const fixture = TestBed.createComponent(TaskInPage);
  const page = fixture.nativeElement as HTMLElement;
  const settle = async () => {
    fixture.detectChanges();
    await new Promise(done => setTimeout(done, 15));
    fixture.detectChanges();
  };
  const press = (text: string) => {
    [...page.querySelectorAll('button')].find(({ textContent }) => textContent?.includes(text))?.click();
    return settle();
  };
  const field = (label: string): string | undefined =>
    [...page.querySelectorAll('.field')]
      .find(element => element.querySelector('span')?.textContent === label)
      ?.querySelector('output')?.textContent;
  fixture.componentInstance.ionViewWillEnter();
  fixture.detectChanges();
  await fixture.componentInstance.ionViewDidEnter();
  await settle();
  const mayBeLeft = () => fixture.componentInstance.mayBeLeft();
  return { company, user, modal, nav, page, press, field, sent, mayBeLeft };
}

describe('the task form', () => {
  it("goes on with the party's open task until another type is picked", async () => {
    const { company, modal, press, field } = await enter({ varParty: 'Adel Traders', complaint_allowed: 'N' });
    const task = company.visits.find(({ PARTY, FOLLOWACTION }) => PARTY === 'Adel Traders' && FOLLOWACTION === 'TASK');
    expect(task).toBeDefined();
    expect([field('Task No'), field('Allocate To')]).toEqual([task?.COMPLAINT_NO, task?.ALLOCATE_TO]);
    modal.mockResolvedValue({ name: { NAME: 'R&D', PRODISC: 'RND', BLNO: '9' } });
    await press('Current Call Type');
    expect([field('Current Call Type'), field('Task No')]).toEqual(['R&D [RND]', 'RND-RAVI-9']);
  });

  it('comes back from the capture page with its picture and saves it', async () => {
    const task = { ...emptyEntry(), party: 'Lotus Traders', remark: 'See picture', paymt: 'UPI', amt: '500' };
    const picture = 'data:image/jpeg;base64,QUJD+/==';
    const back = vi.spyOn(LeftForms.prototype, 'back').mockResolvedValueOnce({ form: { task }, picture });
    const { modal, nav, press, sent, page, field } = await enter({ printer: 'Y' });
    nav.navigateRoot.mockRejectedValueOnce(new Error('its files did not come'));
    expect(back).toHaveBeenCalledWith('task-in', expect.any(Function));
    expect(page.querySelector('img')?.src).toBe(picture);
    modal.mockResolvedValue({ USR: 'AMIT' });
    await press('Allocate To');
    await press('Save');
    expect(Object.fromEntries(sent['visitat_task.php'])).toMatchObject({
      PARTY: 'Lotus Traders',
      REMARKS: 'See picture',
      PAYMENT: 'UPI',
      AMOUNT: '500',
      IMG: 'QUJD+/==',
      imgtyp: 'SITE PHOTO',
      ALLOCATE_TO: 'AMIT',
    });
    await vi.waitFor(() => expect(nav.navigateRoot).toHaveBeenCalledOnce());
    // The navigation failed, so the page stays open for another task.
    await press('Allocate To');
    expect([field('Select Party'), field('Allocate To')]).toEqual(['', 'AMIT']);
  });

  it('clears the details of the previous party when another is picked', async () => {
    const { modal, press, field, page } = await enter({ varParty: 'Adel Traders', complaint_allowed: 'N' });
    modal.mockResolvedValue({ party: 'Lotus Traders' });
    await press('Select Party');
    expect([field('Select Party'), field('Allocate To'), field('Task No')]).toEqual([
      'Lotus Traders',
      '',
      expect.stringMatching(/^COM-RAVI-/),
    ]);
    expect(page.querySelector('.about')).toBeNull();
  });

  it('keeps the typed remark when the party changes', async () => {
    const write = async (): Promise<undefined> => {
      await new Promise(done => setTimeout(done));
      const remark = document.querySelector('textarea') as HTMLTextAreaElement;
      remark.value = 'Bring a ladder';
      remark.dispatchEvent(new Event('input'));
      return undefined;
    };
    // The user may type before the storage has returned a form that was left for the camera.
    vi.spyOn(LeftForms.prototype, 'back').mockImplementationOnce(write);
    const { modal, press, page, field, mayBeLeft } = await enter({});
    expect(mayBeLeft()).toBe('ask');
    const remark = page.querySelector('textarea') as HTMLTextAreaElement;
    for (const party of ['Lotus Traders', 'Adel Traders']) {
      modal.mockResolvedValue({ party });
      await press('Select Party');
      expect([field('Select Party'), remark.value]).toEqual([party, 'Bring a ladder']);
    }
  });
});
