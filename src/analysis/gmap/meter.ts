import { filled } from '../../platform/form';
import type { MapRow } from '../../session/rows/analysis';
import type { VisitRow } from '../../session/rows/visits';
import type { UserService } from '../../session/user/user.service';

/** A day's meter readings. `zoom` has their pictures, as inputs for the page that shows them. */
export interface Meter {
  initial_meter?: string | null;
  final_meter?: string | null;
  meter_diff?: string | null;
  zoom?: object;
}

export const readingsOf = ({ INITIAL_METER, METER, METER_DIFF }: VisitRow | MapRow = {}): Meter => ({
  initial_meter: INITIAL_METER,
  final_meter: METER,
  meter_diff: METER_DIFF,
});

interface MeterReply {
  STATUS?: string;
  VISITS?: VisitRow[];
}

/** Finds the pictures of the meter. Depending on the company, the server sends them, or they are files in a folder. */
export function zoompic(user: UserService, row: MapRow, show: (meter: Meter) => void): void {
  row.FLAT_IMG_EXISTS ??= 'N';
  const inFolder = row.FLAT_IMG_EXISTS === 'Y';
  const remarks = { INREMARK: row.REMARKS, OUTREMARK: row.CHECKOUTRMK };
  const asked = (!inFolder && user.db_typ === 'O') || (inFolder && user.camera_cloud_yn === 'Y');
  if (!asked) {
    const img = `${user.flat_filepath ?? ''}${row.IMG_PATH1 ?? ''}`;
    if (inFolder && user.db_typ === 'P' && row.IMG_PATH1) {
      show({ ...readingsOf(row), zoom: { img, pagetype: 'VPDASH', ...remarks } });
    }
    return;
  }
  row.showloading = 'YES';
  const body = filled({
    AGENT: user.agent,
    sno: row.SNO,
    visituser: row.USR,
    list_param: JSON.stringify(row),
    x_type: 'METER',
    camera_cloud_yn: user.camera_cloud_yn,
  });
  user.servicecall<MeterReply>(user.varParam + body, `${user.varUrl}vpfo_image.php`).subscribe({
    next: ({ STATUS, VISITS }) => {
      row.showloading = 'NO';
      if (STATUS !== 'success' || VISITS?.length !== 2) return;
      const [start, end] = VISITS;
      show({
        ...readingsOf(end),
        zoom: { img: start.IMG, img2: end.IMG, data: end, pagetype: 'METER', ...remarks, LIST: row },
      });
    },
    error: () => {
      row.showloading = 'NO';
      user.internetchecker(() => zoompic(user, row, show), 'ACTION');
    },
  });
}
