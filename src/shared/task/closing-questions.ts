import { Fields, pairs } from '../../platform/form';
import { UserService } from '../../session/user/user.service';
import { answerToSave } from '../request/answer';

/** Shortens a task's text for the heading of a question, so that the buttons stay on a phone's screen. */
export const shortened = (text: string): string => (text.length > 40 ? `${text.slice(0, 39)}..` : text);

/**
 * Sends a code to the customer of a complaint and asks the user to enter it. Returns the code, or undefined if the user
 * cancels or it couldn't be sent.
 */
export async function codeEntered(
  user: UserService,
  asked: Fields & { phone: string; complaint_no: string },
  { script = 'getOtp.php', again }: { script?: string; again?: () => unknown } = {},
): Promise<string | undefined> {
  if (!asked.phone) {
    void user.showAlert('Notice!!!', 'Complainant Phone No does not exists');
    return undefined;
  }
  const loading = await user.showLoading_msg('Sending OTP..');
  // The server expects the "+" of the country code unencoded.
  const request = user.p_service<{ STATUS?: string; OTP?: string | number }[]>(
    script,
    `${pairs(asked)}&countrycode=+91`,
  );
  const answer = await answerToSave(user, request, again);
  await user.dismiss(loading);
  if (!answer) return undefined;
  if (answer[0]?.STATUS === 'success') return callOtpAlert(user, String(answer[0].OTP));
  void user.showAlert('error', 'Some Error Occurs');
  return undefined;
}

async function callOtpAlert({ alertCtrl }: UserService, code: string): Promise<string | undefined> {
  const alert = await alertCtrl.create({
    header: 'Enter OTP for Closure',
    message: '',
    inputs: [{ name: 'dxpwd', type: 'number', placeholder: 'Enter OTP Here...' }],
    buttons: [
      { text: 'Cancel', role: 'cancel' },
      {
        text: 'Ok',
        role: 'ok',
        handler: ({ dxpwd }: { dxpwd: string }) => {
          if (String(dxpwd) === code) return true;
          alert.message = 'Invalid OTP';
          return false;
        },
      },
    ],
  });
  await alert.present();
  return (await alert.onDidDismiss()).role === 'ok' ? code : undefined;
}
