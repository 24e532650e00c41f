import { Observable } from 'rxjs';
import { getFormatDt } from '../platform/dates';
import { Fields, filled, stamp } from '../platform/form';
import { today } from '../platform/today';
import { UserService } from '../session/user/user.service';

/** Whose expenses the analysis looks at, and of which days. A page that is opened by its address has the user's today. */
function analysed({ partyusr, vofdt, votdt, varUsr }: UserService) {
  return { usr: partyusr || varUsr, fdt: getFormatDt(vofdt || today()), tdt: getFormatDt(votdt || today()) };
}

/** A desktop's title has room for whose expenses these are. */
export function analysedTitle(user: UserService, about: string, short = about): string {
  const { usr, fdt, tdt } = analysed(user);
  return user.varplatform === 'core' ? `${about} : ${usr} from ${fdt} to ${tdt}` : short;
}

/** Asks a script about those expenses. */
export function askExpenses<T>(user: UserService, script: string, own: Fields): Observable<T> {
  const { usr, fdt, tdt } = analysed(user);
  const body = filled({ LLUSR: user.varUsr, COMPNM: user.varComp, visituser: usr, fdt, tdt });
  return user.p_service(script, body + stamp() + filled(own));
}
