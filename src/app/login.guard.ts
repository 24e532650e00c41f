import { inject } from '@angular/core';
import { CanActivateFn } from '@angular/router';
import { pages } from '../pages';
import { Session } from '../session/session.service';
import { ShareLinkGuard } from './share-link.guard';

/** Skips the login page for a shared link or a remembered login. It opens if it has to ask or tell something. */
export const passLogin: CanActivateFn = async () => {
  const login = inject(Session).newLogin();
  if (!inject(ShareLinkGuard).canActivate()) return false;
  if (localStorage.getItem('V_CRED') !== 'YES') return true;
  try {
    await login.restore(pages['new-task-in']);
  } catch {
    // The login page tries again and shows what is wrong.
  }
  // After a successful login the app is already on another page, so this result has no effect.
  return true;
};
