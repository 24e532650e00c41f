import { GentblRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';

/** Whether the company wants each field on the visit forms, "Y" or "N". */
export interface Visibility {
  vis_calltype: string;
  vis_followdt: string;
  vis_followaction: string;
  vis_remarks: string;
}

const names: Record<keyof Visibility, string> = {
  vis_calltype: 'CALL TYPE',
  vis_followdt: 'FOLLOW DT',
  vis_followaction: 'FOLLOW ACTION',
  vis_remarks: 'REMARKS',
};

/**
 * Reads the company's list from its settings, or from the stored copy while they are loading. Without a list, all
 * fields are shown. Fields that the list doesn't name get the value `unnamed`, except the call type, which is shown.
 */
export async function readVisibility(user: UserService, unnamed: 'Y' | 'N'): Promise<Visibility> {
  const loaded = (): GentblRow[] => user.filter_gentbl('CHECKIN VISIBLE ONOFF');
  const stored = loaded().length ? undefined : await user.storage.get<GentblRow[]>('CHECKINVISIBLEONOFF');
  // The settings may have arrived during the read. The form has then taken them already, and must not lose them again.
  const rows = loaded().length ? loaded() : stored;
  const of = ([field, name]: [string, string]): [string, string] => {
    const row = rows?.findLast(({ NAME }) => NAME === name);
    return [field, row?.PRODISC ?? (rows && field !== 'vis_calltype' ? unnamed : 'Y')];
  };
  return Object.fromEntries(Object.entries(names).map(of)) as unknown as Visibility;
}
