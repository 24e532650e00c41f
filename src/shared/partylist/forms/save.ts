import { firstValueFrom } from 'rxjs';
import { pairs } from '../../../platform/form';
import { StatusReply } from '../../../session/rows';
import { UserService } from '../../../session/user/user.service';

export const tryLater = 'Please Try again later';

/** Saves a form and tells the user how it went; answers whether it is saved. */
export async function save(user: UserService, script: string, fields: object, done: string): Promise<boolean> {
  try {
    const answer = await firstValueFrom(user.p_service<StatusReply>(script, pairs({ MODE: 'SAVE', ...fields })));
    const saved = answer.STATUS === 'success';
    user.showtoast(saved ? done : (answer.MESSAGE ?? tryLater));
    return saved;
  } catch {
    user.servicecalltype = 'SAVE';
    user.internetchecker();
    user.showtoast(tryLater);
    return false;
  }
}
