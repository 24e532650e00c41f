import type { AlertController } from '@ionic/angular/alert-controller';

export interface Question {
  header?: string;
  subHeader?: string;
  message?: string;
  /** The labels of the buttons that refuse and confirm. */
  no?: string;
  yes?: string;
  /** False if a tap beside the question must not refuse it. */
  backdropDismiss?: boolean;
  /** Called within the tap that confirms, for what browsers allow only there, such as opening a window. */
  acts?: () => void;
}

/** The open question, so that a double tap neither asks nor acts twice. */
const asked = new WeakMap<AlertController, string>();

/** Asks a question and returns whether the user confirms. In every question, the refusing button is on the left. */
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

/** Asks before the user leaves a form with unsaved input. */
export const leavesUnsaved = (user: { alertCtrl: AlertController }): Promise<boolean> =>
  confirmed(user, {
    header: 'Leave without saving?',
    message: 'What you have entered is lost.',
    no: 'Stay',
    yes: 'Leave',
  });

/** Asks before a button clears a form with unsaved input. */
export const emptiesForm = (user: { alertCtrl: AlertController }): Promise<boolean> =>
  confirmed(user, {
    header: 'Clear everything?',
    message: 'What you have entered is lost.',
    no: 'Keep',
    yes: 'Clear',
  });
