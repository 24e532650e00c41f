import { beeline } from './map-distance';
import type { Directions, DirectionsRenderer, MapMarker, MapService, Position, RouteRequest } from './map-types';

const drawing = 'http://www.w3.org/2000/svg';

/** Shows on a plain surface how places lie to each other: north is up, and the scale adapts so that all of them fit. */
class SketchMap {
  private readonly surface = document.createElement('div');
  private readonly lines = document.createElementNS(drawing, 'svg');
  private readonly markers = new Set<SketchMarker>();
  private readonly routes = new Set<SketchRoute>();
  private due = false;

  constructor(
    element: HTMLElement,
    private readonly options: { center: Position; zoom: number },
  ) {
    this.surface.className = 'map-sketch';
    this.lines.setAttribute('viewBox', '0 0 100 100');
    this.lines.setAttribute('preserveAspectRatio', 'none');
    this.lines.style.cssText = 'position: absolute; inset: 0; width: 100%; height: 100%; fill: none';
    this.surface.append(this.lines, note('A sketch, not a map: this address has no key for the map service.'));
    element.replaceChildren(this.surface);
  }

  add(part: SketchMarker | SketchRoute): void {
    if (part instanceof SketchMarker) this.markers.add(part);
    else this.routes.add(part);
    (part instanceof SketchMarker ? this.surface : this.lines).append(part.element);
    this.place();
  }

  remove(part: SketchMarker | SketchRoute): void {
    if (part instanceof SketchMarker) this.markers.delete(part);
    else this.routes.delete(part);
    part.element.remove();
    this.place();
  }

  open(marker: SketchMarker, content: HTMLElement): void {
    this.surface.querySelector('.info')?.remove();
    const info = document.createElement('div');
    info.className = 'info';
    info.style.cssText = marker.element.style.cssText;
    info.append(content);
    info.addEventListener('click', () => info.remove());
    this.surface.append(info);
  }

  /** Every added part changes the scale and so moves all markers. Parts that are added together share one update. */
  private place(): void {
    if (this.due) return;
    this.due = true;
    queueMicrotask(() => {
      this.due = false;
      this.placeAll();
    });
  }

  private placeAll(): void {
    const routes = [...this.routes];
    const places = [...[...this.markers].map(({ position }) => position), ...routes.flatMap(({ points }) => points)];
    const lats = places.map(({ lat }) => lat);
    const lngs = places.map(({ lng }) => lng);
    const middle = {
      lat: places.length ? (Math.min(...lats) + Math.max(...lats)) / 2 : this.options.center.lat,
      lng: places.length ? (Math.min(...lngs) + Math.max(...lngs)) / 2 : this.options.center.lng,
    };
    const narrowing = Math.cos((middle.lat * Math.PI) / 180);
    const reach = Math.max(
      Math.max(...lats) - Math.min(...lats),
      (Math.max(...lngs) - Math.min(...lngs)) * narrowing,
      0.01,
    );
    const at = ({ lat, lng }: Position): [x: number, y: number] => [
      50 + (((lng - middle.lng) * narrowing) / reach) * 80,
      50 - ((lat - middle.lat) / reach) * 80,
    ];
    for (const { element, position } of this.markers) {
      const [x, y] = at(position);
      Object.assign(element.style, { left: `${x}%`, top: `${y}%` });
    }
    for (const { element, points } of routes) element.setAttribute('points', points.map(at).join(' '));
  }
}

function note(text: string): HTMLElement {
  const line = document.createElement('small');
  line.textContent = text;
  return line;
}

class SketchMarker implements MapMarker {
  readonly element = document.createElement('button');
  readonly position: Position;
  private map?: SketchMap;

  constructor({ position, map, label = '', title = '' }: ConstructorParameters<MapService['Marker']>[0]) {
    this.position = position;
    this.element.type = 'button';
    this.element.disabled = true;
    this.element.className = 'pin';
    this.element.textContent = label;
    this.element.title = title;
    this.element.setAttribute('aria-label', title || `Place ${label}`);
    this.setMap(map);
  }

