import { pairs } from '../../../platform/form';
import { StatusReply } from '../../../session/rows';
import { SaveKey } from '../../../session/save-key';
import { UserService } from '../../../session/user/user.service';
import { answerToSave } from '../../request/answer';

const tryLater = 'Please Try again later';

/** Saves a form and tells the user the result. Returns whether it was saved; after a failure, Retry runs `again`. */
export async function save(
  user: UserService,
  { script, fields, done, key }: { script: string; fields: object; done: string; key: SaveKey },
  again: () => unknown,
): Promise<boolean> {
  const answer = await answerToSave(
    user,
    user.p_service<StatusReply>(script, pairs({ MODE: 'SAVE', ...fields }) + key.pair),
    again,
  );
  const saved = answer?.STATUS === 'success';
  user.showtoast(saved ? done : (answer?.MESSAGE ?? tryLater));
  return saved;
}
