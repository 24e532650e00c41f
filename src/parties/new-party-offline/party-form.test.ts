import { PartyForm } from '../../shared/party/party-record';
import { openedForm } from '../party-page';
import { defaultSettings, formSettings } from './form-settings';
import { refusalOfNew } from './party-checks';
import { StationSearch } from './station-search';

const stations = [
  { STATION: 'Pune', STATE: 'Maharashtra' },
  { STATION: 'Mumbai', STATE: 'Maharashtra' },
  { STATION: 'Jaipur', STATE: 'Rajasthan' },
];
const good = { ...openedForm(), name: 'Lotus', phone: '9829011402', station: 'pune ', state: 'MAHARASHTRA' };

describe('the form for a new party', () => {
  it.each<[string, Partial<PartyForm>, object, string, string?]>([
    ['no message', {}, {}, 'TASK'],
    ['Party Name is missing', { name: ' ' }, {}, 'TASK'],
    ['Please Enter Project Name', {}, {}, 'PROJECT'],
    ['Contact Number is missing.', { phone: null }, {}, 'TASK'],
    ['no message', { phone: null }, { showphone: 'N', validphone: 'Y' }, 'TASK'],
    ['Contact Number is missing.', { phone: null }, { showphone: 'N', showpersongrid: 'Y' }, 'TASK'],
    ['no message', { territory_s: '' }, { showtype: 'N', required_type: 'Y' }, 'TASK'],
    ['Please Enter Valid Phone number.', { phone: '98290 1140' }, { validphone: 'Y' }, 'TASK'],
    ['State is missing.', { state: undefined }, {}, 'TASK'],
    ['Please Select Station from list.', { state: '', station: '', tag_attend: true }, {}, 'TASK'],
    ['Please Select SMS Group', {}, {}, 'MARKETING'],
    ['Please Select Loan No or Cifid', {}, { showloanno: 'Y', showcifid: 'Y' }, 'TASK'],
    ['Please Select Station from list.', { station: 'Pun' }, {}, 'TASK'],
  ])('shows %s', (reason, change, rules, app_type) => {
    const settings = { ...defaultSettings, ...rules };
    expect(refusalOfNew({ ...good, ...change }, { app_type, settings, stations })?.[1] ?? 'no message').toBe(reason);
  });
});

it("reads the form's rules from the company's settings", () => {
  const row = (NAME: string, PRODISC: string, PRODCONS = '') => ({ NAME, PRODISC, PRODCONS });
  const settings = formSettings({
    rules: [row('NEW PARTY REQUIRED PHNO', 'N'), row('PARTY LABEL', 'station', 'Town'), row('TYPE', 'Y')],
    password: [row('', 'Y', 'depot')],
    visible: [row('TYPE', 'N'), row('CODE2', 'Y'), row('ELSE', 'N')],
  });
  expect(settings).toMatchObject({ required_partyphno: 'N', stationlabel: 'Town', required_type: 'Y', showtype: 'N' });
  expect(settings).toMatchObject({ pwdattend: 'Y', password_attend: 'depot', shwperson2: 'Y', showphone: 'Y' });
});

it('suggests places while typing, and fills both fields with the chosen one', () => {
  const search = new StationSearch();
  search.search_stt('m', 'STATION', stations);
  expect(search.showpopup).toBe(false);
  search.search_stt('a', 'STATE', stations);
  expect(search.paid_list.map(({ STATE }) => STATE)).toEqual(['Maharashtra', 'Rajasthan']);
  expect(search.pop_click(stations[0])).toEqual({ state: 'Maharashtra', station: '' });
  search.search_stt('pu ', 'STATION', stations);
  expect(search.pop_click(search.paid_list[0])).toEqual({ state: 'Maharashtra', station: 'Pune' });
  search.search_stt('Pun', 'STATION', stations);
  expect(search.showpopup).toBe(false);
  search.search_stt('Pu', 'STATION', stations);
  expect(search.showpopup).toBe(true);
});
