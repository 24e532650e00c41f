import { base64, filled } from '../platform/form';
import { UserService } from '../session/user/user.service';

export interface AttendanceCopy {
  /** The date that the server returned when it saved the day. */
  dt?: string;
  atdtyp: 'IN' | 'OUT';
  atddt: string;
  party: string;
  calltype?: string;
  lat?: number | string;
  long?: number | string;
}

/** Copies the start or end of a day into the company's accounts. Callers don't wait for it: the day itself is saved. */
export function sync_attendance(user: UserService, { dt, atdtyp, atddt, party, calltype, lat, long }: AttendanceCopy) {
  const fields = {
    cp: user.varComp,
    yr: user.varCompYr,
    liteconn: base64(user.lite_conn ?? ''),
    dt,
    distbut: calltype,
    socode: user.varUsr,
    latitude: lat,
    longitude: long,
    atdtyp,
    atddt,
    savetype: '',
    app: 'DORVIK',
    party,
  };
  user.savetohalvernlite(filled(fields)).subscribe({
    next: answer => {
      if (!answer?.STATUS) return;
      user.showtoast(answer.STATUS === 'error' ? (answer.MESSAGE ?? '') : 'Synced Successfully.');
    },
    error: () => undefined,
  });
}
