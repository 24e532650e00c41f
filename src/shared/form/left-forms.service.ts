import { afterEveryRender, DestroyRef, inject, Injectable } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { getFormatDt } from '../../platform/dates';
import { isTouched } from '../../platform/device';
import { ThisTab } from '../../platform/this-tab';
import { inTurn } from '../../session/queues';
import { SaveKey } from '../../session/save-key';
import { AppStorage } from '../../session/storage';
import { UserService } from '../../session/user/user.service';

/** Devices have them under this name since only the camera took forms away. */
const key = 'PHOTO_TRIPS';

interface LeftForm {
  /** Whose form it is: a user may have the same name in several companies. */
  owner: string;
  /** The start of the app that left it. */
  tab: string;
  /** The route that is left, and led back to. */
  page: string;
  form: object;
  /** When the form was left. */
  at: number;
  picture?: string;
  /** It isn't at the camera: it still stands in its page, unless the phone has closed the app. */
  isOpen?: boolean;
  /** It may be gone on with on another day. */
  lasts?: boolean;
}

/** The service may have refused it, or stored it after all. */
const wasSent = 'The app was closed while this was being saved. Please save it again: it is stored only once.';

/** A tab has one form of each page, and one at the camera. */
const isSame = (one: LeftForm, other: LeftForm): boolean =>
  one.tab === other.tab && one.page === other.page && one.isOpen === other.isOpen;

/** Tells whether a form was sent, or saved and begun anew. "" where there is none. */
const keysOf = (form?: object): string =>
  form ? JSON.stringify(Object.values(form).filter(value => value instanceof SaveKey)) : '';

/** Who works at night goes on after midnight with what he began before. */
const night = 4 * 3_600_000;

const isCurrent = ({ at, lasts }: LeftForm): boolean =>
  !!lasts || getFormatDt(at) === getFormatDt(Date.now()) || Math.abs(Date.now() - at) < night;

/**
 * Forms that wait in the storage while nobody sees them. The capture page takes a form's place, and a phone may close the
 * app behind its camera, a map or a call. What a tab has left is lost once that tab is closed: only then may another one
 * take it.
 */
