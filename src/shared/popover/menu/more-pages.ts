import { settings } from '../../../platform/settings';
import { UserService } from '../../../session/user/user.service';

interface MorePage {
  title: string;
  route: string;
  shown(user: UserService): boolean;
  /** Sets the shared fields that the page reads when it opens. If it returns false, the page stays closed. */
  prepare?(user: UserService): boolean;
}

const isAdmin = ({ agent_dealer }: UserService): boolean => agent_dealer === 'ADMIN';
const hasChecklists = ({ compliance_yn }: UserService): boolean => compliance_yn === 'Y';
const sells = ({ sale_order }: UserService): boolean => sale_order === 'Y';
/** Without a network, beats come from Sync Data, which downloads them only for users who sell. */
const hasBeats = (user: UserService): boolean =>
  ['DORVIK', 'SUPERVISOR', 'MARKETING'].includes(user.app_type) && (user.live_offline !== 'OFFLINE' || sells(user));

/** The kind of bill for each value of the company's `app_form`. */
const billingForms: Record<string, Partial<UserService>> = {
  PKG: { TYPE: 'PKG' },
  KOT: { TYPE: '', k_calledfrom: 'RESTAURANTS' },
  POS: { TYPE: '', k_calledfrom: '' },
  RETAILPOS: { TYPE: '', k_calledfrom: 'RETAILPOS' },
};

function prepareBilling(user: UserService): boolean {
  const form = billingForms[user.app_form];
  Object.assign(user, { sale_purchase: 'SALE' }, form);
  if (!form) user.showtoast('Form not defined.');
  return !!form;
}

/** The pages that no other control opens, in the menu's order. */
const pages: MorePage[] = [
  { title: 'User Accounts', route: 'addusr', shown: ({ defusr }) => defusr === 'Y' },
  { title: 'Mark Station', route: 'partymarking', shown: isAdmin },
  { title: 'Mark Users for Telegram', route: 'telegrammark', shown: isAdmin },
  { title: 'Upload Images for Product or Category', route: 'upldimg', shown: isAdmin },
  { title: 'Define Products', route: 'productmaster', shown: isAdmin },
  { title: 'Tasks Done', route: 'compliancedone', shown: hasChecklists },
  { title: 'Compliance Checklist', route: 'compliance', shown: user => hasChecklists(user) && isAdmin(user) },
  { title: 'Beat Plan', route: 'beatplan', shown: hasBeats },
  { title: 'Beat Visit', route: 'beatvisit', shown: hasBeats },
  { title: 'View Project Status', route: 'viewprojectstatus', shown: ({ app_type }) => app_type === 'PROJECT' },
  { title: 'View Orders', route: 'viewsaleord', shown: sells },
  { title: 'Requisition', route: 'preorders', shown: sells },
  { title: 'View Requisitions', route: 'vieworders', shown: sells },
  {
    title: 'Sale/View Order',
    route: 'kot',
    shown: user => sells(user) && user.app_form !== 'RETAILPOS',
    prepare: prepareBilling,
  },
  // This page needs a real map: a sketch knows no addresses.
  { title: 'Directions', route: 'direction-geo', shown: () => settings.map_key !== '' },
];

export const morePages = (user: UserService): MorePage[] => pages.filter(({ shown }) => shown(user));
