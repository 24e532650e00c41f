import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { provideIonicAngular } from '@ionic/angular';
import { of } from 'rxjs';
import { UserService } from '../../session/user/user.service';
import { ComputePanelComponent } from './compute-panel.component';

it('computes the distances between typed dates, even past the end of the month that the calendar offers', async () => {
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideIonicAngular()] });
  const user = Object.assign(TestBed.inject(UserService), { startdate: '01-JAN-2021', enddate: '31-DEC-2026' });
  vi.spyOn(user, 'showLoading_msg').mockResolvedValue({ dismiss: vi.fn() } as never);
  const refusal = vi.spyOn(user, 'showtoast').mockReturnValue();
  const request = vi.spyOn(user, 'p_service').mockReturnValue(of({ STATUS: 'success', USERLIST: [{ USR: 'RAVI' }] }));
  const fixture = TestBed.createComponent(ComputePanelComponent);
  fixture.autoDetectChanges();
  const page = fixture.nativeElement as HTMLElement;
  await fixture.whenStable();
  const field = (name: string) => page.querySelector(`input[name=${name}], [name=${name}] input`) as HTMLInputElement;
  const type = async (name: string, value: string) => {
    field(name).value = value;
    field(name).dispatchEvent(new Event('input'));
    await fixture.whenStable();
  };
  const compute = () => page.querySelector<HTMLElement>('.main-action')?.click();

  await type('comp_fdt', '2026-01-05');
  expect([field('comp_tdt').value, field('comp_tdt').max]).toEqual(['2026-01-05', '2026-01-31']);
  await type('comp_tdt', '');
  compute();
  expect(refusal).toHaveBeenLastCalledWith('Please select both dates.');
  await type('comp_tdt', '2026-02-03');
  await type('comp_user', 'ravi');
  compute();
  await vi.waitFor(() => expect(request).toHaveBeenCalledTimes(2));
  expect(Object.fromEntries(new URLSearchParams(request.mock.lastCall?.[1]))).toEqual({
    type: 'DIRECTION',
    fdt: '05-JAN-2026',
    tdt: '03-FEB-2026',
    usr: '[{"USR":"RAVI"}]',
  });
});
