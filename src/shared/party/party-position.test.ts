import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { UserService } from '../../session/user/user.service';
import { outOfRange, PartyPosition } from './party-position';

describe("the device's position", () => {
  const getCurrentPosition = vi.fn<Geolocation['getCurrentPosition']>();
  let user: UserService;
  let place: PartyPosition;

  const found = (latitude: number) =>
    getCurrentPosition.mockImplementation(done => done({ coords: { latitude, longitude: 77 } } as GeolocationPosition));
  const refused = (code = 1, message = 'denied') =>
    getCurrentPosition.mockImplementation((_, fail) => fail?.({ code, message } as GeolocationPositionError));

  beforeEach(() => {
    vi.useFakeTimers();
    getCurrentPosition.mockReset();
    vi.stubGlobal('navigator', { geolocation: { getCurrentPosition } });
    TestBed.configureTestingModule({ providers: [PartyPosition, provideHttpClient()] });
    user = TestBed.inject(UserService);
    user.showtoast = vi.fn();
    place = TestBed.inject(PartyPosition);
  });
  afterEach(() => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  });

  it('is read three times, and once when asked again', async () => {
    found(28);
    await place.getLocation();
    await vi.runAllTimersAsync();
    expect(getCurrentPosition).toHaveBeenCalledTimes(3);
    await place.getLocation();
    await vi.runAllTimersAsync();
    expect(getCurrentPosition).toHaveBeenCalledTimes(4);
    expect(place).toMatchObject({ lat: 28, got_location: 'YES', fetchinglocation: 'END', distancekm: undefined });
  });

  it.each<[string, number, number, string]>([
    ['after five failures', 2, 5, 'location unavailable'],
    ['after one refusal by the user', 1, 1, 'Please allow it'],
  ])('is not read again %s', async (_, code, times, reason) => {
    refused(code);
    await place.getLocation();
    await vi.runAllTimersAsync();
    expect(getCurrentPosition).toHaveBeenCalledTimes(times);
    expect(place).toMatchObject({ got_location: 'NO', fetchinglocation: 'ERROR' });
    expect(place.location_error).toContain(reason);
  });

  it.each<[string, number, number, number | undefined, number?]>([
    ['the phone finds it later', 28, 12, 28],
    ['the phone stays inexact', 27, 2000, undefined],
    ['the phone finds none', 0, 0, undefined],
    ['a computer is not asked twice', 28, 12, undefined, 0],
  ])('is stored for a party only if it is exact (%s)', async (_, latitude, accuracy, kept, touches = 5) => {
    const tell = (lat: number, long: number, metres: number) => (done: PositionCallback) =>
      done({ coords: { latitude: lat, longitude: long, accuracy: metres } } as GeolocationPosition);
    getCurrentPosition.mockImplementation(tell(27, 77, 2000));
    const watchPosition = (done: PositionCallback) => setTimeout(tell(latitude, latitude && 77, accuracy), 2000, done);
    const geolocation = { getCurrentPosition, watchPosition, clearWatch: vi.fn() };
    vi.stubGlobal('navigator', { geolocation, maxTouchPoints: touches });
    let party: number | undefined;
    place.found = position => (party = position.latitude);
    place.readOnce();
    const read = place.getLocation();
    await vi.advanceTimersByTimeAsync(30_000);
    await read;
    expect([party, !place.location_error]).toEqual([kept, !!kept]);
  });

  it('is corrected after a refused save once the phone finds the exact one', async () => {
    const tell = (latitude: number, accuracy: number) => (done: PositionCallback) =>
      done({ coords: { latitude, longitude: 77, accuracy } } as GeolocationPosition);
    getCurrentPosition.mockImplementation(tell(27, 2000));
    const watchPosition = (done: PositionCallback) => setTimeout(tell(28, 12), 20_000, done);
    const geolocation = { getCurrentPosition, watchPosition, clearWatch: clearTimeout };
    vi.stubGlobal('navigator', { geolocation, maxTouchPoints: 5 });
    user.showAlert = vi.fn();
    place.calllocation = 3;
    place.measureTo(28, 77);
    void place.bringUpToDate();
    await vi.advanceTimersByTimeAsync(5000);
    expect(place.distancekm).toBeGreaterThan(100);
    place.tellRefusal(outOfRange);
    await vi.advanceTimersByTimeAsync(20_000);
    expect(place.distancekm).toBe(0);
  });

  it('raises no alert on the next page, and is no longer searched for there', async () => {
    const rough = { coords: { latitude: 27, longitude: 77, accuracy: 2000 } } as GeolocationPosition;
    getCurrentPosition.mockImplementation(done => done(rough));
    const geolocation = { getCurrentPosition, watchPosition: vi.fn(), clearWatch: vi.fn() };
    vi.stubGlobal('navigator', { geolocation, maxTouchPoints: 5 });
    user.showAlert = vi.fn();
    const { pathname } = location;
    const refuse = async (page: string): Promise<void> => {
      void place.bringUpToDate(() => true);
      history.replaceState(null, '', page);
      await vi.advanceTimersByTimeAsync(5000);
      place.tellRefusal(outOfRange);
    };
    place.calllocation = 3;
    await refuse('/next');
    expect(user.showtoast).toHaveBeenCalledExactlyOnceWith(outOfRange);
    expect(user.showAlert).not.toHaveBeenCalled();
    await refuse('/next');
    await vi.advanceTimersByTimeAsync(0);
    expect(user.showAlert).toHaveBeenCalledOnce();
    expect(geolocation.clearWatch).toHaveBeenCalledTimes(2);
    TestBed.resetTestingModule();
    await vi.advanceTimersByTimeAsync(0);
    expect(geolocation.clearWatch).toHaveBeenCalledTimes(3);
    history.replaceState(null, '', pathname);
  });

  it('has the same error text in every browser', async () => {
    refused(2, '');
    await place.getLocation();
    expect(place.location_error).toBe('location unavailable');
  });

  it('is read once for a form, which shows the number of each retry', async () => {
    refused(2);
    Object.assign(place, { calllocation: 3, pause: 3000, counted: true });
    await place.getLocation();
    await vi.advanceTimersByTimeAsync(2999);
    expect(getCurrentPosition).toHaveBeenCalledTimes(1);
    await vi.runAllTimersAsync();
    expect(vi.mocked(user.showtoast).mock.calls).toEqual([['1'], ['2'], ['3'], ['4']]);
    found(28);
    await place.getLocation();
    await vi.runAllTimersAsync();
    expect(getCurrentPosition).toHaveBeenCalledTimes(6);
    expect(place).toMatchObject({ got_location: 'YES', fetchinglocation: 'END', location_error: '' });
  });

  it('is not read for users who need none, or after the page is closed', async () => {
    user.allowed_withoutgps = 'Y';
    await place.getLocation();
    expect(getCurrentPosition).not.toHaveBeenCalled();
    user.allowed_withoutgps = 'N';
    found(28);
    await place.getLocation();
    TestBed.resetTestingModule();
    await vi.runAllTimersAsync();
    expect(getCurrentPosition).toHaveBeenCalledTimes(1);
  });

  it('is not read again if the page closes before the device responds', async () => {
    let refuse: PositionErrorCallback | null | undefined;
    getCurrentPosition.mockImplementation((_, fail) => (refuse = fail));
    const asked = place.getLocation();
    TestBed.resetTestingModule();
    refuse?.({ code: 1, message: 'denied' } as GeolocationPositionError);
    await asked;
    await vi.runAllTimersAsync();
    expect(getCurrentPosition).toHaveBeenCalledTimes(1);
  });

  it("gives the distance and the directions to the page's party", async () => {
    found(28);
    Object.assign(place, { party_lat: '28.5', party_long: '77.25' });
    user.maptravelmode = 'driving';
    await place.getLocation();
    expect(place.distancem).toBe(60750);
    expect(place.glink).toMatch(
      /^https:\/\/[^/]+\/maps\/dir\/\?api=1&origin=28%2C77&destination=28\.5%2C77\.25&travelmode=driving$/,
    );
    place.party_lat = '';
    await place.getLocation();
    expect(place).toMatchObject({ distancem: 0, location_msg: 'Location is not defined with party.', glink: '' });
    expect(user.showtoast).not.toHaveBeenCalled();
  });

  it.each<[string, number, () => void, number | undefined, boolean?]>([
    ['is kept for a save if it is less than a minute old', 50_000, () => found(29), 28],
    ['is read again for a save that would be refused', 50_000, () => found(29), 29, true],
    ['is read again for a save after a minute', 70_000, () => found(29), 29],
    ['is read again for a save if the clock was ahead', -1_200_000, () => found(29), 29],
    ['is kept for a save if the device is too slow', 70_000, () => getCurrentPosition.mockReset(), 28],
    ['is dropped before a save if the device refuses', 70_000, () => refused(), undefined],
  ])('%s', async (_, age, then, latitude, isTooFar = false) => {
    found(28);
    Object.assign(place, { party_lat: '28', party_long: '77', calllocation: 3 });
    await place.getLocation();
    vi.setSystemTime(Date.now() + age);
    then();
    const read = place.bringUpToDate(() => isTooFar);
    await vi.advanceTimersByTimeAsync(5000);
    await read;
    expect([place.lat, place.distancem]).toEqual([latitude, latitude && (latitude - 28) * 111_190]);
  });

  it('is reported as missing if directions are requested too early', () => {
    place.getdirection();
    expect(user.showtoast).toHaveBeenCalledWith('Unable to get Your Current Location.');
  });
});
