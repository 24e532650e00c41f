import { DestroyRef, inject, Injectable } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { getFormatDt } from '../../platform/dates';
import { inTurn } from '../../session/queues';
import { AppStorage } from '../../session/storage';
import { UserService } from '../../session/user/user.service';

const key = 'PHOTO_TRIPS';

interface Trip {
  /** Whose form it is: a user may have the same name in several companies. */
  owner: string;
  /** The route that is left, and led back to. */
  page: string;
  form: object;
  /** When the form was left. */
  at: number;
  picture?: string;
  /** Another tab has taken it for one that was lost. */
  isFound?: boolean;
  /** It still stands in its page, unless the phone has closed the app. */
  isOpen?: boolean;
}

const isToday = ({ at }: Trip): boolean => getFormatDt(at) === getFormatDt(Date.now());

/**
 * A form's way to the capture page and back. The capture page takes the form's place, and a phone may even close the app
 * behind its camera, so the whole form waits in the storage. Each tab knows its own by the moment when it left.
 */
@Injectable({ providedIn: 'root' })
export class PhotoTrip {
  private readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);
  private readonly nav = inject(NavController);
  /** The trip that began since this start of the app. */
  private begun = 0;

  /**
   * Keeps the form and opens the capture page. `action` "ATTENDANCE" marks a picture of the working day. A page that
   * reads `back` whenever it is entered stays open, and with it the filled form from which it was opened.
   */
  async leave(page: string, form: object, action = '', stays = false): Promise<void> {
    this.user.c_action = action;
    this.user.camera_called_from = 'CHECKIN';
    const { begun } = this;
    const at = (this.begun = Date.now());
    const trip: Trip = { owner: this.storage.owner, page, form, at };
    await this.change(trips => [...trips.filter(held => held.at !== begun && isToday(held)), trip]);
    sessionStorage.setItem(key, String(at));
    const inApp = (await this.storage.get('platform_type')) === 'app';
    const camera = inApp ? '/android-home' : '/home';
    await (stays ? this.nav.navigateForward(camera) : this.nav.navigateBack(camera));
  }

  /**
   * A phone closes the app behind a map, a call or the camera of a page above, too: while nobody sees it, what `left`
   * answers waits as well. At a desk, where several tabs are open, each keeps its own. Called while the page is made.
   */
  keepHidden(left: () => Pick<Trip, 'page' | 'form'> | undefined): void {
    let at = 0;
    const turn = (isHidden = document.hidden): void => {
      const [before, hidden] = [at, isHidden && this.user.varplatform !== 'core' ? left() : undefined];
      if (!before && !hidden) return;
      at = hidden ? Date.now() : 0;
      const kept = hidden ? [{ owner: this.storage.owner, ...hidden, at, isOpen: true }] : [];
      // A full device keeps none.
      this.change(trips => [...trips.filter(held => held.at !== before && isToday(held)), ...kept]).catch(
        () => undefined,
      );
    };
    const onTurn = (): void => turn();
    document.addEventListener('visibilitychange', onTurn);
    inject(DestroyRef).onDestroy(() => {
      document.removeEventListener('visibilitychange', onTurn);
      turn(false);
    });
  }

  /** The capture page hands over its picture, a data address, or "" for none, and goes back to the form. */
  async finish(picture: string): Promise<void> {
    const trip = this.ownOf(await this.trips());
    this.user.backfrom = 'camera';
    this.user.captureimage = picture;
    if (trip) await this.change(trips => trips.map(held => (held.at === trip.at ? { ...held, picture } : held)));
    // An app that was started anew on the capture page has no way back of its own.
    if (history.length > 1) history.back();
    else await this.nav.navigateBack(`/${trip?.page ?? 'new-task-in'}`);
  }

  /**
   * What a page left behind when it is entered again, with its picture ("" when none was taken): after the camera, or
   * after the app was closed behind it. Each form comes back once; whoever turned away from the camera starts anew, and
   * so does who comes on another day or for something else than the lost form was, as `isOther` tells.
   */
  async back<Form extends object>(
    page: string,
    isOther: (form: Form) => boolean = () => false,
  ): Promise<{ form: Form; picture: string } | undefined> {
    const fromCamera = this.user.backfrom === 'camera';
    const own = (await this.trips()).filter(trip => trip.page === page && trip.owner === this.storage.owner);
    // What was lost waits for whoever opens the page for it, and hides no other form.
    const waits = (held: Trip): boolean => this.wayOf(held) === 'LOST' && isOther(held.form as Form);
    const trip = fromCamera ? this.ownOf(own) : own.findLast(held => !held.isFound && !waits(held));
    if (!trip) return undefined;
    const way = this.wayOf(trip);
    this.user.backfrom = '';
    this.user.captureimage = '';
    // One that another tab left may still come back there.
    const isOthers = way !== 'CAMERA' && trip.at !== this.own && !trip.isOpen;
    await this.change(trips =>
      trips.flatMap(held => (held.at !== trip.at ? [held] : isOthers ? [{ ...held, isFound: true }] : [])),
    );
    if (way === 'TURNED AWAY') return undefined;
    return { form: trip.form as Form, picture: trip.picture ?? '' };
  }

  /** How a form comes back: from the camera, lost when the app was closed behind it, or without having gone there. */
  private wayOf(trip: Trip): 'CAMERA' | 'LOST' | 'TURNED AWAY' {
    if (this.user.backfrom === 'camera') return 'CAMERA';
    return trip.at !== this.begun && isToday(trip) ? 'LOST' : 'TURNED AWAY';
  }

  /** When this tab left its form, also after a reload. */
  private get own(): number {
    return Number(sessionStorage.getItem(key));
  }

  /** A phone that opens the closed app again on the capture page may have forgotten which one it was. */
  private ownOf = (trips: Trip[]): Trip | undefined =>
    this.own ? trips.find(({ at }) => at === this.own) : trips.findLast(({ isOpen }) => !isOpen);

  /** What is damaged in the storage is no trip, and must not keep a new one from beginning. */
  private async trips(): Promise<Trip[]> {
    const held = await this.storage.get<unknown>(key);
    return Array.isArray(held) ? held.filter((trip?: Trip | null) => trip?.form) : [];
  }

  private change = (change: (trips: Trip[]) => Trip[]): Promise<void> =>
    inTurn(async () => this.storage.set(key, change(await this.trips())));
}

/** The bare base64 text of a data address, as requests carry it. */
export const base64Of = (picture: string): string => picture.slice(picture.indexOf(',') + 1);
