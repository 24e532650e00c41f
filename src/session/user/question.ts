import type { AlertController } from '@ionic/angular/alert-controller';

export interface Question {
  header?: string;
  subHeader?: string;
  message?: string;
  /** What refuses and what acts are called. */
  no?: string;
  yes?: string;
  /** False where a tap beside the question must not refuse it. */
  backdropDismiss?: boolean;
  /** What a browser allows only within the tap, as a new window. */
  acts?: () => void;
}

/** What is being asked: a double tap must neither ask twice nor act twice. */
const asked = new WeakMap<AlertController, string>();

/** Every question of the app: what refuses stands left, what acts right. */
export async function confirmed(
  { alertCtrl }: { alertCtrl: AlertController },
  { no = 'No', yes = 'Yes', acts, ...texts }: Question,
): Promise<boolean> {
  const question = JSON.stringify(texts);
  if (asked.get(alertCtrl) === question) return false;
  asked.set(alertCtrl, question);
  const buttons = [
    { text: no, role: 'cancel' },
    { text: yes, role: 'yes', handler: acts },
  ];
  try {
    const alert = await alertCtrl.create({ ...texts, buttons });
    await alert.present();
    return (await alert.onDidDismiss()).role === 'yes';
  } finally {
    asked.delete(alertCtrl);
  }
}

/** Asks before a form is left with what was entered there. */
export const leavesUnsaved = (user: { alertCtrl: AlertController }): Promise<boolean> =>
  confirmed(user, {
    header: 'Leave without saving?',
    message: 'What you have entered is lost.',
    no: 'Stay',
    yes: 'Leave',
  });

/** Asks before a button empties a form in which something was entered. */
export const emptiesForm = (user: { alertCtrl: AlertController }): Promise<boolean> =>
  confirmed(user, {
    header: 'Clear everything?',
    message: 'What you have entered is lost.',
    no: 'Keep',
    yes: 'Clear',
  });
