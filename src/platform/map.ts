import { settings } from './settings';

/** What the app uses of the map service. Without a key for it a sketch with the same calls takes its place. */
export interface Position {
  lat: number;
  lng: number;
}

export interface MapMarker {
  addListener(event: 'click', action: () => void): void;
  setMap(map: unknown): void;
}

interface GeocoderResult {
  formatted_address: string;
}

/** The way from one stop to the next: metres, seconds, and where the road itself begins and ends. */
export interface RouteLeg {
  distance?: { value: number };
  duration?: { value: number };
  start_location: ServicePosition;
  end_location: ServicePosition;
  start_address: string;
  end_address: string;
}

/** The service's own positions tell their values when asked. */
export type ServicePosition = Position | { lat(): number; lng(): number };

export interface Directions {
  routes: { legs: RouteLeg[] }[];
}

export interface RouteRequest {
  origin: Position;
  /** A position, or whatever the user typed for a place. */
  destination: Position | string;
  waypoints?: { location: Position; stopover: boolean }[];
  travelMode: 'DRIVING';
  unitSystem?: number;
}

export interface DirectionsRenderer {
  setMap(map: unknown): void;
  setPanel(panel: HTMLElement | null): void;
  setDirections(directions: Directions): void;
}

/** How far it is from each origin to each destination. A pair without a way between them has no distance. */
export interface DistanceMatrix {
  rows: { elements: { status: string; distance?: { value: number } }[] }[];
}

export interface MapService {
  Map: new (element: HTMLElement, options: { center: Position; zoom: number; mapTypeId?: string }) => unknown;
  Marker: new (options: {
    position: Position;
    map: unknown;
    label?: string;
    title?: string;
    icon?: string;
    optimized?: boolean;
  }) => MapMarker;
  InfoWindow: new (options: { content: HTMLElement; maxWidth: number }) => {
    open(map: unknown, marker: MapMarker): void;
  };
  Geocoder: new () => {
    geocode(request: { location: Position }, answer: (results: GeocoderResult[], status: string) => void): void;
  };
  DirectionsService: new () => {
    route(request: RouteRequest, answer: (directions: Directions | null, status: string) => void): unknown;
  };
  DirectionsRenderer: new (options: {
    map?: unknown;
    suppressMarkers?: boolean;
    suppressInfoWindows?: boolean;
    preserveViewport?: boolean;
    polylineOptions?: { strokeColor: string; strokeOpacity: number; strokeWeight: number };
  }) => DirectionsRenderer;
  DistanceMatrixService: new () => {
    getDistanceMatrix(
      request: { origins: Position[]; destinations: Position[]; travelMode: 'DRIVING'; unitSystem?: number },
      answer: (matrix: DistanceMatrix | null, status: string) => void,
    ): unknown;
  };
}

/** The service's number for kilometres. */
export const metric = 0;

let service: Promise<MapService> | undefined;

/** The map service, fetched with the first map. Without a network it rejects, and the next map asks again. */
export function mapService(): Promise<MapService> {
  service ??= settings.map_key ? loadScript() : import('./map-sketch').then(({ sketch }) => sketch);
  service.catch(() => (service = undefined));
  return service;
}

/** Whether maps are only sketched: their distances are beelines, and they know no addresses. */
const isSketch = (): boolean => !settings.map_key;

/** Travel is paid by distances: a sketch's beelines count only where the deployment says so. */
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

/** A marker that tells its address on a click. The address "X" is looked up first, once. */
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
