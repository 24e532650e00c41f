import { Observable } from 'rxjs';
import { pairs, stamp } from '../../platform/form';
import {
  AnyRow,
  CompanyRow,
  DealerUserRow,
  ErrocrRow,
  GentblRow,
  SaveReply,
  StatusReply,
  UserListRow,
  VersionReply,
  VisitRow,
} from '../rows';
import { HelpVideoRow, TelegramGroup } from '../rows/dashboard';
import { UserPartyCalls } from './party-calls';

/** Requests for tasks, complaints, projects, administration and orders. `text` holds parameters made by `pairs`. */
export class UserTaskCalls extends UserPartyCalls {
  // Tasks
  close_lead = (text: string): Observable<StatusReply> => this.p_service('close_checkin.php', text);
  open_checkin = (text: string): Observable<StatusReply> =>
    this.p_service('opencheckin.php', this.companyPair() + text);
  url_close_lead = (text: string): Observable<StatusReply> => this.p_service('urlClose_task.php', text);
  update_allocate = (text: string): Observable<StatusReply> => this.p_service('upd_allocate.php', text);
  savetargetdt = (text: string): Observable<SaveReply> => this.p_service('savetargetdate.php', text);
  taskDetUrl_s = (text: string): Observable<StatusReply & { DATA?: VisitRow[] }> =>
    this.p_service('getTaskDet_url.php', text);

  private companyPair = (): string => pairs({ company: this.varCompany });

  // Chat
  sendchat = (text: string): Observable<SaveReply> => this.p_service('chatsave.php', text);
  sendchat_url = (text: string): Observable<SaveReply> => this.p_service('urlChatSave.php', text);
  getchat = <T>(text: string): Observable<T> => this.p_service('chatdet.php', text);
  getchat_s = <T>(text: string): Observable<T> => this.p_service('urlChatDet.php', text);

  // Complaints and projects
  get_gentfield = <T = GentblRow[]>(text: string): Observable<T> => this.p_service('compdet_gentbl.php', text);
  get_comdetail = (): Observable<AnyRow> => this.p_service('comdetail_list.php');
  verifclose = (text: string): Observable<SaveReply> => this.p_service('savecomplaintbills.php', text + this.byWhom());
  getprostatus = (text: string): Observable<(AnyRow & { DATA?: VisitRow[] })[]> =>
    this.p_service('projectstatus.php', text);
  getpro_detail = (text: string): Observable<{ data?: AnyRow[] }> => this.p_service('projectdetail.php', text);

  protected byWhom = (): string => pairs({ compnm: this.varComp, lgusr: this.varUsr });

  // Visit console and administration
  visitData(
    fdt: string,
    tdt: string,
    visituser: string,
    pkgmode: string,
    calltypefltr: string,
    followupfltr: string,
  ): Observable<{ VISITS?: VisitRow[] }> {
    const scope = { subadmin: this.SUBADMINYN, subusers: this.SUBUSERS };
    return this.p_service(
      'vstconsole.php',
      pairs({ ...scope, visituser, pkgmode, fdt, tdt, calltypefltr, followupfltr }),
    );
  }

  subadmin = <T = StatusReply & { DATA?: UserListRow[] }>(text: string): Observable<T> =>
    this.p_service('subadmin.php', text);
  removeuser = (text: string): Observable<SaveReply> => this.p_service('removeusermap.php', text);
  helpvideo = (text: string): Observable<SaveReply> => this.p_service('addhelpvideo.php', text);
  apptypes = (): Observable<{ APP_TYPE: string }[]> => this.p_service('apptypes.php');
  viewvideo = (): Observable<HelpVideoRow[]> => this.p_service('viewvideo.php');
  marktelegram = (text: string): Observable<StatusReply & { DATA?: TelegramGroup[] }> =>
    this.p_service('telegram_admin.php', this.companyPair() + text);
  save_telegram_notify = (text: string): Observable<StatusReply> =>
    this.p_service('telegram_adminsave.php', this.companyPair() + text);
  changepwd = (text: string): Observable<StatusReply> =>
    this.servicecall(this.getvarParam() + text, this.main_varUrl + 'resetpassword.php');

  /** Also called before a login, so it sends nothing of the user but the company's code. */
  getappversion(script: 'appver.php' | 'appverapk.php', text: string): Observable<VersionReply> {
    return this.servicecall(pairs({ S: this.tenant() }) + text + stamp(), this.main_varUrl + script);
  }

  getapps_opt = <T>(): Observable<T> =>
    this.p_service('companies_apptype.php', pairs({ type: 'OPT', LUSR: this.varUsr }));

  // Login sequence
  compinfo = (): Observable<(CompanyRow & ErrocrRow)[]> => this.p_service('compinfo.php', stamp());
  usrdet(user: string, password: string, length: number): Observable<(DealerUserRow & ErrocrRow)[]> {
    const own = pairs({ ENCR: password, LGUSR: user, ToTaLlEN: length });
    return this.servicecall(own + this.getvarParam(), this.varUrl + 'lgusrdet.php');
  }
  minbilldt = (party: string): Observable<{ ORDER_MINDT?: string }[]> =>
    this.p_service('order_mindt.php', pairs({ party }));

  // Sale orders and products
  products_codewise(text: string, code: string): Observable<AnyRow[]> {
    const { barcodefldnm } = this.varPartyArr;
    const search = { SRCHCON: text, barcodefldnm, code, substorechk: this.substorechk };
    return this.p_service('wd_products.php', pairs(search) + stamp());
  }
  xls_products = (rows: AnyRow[]): Observable<{ DATA?: AnyRow[]; ERR_DATA?: AnyRow[] }> =>
    this.p_service('xls-products.php', pairs({ DATA: JSON.stringify(rows) }) + stamp());
  departcode = (pick: string): Observable<(AnyRow & ErrocrRow)[]> =>
    this.p_service('depart.php', pairs({ pick, substorechk: this.substorechk, agent: this.varAdd1 }) + stamp());
  /** `data` is the order as JSON, which the caller has URL-encoded. */
  save_saleorderfre = (data: string, key: string): Observable<(ErrocrRow & { ordno?: string })[]> =>
    this.p_service('wd_slord.php', `&data=${data}` + stamp() + key);
  mail = (data: string, company: string, ordno: string): Observable<string> =>
    this.postRaw(`${this.getvarParam()}&data=${data}${pairs({ company, ordno })}`, this.varUrl + 'slord_mail.php');

  // Nothing calls these yet
  billclose_val(complaint_no: string, bill_type: string): Observable<SaveReply & { info?: AnyRow[] }> {
    return this.p_service('billclose_info.php', this.byWhom() + pairs({ complaint_no, bill_type }));
  }

  xproducts(ALTCODE: string, CODE: string, CCODE: string): Observable<AnyRow[]> {
    const { barcodefldnm } = this.varPartyArr;
    return this.p_service('x-products.php', pairs({ ALTCODE, barcodefldnm, CODE, CCODE }) + stamp());
  }
}
