export interface DevicePosition {
  latitude: number;
  longitude: number;
}

/** The device's position, as exactly as it can tell or as it knows soonest. Rejects when the user or the device refuses. */
export const currentPosition = (enableHighAccuracy = true): Promise<DevicePosition> =>
  new Promise((found, refused) =>
    navigator.geolocation.getCurrentPosition(({ coords }) => found(coords), refused, { enableHighAccuracy }),
  );
