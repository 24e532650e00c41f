import { OfflineService } from '../../session/offline/offline.service';
import { UserService } from '../../session/user/user.service';

/**
 * Asks the user before a logout, and warns them: what waits for upload has to wait for their next login on this device,
 * and without a network nobody can log in.
 */
export async function agreesToLogout(user: UserService, offservice: OfflineService): Promise<boolean> {
  const waiting = await offservice.waiting();
  const texts = [
    waiting && `What waits for upload (${waiting}) goes up only after your next login on this device.`,
    !navigator.onLine && 'Nobody can log in here until the network is back.',
    'Do you really want to logout?',
  ];
  return user.showHandleAlert(texts.filter(Boolean).join(' '));
}
