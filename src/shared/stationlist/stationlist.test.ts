import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { IonModalToken, NavController } from '@ionic/angular';
import { AppStorage } from '../../session/storage';
import { UserService } from '../../session/user/user.service';
import { StationlistPage } from './stationlist.page';

const stations = [{ STATE: 'PUNJAB' }, { STATE: 'MAHARASHTRA', STATION: 'Pune' }, { STATE: 'DELHI', STATION: 'DELHI' }];

describe('the station and state picker', () => {
  const dismiss = vi.fn();

  async function open(fields: Partial<UserService>, overlay: object | null = { dismiss }) {
    dismiss.mockClear();
    TestBed.configureTestingModule({
      providers: [provideHttpClient(), { provide: IonModalToken, useValue: overlay }],
    });
    Object.assign(TestBed.inject(UserService), { label: 'both', stationlist1: stations }, fields);
    await TestBed.inject(AppStorage).set('STATIONSTATELIST', stations.slice(1));
    const fixture = TestBed.createComponent(StationlistPage);
    fixture.detectChanges();
    const page = fixture.nativeElement as HTMLElement;
    await vi.waitFor(() => {
      fixture.detectChanges();
      expect(page.querySelector('table')).not.toBeNull();
    });
    return { page, rows: [...page.querySelectorAll<HTMLElement>('tbody tr')] };
  }

  it.each([
    [{ label: 'both', station: 'pun' }, 2],
    [{ label: 'state', station: 'pun', stationorstate: 'state' }, 2],
    [{ label: 'state', station: 'pun', stationorstate: '' }, 3],
    [{ live_offline: 'OFFLINE', station: 'pun' }, 2],
    [{ onlyshow_offline: 'YES', station: 'pun' }, 2],
  ])('with %o starts with %i rows', async (fields, count) => {
    expect((await open(fields)).rows).toHaveLength(count);
  });

  it('closes with the picked row, with empty texts on Back, or with nothing if read-only', async () => {
    const { page, rows } = await open({});
    rows[0].click();
    expect(dismiss).toHaveBeenLastCalledWith({ state: 'PUNJAB', station: '' });
    page.querySelector<HTMLElement>('[aria-label="Back"]')?.click();
    expect(dismiss).toHaveBeenLastCalledWith({ state: '', station: '' });
    TestBed.resetTestingModule();
    (await open({ onlyshow_offline: 'YES' })).rows[0].click();
    expect(dismiss).toHaveBeenLastCalledWith(undefined);
  });

  it('goes to the start page if it was opened by its address', async () => {
    const { page } = await open({}, null);
    const home = vi.spyOn(TestBed.inject(NavController), 'navigateRoot').mockResolvedValue(true);
    page.querySelector<HTMLElement>('[aria-label="Back"]')?.click();
    expect(home).toHaveBeenCalledWith('/new-task-in');
  });
});
