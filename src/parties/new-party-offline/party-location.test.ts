import { TestBed } from '@angular/core/testing';
import { UserService } from '../../session/user/user.service';
import { clearedForm } from '../../shared/party/party-record';
import { PartyLocationComponent } from './party-location.component';

it("starts directions at the device's location, and keeps the party's own", async () => {
  const here = { coords: { latitude: 28.6, longitude: 77.2 } };
  const getCurrentPosition = (found: (position: typeof here) => void): void => found(here);
  Object.defineProperty(navigator, 'geolocation', { configurable: true, value: { getCurrentPosition } });
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  const user = { showtoast: vi.fn(), allowed_withoutgps: 'N' };
  TestBed.configureTestingModule({ providers: [{ provide: UserService, useValue: user }] });
  const form = { ...clearedForm(), lat: '26.9', long: '75.7' };
  const page = TestBed.createComponent(PartyLocationComponent);
  page.componentRef.setInput('form', form);
  page.componentRef.setInput('changes', true);
  page.detectChanges();
  const buttons = [...(page.nativeElement as HTMLElement).querySelectorAll('button')];
  buttons.find(({ textContent }) => textContent === 'Get Direction')?.click();
  await vi.waitFor(() => expect(open).toHaveBeenCalled());
  const { searchParams } = new URL(String(open.mock.lastCall?.[0]));
  expect([searchParams.get('origin'), searchParams.get('destination')]).toEqual(['28.6,77.2', '26.9,75.7']);
  expect(form).toMatchObject({ lat: '26.9', long: '75.7' });
});
