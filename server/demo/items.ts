import type { ItemRow } from '../../src/session/rows';

const names = `Basmati Rice 5 kg,Toor Dal 1 kg,Sunflower Oil 1 l,Green Tea 250 g,Wheat Flour 10 kg,Mango Pickle 400 g,
Jaggery 1 kg,Cashew 500 g,Rock Salt 1 kg,Cumin 200 g,Peanut Butter 350 g,Honey 500 g`.split(/,\s*/);

export const demoItems = (): ItemRow[] =>
  names.map((NAME, i) => ({
    CODE: String(501 + i),
    NAME,
    ALTCODE: `A${501 + i}`,
    CCODE: `C${501 + i}`,
    MRP: String(120 + i * 35),
    RATE: String(100 + i * 35),
    UNIT: 'PCS',
    CGST: '2.5',
    SGST: '2.5',
    IGST: '5',
    CTG: i % 2 ? 'STAPLES' : 'KITCHEN',
    GRP: 'FOOD',
    HSNTRSNO: String(1001 + i),
    RATELIST: 'RETAIL',
    CURSTK: '400',
    CURSL: '20',
  }));
