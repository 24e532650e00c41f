import { map, Observable } from 'rxjs';
import { pairs, stamp } from '../../platform/form';
import { AnyRow, GentblGroup, GentblRow, ParameterListReply, SaveReply, VisitListsReply } from '../rows';
import { UserTransport } from './transport';

/** Several lists by name. If all of them are empty, the server may send null. */
const named = <Lists extends object>(answer: Observable<Lists | null>): Observable<Lists> =>
  answer.pipe(map(lists => lists ?? ({} as Lists)));

/** The company's settings table: the stored copy and the scripts that read one part of it. */
export class UserSettingsTable extends UserTransport {
  /** The rows of one type, in the server's order. There are none until the settings are loaded: every switch is off. */
  filter_gentbl(type: string): GentblRow[] {
    return this.gentbl_online_data.filter(row => row.TYPE === type);
  }

  callgentbl_online = (): Observable<GentblRow[]> => this.p_service('gentbl_online.php');
  callgentbl = (): Observable<GentblGroup[]> => this.p_service('gentbl_offline.php');

  selectdata_parameter(mod: string, type: string): Observable<ParameterListReply> {
    return this.p_service1('list_parameters.php', pairs({ mod, type }));
  }

  getgentbltype(type: string, other: string, user: string): Observable<AnyRow> {
    return this.p_service('checkin_type.php', pairs({ type, mod: 'execute', other, user }) + stamp());
  }

  getrangeinfo(type: string): Observable<GentblRow[]> {
    return this.p_service('single_gentbltype.php', pairs({ gen_type: type }));
  }

  gettelegram(type: string): Observable<Record<string, GentblRow[]>> {
    return named(this.p_service('telegram_gentbl.php', pairs({ type, LUSR: this.varUsr })));
  }

  get_Gentvlvstlist = (): Observable<VisitListsReply> => named(this.p_service('markVstList.php'));

  /** Adds one option to a list of the table. */
  createopt_gen = (text: string): Observable<SaveReply> => this.p_service('cre_gentype.php', text);
}
