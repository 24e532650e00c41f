import { currentPosition } from './position';

it('gives other pages a position while one waits for a better one', async () => {
  vi.useFakeTimers();
  const coords = { latitude: 28, longitude: 77, accuracy: 300 };
  let isWatched = false;
  vi.stubGlobal('navigator', {
    maxTouchPoints: 5,
    geolocation: {
      // While a device that doesn't move is watched, browsers leave other requests unanswered.
      getCurrentPosition: (found: PositionCallback) => isWatched || found({ coords } as GeolocationPosition),
      watchPosition: () => (isWatched = true),
      clearWatch: () => (isWatched = false),
    },
  });
  const first = currentPosition();
  await vi.advanceTimersByTimeAsync(1000);
  const readings = Promise.all([first, currentPosition(), currentPosition(false)]);
  await vi.advanceTimersByTimeAsync(3000);
  expect(await readings).toEqual([coords, coords, coords]);
  vi.useRealTimers();
  vi.unstubAllGlobals();
});
