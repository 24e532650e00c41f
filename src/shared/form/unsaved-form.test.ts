import { of, throwError } from 'rxjs';
import { UserService } from '../../session/user/user.service';
import { isClosed, StoredRecord, UnsavedForm } from './unsaved-form';

const entry = { remark: '', action: '', phone: '98160', stops: [] as string[], note: undefined as string | undefined };

function formOf(typed: object) {
  const unsaved = new UnsavedForm();
  const held = structuredClone(entry);
  unsaved.begin(held);
  unsaved.fill(held, { action: 'VISIT AGAIN' });
  return { unsaved, held: Object.assign(held, typed) };
}

it.each<[string, object, boolean]>([
  ['as the form filled it', {}, false],
  ['with an emptied proposal', { action: '' }, false],
  ['with an empty text for a missing value', { note: '' }, false],
  ['with a remark', { remark: 'Met Anil' }, true],
  ['with another action', { action: 'CLOSE' }, true],
  ['with an emptied stored value', { phone: '' }, true],
])('a form %s asks before it is left: %s', (_, typed, asks) => {
  const { unsaved, held } = formOf(typed);
  expect(unsaved.mayBeLeft(held)).toBe(asks ? 'ask' : true);
  expect(unsaved.mayBeLeft(held, true)).toBe(!asks);
});

it('what its user left alone follows the stored record, and what he typed stays his', () => {
  const { unsaved, held } = formOf({ remark: 'Met Anil', phone: '' });
  unsaved.renew(held, { remark: 'Called', phone: '98161', action: 'CLOSE', stops: ['Shop'] });
  expect(held).toMatchObject({ remark: 'Met Anil', phone: '', action: 'CLOSE', stops: ['Shop'] });
  Object.assign(held, { remark: '', phone: '98160' });
  expect(unsaved.isEntered(held)).toBe(false);
});

describe('two people change one record, each another field', () => {
  const user = {
    showtoast: vi.fn(),
    internetchecker: vi.fn(),
    giveWay: () => undefined,
    forgetFailedSave: vi.fn(),
    whileSaving: <T>(answer: T) => answer,
  };
  type Stored = { remark: string; phone: string; closed?: boolean };
  const save = ({ unsaved, held }: ReturnType<typeof formOf>, stored?: Stored) => {
    const record: StoredRecord<Stored, typeof entry> = {
      request: stored ? of(stored) : throwError(() => new Error()),
      again: vi.fn(),
      read: ({ closed, ...fields }) => (closed ? isClosed : fields),
    };
    return unsaved.catchUp(user as unknown as UserService, held, record);
  };

  it('and both changes stay', async () => {
    const form = formOf({ remark: 'Met Anil' });
    expect(await save(form, { remark: '', phone: '98161' })).toBe(true);
    expect(form.held).toMatchObject({ remark: 'Met Anil', phone: '98161' });
  });

  it('and nothing is sent without the record, or after it was closed', async () => {
    const form = formOf({ remark: 'Met Anil' });
    expect([await save(form), await save(form, { remark: '', phone: '', closed: true })]).toEqual([false, false]);
    expect(user.internetchecker).toHaveBeenCalledTimes(1);
    expect(user.showtoast.mock.calls).toEqual([[`${isClosed} Nothing was saved.`]]);
    expect(form.held.phone).toBe('98160');
  });

  it('and what was sent without an answer stays its own, also once it is put back', async () => {
    const form = formOf({ phone: '98161' });
    await save(form, { remark: '', phone: '98160' });
    form.held.phone = '98160';
    await save(form, { remark: '', phone: '98161' });
    expect(form.held.phone).toBe('98160');
  });
});
