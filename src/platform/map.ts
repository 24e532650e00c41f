import { settings } from './settings';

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

/** The way between two stops, in metres and seconds. It begins and ends on the road, not at the stops themselves. */
export interface RouteLeg {
  distance?: { value: number };
  duration?: { value: number };
  start_location: ServicePosition;
  end_location: ServicePosition;
  start_address: string;
  end_address: string;
}

/** The map service's own positions have methods in place of values. */
export type ServicePosition = Position | { lat(): number; lng(): number };

export interface Directions {
  routes: { legs: RouteLeg[] }[];
}

export interface RouteRequest {
  origin: Position;
  /** A position, or the name of a place as the user typed it. */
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

/** A row for each origin, with an element for each destination. Where no road leads there, it has no distance. */
export interface DistanceMatrix {
  rows: { elements: { status: string; distance?: { value: number } }[] }[];
}

/** The part of the map service that the app uses. Without a key for it, a sketch with the same interface stands in. */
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
