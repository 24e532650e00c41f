export interface DevicePosition {
  latitude: number;
  longitude: number;
  /** The possible error in metres. */
  accuracy?: number;
}

/** In metres. Positions from cell towers, and "approximate" ones that users may allow, are off by more than this. */
const exactTo = 200;

export const isRough = ({ accuracy = 0 }: Partial<DevicePosition>): boolean => accuracy > exactTo;

/** Some phones report 0, 0 or no numbers until they know their position. */
const isPlace = ({ latitude, longitude }: DevicePosition): boolean => !!(latitude || longitude);

const isFinal = ({ coords }: GeolocationPosition): boolean => isPlace(coords) && !isRough(coords);

/** The newest position while a watch runs. Until the device moves, browsers may leave all other requests unanswered. */
let latest: GeolocationPosition | undefined;
let lookers = 0;

/**
 * Watches the position until it is exact or time is up. Phones first report a rough position, such as a cell tower's,
 * and look for their exact one only while they are watched.
 */
async function lookOn(first: GeolocationPosition, tooLate: Promise<void>): Promise<GeolocationPosition> {
  const { geolocation } = navigator;
  let last = (latest = first);
  let watch = 0;
  lookers++;
  const final = new Promise<void>(done => {
    const take = (position: GeolocationPosition): void => {
      if (isPlace(position.coords)) last = latest = position;
      if (isFinal(position)) done();
    };
    watch = geolocation.watchPosition(take, () => undefined, { enableHighAccuracy: true });
  });
  await Promise.race([final, tooLate]);
  geolocation.clearWatch(watch);
  if (!--lookers) latest = undefined;
  return last;
}

/**
 * Returns the device's position as soon as it is exact, or the best one known after `patience` milliseconds. If none is
 * known by then, waits for the first. Rejects when the user or the device refuses. The asking page aborts `ended` when
 * it closes, which ends the wait for a better position.
 */
export async function currentPosition(
  enableHighAccuracy = true,
  patience = 3000,
  ended?: AbortSignal,
): Promise<DevicePosition> {
  const tooLate = new Promise<void>(done => {
    setTimeout(done, patience);
    ended?.addEventListener('abort', () => done());
  });
  const first =
    latest ??
    (await new Promise<GeolocationPosition>((found, refused) =>
      navigator.geolocation.getCurrentPosition(found, refused, { enableHighAccuracy }),
    ));
  // Computers have no GPS receiver, so watching them would only repeat the first position.
  const mayKnowMore = enableHighAccuracy && navigator.maxTouchPoints > 0;
  const { coords } = mayKnowMore && !isFinal(first) ? await lookOn(first, tooLate) : first;
  if (isPlace(coords)) return coords;
  throw Object.assign(new Error(), { code: 2 });
}
