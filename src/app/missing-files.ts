import { NavigationError, NavigationStart, Router } from '@angular/router';
import { restart } from '../platform/windows';
import { UserService } from '../session/user/user.service';
import { Direction } from '../shared/form/page-stack';
import { missFiles } from '../shared/request/missed-files';

/**
 * A page whose files don't come is told like an answer that doesn't, and Retry goes there again. At the app's start no
 * page stands yet that could show it.
 */
export function tellMissingFiles(router: Router, user: UserService): void {
  const nav = user.navCtrl;
  // The kit forgets it with the failure, and would lay a page over those whose place it was to take.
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
  // Only this page's files may be missing, and for long.
  const buttons = [{ text: 'Home', role: 'home' }, 'Retry'];
  const alert = await alertCtrl.create({ message, buttons, backdropDismiss: false });
  await alert.present();
  const { role } = await alert.onDidDismiss();
  restart(role === 'home' ? document.baseURI : location.href);
}
