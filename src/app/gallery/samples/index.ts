import { Sample } from '../sample';
import { analysisSamples } from './analysis';
import { filterSamples } from './filters';
import { panelSamples } from './panels';
import { partylistSamples } from './partylist';
import { pickerSamples } from './pickers';

/** The gallery's buttons by their heading. Each part of the app keeps its own in a file beside this one. */
export const samples: Record<string, Sample[]> = {
  'Filters, dates, bills': filterSamples,
  'Menu, additions, questions': panelSamples,
  'Party list': partylistSamples,
  'Party list: data': analysisSamples,
  Pickers: pickerSamples,
};
