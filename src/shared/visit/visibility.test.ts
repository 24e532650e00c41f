import { GentblRow } from '../../session/rows';
import { UserService } from '../../session/user/user.service';
import { readVisibility } from './visibility';

it('prefers the settings that arrive while the stored copy is being read', async () => {
  let rows: GentblRow[] = [];
  let stored = (_: unknown): void => undefined;
  const storage = { get: () => new Promise(done => (stored = done)) };
  const read = readVisibility({ filter_gentbl: () => rows, storage } as unknown as UserService, 'Y');
  rows = [{ NAME: 'FOLLOW DT', PRODISC: 'N' }];
  stored(undefined);
  expect((await read).vis_followdt).toBe('N');
});
