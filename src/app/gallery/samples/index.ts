import { Sample } from '../sample';
import { analysisSamples } from './analysis';
import { partylistSamples } from './partylist';

/** The gallery's buttons by their heading. Each part of the app keeps its own in a file beside this one. */
export const samples: Record<string, Sample[]> = {
  'Party list': partylistSamples,
  'Party list: data': analysisSamples,
};
