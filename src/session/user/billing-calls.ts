import { map, Observable } from 'rxjs';
import { businessDate } from '../../platform/dates';
import { pairs } from '../../platform/form';
import { postForm } from '../../platform/windows';
import { AnyRow, ItemRow, SaveReply, StatusReply } from '../rows';
import { UserTaskCalls } from './task-calls';

type SaveRows = (StatusReply & { INDBL?: string; ERRORMSG?: string })[];
type PrintMode = 'Kotinvoice' | 'Kot' | 'Print' | '';

/** Requests for the point of sale and printing. Arguments marked as encoded are JSON that the caller URL-encoded. */
export class UserBillingCalls extends UserTaskCalls {
  k_item(srchcon: string, code: string, lg: string): Observable<ItemRow[] | StatusReply> {
    const search = { usertype: '', srchcon, usr: this.varUsr, pwd: '', code, lg, substorechk: this.substorechk };
    const answer = this.p_service1<ItemRow[] | StatusReply | null>('P_item_list.php', pairs(search));
    // The server may send null for a company without products.
    return answer.pipe(map(items => items ?? []));
  }

  k_departpos<T = AnyRow[]>(pick: string, kotyn: string): Observable<T> {
    const own = { dt: businessDate(), LIVE_SYNC: this.live_sync, mode: 'ONLINE', MODE: 'ONLINE' };
    return this.p_service1('P_departlist_pos_app.php', pairs({ ...own, ...this.departments(pick, kotyn) }));
  }

  k_departpossubstr<T = AnyRow[]>(pick: string, kotyn: string): Observable<T> {
    const own = { substorechk: this.substorechk, mode: 'ONLINE', ...this.departments(pick, kotyn) };
    return this.p_service1('departlist_pos_substr.php', pairs(own));
  }

  private departments = (pick: string, kotyn: string): AnyRow => ({
    company: this.varCompany,
    pick,
    kotyn,
    usr: this.varUsr,
    pwd: '',
  });

  k_posmaster = <T = AnyRow>(): Observable<T> => this.p_service1('P_pos_master.php');
  k_pos_param = <T = AnyRow>(): Observable<T> =>
    this.p_service1('P_pos_params.php', pairs({ cashcardyn: this.cashcardyn, lusr: this.varUsr }));
  k_stk_upd = (code: string): Observable<{ PHYSICAL_STOCK?: Pick<ItemRow, 'CURSTK' | 'CURSL'>[] }> =>
    this.p_service1('getphysicalstock.php', pairs({ CODE: code }));
  lotView = <T = { DATA?: AnyRow[]; MAXSNO?: AnyRow[] }>(): Observable<T> => this.p_service1('P_viewLot.php');
  lotViewparam = (text: string): Observable<StatusReply & { DATA?: AnyRow[] }> =>
    this.p_service('viewLot.php', this.tz() + text);

  /** `data` is encoded. */
  k_pos(pymt: string, kind: string, data: string, chk3: string, listlen: number, sno: string): Observable<SaveRows> {
    const bill = { cashcardyn: this.cashcardyn, pymt, dx_type: kind, newstock: this.newstock, listlen, sno, chk3 };
    return this.p_service1('P_pos_v2app.php', `${pairs({ ...bill, MODE: 'ONLINE' })}&data=${data}`);
  }

  k_pos_offline(text: string): Observable<SaveReply & { response?: AnyRow[]; query_msg?: string }> {
    const own = { cashcardyn: this.cashcardyn, newstock: this.newstock, MODE: 'ONLINE' };
    return this.p_service1('pos_offline_retail.php', text + pairs(own));
  }

  p_update_raterem = (text: string): Observable<StatusReply> => this.p_service('updaterate_rem.php', this.tz() + text);
  saveLot = (lot: AnyRow, type: string, key: string): Observable<StatusReply> =>
    this.p_service1('saveLot.php', pairs({ data: JSON.stringify(lot), type }) + key);

  /** Sends bills to the shop's print service. Without a `mode`, the server lays them out instead. */
  k_viewdet(dxindbl: string, mode: PrintMode, modified: string, onlykot: string, billtyp: string) {
    const printer = localStorage.getItem('a_ERP_PRINT_IP');
    const service = {
      Kotinvoice: this.print_service,
      Kot: this.print_kot_offcopy,
      Print: this.print_pos_service,
      '': '',
    }[mode];
    return this.servicecall<StatusReply>(
      this.getvarParam() +
        pairs({
          kot_after_bill: this.kot_after_bill,
          calledfrom: 'ONLINE',
          yr: this.yr,
          lgusr: this.varUsr,
          billtyp,
          compnm: this.varCompany,
          onoff: 'ONLINE',
          print_rest_off_copy: this.print_rest_off_copy,
          onlykot,
          modified,
          dxindbl,
          printto: this.printto,
        }) +
        this.tz(),
      mode ? `${printer}/${service}` : this.varUrl + 'viewinvdet_v3.php',
    );
  }

