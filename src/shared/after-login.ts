import { inject, Injectable } from '@angular/core';
import { GentblGroup, LoginRow } from '../session/rows';
import { Session } from '../session/session.service';
import { AppStorage } from '../session/storage';
import { UserService } from '../session/user/user.service';
import { PartyPosition } from './party-position';

/** What the start pages, the tasks and the dashboard, settle for the whole app once a user is known. */
@Injectable()
export class AfterLogin {
  private readonly user = inject(UserService);
  private readonly session = inject(Session);
  private readonly storage = inject(AppStorage);
  /** The dashboard shows where the device is; the tasks need no place. */
  private readonly position = inject(PartyPosition, { optional: true });

  /** False where the device is set to another time zone than the company's: then the user was logged out. */
  async settle(): Promise<boolean> {
    const [login] = (await this.storage.get<LoginRow[]>('logininfo')) ?? [];
    if (login) this.user.timezone = login.timezone ?? '';
    if (!this.user.validTimezone()) {
      await this.session.logout();
      return false;
    }
    this.user.getdates();
    void this.position?.getLocation();
    return true;
  }

  /** Takes the settings that were downloaded for work without a network. */
  async loadoffline(): Promise<void> {
    const groups = await this.storage.get<GentblGroup[]>('GENTBL');
    if (!groups) return;
    const rows = groups.flatMap(({ DATA }) => DATA ?? []);
    this.user.setgentbl_info(rows);
    await this.storage.set('GENTBL_ONLINE', rows);
  }
}
