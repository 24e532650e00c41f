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
