import { HttpClient, HttpErrorResponse, HttpHeaderResponse, HttpResponse } from '@angular/common/http';
import { inject } from '@angular/core';
import { filter, map, Observable, Subject, tap, timeout } from 'rxjs';
import { pairs, stamp } from '../../platform/form';
import { settings } from '../../platform/settings';
import { AppStorage } from '../storage';
import { UserFeedback } from './feedback';

const formHeaders = { 'Content-Type': 'application/x-www-form-urlencoded' };

/** How long an answer may take, in milliseconds: a minute, and a second more for each 5 kB sent. */
const patience = (size: number): number => 60_000 + size / 5;

/** A device whose clock says less than this is wrong, also without a network. */
function keepTime({ headers }: HttpHeaderResponse): void {
  const time = headers.get('Date');
  try {
    if (time) localStorage.setItem('SERVICE_TIME', time);
  } catch {
    // A device without room still wants the answer.
  }
}

/** Every exchange with the service: a form-encoded POST that answers JSON. Nothing is sent until the caller listens. */
export class UserTransport extends UserFeedback {
  readonly http = inject(HttpClient);
  readonly storage = inject(AppStorage);
  /** One of the service's own scripts has refused the connection. */
  readonly expired = new Subject<void>();

  /** Posts a whole body to a whole address. A body that isn't JSON reaches the caller as a failure. */
  servicecall<T>(body: string, address: string): Observable<T> {
    return this.postRaw(body, address).pipe(map(answer => JSON.parse(answer) as T));
  }

  /** Posts the common parameters and a page's own pairs to one of the service's scripts. */
  p_service<T>(script: string, text = ''): Observable<T> {
    return this.servicecall<T>(this.getvarParam() + text, this.varUrl + script);
  }

  p_service1<T>(script: string, text = ''): Observable<T> {
    return this.p_service<T>(script, text + this.tz());
  }

  /** Posts a form with files. */
  postForm<T>(form: FormData, address: string): Observable<T> {
    const size = [...form.values()].reduce(
      (sum, value) => sum + (value instanceof File ? value.size : value.length),
      0,
    );
    return this.http.post<T>(address, form).pipe(timeout(patience(size)));
  }

  /** The time begins anew with each piece that arrives: a large list over a weak network takes as long as it takes. */
  protected postRaw(body: string, address: string): Observable<string> {
    const options = { headers: formHeaders, responseType: 'text', observe: 'events', reportProgress: true } as const;
    return this.http.post(address, body, options).pipe(
      timeout({ each: patience(body.length) }),
      tap(event => event instanceof HttpHeaderResponse && this.isOwn(address) && keepTime(event)),
      filter(event => event instanceof HttpResponse),
      map(({ body: answer }) => answer ?? ''),
      tap({
        error: (failure: HttpErrorResponse) => failure.status === 401 && this.isOwn(address) && this.expired.next(),
      }),
    );
  }

  private isOwn = (address: string): boolean => address.startsWith(this.main_varUrl);

  protected tz = (): string => pairs({ tz: this.timezone });

  /** The company into which a login leads, while it is under way: in another tab somebody may work for the stored one. */
  entering = '';
  /** The code of the company that was entered last. */
  tenant = (): string => this.entering || localStorage.getItem('S') || settings.tenant;

  setvarParam(): void {
    this.varParam =
      pairs({
        CNSTR: this.varCstr,
        USR: this.varCusr,
        IMGPATH: this.varimgpath,
        bgrp: this.varBgrp,
        tz: this.timezone,
        loggedinuser: this.varUsr,
        agent_dealer: this.agent_dealer,
        company: this.varCompany,
      }) +
      stamp() +
      pairs({ S: this.tenant(), app_type: this.app_type });
  }

  getvarParam(): string {
    if (this.db_typ !== 'P') return this.varParam;
    return this.varParam + pairs({ CONNPWD: this.connpwd, DBNM: this.dbnm, db_type: this.db_typ });
  }

  // Nothing calls these yet
  getvarUrl = (): string => this.varUrl;
  getvarParty = (): string => this.varParty;
  getvarPlatform = (): string => this.varplatform;
}
