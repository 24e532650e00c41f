import { GentblRow } from '../../session/rows';
import { AppStorage } from '../../session/storage';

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
 * Reads the company's list. Without one, all fields are shown. Fields that the list doesn't name get the value
 * `unnamed`, except the call type, which is shown.
 */
export async function readVisibility(storage: AppStorage, unnamed: 'Y' | 'N'): Promise<Visibility> {
  const rows = await storage.get<GentblRow[]>('CHECKINVISIBLEONOFF');
  const of = ([field, name]: [string, string]): [string, string] => {
    const row = rows?.findLast(({ NAME }) => NAME === name);
    return [field, row?.PRODISC ?? (rows && field !== 'vis_calltype' ? unnamed : 'Y')];
  };
  return Object.fromEntries(Object.entries(names).map(of)) as unknown as Visibility;
}