  /** Also enables the marker's button, which stays disabled while a click would do nothing. */
  addListener(_event: 'click', action: () => void): void {
    this.element.disabled = false;
    this.element.addEventListener('click', action);
  }

  setMap(map: unknown): void {
    this.map?.remove(this);
    this.map = (map as SketchMap | null) ?? undefined;
    this.map?.add(this);
  }
}

/** A route's line, straight from stop to stop. */
class SketchRoute implements DirectionsRenderer {
  readonly element = document.createElementNS(drawing, 'polyline');
  points: Position[] = [];
  private map?: SketchMap;

  constructor({ map, polylineOptions }: ConstructorParameters<MapService['DirectionsRenderer']>[0]) {
    const { strokeColor = '#4A148C', strokeOpacity = 0.8, strokeWeight = 3 } = polylineOptions ?? {};
    this.element.setAttribute('vector-effect', 'non-scaling-stroke');
    this.element.style.cssText = `stroke: ${strokeColor}; stroke-opacity: ${strokeOpacity}; stroke-width: ${strokeWeight}px`;
    this.setMap(map);
  }

  setMap(map: unknown): void {
    this.map?.remove(this);
    this.map = (map as SketchMap | null) ?? undefined;
    this.map?.add(this);
  }

  /** Does nothing: a sketch knows no streets, so it has no directions to show. */
  setPanel(): void {
    return;
  }

  setDirections({ routes: [{ legs }] }: Directions): void {
    this.points = [legs[0].start_location, ...legs.map(({ end_location }) => end_location)] as Position[];
    this.setMap(this.map);
  }
}

const address = ({ lat, lng }: Position): string => `${lat.toFixed(5)}, ${lng.toFixed(5)}`;

/** Answers asynchronously, as the map service does. The duration assumes two minutes per kilometre of beeline. */
function route(
  { origin, destination, waypoints = [] }: RouteRequest,
  answer: (directions: Directions | null, status: string) => void,
): void {
  if (typeof destination === 'string') return void setTimeout(() => answer(null, 'NOT_FOUND'));
  const stops = [origin, ...waypoints.map(({ location }) => location), destination];
  const legs = stops.slice(1).map((end_location, before) => {
    const start_location = stops[before];
    const metres = beeline(start_location, end_location);
    return {
      start_location,
      end_location,
      start_address: address(start_location),
      end_address: address(end_location),
      distance: { value: metres },
      duration: { value: Math.round(metres * 0.12) },
    };
  });
  setTimeout(() => answer({ routes: [{ legs }] }, 'OK'));
}

export const sketch: MapService = {
  Map: SketchMap,
  Marker: SketchMarker as MapService['Marker'],
  InfoWindow: class {
    constructor(private readonly options: { content: HTMLElement }) {}
    open(map: unknown, marker: MapMarker): void {
      (map as SketchMap).open(marker as SketchMarker, this.options.content);
    }
  },
  Geocoder: class {
    /** A sketch knows no addresses, so it answers with the coordinates. */
    geocode(
      { location }: { location: Position },
      answer: (results: { formatted_address: string }[], status: string) => void,
    ): void {
      answer([{ formatted_address: address(location) }], 'OK');
    }
  },
  DirectionsService: class {
    route = route;
  },
  DirectionsRenderer: SketchRoute,
  DistanceMatrixService: class {
    getDistanceMatrix: InstanceType<MapService['DistanceMatrixService']>['getDistanceMatrix'] = (
      { origins, destinations },
      answer,
    ) => {
      const rows = origins.map(from => ({
        elements: destinations.map(to => ({ status: 'OK', distance: { value: beeline(from, to) } })),
      }));
      setTimeout(() => answer({ rows }, 'OK'));
    };
  },
};
