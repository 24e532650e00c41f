import { NavigationError, NavigationStart, Router } from '@angular/router';
import { restart } from '../platform/windows';
import { UserService } from '../session/user/user.service';
import { Direction } from '../shared/form/page-stack';
import { missFiles } from '../shared/request/missed-files';

/**
 * If the files of a page can't be loaded, the user is told as after a failed request, and Retry opens the page again.
 * At the app's start there is no page yet that could show this, so an alert does.
 */
export function tellMissingFiles(router: Router, user: UserService): void {
  const nav = user.navCtrl;
  // Ionic forgets the direction when a navigation fails. Without it, Retry would put the page on top of the others.
  let direction: Direction;
  const goAgain = (url: string, way: Direction): void => {
    nav.setDirection(way);
    void router.navigateByUrl(url);
  };
  router.events.subscribe(event => {
    if (event instanceof NavigationStart) ({ direction } = nav as unknown as { direction: Direction });
    if (!(event instanceof NavigationError)) return;
    const [{ url, error }, way] = [event, direction];
    if (!router.navigated) return void startAgain(user);
    user.internetchecker(() => goAgain(url, way), 'ACTION');
    void missFiles(user, url, error, new URL(url.slice(1), document.baseURI).href);
  });
}

async function startAgain({ alertCtrl }: UserService): Promise<void> {
  const message = 'The answer did not arrive.';
  // Maybe only this page's files are missing, and for long: so the alert also offers the start page.
  const buttons = [{ text: 'Home', role: 'home' }, 'Retry'];
  const alert = await alertCtrl.create({ message, buttons, backdropDismiss: false });
  await alert.present();
  const { role } = await alert.onDidDismiss();
  restart(role === 'home' ? document.baseURI : location.href);
}
