import { getDtTmNew1 } from '../platform/dates';
import { PosBill, PosBillItem, PosQueueEntry } from '../session/offline/entries';
import { UserService } from '../session/user/user.service';
import type { Bill } from './bill';
import { BillLine } from './bill-line';
import { Amount, fixed2 } from './bill-math';
import type { Masters } from './masters';

type Row = Record<string, unknown>;

/** Columns of the server's bill tables that this counter leaves empty. */
const empty = (names: string): Row => Object.fromEntries(names.split(' ').map(name => [name, '']));
/** A discount of 0 is sent as an empty text. */
const given = (value: unknown): unknown => value || '';
const set = (value: unknown): unknown => value ?? '';
/** Amounts are numbers on some lines and texts with two decimals on others. Only the numbers need rounding. */
const rounded = (amount: Amount): Amount => (typeof amount === 'number' ? Number(fixed2(amount)) : amount);

function itemRow(line: BillLine, place: number): PosBillItem {
  return {
    icode: line.CODE,
    name: line.NAME,
    rate: line.RATE,
    qnty: line.QNTY,
    amt: rounded(line.AMT),
    altcode: set(line.ALTCODE),
    unit: set(line.UNIT),
    ...empty('ratefc amtfc'),
    itmdsc: given(line.DISCOUNT),
    disc2: '',
    itmdscrs: given(rounded(line.DISCAMT)),
    amtafdisc: line.AMTAD,
    sgstp: set(line.SGST),
    sgstrs: line.c_sgst,
    cgstp: set(line.CGST),
    cgstrs: line.c_cgst,
    igstp: '',
    igstrs: line.c_igst,
    amta: rounded(line.amttax),
    hsn: line.HSNTRSNO,
    accname: set(line.accname),
    ...empty('free_qty qdrs qdrt'),
    mrp: set(line.MP),
    ...empty('sbiactamt reqqty size1 style1 acctgno heatno'),
    regrem: line.regrem ?? '',
    ...empty('crem grade noitems dombox'),
    sno: place + 1,
    exciseinc: set(line.WOUTREQ),
    amt12: line.AMTAD,
    bal2: '0',
    grpsize: set(line.GRP),
    ctg: line.CTG ?? '',
    szqty2: line.org_rate ?? '',
    cessp: set(line.CESS),
    cessrs: set(line.c_cess),
    vatp: set(line.VATPERCENT),
    vatamt: set(line.c_vat),
    IBRTM: set(line.AFTERMOD),
  };
}

/** The tax heads under which the bill is booked. Credit bills count as sales to unregistered dealers. */
const taxHeads = ({ isCredit }: Pick<Bill, 'isCredit'>) => ({
  remark: `${isCredit ? 'Unregistered' : 'Registered'} Dealer ( Within State )`,
  execcno: 'INSTATE',
  exchrghd: isCredit ? 'URD' : 'RD',
});

function totalsRow(bill: Bill): Row {
  const { totals, todt } = bill;
  const { execcno, exchrghd } = taxHeads(bill);
  return {
    pkgslipno: '',
    cshcred: bill.paidByCashCard ? 'CSHCRD' : bill.cshcred,
    ...empty('saletype revchgtaxyn ordapp orderno sbiord'),
    orderdt: todt,
    challano: '',
    challdt: todt,
    ...empty('grno remark10'),
    grdt: todt,
    exissdt: todt,
    ...empty('exisstime blmsg'),
    exremdt: todt,
    ...empty('exremtime transport dispthru destination station docsthru'),
    agent: 'COUNTER',
    ...empty('comm gateno truckno pvtmark netwt grosswt freight cases'),
    addrs: bill.bal,
    biltyp: 'INVOICE',
    mischg: '',
    grand: totals.gtotal,
    cessrs: totals.cess_tot,
    igstrs: totals.igst_tot,
    cgstrs: totals.cgst_tot,
    sgstrs: totals.sgst_tot,
    ...empty('chqno chdays sbirem vatfno notify snodb ldiscyn'),
    bdirchk: 'DIRECT',
    insyn: '',
    chk1: 'Y',
    rem1: 'Transport Mode',
    rem2: 'Transport',
    rem3: 'Despatched',
    rem4: 'Destination',
    exchgrhd: 'Delivery/Station',
    reminder: 'Docs. Through',
    edreg: 'Vehicle No',
    hedreg: 'Pvt.Mark',
    ...empty('ityp styp'),
    execcno,
    exchrghd,
    cdrt: 0,
    rnd: totals.rnd,
    otherexp: '',
    chasis: bill.paidByCashCard ? 'CACD' : bill.chasis,
    ediscount: rounded(totals.tot_disc),
    enpayc: bill.gcard,
    payc: bill.gcash,
    paybalc: bill.gbal,
    arno: bill.home_del,
    registerno: '',
    vat_tot: rounded(totals.vat_tot),
    cardno: bill.gcash_cardno,
    cardamt: bill.gcash_cardamt,
    cardbal: bill.gcash_cardbamt,
    cardcode: bill.gcash_cardcode,
  };
}

/** Converts the bill to the server's format. `dt` is the business date, which may lag behind the calendar date. */
export function billRecord(bill: Bill, user: UserService, deptcode: string, dt: string, now = new Date()): PosBill {
  return {
    mydb: 'O',
    homestate: '',
    loginuser: user.varUsr,
    deptcode,
    deptpick: 'SALE',
    party: bill.srchTerm,
    dt,
    add1: bill.add1,
    add2: bill.add2,
    add3: '',
    add5: bill.state,
    gstin: bill.gstin,
    remark: taxHeads(bill).remark,
    blamt: bill.amtrec,
    ...empty('fcur convrate sname conname conadd1 conadd2 conadd3 constat sbiext contrans modetrans'),
    ordapp: 'Y',
    scanchk: 'N',
    ...empty('congstin indno'),
    issuedt: bill.todt,
    ...empty('wtremark sbicrdt orcper orcamt invorcamt sbidnno challanno entryno entrydt Sbiexc sbihed sbicess'),
    ...empty('sbisurc intrgpno sbinvyn receiptno'),
    receiptdt: bill.todt,
    stp: 0,
    storeid: 0,
    mrsid: 0,
    billstatus: 'NEW',
    ...empty('indbl blno'),
    rm1: bill.rm1,
    minidesc: bill.bankname,
    ...empty('sbivatrt payremark deliveradd timeslot guest_orderno'),
    guest_amt: user.retail_mobile_tot,
    prfsbi: bill.prfsbi,
    phone: bill.pm_phno,
    ...empty('patient uno_code'),
    manual_party: bill.manual_party,
    calledfrom: user.calledfrom,
    beat_sno: user.beat_sno,
    dttm: getDtTmNew1(now),
    i_data: bill.lists.filter(({ NAME }) => NAME).map(itemRow),
    b_data: [totalsRow(bill)],
    pc_data: [],
    SNO_LOCAL: bill.SNO_LOCAL,
    SAVE_KEY: bill.SAVE_KEY,
  };
}

/** Adds the parameters of the request to the bill, which is then sent at once or stored in the queue. */
export function queueEntry(record: PosBill, bill: Bill, { pos_payment, chk3 }: Masters): PosQueueEntry {
  const length = record.i_data?.length ?? 0;
  const plain = !bill.retail && !bill.restaurant && !bill.packing;
  const type = bill.packing || (plain && chk3 === 'N') ? 'POS' : 'X';
  return { pymt: pos_payment, type, data: [record], chk: chk3, listlen: length, sno: length };
}
