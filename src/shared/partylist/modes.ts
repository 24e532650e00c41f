import { firstValueFrom } from 'rxjs';
import { money } from '../../platform/money';
import { toInitialCap } from '../../platform/text';
import { AnyRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { companyUsers } from '../picker/company-users';
import type { ExtendedType } from '../picker/pickers.service';
import type { Column } from '../table/column';
import { groupsByName } from './data/settings/settings-groups';

/** The component that shows a mode. By default, a plain list of rows. */
type View =
  'values' | 'parties' | 'ticks' | 'picture' | 'sms-group' | 'item' | 'analysis' | 'locations' | 'task' | 'settings';

export interface Mode {
  title?: string;
  view?: View;
  /** The rows that the opener handed over. */
  rows?: AnyRow[];
  /** Loads the rows from the device or the server. Undefined if the device has never downloaded the list. */
  load?: () => Promise<AnyRow[] | undefined>;
  /** The placeholder of the search field. Without one, the list has no search field. */
  placeholder?: string;
  /** The searched columns; by default those shown. */
  search?: string[];
  columns?: Column[];
  /** The text of an empty list. */
  empty?: string;
  /** For plain lists: returns what the list closes with when a row is picked. Without it, rows are only shown. */
  pick?: (row: AnyRow) => unknown;
  /** A button that closes the list with "ALL". */
  all?: boolean;
  /** Whether several settings groups can be open at once. */
  several?: boolean;
  /** For pictures that may have been replaced at the same address: the browser's cache isn't used. */
  fresh?: boolean;
  /** The type of setting to which the add button adds a value. */
  addsTo?: ExtendedType;
}

const place: Column = { heading: 'Sno' };
const column = (heading: string, show: Column['show']): Column => ({ heading, show });
const code = (heading: string, show: string): Column => ({ heading, show, minor: true });
const number = (heading: string, show: string): Column => ({ heading, show, number: true });

const theRow = (row: AnyRow): AnyRow => row;
const asData = (data: AnyRow): AnyRow => ({ data });
const only = (row: AnyRow, ...names: string[]): AnyRow => Object.fromEntries(names.map(name => [name, row[name]]));

const yesNo = ({ ACTIVEYN }: AnyRow): string | undefined =>
  ({ Y: 'var(--app-green)', N: 'var(--danger)' })[String(ACTIVEYN)];

/** A list of users that the opener handed over. Their names are in the column `name`, "USR" or "NAME". */
const users = (rows: AnyRow[], name: string, title = 'Select User'): Mode => ({
  title,
  rows,
  placeholder: 'Search User here..',
  columns: [{ heading: 'Sno.' }, column('User', name)],
  pick: theRow,
});

const ofOffice = 'There is none yet. Your office adds them in its own system.';

/** A list from the product master, such as its groups. */
const details = (title: string, rows: AnyRow[]): Mode => ({
  empty: ofOffice,
  title: `Select ${title}`,
  rows,
  placeholder: `Search ${title} here..`,
  columns: [place, column('Group', 'DETAIL')],
  pick: theRow,
});

const items: Mode = {
  title: 'Select Item',
  placeholder: '',
  columns: [place, code('Altcode', 'ALTCODE'), column('Name', 'NAME')],
};
const categories: Mode = { title: 'Select Category', columns: [place, column('Category', 'CTG')] };

async function everybody(user: UserService): Promise<AnyRow[]> {
  const answer = await firstValueFrom(companyUsers(user));
  if (answer.STATUS !== 'success') user.showtoast(answer.MESSAGE ?? 'Please Try again later');
  return answer.DATA ?? [];
}

/** All modes by their codes. Titles and rows are those that the opener has just set in fields of `user`. */
export function modesFor(user: UserService, label: string): Record<string, Mode | undefined> {
  const handed = (Array.isArray(user.param_list) ? user.param_list : []) as AnyRow[];

  const stored =
    (key: string, rowsOf = (value: unknown) => value) =>
    async (): Promise<AnyRow[] | undefined> => {
      const value = await user.storage.get(key);
      if (value == null) return undefined;
      const rows = rowsOf(value);
      // A list that was downloaded without any rows isn't missing.
      return Array.isArray(rows) ? rows : [];
    };

  const value = (title: string, placeholder = '', addsTo?: ExtendedType): Mode => ({
    title,
    view: 'values',
    rows: handed,
    placeholder,
    addsTo,
  });
  const asValue = (name: AnyRow): AnyRow => ({ name, complaint_otp: 'NO', communication_otp: 'YES' });
  const ofUsers = user.usrformlabel === 'Select User';

  return {
    LIST: {
      title: 'Select Project/Department/Complainant',
      view: 'parties',
      placeholder: 'More than 2 characters required',
    },
    VPDASH: { view: 'analysis' },
    WHATSAPP_INFO: { view: 'locations' },

    PRODUCTLIST: value('Select Product', 'Search Product here..', 'PRODUCT'),
    FOLLOWLIST: value('Select Followup Action', 'Search Followup action here..', 'FOLLOWUP ACTION'),
    PAYMENTLIST: value('Select Payment', 'Search Payment mode here..'),
    CURRENTCALLLIST: value('Select Current Tag Type', 'Search Current Call Type', 'CURRENT CALL TYPE'),
    ctg: value('Expense Category'),
    transport: value('Mode of Transport'),
    seq: value('Sequence'),
    SUBTYPE: value(`Select ${label}`, `Search ${label} here..`),
    OPTION: value(`Select ${label}`, `Search ${label} here..`),
    COMDETAIL: {
      title: user.detaillist_label,
      rows: handed,
      placeholder: '',
      columns: [column('Name', 'PRODISC')],
      pick: asValue,
    },
    CONTACTLIST: {
      title: user.detaillist_label,
      rows: handed,
      columns: [column('Name', 'MODELNO'), column('Serial No', 'SERIALNO')],
      pick: asValue,
    },
    PRODUCTPITCHLIST: {},

    CALLLIST_FILTER: { title: 'Select Current Tag Type', view: 'ticks', rows: handed },
    FOLLOWLIST_FILTER: { title: 'Select Followup Action', view: 'ticks', rows: handed },
    TASK_FUSERS: { ...users(user.userlist_m, 'USR', 'Select CC Users'), view: 'ticks' },

    USERS: users(user.userlist_m, 'USR'),
    USERS_SEL: users(user.userlist_sel, 'NAME'),
    USERS_ALLOCATE: users(user.user_allocateto, 'NAME'),
    COMPLAINT_USERS: users(user.userlist_m, 'USR', 'Select Allocate To Users'),
    'EXPCONSOLE USER': { ...users([], 'USR'), placeholder: '', load: () => everybody(user), all: true },
    USER_REGISTER: { ...users(handed, 'ALLOCATE_TO'), placeholder: undefined },
    USERLIST: {
      title: user.usrformlabel,
      rows: ofUsers ? user.userlist : user.complist,
      placeholder: 'Search user here..',
      columns: [column('Name', 'USR'), ...(ofUsers ? [{ ...column('Active', 'ACTIVEYN'), colour: yesNo }] : [])],
      pick: asData,
    },
    COMPLIANCE_USERLIST: {
      title: 'Select User',
      rows: user.compliance_usrlist,
      placeholder: 'Search User here..',
      search: ['USR'],
      columns: [place, column('User', 'USR'), column('Mapped User', 'MAPPED_USER')],
      pick: asData,
    },

    CHECKOUT: {
      title: 'Select Party',
      rows: user.checkoutparty,
      placeholder: 'Search Party here..',
      columns: [{ heading: 'Sno.' }, column('Party', 'PARTY'), column('Date & Time', 'DT')],
      pick: theRow,
    },
    PARTYTYPE_FILTER: {
      title: 'Select Party Type',
      rows: handed,
      columns: [{ heading: 'Sno.' }, column('User', 'TERRITORY')],
      pick: theRow,
    },
    REMARKLIST: {
      title: 'Select Remarks',
      rows: handed,
      columns: [{ heading: 'Sno.' }, column('Reasons', 'NAME')],
      pick: theRow,
    },
    PGRP: {
      title: 'Select SMS Group',
      rows: handed,
      columns: [column('Grp', 'GRP'), column('Heading', 'HEADING')],
      pick: row => only(row, 'GRP', 'HEADING', 'BHEAD'),
    },
    ITEMLIST: { ...items, rows: handed, pick: row => only(row, 'NAME', 'IMGPATH', 'CODE', 'NAR') },
    CTGLIST: { ...categories, rows: handed, pick: ({ CTG, CIMGS }) => ({ CTG, IMG: CIMGS }) },
    BEATPLAN: {
      title: 'Select Beat Plan',
      rows: handed,
      columns: [place, column('Beat Name', 'BEATNM'), column('Party Name', 'PARTYNM')],
      pick: asData,
    },
    'COMPLIANCE CHECKLIST': {
      title: 'Select Compliance Checklist',
      rows: handed,
      placeholder: 'Search List name, Task name here..',
      columns: [place, column('List Name', 'BEATNM'), column('Task Name', 'PARTYNM')],
      pick: asData,
    },
    TASKLIST: {
      title: 'Select Task',
      rows: user.allItemsList,
      placeholder: 'Search here..',
      columns: [place, column('Name', 'NAME')],
      pick: asData,
    },
    'MODIFY PRODUCT': {
      ...items,
      title: 'Select Product',
      rows: user.allItemsList,
      placeholder: 'Search here..',
      search: ['NAME'],
      pick: theRow,
    },
    GROUP: details('Group', user.grp_list),
    CTG: details('Category', user.ctg_list),
    UNIT: details('Unit', user.unit_list),
    HSN: {
      ...details('Hsn', user.hsn_list),
      columns: [place, column('HSN', 'HSNTRSNO'), number('Sgst', 'SGST'), number('Cgst', 'CGST')],
    },
    viewExpense: {
      title: 'Expense',
      rows: handed,
      columns: [
        { heading: 'Sr', hasPicture: ({ IMGL }) => IMGL !== 'NOT EXIST' },
        column('Dt', 'UDT'),
        column('Category', row => toInitialCap(String(row['CTG'] ?? ''))),
        { heading: 'Amt', show: ({ AMT }) => money(AMT), number: true },
      ],
      pick: theRow,
    },

    ADDPGRP: { title: 'Define SMS Group', view: 'sms-group' },
    UPLOADIMG: { title: 'Define Item', view: 'item' },

    VIEW_TASK_STATUS: { view: 'task' },
    SHOWIMAGE: { title: 'Image', view: 'picture', fresh: true },
    EXPIMAGE: { title: 'Image', view: 'picture' },
    'GENERAL POP-UP': { title: 'General Pop-Ups', view: 'settings', load: stored('GENTBL') },
    POSGENTBL: { title: 'Pos Gentbl', view: 'settings', load: stored('POSGENTBLLIST', groupsByName), several: true },
    'OFFLINE ITEMLIST': { ...items, load: stored('PRODUCTLIST') },
    'OFFLINE CTGLIST': { ...categories, placeholder: '', load: stored('CTGLIST') },
    VIEWLOT: {
      title: 'View Lot',
      load: stored('VIEWLOTLIST', value => (value as { DATA?: AnyRow[] } | null)?.DATA),
      columns: [code('Sno', 'SNO'), column('LotNo', 'LOTNO'), code('Icode', 'ICODE'), column('Name', 'NAME')],
    },
    DEPARTMENT: {
      title: 'Department',
      load: stored('DEPARTLIST', value => (value as { DEPART?: AnyRow[] }[] | null)?.[0]?.DEPART),
      columns: [code('Code', 'CODE'), column('Dept', 'DEPTT'), column('Unit', 'UNIT')],
    },
    BEATVISIT: {
      title: 'Beat Visit',
      load: stored('BEATVISIT'),
      placeholder: '',
      search: ['BEATNM', 'PARTYNM', 'USERNM'],
      columns: [
        code('Sno', 'SNO'),
        column('Beat Name', 'BEATNM'),
        column('Party', 'PARTYNM'),
        column('User', 'USERNM'),
      ],
    },
  };
}
