import { AnyRow } from '../../../session/rows';
import { Sample } from '../sample';

const stations: AnyRow[] = [
  'DELHI/DELHI',
  'HARYANA/GURUGRAM',
  'MAHARASHTRA/MUMBAI',
  'MAHARASHTRA/PUNE',
  'PUNJAB/AMRITSAR',
]
  .map(text => text.split('/'))
  .map(([STATE, STATION]) => ({ STATE, STATION }));

const items = Array.from({ length: 250 }, (_, i) => ({
  NAME: `${['Basmati Rice', 'Toor Dal', 'Green Tea', 'Rock Salt'][i % 4]} ${i + 1}`,
  CODE: 501 + i,
  ALTCODE: i % 5 ? `A${501 + i}` : '',
  CCODE: `C${501 + i}`,
  SAVICTG: i % 3 ? '' : `8901${1000 + i}`,
  RATE: 100 + i * 5,
  CTG: 'FOOD',
  NAR: null,
}));

const cards = [
  { NAME: 'C-1001', PHNO: '9811012345', CARDHOLDER: 'Meena Arora', AMT: '5000', BAL: '1250.50' },
  { NAME: 'C-1002', PHNO: '9811054321', CARDHOLDER: 'Sunil Rao', AMT: '2000', BAL: '310' },
];

const drawing = (width: number, height: number, colour: string): string =>
  `data:image/svg+xml,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}"><rect width="100%" height="100%" fill="${colour}"/></svg>`,
  )}`;
const picture = {
  img: drawing(900, 1200, '#7a9'),
  INREMARK: 'Gate locked, met the guard',
  OUTREMARK: 'Cheque collected',
};

const list = (pageLabel: string, rows: unknown[], cols?: string[], more: object = {}): Sample => ({
  name: pageLabel,
  modal: 'lists',
  props: { pageLabel, list: rows, cols, colnm: '', colValue: '', bgrp: '', ...more },
});
const station = (label: string): Sample => ({
  name: `Stations: ${label}`,
  modal: 'stationlist',
  set: user => Object.assign(user, { label, stationorstate: '', station: '', stationlist1: stations }),
});

export const pickerSamples: Sample[] = [
  list('Select Menu Item', items, ['NAME', 'ALTCODE', 'CODE', 'BARCODE', 'SAVICTG', 'CTG'], {
    sellist: [{ NAME: 'Toor Dal 2', QNTY: '3' }],
  }),
  {
    ...list('Select Menu Item', items, ['NAME', 'ALTCODE', 'CODE', 'BARCODE', 'SAVICTG', 'CTG']),
    name: 'Menu items with pictures',
    set: user => Object.assign(user, { sale_order_img_yn: 'Y', cur_symbol: '&#8377;' }),
  },
  list('Cashcard', cards, ['NAME', 'PHNO', 'CARDHOLDER', 'AMT', 'BAL']),
  list('Select Station', stations, ['STATION']),
  list('Select Bank', [{ PARTY: 'State Bank' }, { PARTY: 'Union Bank' }], ['PARTY']),
  list('Select MAINTYPE', [{ FIELDNM: 'Pump' }, { FIELDNM: 'Motor' }]),
  station('state'),
  station('station'),
  station('both'),
  { name: 'Picture: visit', modal: 'vstconzoom', props: { ...picture, pagetype: 'VPDASH' } },
  {
    name: 'Picture: meter',
    modal: 'vstconzoom',
    props: {
      ...picture,
      pagetype: 'METER',
      data: { IMG: drawing(1200, 900, '#97a'), INITIAL_METER: 1200, METER: 1250, METER_DIFF: 50 },
    },
  },
  { name: 'Picture: just taken', modal: 'vstconzoom', props: { img: picture.img, type: 'MARKVISIT' } },
  { name: 'Calendar', modal: 'calendar' },
  {
    name: 'Calendar: ten days',
    modal: 'calendar',
    props: { option: { from: new Date(), to: new Date(Date.now() + 864e6) } },
  },
];
