import { getDtTmNew, getDtTmNew1, getFormatDt } from '../../platform/dates';
import { Fields, filled } from '../../platform/form';
import { VisitQueueEntry } from '../../session/offline/entries';
import { UserService } from '../../session/user/user.service';

/** What a form records for a party. Missing fields are sent as empty values. */
export interface PartyEntry {
  party: string;
  remark: string;
  followdt: string;
  action: string;
  lat?: number | string;
  long?: number | string;
  distancem?: number | string;
  /** The picture in base64, without the beginning of its data URL. */
  img?: string;
  prodpitch?: string;
  calltype?: string;
  paymt?: string;
  amt?: string | number;
  rect_type?: string;
  rect_start_no?: string;
  rect_no?: string;
  imgtype?: string;
  maninst?: string;
}

/**
 * A visit, the start of a day or a leave. `remark` is sent as it is, see `markedRemark`. `action` is "ATTENDANCE" for
 * the start of a day, "ON LEAVE" for a leave, and otherwise the follow-up's action.
 */
export interface Visit extends PartyEntry {
  transid?: string;
  visit_phone?: string | number;
  leave_from?: string;
  leave_to?: string;
  mode_transport?: string;
  mode_transport_rs?: number;
  meter?: string | number;
}

/** The keys that every visit is written with, in this order. The picture may stand between the two lists. */
const first = ['LLUSR', 'PARTY', 'COMPNM', 'LATI', 'LNG', 'REMARKS'];
const middle = `OPT PKGMODE AREA DIST DEVICEDT DT PRODUCT FOLLOWDT FOLLOWACTION PAYMENT RECEIPT_TYPE RECEIPT_START_NO
RECEIPT_NO AMOUNT shwproduct shwfollowdt shwfollowaction shwpayment shwamount imgtyp typ manager_inst currentcalltype
diffmtr`.split(/\s+/);
const calls = ['transid', 'leadbell'];
const last = ['calledfrom', 'beat_sno', 'dttm', 'LEAVE_FROM', 'LEAVE_TO', 'VISIT_PHONE_NO', 'VISIT_PHONEYN'];

const transport = ['TRANSPORT_MODE', 'TRANSPORT_MODE_RS', 'ALLOW_TRANSPORT', 'ALLOW_METER', 'meter_reading'];

const orders = {
  /** The request of the check-in pages */
  CHECKIN: [...first, ...middle, ...calls, ...last, ...transport, 'IMG'],
  DASHBOARD: [
    ...first,
    'IMG',
    ...middle,
    ...calls,
    ...last,
    ...['ALLOW_METER', 'meter_reading', 'TRANSPORT_MODE', 'TRANSPORT_MODE_RS', 'ALLOW_TRANSPORT', 'NOMACHINE'],
  ],
  QUEUE: [...first, 'IMG', ...middle, ...last],
};

/** The fields that every entry for a party has, in the order in which they are sent. */
export function entryFields(user: UserService, entry: PartyEntry, now: Date): Fields {
  const today = getFormatDt(now);
  return {
    LLUSR: user.varUsr,
    PARTY: entry.party,
    COMPNM: user.varCompany,
    LATI: entry.lat,
    LNG: entry.long,
    REMARKS: entry.remark,
    IMG: entry.img ?? '',
    OPT: 'N',
    PKGMODE: 'REGULAR',
    AREA: '',
    DIST: '',
    DEVICEDT: today,
    DT: today,
    PRODUCT: entry.prodpitch ?? '',
    FOLLOWDT: entry.followdt,
    FOLLOWACTION: entry.action,
    PAYMENT: entry.paymt ?? '',
    RECEIPT_TYPE: entry.rect_type,
    RECEIPT_START_NO: entry.rect_start_no,
    RECEIPT_NO: entry.rect_no,
    AMOUNT: entry.amt ?? '',
    shwproduct: user.shwproduct ?? '',
    shwfollowdt: user.shwfollowdt ?? '',
    shwfollowaction: user.shwfollowaction ?? '',
    shwpayment: user.shwpymt ?? '',
    shwamount: user.shwamt ?? '',
    imgtyp: entry.imgtype ?? '',
    typ: user.shwChkinout ?? '',
    manager_inst: entry.maninst ?? '',
    currentcalltype: entry.calltype ?? '',
  };
}

const values = (user: UserService, visit: Visit, now: Date): Fields => ({
  ...entryFields(user, visit, now),
  diffmtr: visit.distancem ?? '',
  transid: visit.transid,
  leadbell: user.lead_bell,
  calledfrom: user.calledfrom,
  beat_sno: user.beat_sno,
  dttm: getDtTmNew(now),
  LEAVE_FROM: visit.leave_from ?? '',
  LEAVE_TO: visit.leave_to ?? '',
  VISIT_PHONE_NO: visit.visit_phone ?? '',
  VISIT_PHONEYN: user.phoneyn,
  TRANSPORT_MODE: visit.mode_transport,
  TRANSPORT_MODE_RS: visit.mode_transport_rs ?? 0,
  ALLOW_TRANSPORT: user.shwtransport,
  ALLOW_METER: user.shwmeter,
  meter_reading: visit.meter ?? 0,
  NOMACHINE: user.nomachine,
});

const inOrder = (fields: Fields, order: string[]): Fields => Object.fromEntries(order.map(key => [key, fields[key]]));

/**
 * The request body of a visit that is sent at once, not queued. The caller appends the pair of its `SaveKey`, which
 * must come last.
 */
export const visitRequest = (
  user: UserService,
  visit: Visit,
  writer: 'CHECKIN' | 'DASHBOARD',
  now = new Date(),
): string => user.getvarParam() + filled(inOrder(values(user, visit, now), orders[writer]));

/**
 * A visit for the queue `formData`. Values that were never set have no key there, because the queue is sent as JSON.
 */
export function queuedVisit(user: UserService, visit: Visit, SNO_LOCAL: number, now = new Date()): VisitQueueEntry {
  const all = values(user, visit, now);
  // The company pays travel by these fields, so the queue must not lose them.
  const driven = visit.mode_transport || visit.meter ? inOrder(all, transport) : {};
  const fields = { ...inOrder(all, orders.QUEUE), ...driven };
  // The server decodes the picture of a queued visit once more.
  const own = { dttm: getDtTmNew1(now), IMG: encodeURIComponent(visit.img ?? '') };
  return { CONN: user.varParam, ...fields, ...own, SNO_LOCAL };
}

/** The remark with the app's version before it, if the company wants that. */
export function markedRemark(user: UserService, remark: string, platform: string | null): string {
  if (user.appmode_yn !== 'Y') return remark;
  const [name, key, gap] = platform === 'app' ? ['App', 'apk_dorvik_verno', '   '] : ['Web', 'dorvik_verno', '  '];
  return `[${name}- ${localStorage.getItem(key)}]${gap}${remark}`;
}
