import type { MapService, Position, ServicePosition } from './map-types';
import { settings } from './settings';

/** The map service's constant for kilometres. */
export const metric = 0;

let service: Promise<MapService> | undefined;

/** Loads the map service when the first map needs it. If that fails, the next map tries again. */
export function mapService(): Promise<MapService> {
  service ??= settings.map_key ? loadScript() : import('./map-sketch').then(({ sketch }) => sketch);
  service.catch(() => (service = undefined));
  return service;
}

/** Whether maps are only sketched, with beelines for distances and coordinates for addresses. */
const isSketch = (): boolean => !settings.map_key;

/** Whether distances may be recorded. Travel is paid by them, so a sketch's beelines need the deployment's consent. */
export const distancesCount = (): boolean => !isSketch() || settings.map_sketch;

export function plainPosition({ lat, lng }: ServicePosition): Position {
  return { lat: typeof lat === 'function' ? lat() : lat, lng: typeof lng === 'function' ? lng() : lng };
}

function loadScript(): Promise<MapService> {
  const frame = globalThis as unknown as { google?: { maps: MapService }; mapIsReady?: () => void };
  return new Promise((ready, failed) => {
    frame.mapIsReady = () => ready((frame.google as { maps: MapService }).maps);
    const script = document.createElement('script');
    script.src = `${settings.map_script}?key=${encodeURIComponent(settings.map_key)}&callback=mapIsReady&loading=async`;
    script.onerror = () => {
      script.remove();
      failed(new Error('The map service could not be loaded.'));
    };
    document.head.append(script);
  });
}

/** Draws a map with one marked place into the element. */
export async function showPlace(element: HTMLElement, position: Position, title: string): Promise<void> {
  const { Map, Marker } = await mapService();
  element.replaceChildren();
  new Marker({ position, map: new Map(element, { center: position, zoom: 13 }), title });
}

/** Adds a marker that shows its address when clicked. The address "X" is unknown, and looked up at the first click. */
export async function addMarker(
  position: Position,
  label: string | number,
  map: unknown,
  address: string,
): Promise<void> {
  const { Marker, InfoWindow, Geocoder } = await mapService();
  const marker = new Marker({ position, map, label: String(label), optimized: false });
  let known = address;
  const show = (): void => {
    const content = document.createElement('div');
    content.className = 'info_container';
    content.textContent = known;
    new InfoWindow({ content, maxWidth: 200 }).open(map, marker);
  };
  marker.addListener('click', () => {
    if (known !== 'X') return show();
    new Geocoder().geocode({ location: position }, (results, status) => {
      if (status !== 'OK') return;
      known = results[0].formatted_address;
      show();
    });
  });
}
