import { HttpInterceptorFn, HttpResponse } from '@angular/common/http';
import { delay, of } from 'rxjs';
import { Call } from '../server/call';
import { freshData } from '../server/data';
import type { Company } from '../server/tables';
import { scripts } from '../server/scripts';

/** Lets component tests use the server's own scripts, as a user of the demo company of an edition. */
export function localServer(edition: string, name: string) {
  const data = freshData();
  const company = data.companies.find(held => held.edition === edition) as Company;
  const user = company.users.find(({ USR }) => USR === name) ?? company.users[0];
  /** The scripts that were requested, in order. */
  const asked: string[] = [];
  const interceptor: HttpInterceptorFn = ({ url, body }) => {
    const script = url.replace(/^.*\/tesmar\/api\/(p_dorvik\/p_)?/, '');
    asked.push(script);
    const answer = scripts[script](new Call(data, company, user, String(body))) ?? null;
    return of(new HttpResponse({ body: JSON.stringify(answer) })).pipe(delay(0));
  };
  return { data, company, asked, interceptor };
}
