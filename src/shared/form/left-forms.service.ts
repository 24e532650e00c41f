import { DestroyRef, inject, Injectable } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { getFormatDt } from '../../platform/dates';
import { inTurn } from '../../session/queues';
import { AppStorage } from '../../session/storage';
import { UserService } from '../../session/user/user.service';

/** Devices have them under this name since only the camera took forms away. */
const key = 'PHOTO_TRIPS';

interface LeftForm {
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

const isToday = ({ at }: LeftForm): boolean => getFormatDt(at) === getFormatDt(Date.now());

/**
 * Forms that wait in the storage while nobody sees them. The capture page takes a form's place, and a phone may close the
 * app behind its camera, a map or a call. Each tab knows its own by the moment when it left.
 */
@Injectable({ providedIn: 'root' })
export class LeftForms {
  private readonly user = inject(UserService);
  private readonly storage = inject(AppStorage);
  private readonly nav = inject(NavController);
  /** When the last form left for the camera since this start of the app. */
  private begun = 0;

  /**
   * Keeps the form and opens the capture page. `action` "ATTENDANCE" marks a picture of the working day. A page that
   * reads `back` whenever it is entered stays open, and with it the filled form from which it was opened.
   */
  async toCamera(page: string, form: object, action = '', stays = false): Promise<void> {
    this.user.c_action = action;
    this.user.camera_called_from = 'CHECKIN';
    const { begun } = this;
    const at = (this.begun = Date.now());
    const left: LeftForm = { owner: this.storage.owner, page, form, at };
    await this.change(forms => [...forms.filter(held => held.at !== begun && isToday(held)), left]);
    sessionStorage.setItem(key, String(at));
    const inApp = (await this.storage.get('platform_type')) === 'app';
    const camera = inApp ? '/android-home' : '/home';
    await (stays ? this.nav.navigateForward(camera) : this.nav.navigateBack(camera));
  }

  /**
   * A phone closes the app behind a map, a call or the camera of a page above, too: while nobody sees it, what `shown`
   * answers waits as well. At a desk, where several tabs are open, each keeps its own. Called while the page is made.
   */
  keepHidden(shown: () => Pick<LeftForm, 'page' | 'form'> | undefined): void {
    let at = 0;
    const turn = (isHidden = document.hidden): void => {
      const [before, hidden] = [at, isHidden && this.user.varplatform !== 'core' ? shown() : undefined];
      if (!before && !hidden) return;
      at = hidden ? Date.now() : 0;
      const kept = hidden ? [{ owner: this.storage.owner, ...hidden, at, isOpen: true }] : [];
      // A full device keeps none.
      this.change(forms => [...forms.filter(held => held.at !== before && isToday(held)), ...kept]).catch(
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
    const left = this.ownOf(await this.held());
    this.user.backfrom = 'camera';
    this.user.captureimage = picture;
    if (left) await this.change(forms => forms.map(held => (held.at === left.at ? { ...held, picture } : held)));
    // An app that was started anew on the capture page has no way back of its own.
    if (history.length > 1) history.back();
    else await this.nav.navigateBack(`/${left?.page ?? 'new-task-in'}`);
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
    const own = (await this.held()).filter(left => left.page === page && left.owner === this.storage.owner);
    // What was lost waits for whoever opens the page for it, and hides no other form.
    const waits = (held: LeftForm): boolean => this.wayOf(held) === 'LOST' && isOther(held.form as Form);
    const left = fromCamera ? this.ownOf(own) : own.findLast(held => !held.isFound && !waits(held));
    if (!left) return undefined;
    const way = this.wayOf(left);
    this.user.backfrom = '';
    this.user.captureimage = '';
    // One that another tab left may still come back there.
    const isOthers = way !== 'CAMERA' && left.at !== this.own && !left.isOpen;
    await this.change(forms =>
      forms.flatMap(held => (held.at !== left.at ? [held] : isOthers ? [{ ...held, isFound: true }] : [])),
    );
    if (way === 'TURNED AWAY') return undefined;
    return { form: left.form as Form, picture: left.picture ?? '' };
  }

  /** How a form comes back: from the camera, lost when the app was closed behind it, or without having gone there. */
  private wayOf(left: LeftForm): 'CAMERA' | 'LOST' | 'TURNED AWAY' {
    if (this.user.backfrom === 'camera') return 'CAMERA';
    return left.at !== this.begun && isToday(left) ? 'LOST' : 'TURNED AWAY';
  }

  /** When this tab left its form, also after a reload. */
  private get own(): number {
    return Number(sessionStorage.getItem(key));
  }

  /** A phone that opens the closed app again on the capture page may have forgotten which one it was. */
  private ownOf = (forms: LeftForm[]): LeftForm | undefined =>
    this.own ? forms.find(({ at }) => at === this.own) : forms.findLast(({ isOpen }) => !isOpen);

  /** What is damaged in the storage is no form, and must not keep another one from leaving. */
  private async held(): Promise<LeftForm[]> {
    const held = await this.storage.get<unknown>(key);
    return Array.isArray(held) ? held.filter((left?: LeftForm | null) => left?.form) : [];
  }

  private change = (change: (forms: LeftForm[]) => LeftForm[]): Promise<void> =>
    inTurn(async () => this.storage.set(key, change(await this.held())));
}
