import { numeric } from '../../src/platform/money';
import type { RequisitionItemRow, RequisitionLine, RequisitionSaveRequest } from '../../src/session/rows/orders';
import type { ItemRow } from '../../src/session/rows';
import { Call, changes, Scripts, word } from '../call';
import { ownParty, presentName } from '../party-table';
import { isInRange, isShownTo } from './order-lists';
import { departments, isOffered, orderedLines } from './order-parts';
import type { OrderedLine, Requisition } from '../tables';

const refused = (MESSAGE: string) => ({ STATUS: 'error', MESSAGE });

const categories = ({ company }: Call, department: string): string[] => [
  ...new Set(company.items.filter(({ GRP }) => GRP === department).map(({ CTG }) => CTG ?? '')),
];

const itemRow = ({ NAME, CODE, ALTCODE, RATE, UNIT, CTG }: ItemRow): RequisitionItemRow => ({
  NAME,
  ICODE: CODE,
  ALTCODE,
  RATE,
  UNITS: UNIT,
  REMARK: CTG,
});

const itemsOf = ({ company }: Call, department: string, category: string): RequisitionItemRow[] =>
  company.items
    .filter(({ GRP, CTG, CODE }) => GRP === department && CTG === category && isOffered({ CODE }))
    .map(itemRow);

const shown = (call: Call): Requisition[] =>
  call.company.requisitions.filter(({ ENTUSER }) => isShownTo(call, ENTUSER));

const line = ({ icode, name, unit, rate, qnty, remark }: RequisitionLine): Omit<OrderedLine, 'AMT'> => ({
  ICODE: String(icode ?? ''),
  NAME: String(name ?? ''),
  ALTCODE: '',
  UNIT: String(unit ?? ''),
  RATE: numeric(rate),
  QNTY: numeric(qnty),
  REMARK: String(remark ?? ''),
});

function save(call: Call) {
  const [request] = call.json<Partial<RequisitionSaveRequest>[] | null>('data') ?? [];
  const lines = orderedLines(request?.i_data, line);
  if (!request || !lines) return refused('Each line needs an item and a quantity.');
  const known = request.billstatus === 'OLD' ? shown(call).find(({ REQBL }) => REQBL === request.indbl) : undefined;
  if (request.billstatus === 'OLD' && !known) return refused(`There is no requisition ${request.indbl}.`);
  const party = presentName(call, word(request.party));
  const isOwn = party === known?.PARTY || ownParty(call, party);
  if (!isOwn) return refused('This party is not yours to order for.');
  const written = {
    DEPARTMENT: String(request.deptcode ?? ''),
    PARTY: party,
    DT: String(request.dt ?? ''),
    // The form doesn't load the remark of an existing requisition, so an empty one mustn't overwrite it.
    REMARK: String(request.remark || (known?.REMARK ?? '')),
    lines,
  };
  // A new requisition gets a new number, even if the request still has that of one that was viewed before.
  const make = (): Requisition => ({ REQBL: call.next('REQUISITION'), ENTUSER: call.user.USR, ...written });
  const { REQBL } = known ?? call.once(call.company.requisitions, 'REQBL', make, written);
  if (known) call.write(known, `REQUISITION ${REQBL}`, written);
  return { STATUS: 'success', MESSAGE: `Requisition ${REQBL} saved successfully` };
}

function detail(call: Call) {
  const found = shown(call).find(({ REQBL }) => REQBL === call.text('dxindbl'));
  if (!found) return refused('This requisition is not there any more.');
  const { DT, REQBL, PARTY, lines } = found;
  const REQC_LIST = lines.map(({ NAME, ICODE, RATE, UNIT, QNTY, AMT, REMARK }) => ({
    INAME: NAME,
    ICODE,
    RATE,
    UNITS: UNIT,
    QNTY,
    AMT,
    REMARK,
  }));
  return { STATUS: 'success', REQ_LIST: [{ DT, REQBL, NAME: PARTY }], REQC_LIST };
}

export const requisitionScripts: Scripts = {
  'P_reqdepart.php': call => ({ STATUS: 'success', DEPART: departments(call) }),

  'P_reqcat.php': call => {
    const department = call.text('code');
    const DATA =
      call.text('type') === 'ITEM'
        ? itemsOf(call, department, call.text('indbl'))
        : categories(call, department).map(REMARK => ({ REMARK, INDBL: REMARK }));
    return { STATUS: 'success', DATA };
  },

  'P_reqallctg.php': call => {
    const department = call.text('code');
    const group = (REMARK: string) => ({ REMARK, DETAIL: itemsOf(call, department, REMARK) });
    return { STATUS: 'success', DATA: categories(call, department).map(group) };
  },

  'P_viewreq.php': call => {
    if (call.text('type') === 'DET') return detail(call);
    const own = shown(call).filter(({ DEPARTMENT }) => DEPARTMENT === call.text('deptcode'));
    return { STATUS: 'success', BILLS: own.reverse().map(({ REQBL, DT }) => ({ REQBL, REQDT: DT })) };
  },

  'P_reqsave.php': changes(save),

  'P_vieworders.php': call => ({
    STATUS: 'success',
    DATA: shown(call)
      .filter(({ DT }) => isInRange(call, DT))
      .map(({ PARTY, REQBL, ENTUSER, DT, REMARK, lines }) => ({
        PARTY,
        REQBL,
        ENTUSER,
        ENTDT: DT,
        REMARK,
        DETAIL: lines.map(({ NAME, ICODE, RATE, QNTY, AMT }) => ({ INAME: NAME, ICODE, RATE, REQ_QTY: QNTY, AMT })),
      })),
  }),
};
