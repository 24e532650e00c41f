import { inject } from '@angular/core';
import { CanActivateFn } from '@angular/router';
import { pages } from '../pages';
import { Session } from '../session/session.service';
import { ShareLinkGuard } from './share-link.guard';

/** A shared link and a remembered login lead past the login page; it opens where something is asked or told. */
export const passLogin: CanActivateFn = async () => {
  const login = inject(Session).newLogin();
  if (!inject(ShareLinkGuard).canActivate()) return false;
  if (localStorage.getItem('V_CRED') !== 'YES') return true;
  try {
    await login.restore(pages['new-task-in']);
  } catch {
    // The login page tries again and shows what is wrong.
  }
  // Whoever got in is on another page by now, where this answer counts no more.
  return true;
};
