import type { AnyRow, ItemRow } from '../../src/session/rows';
import { Call, changes, Scripts } from '../call';
import { isAdmin } from './admin-accounts';

class Refusal extends Error {}

const needed = ['name', 'unit', 'grp', 'ctg', 'hsn', 'type1'];

/** Adds or changes an item. Other records refer to items by their code, so each code is given only once. */
function saveItem(call: Call) {
  if (!isAdmin(call)) throw new Refusal('Only administrators define products.');
  const { items } = call.company;
  const data = call.json<AnyRow | null>('data') ?? {};
  const text = (key: string): string => String(data[key] ?? '').trim();
  const CODE = text('ccode');
  const rate = Number(text('rate') || NaN);
  if (!/^\d+$/.test(CODE)) throw new Refusal('The code must be a number.');
  if (rate < 0) throw new Refusal('The rate cannot be below 0.');
  if (needed.some(key => !text(key)) || Number.isNaN(rate)) throw new Refusal('The item is not complete.');
  const hsn = items.find(({ HSNTRSNO }) => HSNTRSNO === text('hsn'));
  const written: ItemRow = {
    ALTCODE: text('altcode') || CODE,
    NAME: text('name').toUpperCase(),
    UNIT: text('unit'),
    GRP: text('grp'),
    CTG: text('ctg'),
    RATE: text('rate'),
    TYPE1: text('type1'),
    HSNTRSNO: text('hsn'),
    CGST: hsn?.CGST ?? '0',
    SGST: hsn?.SGST ?? '0',
    IGST: hsn?.IGST ?? '0',
  };
  const isThis = (item: ItemRow): boolean => item.CODE === CODE;
  if (call.text('mode') === 'OLD') {
    const known = items.find(isThis);
    if (!known) throw new Refusal(`There is no item ${CODE}.`);
    call.write(known, `ITEM ${CODE}`, written);
    return { STATUS: 'success', MESSAGE: 'Saved successfully' };
  }
  const earlier = call.earlier(items, 'CODE');
  if (items.some(item => isThis(item) && item !== earlier)) throw new Refusal(`The code ${CODE} is taken.`);
  const unsold = { BARCODE: '', NAR: null, RATELIST: 'RETAIL', CURSTK: '0', CURSL: '0' };
  const numbered = { CODE, CCODE: CODE, MRP: text('rate'), WOUTREQ: text('discount') };
  const made = call.once<ItemRow>(items, 'CODE', () => ({ ...numbered, ...unsold }), { ...numbered, ...written });
  return { STATUS: 'success', MESSAGE: 'Saved successfully', DATA: [made] };
}

/** The distinct values of a column. */
const valuesOf = ({ company }: Call, column: 'GRP' | 'CTG' | 'UNIT'): { DETAIL: string }[] =>
  [...new Set(company.items.map(item => item[column] ?? ''))]
    .filter(Boolean)
    .sort()
    .map(DETAIL => ({ DETAIL }));

export const productScripts: Scripts = {
  'products_list.php': call => {
    const taxed = new Map(call.company.items.map(({ HSNTRSNO, SGST, CGST }) => [HSNTRSNO, { HSNTRSNO, SGST, CGST }]));
    return {
      GRP: valuesOf(call, 'GRP'),
      CTG: valuesOf(call, 'CTG'),
      UNITS: valuesOf(call, 'UNIT'),
      HSN: [...taxed.values()].filter(({ HSNTRSNO }) => HSNTRSNO),
    };
  },

  'products_save.php': changes(call => {
    try {
      return saveItem(call);
    } catch (failure) {
      if (failure instanceof Refusal) return { STATUS: 'error', MESSAGE: failure.message };
      throw failure;
    }
  }),
};
