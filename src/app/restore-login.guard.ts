import { inject } from '@angular/core';
import { CanActivateFn, Router, UrlTree } from '@angular/router';
import { hasPages } from '../session/login-sequence';
import { Session } from '../session/session.service';
import { AppStorage } from '../session/storage';
import { UserService } from '../session/user/user.service';

/** Restores the stored login when a page is opened by its URL. Without one, `getstore` leads to the login page. */
async function restored(user = inject(UserService), storage = inject(AppStorage), router = inject(Router)) {
  if (!storage.owner) {
    const session = inject(Session);
    await user.getstore();
    if (storage.owner && hasPages(user)) void session.newLogin().loadMissing();
  }
  if (!storage.owner) return false;
  // Some users have no pages in this app. The login page tells them.
  return hasPages(user) || router.parseUrl('/login');
}

export const restoreLogin: CanActivateFn = () => restored();

/** Only users who may work in several editions can open the page to choose one. */
export const severalEditions: CanActivateFn = async (): Promise<boolean | UrlTree> => {
  const [user, router] = [inject(UserService), inject(Router)];
  const entered = await restored();
  return entered === true && user.real_app_type !== 'OPTION' ? router.parseUrl('/new-task-in') : entered;
};
