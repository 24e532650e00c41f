import { bare } from '../../platform/money';
import type { ItemRow } from '../../session/rows';
import type { Refusal } from '../../shared/form/refuse';

export interface ProductForm {
  /** A number for a new item. A stored item keeps the value of its row. */
  code: string | number;
  altcode: string;
  name: string;
  rate: string | number | null;
  grp: string;
  ctg: string;
  units: string;
  hsn: string;
  /** "F" for finished goods, "R" for raw ones. */
  type1: string;
}

export const emptyProduct = (): ProductForm => ({
  code: '',
  altcode: '',
  name: '',
  rate: null,
  grp: '',
  ctg: '',
  units: '',
  hsn: '',
  type1: 'F',
});

/** Fills the form from an item's row. This doesn't contain the HSN, which has to be picked again for each change. */
export const productOf = (item: ItemRow): ProductForm => ({
  code: item.CODE ?? '',
  altcode: item.ALTCODE ?? '',
  name: item.NAME ?? '',
  rate: bare(item.RATE ?? null),
  grp: item.GRP ?? '',
  ctg: item.CTG ?? '',
  units: item.UNIT ?? '',
  hsn: '',
  type1: item.TYPE1 ?? '',
});

/** The next free code: one more than the greatest. Codes that aren't numbers don't count. */
export const nextCode = (items: ItemRow[]): number =>
  items.reduce((most, { CODE }) => Math.max(most, parseInt(String(CODE), 10) || 0), 0) + 1;

const needed: [field: keyof ProductForm, reason: string][] = [
  ['code', 'Code is missing'],
  ['name', 'Name is missing'],
  ['rate', 'Rate is missing'],
  ['grp', 'Group is missing'],
  ['ctg', 'Category is missing'],
  ['units', 'Units is missing'],
  ['hsn', 'Hsn is missing'],
  ['type1', 'Type is missing'],
];

export const refusal = (form: ProductForm): Refusal | undefined =>
  needed.find(([field]) => String(form[field] ?? '').trim() === '');

/** The name without the blank that phone keyboards add after a suggested word. */
const nameOf = ({ name }: Pick<ProductForm, 'name'>): string => name.trim().toUpperCase();

/** The item as the server expects it. */
export const recordOf = (form: ProductForm, entusr: string) => ({
  entusr,
  ccode: form.code,
  altcode: form.altcode || String(form.code),
  name: nameOf(form),
  unit: form.units,
  grp: form.grp,
  ctg: form.ctg,
  rate: form.rate,
  type1: form.type1,
  activeyn: 'Y',
  discount: 'Y',
  code: form.code,
  hsn: form.hsn,
});

/** The columns that change in the product master when an item is saved. */
export const columnsOf = (form: ProductForm): ItemRow => ({
  ALTCODE: form.altcode || String(form.code),
  NAME: nameOf(form),
  UNIT: form.units,
  GRP: form.grp,
  CTG: form.ctg,
  RATE: String(form.rate ?? ''),
  TYPE1: form.type1,
});

/** Whether a row belongs to this item: both its code and its name have to match. */
export const isItem =
  ({ code, name }: Pick<ProductForm, 'code' | 'name'>) =>
  ({ CODE, NAME }: ItemRow): boolean =>
    CODE === code && nameOf({ name: NAME ?? '' }) === nameOf({ name });

/** Derives the address of the first photo from that of any other one. */
export function firstPhoto(path: string, slot: number): string {
  const place = path.lastIndexOf(`-${slot}`);
  return place < 0 ? path : `${path.slice(0, place)}-1${path.slice(place + `-${slot}`.length)}`;
}
