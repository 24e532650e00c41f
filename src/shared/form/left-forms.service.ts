import { afterEveryRender, DestroyRef, inject, Injectable } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { getFormatDt } from '../../platform/dates';
import { isTouched } from '../../platform/device';
import { ThisTab } from '../../platform/this-tab';
import { inTurn } from '../../session/queues';
import { SaveKey } from '../../session/save-key';
import { AppStorage } from '../../session/storage';
import { UserService } from '../../session/user/user.service';

/** The storage key is from releases that kept forms only for the camera. Devices still hold forms under it. */
const key = 'PHOTO_TRIPS';

interface LeftForm {
  /** The user and company: several companies may have a user of the same name. */
  owner: string;
  /** The `ThisTab` id of the tab that stored the form. */
  tab: string;
  /** The route of the form's page. */
  page: string;
  form: object;
  /** When the form was stored. */
  at: number;
  picture?: string;
  /** Whether the form's page is still open, and the form only stored in case the phone closes the app. */
  isOpen?: boolean;
  /** The form may still be restored on another day. */
  lasts?: boolean;
}

/** Shown with a restored form whose save got no response. The server may have saved it or not. */
const wasSent = 'The app was closed while this was being saved. Please save it again: it is stored only once.';

/** A tab stores one open form for each page, and one form at the camera. */
const isSame = (one: LeftForm, other: LeftForm): boolean =>
  one.tab === other.tab && one.page === other.page && one.isOpen === other.isOpen;

/** The save keys of a form as text, or "" without a form. They change when it is sent, and when it begins anew. */
const keysOf = (form?: object): string =>
  form ? JSON.stringify(Object.values(form).filter(value => value instanceof SaveKey)) : '';

/** Forms younger than this can be restored after midnight, too, for users who work at night. */
const night = 4 * 3_600_000;

const isCurrent = ({ at, lasts }: LeftForm): boolean =>
  !!lasts || getFormatDt(at) === getFormatDt(Date.now()) || Math.abs(Date.now() - at) < night;

/**
 * Keeps forms in the storage while they aren't on screen: the capture page replaces the form's page, and a phone may
 * close the app while the user is at the camera, a map or a call. Another tab may restore a form only once the tab that
 * stored it is closed.
 */
@Injectable({ providedIn: 'root' })
export class LeftForms {
  private readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);
  private readonly nav = inject(NavController);
  private readonly tab = inject(ThisTab);

  /**
   * Stores the form and opens the capture page. `action` is "ATTENDANCE" for a picture of the working day. With `stays`
   * the page remains open, and so does the filled form below it; such a page must call `back` whenever it is entered.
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
   * Stores the form that `shown` returns while the app is in the background. Only on phones and tablets, which may
   * close the app: on a desktop, the user is asked before a tab with unsaved input is closed. Call this in the page's
   * constructor.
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
    // The user may save and lock the phone at once, so the stored form is updated in the background, too. After a
    // successful save it is removed. If the request is sent only now, since it waited for the position, the stored form
    // gets its save key: the app may be closed before the response arrives.
    afterEveryRender({ read: () => kept && keysOf(shown()?.form) !== sent && turn() });
    inject(DestroyRef).onDestroy(() => {
      document.removeEventListener('visibilitychange', onTurn);
      turn(false);
    });
  }

  /** Stores the page's open form as it is now, in case the app is closed. Without `form`, removes the stored one. */
  keep(page: string, form?: object, lasts = false): void {
    const left = form && { ...this.entry(page, form), isOpen: true, lasts };
    const isOwn = (held: LeftForm): boolean => held.tab === this.tab.id && held.page === page;
    this.change(forms => {
      const others = forms.filter(held => !isOwn(held) || !held.isOpen);
      // A form at the camera is already stored.
      if (left && !others.some(isOwn)) return [...others, left];
      return others.length < forms.length ? others : forms;
    })
      // Storage may be full: then the form is simply not kept.
      .catch(() => undefined);
  }

  /** Called by the capture page with its picture, a data URL, or "" if none was taken. Returns to the form. */
  async finish(picture: string): Promise<void> {
    const { own, lost } = await this.waiting();
    const left = own ?? lost.findLast(({ isOpen }) => !isOpen);
    this.user.backfrom = 'camera';
    this.user.captureimage = picture;
    if (left) await this.change(forms => forms.map(held => (isSame(held, left) ? { ...held, picture } : held)));
    // If the app was restarted on the capture page, there is no page to go back to.
    if (history.length > 1) history.back();
    else await this.nav.navigateBack(`/${left?.page ?? 'new-task-in'}`);
  }

  /**
   * Returns the form that was stored for this page, after the camera or after the app was closed, with its picture (""
   * if none was taken). Each form is returned once. Nothing is returned if the user left the camera without going back
   * to the form, if they come on another day, or if `isOther` says that the page was opened for something else.
   */
  async back<Form extends object>(
    page: string,
    isOther: (form: Form) => boolean = () => false,
  ): Promise<{ form: Form; picture: string } | undefined> {
    const fromCamera = this.user.backfrom === 'camera';
    const { own, lost } = await this.waiting(page);
    // A form from a closed tab stays stored until the page is opened for the same thing, and doesn't hide other forms.
    const left = own ?? lost.findLast(held => (fromCamera ? !held.isOpen : !isOther(held.form as Form)));
    if (!left) return undefined;
    this.user.backfrom = '';
    this.user.captureimage = '';
    // If the storage is full, the form can't be removed and may be restored again. Its save key then prevents a second
    // record.
    await this.change(forms => forms.filter(held => !isSame(held, left))).catch(() => undefined);
    if (left === own && !fromCamera) return undefined;
    const sent = new SaveKey();
    sent.resume((left.form as { key?: object }).key);
    // Warns users that the server may not have saved this form yet. If they took it for a saved one and typed the next
    // record into it, they would overwrite this one.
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

  /** The user's stored forms: `own` is this tab's form at the camera, `lost` are those of closed tabs. */
  private async waiting(page?: string): Promise<{ own?: LeftForm; lost: LeftForm[] }> {
    const open = await this.tab.open();
    const isWanted = (held: LeftForm): boolean => held.owner === this.storage.owner && (!page || held.page === page);
    const forms = (await this.held()).filter(isWanted);
    return {
      own: forms.find(held => held.tab === this.tab.id && !held.isOpen),
      lost: forms.filter(held => !open.has(held.tab)),
    };
  }

  /** The stored forms, without damaged or outdated entries, so that these can't keep another form from being stored. */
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
