import { NavigationError, Router } from '@angular/router';
import { filter } from 'rxjs';
import { restart } from '../platform/windows';
import { UserService } from '../session/user/user.service';

/**
 * A page whose files don't come is told like an answer that doesn't, and Retry goes there again. At the app's start no
 * page stands yet that could show it.
 */
export function tellMissingFiles(router: Router, user: UserService): void {
  const failed = router.events.pipe(filter(event => event instanceof NavigationError));
  failed.subscribe(({ url }) => {
    if (router.navigated) user.internetchecker(() => router.navigateByUrl(url), 'ACTION');
    else void startAgain(user);
  });
}

async function startAgain({ alertCtrl }: UserService): Promise<void> {
  const message = 'The answer did not arrive.';
  const alert = await alertCtrl.create({ message, buttons: ['Retry'], backdropDismiss: false });
  await alert.present();
  await alert.onDidDismiss();
  restart();
}
