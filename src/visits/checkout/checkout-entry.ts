import { getDtTmNew, getFormatDt } from '../../platform/dates';
import { Fields } from '../../platform/form';
import { OpenVisitRow } from '../../session/rows/attendance';
import { CheckOutEntry as QueuedVisit } from '../../session/offline/entries';
import { UserService } from '../../session/user/user.service';
import { isOfDay, isSameParty } from '../../shared/attendance/base-party';
import { isOfToday, lastStart } from '../../shared/attendance/day-state';
import { shortTime } from '../../shared/visit/visit-news';

/** An open visit, from the server or from this device's queue. */
export type OpenVisit = OpenVisitRow & QueuedVisit;

/** The values of the check-out form. All of them are stored while the user is at the camera. */
export interface CheckoutEntry {
  visit?: OpenVisit;
  action: string;
  followdt: string;
  /** `rmk` is the remark that the user can edit. `rmk2` is the remark for the end of a day, and is sent before it. */
  rmk: string;
  rmk2: string;
  checkout_tm: string;
  out_meter_reading: string;
  booked_parties: string;
  booked_pcs: string;
  /** The photo of the meter or of the day's end, as a data URL. */
  webcamImage: string;
}

export const emptyCheckout = (): CheckoutEntry => ({
  action: '',
  followdt: '',
  rmk: '',
  rmk2: '',
  checkout_tm: '',
  out_meter_reading: '',
  booked_parties: '',
  booked_pcs: '',
  webcamImage: '',
});

/** The values that the form fills in when a visit is chosen. */
export function chosen(visit: OpenVisit, { varUsr }: Pick<UserService, 'varUsr'>, now = new Date()) {
  const checkout_tm = shortTime(now);
  const text = `${varUsr} has marked Check-Out From ${visit.PARTY} at ${checkout_tm}`;
  const isDay = visit.FOLLOWACTION === 'ATTENDANCE';
  return {
    action: visit.FOLLOWACTION ?? '',
    checkout_tm,
    ...(isDay ? { rmk: '', rmk2: text } : { rmk: text, rmk2: '' }),
    ...(isOfDay(visit.FOLLOWACTION) && { followdt: getFormatDt(now) }),
  };
}

/** The open day that another page passes on in the navigation state, to end it here. */
export interface DayToEnd {
  PARTY?: string;
  SNO?: string;
}

/** Finds the start of the day that is to be ended. An ordinary visit at the same party must not be taken for it. */
export function dayVisit(rows: OpenVisit[], wanted: DayToEnd, now = new Date()): OpenVisit | undefined {
  const today = rows.filter(row => isOfToday(row, now));
  return (
    rows.find(({ SNO }) => !!wanted.SNO && SNO === wanted.SNO) ??
    lastStart(today) ??
    today.find(({ PARTY }) => !!wanted.PARTY && isSameParty(PARTY, wanted.PARTY))
  );
}

/** The kilometres by the meter, or 0 if a reading is missing or the last one isn't higher than the first. */
export function diff_meter({ visit, out_meter_reading }: CheckoutEntry): number {
  const [initial, final] = [Number(visit?.INITIAL_METER), Number(out_meter_reading)];
  return initial && final > initial ? final - initial : 0;
}

export interface CheckoutValues {
  entry: CheckoutEntry;
  /** The complete remark, as it is sent. */
  remark: string;
  followdt: string;
  vis_followaction: string;
  vis_followdt: string;
  lat?: number;
  long?: number;
  distancem?: number;
  endday_fields: string;
  visited_parties: number | string;
  img: string;
}

/** The fields of an online check-out, in the order in which they are sent. */
export function checkoutFields(user: UserService, values: CheckoutValues, now = new Date()): Fields {
  const { entry, lat, long } = values;
  const { visit = {}, action, out_meter_reading } = entry;
  return {
    vis_followaction: values.vis_followaction,
    vis_followdt: values.vis_followdt,
    followdt: values.followdt,
    followaction: action,
    LLUSR: user.varUsr,
    COMPNM: user.varComp,
    PARTY: visit.PARTY,
    SNO: visit.SNO,
    CHECKOUTRMK: values.remark,
    CHECKOUTLAT: lat,
    CHECKOUTLONG: long,
    typ: 'CHECKOUT',
    CHECKINLAT: visit.CHECKINLAT,
    CHECKINLONG: visit.CHECKINLONG,
    COUTDEVDT: getDtTmNew(now),
    diffmtr: values.distancem,
    TRANSPORT_MODE: visit.TRANSPORT_MODE,
    TRANSPORT_MODE_RS: visit.TRANSPORT_MODE_RS,
    ALLOW_TRANSPORT: user.shwtransport,
    ALLOW_METER: user.shwmeter,
    meter_reading: out_meter_reading,
    IN_METER: visit.INITIAL_METER,
    meter_difference: diff_meter(entry),
    cloud_allow: user.camera_cloud_yn,
    img_src: user.camera_cloud_yn === 'Y' ? '' : values.img,
    NOMACHINE: user.nomachine,
    endday_fields: values.endday_fields,
    visited_parties: values.visited_parties,
    booked_parties: entry.booked_parties,
    booked_pcs: entry.booked_pcs,
  };
}
