import type { PosBill } from '../../src/session/offline/entries';
import { Call, changes, Scripts } from '../call';

/** The text of a bill for the printer; undefined if the user has no such bill. */
function slip({ company, user }: Call, number: unknown): string | undefined {
  const bill = company.bills.find(({ BLNO, USR }) => BLNO === number && USR === user.USR) as PosBill | undefined;
  if (!bill) return undefined;
  const lines = bill.i_data?.map(({ name, qnty, rate, amta }) => `${name}  ${qnty} x ${rate}  ${amta}`) ?? [];
  return [
    `${company.info.NAME}`,
    `Bill ${number}  ${bill.dt}`,
    `${bill.party}`,
    ...lines,
    `Total ${bill.b_data?.[0].grand}`,
  ].join('\n');
}

function print(call: Call, printer: string): object {
  const [bill] = call.json<{ INDBL: string }[]>('dxindbl') ?? [];
  const text = slip(call, bill?.INDBL);
  if (!text) return { STATUS: 'error', MESSAGE: 'There is no such bill.' };
  call.send('printer', printer, text);
  return { STATUS: 'success', MESSAGE: 'Printed' };
}

/** The server's print scripts, and stand-ins for the print services in a shop. Their printouts go to the outbox. */
export const posPrintScripts: Scripts = {
  'kestrum_dorvik/print/wocisettings.php': () => ({ data_file: 'kestrum_dorvik/print/billdata.php' }),
  'kestrum_dorvik/print/billdata.php': call =>
    slip(call, call.text('dxindbl'))
      ? { kot_printers: ['COUNTER'] }
      : { STATUS: 'error', MESSAGE: 'There is no such bill.' },
  'pos/print.php': changes(call => print(call, call.text('printid'))),
  'pos/bill.php': changes(call => print(call, call.text('printto'))),
};