  p_settings = (billtyp: string): Observable<AnyRow & { data_file?: string }> =>
    this.p_service1('kestrum_dorvik/print/wocisettings.php', pairs({ billtyp, compnm: this.varCompany }));

  /** `settings` is encoded. */
  p_wocigetdata(script: string, settings: string, bill: PrintedBill): Observable<AnyRow & StatusReply> {
    return this.p_service(script, `&settings=${settings}${this.printPairs(bill)}`);
  }

  /** `layout`, `settings` and `data` are encoded. */
  p_wociposrest(
    layout: string,
    settings: string,
    printer: { address: string; name: string },
    data: string,
    bill: PrintedBill,
    sameindbl: string,
  ): Observable<StatusReply> {
    const body = `&foxp=${layout}&settings=${settings}${this.printPairs(bill)}&getdata=${data}`;
    return this.servicecall(
      this.getvarParam() + body + pairs({ printid: printer.name, sameindbl }),
      printer.address + this.print_service,
    );
  }

  private printPairs(bill: PrintedBill): string {
    return (
      pairs({
        calledfrom: 'ONLINE',
        yr: this.yr,
        lgusr: this.varUsr,
        billtyp: bill.billtyp,
        compnm: this.varCompany,
        onoff: 'ONLINE',
        print_rest_off_copy: this.print_rest_off_copy,
        onlykot: bill.onlykot,
        modified: bill.modified,
        dxindbl: bill.dxindbl,
        printto: this.printto,
        print_hsn: this.print_hsn,
        kot_grp_ctg: this.kot_grp_ctg,
      }) + this.tz()
    );
  }

  // Nothing calls these yet
  billTopName = (dxindbl: string): Observable<SaveReply & AnyRow> =>
    this.p_service1('P_posBillName.php', pairs({ dxindbl, substorechk: this.substorechk }));

  /** `data` is encoded. */
  k_kot(data: string, listlen: number, sno: string): Observable<SaveRows | StatusReply> {
    const own = pairs({ KOT_AFTER_BILL: this.kot_after_bill, listlen, sno, MODE: 'ONLINE' });
    return this.p_service1('kotsav_v3.php', `${own}&data=${data}`);
  }

  k_onoff(INDBL: string, ONSAVEOF: string, BILLINDBL: string, PICK: string, CODE: string, GRPCTGTYPE: string) {
    const bill = { INDBL, ONSAVEOF, BILLINDBL, PICK, CODE, GRPCTGTYPE };
    return this.p_service1<SaveReply & StatusReply>('OnlineToOffline.php', pairs({ ...bill, ...this.syncPairs() }));
  }

  p_syncretail(text: string): Observable<StatusReply> {
    const own = { mode: 'ONLINE', OFFLINEYN: '', company: this.varCompany, yr: this.yr, ...this.syncPairs() };
    return this.p_service('sync_retail_guestorder1.php', pairs(own) + this.tz() + text);
  }

  private syncPairs = (): AnyRow => ({ SYNCSTR: this.syncstr, SYNCUSR: this.syncusr, LOGINUSER: this.varUsr });

  k_kot_log = (dt: string, indbl: string): Observable<unknown> =>
    this.p_service1('kot_log.php', pairs({ dt, indbl, usr: this.varUsr }));

  save_sliphospital = (text: string): Observable<unknown> => this.p_service('ipdslip.php', this.tz() + text);

  /** Opens an invoice as PDF. The report expects the invoice's own fields first, then the user's, then the tax data. */
  retasaleInvPdf(
    invoice: AnyRow,
    taxes: { taxdata: unknown; charge: unknown; logostyl: unknown; mode: unknown },
  ): void {
    postForm('ONLINETCPDF/reports/retailInvPdf.php', {
      ...invoice,
      company: this.varCompany,
      yr: this.yr,
      usr: this.varUsr,
      cnusr: this.varCusr,
      cnstr: this.varCstr,
      totallenc: '',
      totallenu: '',
      tz: this.timezone,
      ...taxes,
    });
  }
}

export interface PrintedBill {
  dxindbl: string;
  billtyp: string;
  modified: string;
  onlykot: string;
}
