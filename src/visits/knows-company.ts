import { UserService } from '../session/user/user.service';

/**
 * Whether a visit can be checked before it is saved: the company's settings define its mandatory fields and allowed
 * distance. If they are missing, this asks the user to wait and requests them again.
 */
export function knowsCompany(user: UserService): boolean {
  if (user.live_offline !== 'LIVE' || user.hasSettings) return true;
  user.showtoast("The company's settings are still on their way. Please try again in a moment.");
  user.retryFailed();
  return false;
}
