import type { GentblRow, ItemRow, LoginRow } from '../../../src/session/rows';
import type { BatchRow, PosDepartments, PosSettings } from '../../../src/session/rows/pos';
import type { Company } from '../../tables';

const counter: PosDepartments = {
  DEPART: [
    { CODE: 'POS1', DEPTT: 'Retail', CHK3: 'N', FLD3: 'RATE', MXDT: '', PYMT: 'N', PICK: 'SALE' },
    { CODE: 'POS2', DEPTT: 'Wholesale', CHK3: 'Y', FLD3: 'RATE2', MXDT: '', PYMT: 'Y', PICK: 'SALE' },
  ],
  BANK_LIST: [
    {
      PARTY: 'HDFC Bank',
      GSTIN: '07AAACH2702H1Z6',
      CARDNAME: 'Visa',
      CARDBANK: 'HDFC',
      STATE: 'Delhi',
      ADD1: 'K.G. Marg',
    },
    {
      PARTY: 'State Bank',
      GSTIN: '07AAACS8577K1ZC',
      CARDNAME: 'RuPay',
      CARDBANK: 'SBI',
      STATE: 'Delhi',
      ADD1: 'Parliament St',
    },
  ],
  STOCKCHK: '',
  VAL: 'Y',
  POS_DISCPWD: [{ NAME: 'OFF10' }],
  POS_CUST_CHK: [{ NAME: 'N' }],
};

const printers = ['Counter', 'Store'].map(NAME => ({ NAME, UNIT: '/tesmar/api/pos/' }));

const settings = (chats: GentblRow[]): PosSettings => ({
  STATUS: 'success',
  'DISCOUNT LIMIT': [{ NAME: 'DISCOUNT', PERCENT: '15' }],
  'SELECT VEGGIES': [{ NAME: 'N' }],
  'RETAIL POS QUANTITY': [{ NAME: 'Y' }],
  PACKING: [{ NAME: 'Y' }],
  'MEMBER TYPE': [{ NAME: 'N' }],
  PRINTER: printers,
  CASHCARD_LIST: [
    { NAME: '5001', PHNO: '9811100001', CARDHOLDER: 'Kiran Rao', CODE: 'K1', AMT: 5000, BAL: 4200, TAMT: 5000 },
    { NAME: '5002', PHNO: '9811100002', CARDHOLDER: 'Nadia Khan', CODE: 'K2', AMT: 500, BAL: 40, TAMT: 500 },
  ],
  TELEGRAM_CHATID: chats,
});

/** The login settings for the company's counter. */
const login: LoginRow = {
  app_form: 'RETAILPOS',
  sale_order_type: 'BILL',
  cshcred: 'CASH',
  cashcardyn: 'Y',
  newstock: 'Y',
  rate_editable: 'Y',
  dis_invpay: 'Y',
  mod_rate: 'N',
  print_allowed: 'Y',
  print_with_oci: 'N',
  thermal_print: 'Y',
  printto: 'COUNTER',
  print_service: 'print.php',
  print_pos_service: 'bill.php',
  base_print: '/tesmar/api/pos',
};

/** The login settings of users whose counter works in another way. */
const others: Record<string, LoginRow> = {
  JOSEPH: { live_offline: 'OFFLINE' },
  FARAH: { app_form: 'PKG' },
  SUNIL: { app_form: 'POS' },
  LEELA: { cshcred: 'CREDIT' },
};

/**
 * Adds prices, taxes and stock to a product. Some products have counted stock, batches or prices with taxes included.
 */
function atCounter(item: ItemRow, place: number): void {
  const price = Number(item.RATE) || 100;
  const own: ItemRow = {
    SAVICTG: `890${1000000000 + place * 7919}`,
    RATE1: String(price - 2),
    RATE2: String(Math.round(price * 0.9)),
    RATE3: String(Math.round(price * 0.85)),
    MP: String(Math.round(price * 1.2)),
    CP: String(Math.round(price * 1.1)),
    CESS: '0',
    VATPERCENT: '0',
    VATCREDIT: place % 4 === 3 ? 'Y' : 'N',
    WOUTREQ: place % 6 === 5 ? 'N' : 'Y',
    LOT_BASED: place % 12 === 7 ? 'Y' : 'N',
    CALSTOCK: place % 12 === 4 ? 'Y' : 'N',
    PGSHIFT: '1',
    SETQNTY: '0',
    RATELIST: 'RETAIL',
  };
  for (const [name, value] of Object.entries(own)) item[name as keyof ItemRow] ??= value;
  if (item.CALSTOCK === 'Y') Object.assign(item, { CURSTK: '5', CURSL: '2' });
}

/** Adds the counter's data to a demo company. */
export function addBilling(company: Company): void {
  const chats = company.users
    .filter(({ USR }) => USR === 'ADMIN')
    .map(({ TELE_ID }) => ({ PRODISC: TELE_ID || '700100' }));
  const batched: BatchRow[] = [];
  company.counter = counter;
  company.counterSettings = settings(chats);
  company.batches = batched;
  if (company.login['sale_order'] !== 'Y') return;
  company.items.forEach(atCounter);
  for (const { CODE: ICODE, NAME, LOT_BASED } of company.items) {
    if (LOT_BASED !== 'Y') continue;
    for (const EXPIRYDT of ['30062035', '31122036']) {
      const SNO = String(batched.length + 1);
      batched.push({ SNO, LOTNO: `L-${240 + batched.length}`, REM: `Batch ${SNO}`, EXPIRYDT, ICODE, NAME });
    }
  }
  // The tagged copy of the first item, an open sack: as long as it has stock, the loose goods are billed from it.
  const [first] = company.items;
  const sack = { ...first, CODE: `-${first.CODE}`, NAME: `${first.NAME}#`, FDESC: `-${first.CODE}` };
  company.items.push({ ...sack, CURSTK: '40', CURSL: '0' });
  const dorvik = company.edition === 'DORVIK';
  company.login = { ...company.login, ...login, app_head: String(company.login['company']) };
  if (!dorvik) company.login['sale_order_type'] = 'ORDER';
  for (const user of company.users) if (dorvik && others[user.USR]) user.login = { ...user.login, ...others[user.USR] };
}
