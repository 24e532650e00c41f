import { AnyRow } from '../../../session/rows';
import { UserService } from '../../../session/user/user.service';
import { Sample } from '../sample';

const named = (...names: string[]): AnyRow[] =>
  names.map((NAME, i) => ({ NAME, PRODISC: String(i + 1), CODE: `${i + 501}` }));

const users = (): AnyRow[] =>
  ['RAVI', 'AMIT', 'MEENA', 'SUNIL', 'FARAH', 'JOSEPH', 'LEELA'].map((USR, i) => ({
    USR,
    NAME: USR,
    PHONE: `981100000${i}`,
    ACTIVEYN: i % 3 ? 'Y' : 'N',
    ALLOCATE_TO: USR,
    MAPPED_USER: 'ADMIN',
  }));

const values = (): AnyRow[] => named('Complaint', 'Service', "Driver's visit", 'R&D', 'Installation');
const items = (): AnyRow[] =>
  named('Basmati Rice 5 kg', 'Toor Dal 1 kg', 'Green Tea 250 g').map((row, i) => ({ ...row, ALTCODE: `A50${i}` }));
const beats = (): AnyRow[] => [
  { BEATNM: 'North round', PARTYNM: 'Adel Traders', USERNM: 'RAVI' },
  { BEATNM: 'City round', PARTYNM: 'Shree Stores', USERNM: 'AMIT' },
];
const details = (): AnyRow[] => [{ DETAIL: 'Staples' }, { DETAIL: 'Kitchen' }, { DETAIL: 'Cleaning' }];

const handed: Record<string, () => AnyRow[]> = {
  PRODUCTLIST: () => named('Pump', 'Filter', 'Motor'),
  FOLLOWLIST: () => named('CALL BACK', 'VISIT AGAIN', 'SEND QUOTATION'),
  PAYMENTLIST: () => named('CASH', 'CHEQUE', 'UPI'),
  CURRENTCALLLIST: values,
  ctg: () => named('Food', 'Hotel', 'Fuel'),
  transport: () => named('BIKE', 'CAR'),
  seq: () => named('A', 'B'),
  SUBTYPE: values,
  OPTION: values,
  COMDETAIL: () => [{ PRODISC: 'Water pump' }, { PRODISC: 'Cold room' }],
  CONTACTLIST: () => [{ MODELNO: 'WP-200', SERIALNO: '88120' }],
  CALLLIST_FILTER: values,
  FOLLOWLIST_FILTER: () => named('CALL BACK', 'VISIT AGAIN'),
  USER_REGISTER: users,
  PARTYTYPE_FILTER: () => [{ TERRITORY: 'CUSTOMER' }, { TERRITORY: 'LEAD' }],
  REMARKLIST: () => named('Shop closed', 'Owner away'),
  PGRP: () => [{ GRP: 'VIP', HEADING: 'Key customers', BHEAD: 'N' }],
  ITEMLIST: items,
  CTGLIST: () => [{ CTG: 'STAPLES' }, { CTG: 'KITCHEN' }],
  BEATPLAN: beats,
  'COMPLIANCE CHECKLIST': beats,
  viewExpense: () => [
    { UDT: '05-JAN-2026', CTG: 'FOOD', AMT: '240.00', IMGL: 'NOT EXIST' },
    { UDT: '06-JAN-2026', CTG: 'fuel', AMT: '1100.50', IMGL: 'EXIST' },
  ],
};

const ownFields: Record<string, (user: UserService) => void> = {
  USERS: user => (user.userlist_m = users()),
  USERS_SEL: user => (user.userlist_sel = users()),
  USERS_ALLOCATE: user => (user.user_allocateto = users()),
  COMPLAINT_USERS: user => (user.userlist_m = users()),
  TASK_FUSERS: user => Object.assign(user, { userlist_m: users(), followers: 'meena,Ravi' }),
  USERLIST: user => Object.assign(user, { userlist: users(), usrformlabel: 'Select User' }),
  COMPLIANCE_USERLIST: user => (user.compliance_usrlist = users()),
  CHECKOUT: user => (user.checkoutparty = [{ PARTY: 'Adel Traders', DT: '05-JAN-2026 9:07:03' }]),
  TASKLIST: user => (user.allItemsList = items()),
  'MODIFY PRODUCT': user => (user.allItemsList = items()),
  GROUP: user => (user.grp_list = details()),
  CTG: user => (user.ctg_list = details()),
  UNIT: user => (user.unit_list = details()),
  HSN: user => (user.hsn_list = [{ HSNTRSNO: '1006', SGST: '2.5', CGST: '2.5' }]),
  SHOWIMAGE: user => Object.assign(user, { param_list: 'assets/imgs/logo.svg' }),
};

const storedOrServed = [
  'EXPCONSOLE USER',
  'ADDPGRP',
  'UPLOADIMG',
  'OFFLINE ITEMLIST',
  'OFFLINE CTGLIST',
  'VIEWLOT',
  'DEPARTMENT',
  'BEATVISIT',
];

const onlyLocated = [{ TYPE: 'PARTIES WITH LOCATION', NAME: 'Y' }];

/** Settings that the start pages would have loaded. The gallery may be opened before them. */
const settings = { gentbl_online_data: [{ TYPE: 'PRODUCT', NAME: 'Pump', PRODISC: '1' }] };

const opened = (type: string, set?: Sample['set'], props: object = {}): Sample => ({
  name: type,
  modal: 'partylist',
  props: { type, ...props },
  set,
});

export const partylistSamples: Sample[] = [
  opened('LIST'),
  {
    ...opened('LIST', user => (user.gentbl_online_data = onlyLocated), { dis_Party: 'CHECKIN' }),
    name: 'LIST for a check-in',
  },
  ...Object.entries(handed).map(([type, rows]) =>
    opened(type, user => Object.assign(user, { param_list: rows(), detaillist_label: 'Select detail', ...settings }), {
      label: 'Sub type',
    }),
  ),
  ...Object.entries(ownFields).map(([type, set]) => opened(type, set)),
  ...storedOrServed.map(type => opened(type)),
];
