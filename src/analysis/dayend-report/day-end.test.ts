import { dayEnds } from './day-end';

it("lists a day's visits, notes and totals", () => {
  const place = { LATITUDE: '28.6', LONGITUDE: '77.2', REMARKS: 'in', CHECKOUTRMK: 'out' };
  const DETAILS = [
    { ...place, PARTY: 'Start of Day', DIST_MTR: '0', DISTANCE_AMT: null },
    {
      ...place,
      PARTY: 'Kapoor',
      LONGITUDE: '',
      DIST_MTR: 12.4,
      DISTANCE_AMT: 150,
      MACHINE_NO: 'M1',
      MACHINE_CODE: '7',
    },
    { ...place, PARTY: 'End of Day', LATITUDE: null, DIST_MTR: '3.35', DISTANCE_AMT: '75.5' },
  ];
  const [{ days }] = dayEnds([{ USR: 'RAVI', USRDET: [{ DT: '05-MAR-2026', DETAILS, EXPENSES: null }] }]);
  expect(days[0]).toMatchObject({ TOTDIS: '15.75', TOTAMT: '225.50', EXPENSES: [] });
  expect(days[0].visits).toMatchObject([
    { GPS: 'Y', notes: ['In : in'], DISTANCE: '', DISTAMT: '' },
    { GPS: 'N', notes: ['In : in', 'Out : out', 'Model No. : M1Sno : 7'], DISTANCE: 12.4 },
    { GPS: 'N', notes: ['Out : out'] },
  ]);
});
