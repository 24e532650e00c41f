export interface DevicePosition {
  latitude: number;
  longitude: number;
  /** How many metres it may be off */
  accuracy?: number;
}

/** A cell tower's place, or the "approximate" one that people may allow, is off by more metres than this. */
const exactTo = 200;

export const isRough = ({ accuracy = 0 }: Partial<DevicePosition>): boolean => accuracy > exactTo;

/** Some phones say 0, 0 or no numbers while they know nothing. */
const isPlace = ({ latitude, longitude }: DevicePosition): boolean => !!(latitude || longitude);

const isFinal = ({ coords }: GeolocationPosition): boolean => isPlace(coords) && !isRough(coords);

/** What the device says while somebody looks on. Browsers may answer nobody else then, until it moves. */
let latest: GeolocationPosition | undefined;
let lookers = 0;

/** A phone tells first what it knows, as a cell tower's place. It finds its own only while somebody waits for it. */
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
 * The device's position, as exactly as it can tell within some milliseconds or as it knows soonest. Rejects when the user
 * or the device refuses. Once its page has `ended`, nobody waits for a better one.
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
  // A computer has no receiver of its own: it would say the same again.
  const mayKnowMore = enableHighAccuracy && navigator.maxTouchPoints > 0;
  const { coords } = mayKnowMore && !isFinal(first) ? await lookOn(first, tooLate) : first;
  if (isPlace(coords)) return coords;
  throw Object.assign(new Error(), { code: 2 });
}
