import { inject } from '@angular/core';
import { CanActivateFn, Router, UrlTree } from '@angular/router';
import { hasPages } from '../session/login-sequence';
import { Session } from '../session/session.service';
import { AppStorage } from '../session/storage';
import { UserService } from '../session/user/user.service';

/** A page opened by its address finds its user as if the app had been left open; without a login it leads there. */
async function restored(user = inject(UserService), storage = inject(AppStorage), router = inject(Router)) {
  if (!storage.owner) {
    const session = inject(Session);
    await user.getstore();
    if (storage.owner && hasPages(user)) void session.newLogin().loadMissing();
  }
  if (!storage.owner) return false;
  // The login page tells those who have no pages here.
  return hasPages(user) || router.parseUrl('/login');
}

export const restoreLogin: CanActivateFn = () => restored();

/** Only who logged in for several editions may choose one. */
export const severalEditions: CanActivateFn = async (): Promise<boolean | UrlTree> => {
  const [user, router] = [inject(UserService), inject(Router)];
  const entered = await restored();
  return entered === true && user.real_app_type !== 'OPTION' ? router.parseUrl('/new-task-in') : entered;
};
