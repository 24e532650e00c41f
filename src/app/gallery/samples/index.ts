import { Sample } from '../sample';
import { partylistSamples } from './partylist';
import { pickerSamples } from './pickers';

/** The gallery's buttons by their heading. Each part of the app keeps its own in a file beside this one. */
export const samples: Record<string, Sample[]> = {
  'Party list': partylistSamples,
  Pickers: pickerSamples,
};
