import { inject } from '@angular/core';
import { CanActivateFn } from '@angular/router';
import { UserService } from '../session/user/user.service';

/** A page opened by its address finds its user as if the app had been left open; without a login it leads there. */
export const restoreLogin: CanActivateFn = async () => {
  const user = inject(UserService);
  if (!user.varUsr) await user.getstore();
  return user.varUsr !== '';
};
