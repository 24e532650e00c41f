/** What the app uses of the map service's script, which a deployment with a map key loads. */
export interface Position {
  lat: number;
  lng: number;
}

export interface MapMarker {
  addListener(event: 'click', action: () => void): void;
}

interface GeocoderResult {
  formatted_address: string;
}

export interface MapService {
  Marker: new (options: { position: Position; map: unknown; label: string; optimized: boolean }) => MapMarker;
  InfoWindow: new (options: { content: HTMLElement; maxWidth: number }) => {
    open(map: unknown, marker: MapMarker): void;
  };
  Geocoder: new () => {
    geocode(request: { location: Position }, answer: (results: GeocoderResult[], status: string) => void): void;
  };
}

const mapService = (): MapService => (globalThis as unknown as { google: { maps: MapService } }).google.maps;

/** A marker that tells its address on a click. The address "X" is looked up first, once. */
export function addMarker(position: Position, label: string | number, map: unknown, address: string): void {
  const service = mapService();
  const marker = new service.Marker({ position, map, label: String(label), optimized: false });
  let known = address;
  const show = (): void => {
    const content = document.createElement('div');
    content.className = 'info_container';
    content.textContent = known;
    new service.InfoWindow({ content, maxWidth: 200 }).open(map, marker);
  };
  marker.addListener('click', () => {
    if (known !== 'X') return show();
    new service.Geocoder().geocode({ location: position }, (results, status) => {
      if (status !== 'OK') return;
      known = results[0].formatted_address;
      show();
    });
  });
}
