import type { MapMarker, MapService, Position } from './map';

/** A plain surface that shows how places lie to each other. North is up; it scales to hold them all. */
class SketchMap {
  private readonly surface = document.createElement('div');
  private readonly markers = new Set<SketchMarker>();

  constructor(
    element: HTMLElement,
    private readonly options: { center: Position; zoom: number },
  ) {
    this.surface.className = 'map-sketch';
    this.surface.append(note('A sketch, not a map: this address has no key for the map service.'));
    element.replaceChildren(this.surface);
  }

  add(marker: SketchMarker): void {
    this.markers.add(marker);
    this.surface.append(marker.pin);
    this.place();
  }

  remove(marker: SketchMarker): void {
    this.markers.delete(marker);
    marker.pin.remove();
    this.place();
  }

  open(marker: SketchMarker, content: HTMLElement): void {
    this.surface.querySelector('.info')?.remove();
    const info = document.createElement('div');
    info.className = 'info';
    info.style.cssText = marker.pin.style.cssText;
    info.append(content);
    info.addEventListener('click', () => info.remove());
    this.surface.append(info);
  }

  private place(): void {
    const places = [...this.markers].map(({ position }) => position);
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
    for (const { pin, position } of this.markers) {
      pin.style.left = `${50 + (((position.lng - middle.lng) * narrowing) / reach) * 80}%`;
      pin.style.top = `${50 - ((position.lat - middle.lat) / reach) * 80}%`;
    }
  }
}

function note(text: string): HTMLElement {
  const line = document.createElement('small');
  line.textContent = text;
  return line;
}

class SketchMarker implements MapMarker {
  readonly pin = document.createElement('button');
  readonly position: Position;
  private map?: SketchMap;

  constructor({ position, map, label = '', title = '' }: ConstructorParameters<MapService['Marker']>[0]) {
    this.position = position;
    this.pin.type = 'button';
    this.pin.className = 'pin';
    this.pin.textContent = label;
    this.pin.title = title;
    this.pin.setAttribute('aria-label', title || `Place ${label}`);
    this.setMap(map);
  }

  addListener(_event: 'click', action: () => void): void {
    this.pin.addEventListener('click', action);
  }

  setMap(map: unknown): void {
    this.map?.remove(this);
    this.map = (map as SketchMap | null) ?? undefined;
    this.map?.add(this);
  }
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
    /** A sketch knows no addresses, only where a place lies. */
    geocode(
      { location: { lat, lng } }: { location: Position },
      answer: (results: { formatted_address: string }[], status: string) => void,
    ): void {
      answer([{ formatted_address: `${lat.toFixed(5)}, ${lng.toFixed(5)}` }], 'OK');
    }
  },
};
