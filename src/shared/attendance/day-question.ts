import type { AlertController } from '@ionic/angular/alert-controller';
import { UserService } from '../../session/user/user.service';

export type DayChoice = 'START' | 'LEAVE' | 'END';

/** The times that the question shows: when the day began, or when the last one ended. "" if there is none. */
export interface DayTimes {
  begun: string;
  ended: string;
}

/** The controllers whose question is open, so that a double tap doesn't ask twice. */
const asking = new WeakSet<AlertController>();

/** Asks the user what to mark: the end of the running day or the start of one, or a leave. Undefined if they cancel. */
export async function askDay({ alertCtrl }: UserService, times: DayTimes): Promise<DayChoice | undefined> {
  if (asking.has(alertCtrl)) return undefined;
  asking.add(alertCtrl);
  try {
    return await ask(alertCtrl, times);
  } finally {
    asking.delete(alertCtrl);
  }
}

async function ask(alertCtrl: AlertController, { begun, ended }: DayTimes): Promise<DayChoice | undefined> {
  const next = begun ? { text: 'End Day', role: 'END' } : { text: 'Start Day', role: 'START' };
  const told = begun ? 'Attendance marked at ' : ended ? 'Attendance Out marked at ' : '';
  const alert = await alertCtrl.create({
    header: 'What do you want to mark?',
    message: told,
    buttons: [next, { text: 'Leave', role: 'LEAVE', cssClass: 'quiet' }, { text: 'Cancel', role: 'cancel' }],
  });
  await alert.present();
  const time = document.createElement('strong');
  time.textContent = begun || ended;
  time.style.color = 'var(--danger)';
  alert.querySelector('.alert-message')?.append(time);
  const { role } = await alert.onDidDismiss();
  return role === 'START' || role === 'LEAVE' || role === 'END' ? role : undefined;
}
