import { Observable } from 'rxjs';
import { getFormatDt } from '../platform/dates';
import { Fields, filled, stamp } from '../platform/form';
import { today } from '../platform/today';
import { UserService } from '../session/user/user.service';

/** The user and period of the analysis. If a page was opened by its address, these are the current user and today. */
function analysed({ partyusr, vofdt, votdt, varUsr }: UserService) {
  return { usr: partyusr || varUsr, fdt: getFormatDt(vofdt || today()), tdt: getFormatDt(votdt || today()) };
}

/** The title of a page. On a desktop, it has room for the user and the period. */
export function analysedTitle(user: UserService, about: string, short = about): string {
  const { usr, fdt, tdt } = analysed(user);
  return user.varplatform === 'core' ? `${about} : ${usr} from ${fdt} to ${tdt}` : short;
}

/** Requests the expenses of the analysed user and period. */
export function askExpenses<T>(user: UserService, script: string, own: Fields): Observable<T> {
  const { usr, fdt, tdt } = analysed(user);
  const body = filled({ LLUSR: user.varUsr, COMPNM: user.varComp, visituser: usr, fdt, tdt });
  return user.p_service(script, body + stamp() + filled(own));
}
