import { inject, Injectable } from '@angular/core';
import { NavController } from '@ionic/angular';
import { getFormatDt } from '../platform/dates';
import { AppStorage } from '../session/storage';
import { UserService } from '../session/user/user.service';

const key = 'PHOTO_TRIP';

interface Trip {
  /** Whose form it is: a user may have the same name in several companies. */
  owner: string;
  /** The route that is left, and led back to. */
  page: string;
  form: object;
  /** When the form was left. */
  at: number;
  picture?: string;
}

/**
 * A form's way to the capture page and back. The capture page takes the form's place, and a phone may even close the app
 * behind its camera, so the whole form waits in the storage.
 */
@Injectable({ providedIn: 'root' })
export class PhotoTrip {
  private readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);
  private readonly nav = inject(NavController);
  /** The trip that began since this start of the app. */
  private begun = 0;

  /** Keeps the form and opens the capture page. `action` "ATTENDANCE" marks a picture of the working day. */
  async leave(page: string, form: object, action = ''): Promise<void> {
    this.user.c_action = action;
    this.user.camera_called_from = 'CHECKIN';
    this.begun = Date.now();
    await this.storage.set(key, { owner: this.storage.owner, page, form, at: this.begun } satisfies Trip);
    const inApp = (await this.storage.get('platform_type')) === 'app';
    await this.nav.navigateBack(inApp ? '/android-home' : '/home');
  }

  /** The capture page hands over its picture, a data address, or "" for none, and goes back to the form. */
  async finish(picture: string): Promise<void> {
    const trip = await this.storage.get<Trip>(key);
    this.user.backfrom = 'camera';
    this.user.captureimage = picture;
    if (trip) await this.storage.set(key, { ...trip, picture });
    // An app that was started anew on the capture page has no way back of its own.
    if (history.length > 1) history.back();
    else await this.nav.navigateBack(`/${trip?.page ?? 'new-task-in'}`);
  }

  /**
   * What a page left behind when it is entered again, with its picture ("" when none was taken): after the camera, or
   * after the app was closed behind it. Each form comes back once; whoever turned away from the camera starts anew, and
   * so does who comes on another day or, as `isOpenedFor` says, for something else.
   */
  async back<Form extends object>(
    page: string,
    isOpenedFor = false,
  ): Promise<{ form: Form; picture: string } | undefined> {
    const trip = await this.storage.get<Trip>(key);
    if (trip?.page !== page || trip.owner !== this.storage.owner) return undefined;
    const isLost = trip.at !== this.begun && getFormatDt(trip.at) === getFormatDt(Date.now());
    const wanted = this.user.backfrom === 'camera' || (isLost && !isOpenedFor);
    this.user.backfrom = '';
    this.user.captureimage = '';
    await this.storage.remove(key);
    return wanted ? { form: trip.form as Form, picture: trip.picture ?? '' } : undefined;
  }
}

/** The bare base64 text of a data address, as requests carry it. */
export const base64Of = (picture: string): string => picture.slice(picture.indexOf(',') + 1);
