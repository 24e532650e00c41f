import { inject, Injectable } from '@angular/core';
import { firstValueFrom, Observable, timeout } from 'rxjs';
import { AnyRow, CompanyRow, StatusReply } from '../session/rows';
import { UserService } from '../session/user/user.service';
import { Masters } from './masters';
import type { PrinterRow } from '../session/rows/pos';

/** Wraps the response, which may be empty. Returns undefined if the request fails or takes longer than ten seconds. */
const reply = <T>(request: Observable<T>): Promise<{ answer: T } | undefined> =>
  firstValueFrom(request.pipe(timeout(10_000))).then(
    answer => ({ answer }),
    () => undefined,
  );

/** The last words of error messages. They tell the cashier that the bill needn't be saved again. */
const noNetwork = 'The bill is saved. Check the network.';
const noPrinter = 'The bill is saved. Check the printer.';

const json = (value: unknown): string => encodeURIComponent(JSON.stringify(value ?? null));

/** Prints saved bills by their number: through the shop's print service, or with the server's print scripts. */
@Injectable()
export class Printing {
  private readonly user = inject(UserService);
  private readonly masters = inject(Masters);

  /** Resolves when the bill is printed, or can't be printed. */
  async printreport(indbl: string, home_del: string, packing: boolean): Promise<void> {
    const { print_with_oci, thermal_print } = this.user;
    const viaService = print_with_oci === 'Y';
    // Other settings stand for a printer that is paired with the device, which the app can't print on.
    if (thermal_print !== 'Y' || !['Y', 'N'].includes(print_with_oci)) return;
    await this.askPath();
    if (this.user.printto === 'NOT DEFINED') return void this.user.showAlert('', 'Printer not defined');
    const unnamed = ['DINE IN', 'RESTAURANT'].includes(home_del);
    if (viaService) await this.prnt_report(indbl, unnamed ? (packing ? 'INVOICE' : 'POS') : home_del);
    else await this.p_wociprinting(indbl, unnamed ? 'POS' : home_del);
  }

  /** Asks for the address of the shop's print service, once on each device. */
  private async askPath(): Promise<void> {
    if (localStorage.getItem('a_ERP_PRINT_IP')) return;
    const alert = await this.user.alertCtrl.create({
      header: 'Enter path for printing',
      backdropDismiss: false,
      inputs: [{ name: 'path', type: 'text' }],
      buttons: [
        {
          text: 'Ok',
          handler: ({ path }: { path: string }) => {
            if (!path.trim()) return false;
            localStorage.setItem('a_ERP_PRINT_IP', path.trim());
            return true;
          },
        },
      ],
    });
    await alert.present();
    await alert.onDidDismiss();
  }

  private async prnt_report(indbl: string, billtyp: string): Promise<void> {
    const list = JSON.stringify([{ INDBL: indbl }]);
    const printed = await reply(this.user.k_viewdet(list, 'Print', 'N', '', billtyp));
    if (!printed) this.user.showtoast('Error occurred in printing service');
    else if (printed.answer?.STATUS && printed.answer.MESSAGE) this.user.showtoast(printed.answer.MESSAGE);
  }

  private async p_wociprinting(indbl: string, billtyp: string): Promise<void> {
    const { user } = this;
    const bill = { dxindbl: indbl, billtyp, modified: 'N', onlykot: '' };
    const settings = await reply(user.p_settings(billtyp));
    if (!settings) return user.showtoast(`Something went wrong while getting printing settings. ${noNetwork}`);
    const layout = json(settings.answer);
    const data = await reply(user.p_wocigetdata(settings.answer?.data_file ?? '', layout, bill));
    if (!data) return user.showtoast(`Something went wrong while getting printing data. ${noNetwork}`);
    if (data.answer?.STATUS) return user.showtoast(data.answer.MESSAGE ?? '');
    const printers = this.printersOf(data.answer);
    if (!printers.length) return;
    const [company] = (await user.storage.get<CompanyRow[]>('companyinfo')) ?? [];
    const list = { ...bill, dxindbl: JSON.stringify([{ INDBL: indbl }]) };
    const jobs = printers.map(({ UNIT, NAME }, place) => {
      const printer = { address: UNIT ?? '', name: NAME ?? '' };
      return reply(user.p_wociposrest(json(company), layout, printer, json(data.answer), list, place ? 'Y' : 'N'));
    });
    this.tell(await Promise.all(jobs));
  }

  /** The company's printers that must print the bill, in the order in which the response names them. */
  private printersOf(data?: AnyRow): PrinterRow[] {
    const names = (data?.['kot_printers'] ?? []) as string[];
    const isNamed = (name: string) => (row: PrinterRow) => row.NAME?.toLowerCase() === name.toLowerCase();
    return names.flatMap(name => this.masters.printerlist.filter(isNamed(name)));
  }

  /** Shows one message for all print jobs, so that a printer's success doesn't hide the failure of another one. */
  private tell(jobs: ({ answer: StatusReply } | undefined)[]): void {
    const failed = jobs.some(job => job?.answer?.STATUS?.toLowerCase() === 'error');
    if (jobs.includes(undefined)) this.user.showtoast(`Something went wrong while printing. ${noPrinter}`);
    else this.user.showtoast(failed ? 'Error while Printing.' : 'Printed Successfully.');
  }
}
