import { foldText, wantedText } from '../../platform/rows';
import { StationRow } from '../../session/rows';
import { statesOf } from '../stations';

export type PlaceKind = 'STATE' | 'STATION';

/** Finds the stations or states for the text that is typed into one of the two fields. */
export class StationSearch {
  call_list_type: '' | PlaceKind = '';
  showpopup = false;
  paid_list: StationRow[] = [];
  /** The values that were taken last. Typing them again shows no suggestions. */
  private state_1 = 'N';
  private station_1 = 'N';
  /** Whether a suggestion was just taken. The next keystroke corrects it, and shows no suggestions yet. */
  private selected = false;

  search_stt(text: string, kind: PlaceKind, stations: StationRow[]): void {
    if (text === this.state_1 || text === this.station_1) return this.hide();
    if (text.length < (kind === 'STATION' ? 2 : 1)) {
      this.selected = false;
      return this.hide();
    }
    const corrects = this.selected && kind === this.call_list_type;
    this.selected = false;
    this.call_list_type = kind;
    if (corrects) return this.hide();
    const wanted = wantedText(text);
    const rows = kind === 'STATE' ? statesOf(stations) : stations;
    this.paid_list = rows.filter(row => foldText(row[kind]).includes(wanted));
    this.showpopup = this.paid_list.length > 0;
  }

  /** Takes a suggestion, and returns the fields' new values. A state empties the station. */
  pop_click({ STATE, STATION }: StationRow): { state: string; station: string } {
    const station = this.call_list_type === 'STATION' ? STATION : '';
    this.known(STATE, station);
    this.selected = true;
    this.hide();
    return { state: STATE, station };
  }

  /** Stores the values of a loaded party, so that they show no suggestions. */
  known(state: unknown, station: unknown): void {
    this.selected = false;
    this.state_1 = String(state || 'N');
    this.station_1 = String(station || 'N');
  }

  hide(): void {
    this.showpopup = false;
    this.paid_list = [];
  }
}