@Injectable({ providedIn: 'root' })
export class LeftForms {
  private readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);
  private readonly nav = inject(NavController);
  private readonly tab = inject(ThisTab);

  /**
   * Keeps the form and opens the capture page. `action` "ATTENDANCE" marks a picture of the working day. A page that
   * reads `back` whenever it is entered stays open, and with it the filled form from which it was opened.
   */
  async toCamera(page: string, form: object, action = '', stays = false): Promise<void> {
    this.user.c_action = action;
    this.user.camera_called_from = 'CHECKIN';
    const left = this.entry(page, form);
    await this.change(forms => [...forms.filter(held => held.tab !== left.tab || held.isOpen), left]);
    const inApp = (await this.storage.get('platform_type')) === 'app';
    const camera = inApp ? '/android-home' : '/home';
    await (stays ? this.nav.navigateForward(camera) : this.nav.navigateBack(camera));
  }

  /**
   * While nobody sees the app on a phone or a tablet, what `shown` answers waits as well. Who closes a tab at a desk was
   * asked, and means it. Called while the page is made.
   */
  keepHidden(shown: () => Pick<LeftForm, 'page' | 'form'> | undefined): void {
    let kept = '';
    let sent = '';
    const turn = (isHidden = document.hidden): void => {
      const mayBeClosed = isHidden && (this.user.varplatform !== 'core' || isTouched());
      const hidden = mayBeClosed ? shown() : undefined;
      if (hidden || kept) this.keep(hidden?.page ?? kept, hidden?.form);
      kept = hidden?.page ?? '';
      sent = keysOf(hidden?.form);
    };
    const onTurn = (): void => turn();
    document.addEventListener('visibilitychange', onTurn);
    // Whoever saves and locks the phone at once has nothing left to come back to. Where the answer doesn't find the app
    // any more, the form has to know that it was sent: a save looks for its place first, and goes out behind the lock.
    afterEveryRender({ read: () => kept && keysOf(shown()?.form) !== sent && turn() });
    inject(DestroyRef).onDestroy(() => {
      document.removeEventListener('visibilitychange', onTurn);
      turn(false);
    });
  }

  /** What stands open in that page waits in case the app is closed, as it is now; without a form no longer. */
  keep(page: string, form?: object, lasts = false): void {
    const left = form && { ...this.entry(page, form), isOpen: true, lasts };
    const isOwn = (held: LeftForm): boolean => held.tab === this.tab.id && held.page === page;
    this.change(forms => {
      const others = forms.filter(held => !isOwn(held) || !held.isOpen);
      // At the camera it waits already.
      if (left && !others.some(isOwn)) return [...others, left];
      return others.length < forms.length ? others : forms;
    })
      // A full device keeps none.
      .catch(() => undefined);
  }

  /** The capture page hands over its picture, a data address, or "" for none, and goes back to the form. */
  async finish(picture: string): Promise<void> {
    const { own, lost } = await this.waiting();
    const left = own ?? lost.findLast(({ isOpen }) => !isOpen);
    this.user.backfrom = 'camera';
    this.user.captureimage = picture;
    if (left) await this.change(forms => forms.map(held => (isSame(held, left) ? { ...held, picture } : held)));
    // An app that was started anew on the capture page has no way back of its own.
    if (history.length > 1) history.back();
    else await this.nav.navigateBack(`/${left?.page ?? 'new-task-in'}`);
  }

  /**
   * What a page left behind when it is entered again, with its picture ("" when none was taken): after the camera, or
   * after the app was closed. Each form comes back once; whoever turned away from the camera starts anew, and so does who
   * comes on another day or for something else than the lost form was, as `isOther` tells.
   */
  async back<Form extends object>(
    page: string,
    isOther: (form: Form) => boolean = () => false,
  ): Promise<{ form: Form; picture: string } | undefined> {
    const fromCamera = this.user.backfrom === 'camera';
    const { own, lost } = await this.waiting(page);
    // What was lost waits for whoever opens the page for it, and hides no other form.
    const left = own ?? lost.findLast(held => (fromCamera ? !held.isOpen : !isOther(held.form as Form)));
    if (!left) return undefined;
    this.user.backfrom = '';
    this.user.captureimage = '';
    // On a full device it may come once more: what was saved of it stays one record.
    await this.change(forms => forms.filter(held => !isSame(held, left))).catch(() => undefined);
    if (left === own && !fromCamera) return undefined;
    const sent = new SaveKey();
    sent.resume((left.form as { key?: object }).key);
    // Who takes it for a saved one would write his next record over it.
    if (left !== own && sent.isPending) this.user.explain(wasSent);
    return { form: left.form as Form, picture: left.picture ?? '' };
  }

  private entry = (page: string, form: object): LeftForm => ({
    owner: this.storage.owner,
    tab: this.tab.id,
    page,
    form,
    at: Date.now(),
  });

  /** The user's forms: this tab's own at the camera, and those that closed tabs have left. */
  private async waiting(page?: string): Promise<{ own?: LeftForm; lost: LeftForm[] }> {
    const open = await this.tab.open();
    const isWanted = (held: LeftForm): boolean => held.owner === this.storage.owner && (!page || held.page === page);
    const forms = (await this.held()).filter(isWanted);
    return {
      own: forms.find(held => held.tab === this.tab.id && !held.isOpen),
      lost: forms.filter(held => !open.has(held.tab)),
    };
  }

  /** What is damaged in the storage is no form, and must not keep another one from leaving. */
  private async held(): Promise<LeftForm[]> {
    const [held, open] = await Promise.all([this.storage.get<unknown>(key), this.tab.open()]);
    const isHeld = (left?: LeftForm | null): boolean => !!left?.form && (open.has(left.tab) || isCurrent(left));
    return Array.isArray(held) ? held.filter(isHeld) : [];
  }

  private change = (change: (forms: LeftForm[]) => LeftForm[]): Promise<void> =>
    inTurn(async () => {
      const held = await this.held();
      const changed = change(held);
      if (changed !== held) await this.storage.set(key, changed);
    });
}
