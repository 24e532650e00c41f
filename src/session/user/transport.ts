import { HttpClient, HttpErrorResponse, HttpHeaderResponse, HttpResponse } from '@angular/common/http';
import { inject } from '@angular/core';
import { filter, map, Observable, Subject, tap, timeout } from 'rxjs';
import { pairs, stamp } from '../../platform/form';
import { settings } from '../../platform/settings';
import { AppStorage } from '../storage';
import { UserFeedback } from './feedback';

const formHeaders = { 'Content-Type': 'application/x-www-form-urlencoded' };

/** How long to wait for a response, in milliseconds: a minute, and one more second for each 5 kB sent. */
const patience = (size: number): number => 60_000 + size / 5;

/** Stores the server's time. `checkClock` compares it with the device's clock, also offline. */
function keepTime({ headers }: HttpHeaderResponse): void {
  const time = headers.get('Date');
  try {
    if (time) localStorage.setItem('SERVICE_TIME', time);
  } catch {
    // The storage may be full. The caller must get the response all the same.
  }
}

/** Sends form-encoded requests to the server, which returns JSON. Nothing is sent until the caller subscribes. */
export class UserTransport extends UserFeedback {
  readonly http = inject(HttpClient);
  readonly storage = inject(AppStorage);
  /** Emits when one of the server's own scripts refuses the connection data. */
  readonly expired = new Subject<void>();

  /** Posts a complete body to a complete address. Fails if the response isn't JSON. */
  servicecall<T>(body: string, address: string): Observable<T> {
    return this.postRaw(body, address).pipe(map(answer => JSON.parse(answer) as T));
  }

  /** Posts the common parameters and the caller's own to one of the server's scripts. */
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

  /** The timeout starts again with each part that arrives, so that a large list can take long over a weak network. */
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

  /**
   * The company's code during a login. It is only stored when the login succeeds, because another tab may be working
   * for the stored company.
   */
  entering = '';
  /** The code of the company that the user is logging in to, or else of the last one. */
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
