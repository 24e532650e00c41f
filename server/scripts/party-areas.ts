import { changes, Call, Scripts } from '../call';

interface MarkedArea {
  STATE?: string;
  MARKSTATEYN?: string;
}

const refused = (message: string) => ({ status: 'ERROR', message });

const isAdmin = ({ user }: Call): boolean => user.agent_dealer === 'ADMIN';
const areasOf = ({ company }: Call) => (company.areas ??= {});
const seesAll = ({ company, findUser }: Call, agent: string): boolean =>
  ({ ...company.login, ...findUser(agent)?.login })['viewallparty'] === 'Y';

/** Allocates a state or station to a user. It must be in the company's list of stations and states. */
function mark(call: Call): object {
  const [agent, area] = [call.text('agent'), call.text('state').trim()];
  if (!isAdmin(call)) return refused('Only an administrator can allocate stations.');
  if (!call.findUser(agent)) return refused(`There is no user ${agent}.`);
  const column = call.text('type') === 'state' ? 'STATE' : 'STATION';
  const place = call.company.stations.find(row => row[column].toUpperCase() === area.toUpperCase());
  if (!place || !area) return refused(`${area} is not in the list of stations and states.`);
  const areas = areasOf(call);
  const own = areas[agent] ?? [];
  const name = `AREA ${agent} ${place[column]}`;
  // A repeated save doesn't add the place again, since a colleague may have removed it in the meantime.
  const isMarked = call.noted(name) === name;
  if (call.isTaken(name, own.includes(place[column]))) return refused(`${agent} has ${place[column]} already.`);
  if (!isMarked) areas[agent] = [...own, place[column]];
  return { status: 'SUCCESS', message: 'Saved Successfully' };
}

function unmark(call: Call): object {
  if (!isAdmin(call)) return refused('Only an administrator can allocate stations.');
  const areas = areasOf(call);
  const dropped = (call.json<MarkedArea[] | null>('states') ?? []).filter(({ MARKSTATEYN }) => MARKSTATEYN === 'N');
  const own = areas[call.text('agent')];
  // No list is created here: a user with an empty list sees few parties, but one without a list sees all.
  if (own) areas[call.text('agent')] = own.filter(area => !dropped.some(({ STATE }) => STATE === area));
  return { status: 'SUCCESS', message: 'Updated Successfully' };
}

/** Scripts that allocate stations and states to users. */
export const partyAreaScripts: Scripts = {
  'viewagents.php': ({ company }) => ({
    STATUS: 'success',
    DATA: company.users
      .filter(({ ACTIVEYN }) => ACTIVEYN === 'Y')
      .map(({ USR }, i) => ({ USR, PRODCONS: `U${i + 1}` })),
  }),
  'party_gentbl.php': call => ({
    USR_STATES: Object.entries(areasOf(call))
      .filter(([agent, areas]) => areas.length || !seesAll(call, agent))
      .map(([AGENT, areas]) => ({ AGENT, STATE: areas.join(',') })),
  }),
  'usermarking.php': changes(mark),
  'removestate.php': changes(unmark),
  'userRightsReport.php': call => ({
    STATUS: 'success',
    DATA: Object.entries(areasOf(call)).flatMap(([USER, areas]) => areas.map(AREA => ({ USER, AREA }))),
  }),
};
