import { currentPosition } from './position';

it('is told to a second page, too, while the first waits for a better one', async () => {
  vi.useFakeTimers();
  const coords = { latitude: 28, longitude: 77, accuracy: 300 };
  let isWatched = false;
  vi.stubGlobal('navigator', {
    maxTouchPoints: 5,
    geolocation: {
      // As browsers do for a device that lies still.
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
