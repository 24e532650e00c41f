import { isHashed } from '../../platform/hashed';
import { passwordField } from '../../platform/prompts';
import { settings } from '../../platform/settings';
import type { UserService } from '../../session/user/user.service';

/** Asks for the password that protects the maps of working days. Returns false only if the user cancels. */
export async function entered({ alertCtrl }: UserService): Promise<boolean> {
  const alert = await alertCtrl.create({
    header: 'Enter Password',
    message: '',
    inputs: [{ ...passwordField, name: 'dxpwd', placeholder: 'Enter Password Here...' }],
    buttons: [
      { text: 'Cancel', role: 'cancel' },
      {
        text: 'Ok',
        handler: ({ dxpwd }: { dxpwd: string }) => {
          void isHashed(dxpwd, settings.map_password_sha256).then(right => {
            if (right) void alert.dismiss(undefined, 'ok');
            else alert.message = 'Invalid Password';
          });
          return false;
        },
      },
    ],
  });
  await alert.present();
  return (await alert.onDidDismiss()).role === 'ok';
}
