import { firstValueFrom } from 'rxjs';
import { VisitRow } from '../../../session/rows';
import { UserService } from '../../../session/user/user.service';
import { Sample } from '../sample';

const works = ['Fix pump at west gate', 'Collect pending cheque', 'Send quotation for 40 pcs, with the new rates'];
const parties = ['Kapoor & Sons', 'Riverside Hotels', 'Orchid Clinic', 'Modelwala Stores'];
const people = ['RAVI', 'AMIT', 'MEENA'];

const rows: VisitRow[] = Array.from({ length: 250 }, (_, i) => ({
  SNO: String(i + 1),
  MIN_SNO: String(i - (i % 2) + 1),
  DT: `${String((i % 28) + 1).padStart(2, '0')}-MAR-2026`,
  USR: people[i % 3],
  ALLOCATE_TO: people[(i + 1) % 3],
  PARTY: parties[i % 4],
  REMARKS: works[i % 3],
  TARGET_DT: '30-MAR-2026',
  COMPLAINT_NO: `TSK-${people[i % 3]}-${i + 1}`,
  CHAT_COUNT: i % 5 === 4 ? 'ERROR' : String(i % 3),
  FOLLOWUP_USER: 'SUNIL,FARAH,LEELA',
  FOLLOWUPDT: '29-MAR-2026',
  FOLLOWUPACTION: i % 4 ? 'TASK' : 'CLOSE',
  CURRENTCALL_TYPE: i % 2 ? 'Service' : 'Complaint',
  CLOSE_DT: i % 4 ? '' : '28-MAR-2026',
  CLOSE_USR: i % 4 ? null : 'RAVI',
  PRODUCT: ['Pump', 'Filter'][i % 2],
  INTIME: '09:10',
  OUTTIME: '10:25',
}));

const analysis = (edition: string, partyusr: string) => (user: UserService) =>
  void Object.assign(user, {
    app_type: edition,
    partytype: 'VPDASH',
    partydata: partyusr === 'ALL' ? rows : rows.filter(({ USR }) => USR === partyusr),
    partyusr,
    partyall: partyusr === 'ALL',
    partydt: '01-MAR-2026 To 30-MAR-2026',
    ana_fdt: '01-MAR-2026',
    ana_tdt: '30-MAR-2026',
  });

/** Tasks that the local server knows, so that their histories open. */
const served = async (user: UserService): Promise<void> => {
  const answer = await firstValueFrom(user.p_service<{ VISITS: VisitRow[] }>('dashboard_vpfo_complaint.php'));
  Object.assign(user, { app_type: 'TASK', partytype: 'VPDASH', partydata: answer.VISITS, partyusr: 'ALL' });
  Object.assign(user, { partyall: false, partydt: '', ana_fdt: '01-JAN-2026', ana_tdt: '31-DEC-2030' });
};

const state = { SEGMENT_VAL: 'MYTASK', FDT: '01-MAR-2026', TDT: '30-MAR-2026' };

const card =
  (taskType: string, task: VisitRow = {}) =>
  (user: UserService) =>
    void Object.assign(user, {
      taskType,
      param_list: {
        ...rows[1],
        MAX_CHAT_DT: '20-MAR-2026',
        MOVED_DAYS: '4',
        INACTIVE_DAYS: '9',
        FOLLOWDT: '29-MAR-2026',
        T_PENDING_DAYS: '6',
        T_OVER_DAYS: '0',
        F_PENDING_DAYS: '5',
        F_OVER_DAYS: '0',
        CLOSE_DT: '28-MAR-2026',
        RATING: '4',
        ...task,
      },
    });

const storedSettings = async ({ storage }: UserService): Promise<void> => {
  const group = (NAME: string, count: number) => {
    const DATA = Array.from({ length: count }, (_, i) => ({ NAME: i % 4 ? `${NAME} ${i}` : '', PRODISC: String(i) }));
    return { TYPE: NAME, NAME, COUNT: count, DATA };
  };
  const groups = ['PRODUCT', 'FOLLOWUP ACTION', 'Attendance tagging Requirement'].map((name, i) => group(name, 3 + i));
  await storage.set('GENTBL', groups);
  await storage.set('POSGENTBLLIST', {
    STATUS: 'success',
    KOTREMARK: group('Less spicy', 3).DATA,
    'DISCOUNT LIMIT': group('Limit', 150).DATA,
  });
};

const view = (type: string, set: Sample['set'], name = type): Sample => ({
  name,
  set,
  modal: 'partylist',
  props: { type },
});

export const analysisSamples: Sample[] = [
  { name: 'Tasks of the server', set: served, route: '/partylist', state },
  { name: 'Tasks of RAVI', set: analysis('TASK', 'RAVI'), route: '/partylist', state },
  {
    name: 'All tasks, one row each',
    set: analysis('TASK', 'ALL'),
    route: '/partylist',
    state: { TASK_INSTANCE: 'SINGLE', ...state },
  },
  { name: 'Complaints', set: analysis('COMPLAINT', 'ALL'), route: '/partylist', state },
  { name: 'Visits of RAVI', set: analysis('MARKETING', 'RAVI'), route: '/partylist', state },
  { name: 'WhatsApp log', set: user => (user.partytype = 'WHATSAPP_INFO'), route: '/partylist' },
  view('VIEW_TASK_STATUS', card('My Pendency'), 'My Pendency'),
  view('VIEW_TASK_STATUS', card('My Closed Allocations', { MAX_CHAT_DT: '' }), 'My Closed Allocations'),
  view('GENERAL POP-UP', storedSettings),
  view('POSGENTBL', storedSettings),
];
