import { filter, sort_data } from './rows';

const names = (rows: { n: unknown }[]): unknown[] => rows.map(({ n }) => n);

describe('sort_data', () => {
  it.each([
    ['string', 1, ['b', null, 'A', undefined], ['', undefined, 'A', 'b']],
    ['number', false, ['9', '10', '1,250.00', null], ['1,250.00', '10', '9', ' ']],
    ['date', true, ['30-NOV-2026', '05-JAN-2026 9:07'], ['05-JAN-2026 9:07', '30-NOV-2026']],
    ['date', false, ['05-JAN-2026', '', '30-NOV-2026'], ['30-NOV-2026', '05-JAN-2026', '']],
  ] as const)('sorts a column as %s, in place', (kind, ascending, values, sorted) => {
    const rows = values.map(n => ({ n }));
    expect(sort_data(rows, 'n', kind, ascending)).toBe(rows);
    expect(names(rows)).toEqual(sorted);
  });
});

describe('filter', () => {
  const rows = [
    { DT: '05-JAN-2026', TM: '9 AM (late)' },
    { DT: '06-FEB-2026', TM: null },
  ];
  it('finds text in any letter case, also with brackets or apostrophes', () => {
    expect(filter(rows, ['DT', 'TM'], 'jan')).toEqual([rows[0]]);
    expect(filter(rows, ['DT', 'TM'], '(L')).toEqual([rows[0]]);
    expect(filter(['Pune', 'Surat'], undefined, 'su')).toEqual(['Surat']);
    expect(filter(['Asha`s'], undefined, 'asha’s')).toEqual(['Asha`s']);
    expect(filter(['Sai  Medical'], undefined, 'sai  med')).toEqual(['Sai  Medical']);
  });
  it('ignores spaces around the search text', () => expect(filter(rows, ['DT'], ' jan ')).toEqual([rows[0]]));
  it('returns the list itself for a blank text', () => expect(filter(rows, ['DT'], ' ')).toBe(rows));
});
