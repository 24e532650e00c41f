import { VisitRow } from '../../../../session/rows';
import { choicesOf, labelDetails, oneRowPerTask, RowsView } from './analysis-rows';

const rows: VisitRow[] = [
  { SNO: '1', MIN_SNO: '1', DT: '10-MAR-2026', USR: 'RAVI', PARTY: 'Riverside', CURRENTCALL_TYPE: 'Service' },
  { SNO: '2', MIN_SNO: '1', DT: '02-APR-2026', USR: 'AMIT', PARTY: 'Anand', CURRENTCALL_TYPE: 'Complaint' },
  { SNO: '3', MIN_SNO: '3', DT: '05-JAN-2026', USR: null, PARTY: 'Kapoor', REMARKS: 'service due' },
];
const shown = (list: RowsView) => list.shown().map(({ SNO }) => SNO);

describe('the rows of an analysis', () => {
  it('are searched within the current filter and order', () => {
    const list = new RowsView(rows);
    list.sort('DT');
    expect(shown(list)).toEqual(['3', '1', '2']);
    list.sort('DT');
    expect(shown(list)).toEqual(['2', '1', '3']);
    list.filter.set({ column: 'CURRENTCALL_TYPE', value: 'service' });
    expect(shown(list)).toEqual(['1']);
    list.filter.set({ column: 'USR', value: 'A' });
    list.term.set('RIVER');
    expect(shown(list)).toEqual(['1']);
    list.filter.set({ column: 'USR', value: '' });
    list.term.set('');
    expect(shown(list)).toEqual(['3']);
    expect(rows.map(({ SNO }) => SNO)).toEqual(['1', '2', '3']);
  });

  it('offer each filter value once, with the users sorted by name', () => {
    expect(choicesOf([...rows, rows[0]], 'USR')).toEqual([{ NAME: '' }, { NAME: 'AMIT' }, { NAME: 'RAVI' }]);
    expect(choicesOf(rows, 'CURRENTCALL_TYPE')).toEqual([{ NAME: 'Service' }, { NAME: 'Complaint' }]);
    expect(oneRowPerTask(rows)).toEqual([rows[0], rows[2]]);
  });

  it('are updated with a saved task', () => {
    const list = new RowsView(rows);
    list.save('1', { REMARKS: 'Done soon' });
    expect(list.rows()[0]).toMatchObject({ REMARKS: 'Done soon', USR: 'RAVI' });
  });
});

describe('the details of a complaint', () => {
  const labels = [
    { NAME: 'CTYPE', LABEL: 'Type' },
    { NAME: 'DESCP7', LABEL: 'Collected' },
    { NAME: 'CDESC9', LABEL: 'Colour' },
  ];
  const row: VisitRow = {
    COMPLAINT_NO: 'COM-1',
    COMP_DETAIL: [{ VISIT_CALLNO: 'COM-1', CTYPE: 'Pump', DESCP7: '400' }],
  };

  it('have their labels each time the same row is opened', () => {
    for (const labelled of [labelDetails(row, labels), labelDetails(row, labels)]) {
      expect(labelled.COM_DETAIL).toEqual([
        { NAME: 'CTYPE', LABEL: 'Type', FVALUE: 'Pump' },
        { NAME: 'DESCP7', LABEL: 'Collected', FVALUE: '400' },
      ]);
      expect(labelled.COMP_DETAIL).toEqual([{ VISIT_CALLNO: 'COM-1', CTYPE: 'Type: Pump', DESCP7: 'Collected: 400' }]);
    }
  });

  it("leave a feedback's amount without a label, and omit other complaints", () => {
    const labelled = labelDetails({ ...row, COMPLAINT_NO: 'COM-2', FEEDBACK: '4' }, labels);
    expect(labelled.COM_DETAIL).toEqual([]);
    expect(labelled.COMP_DETAIL?.[0]['DESCP7']).toBe('400');
  });
});
