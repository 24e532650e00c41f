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
  ['needs no confirmation if it is unchanged', {}, false],
  ['needs no confirmation if only a proposed value was emptied', { action: '' }, false],
  ['needs no confirmation if a missing value became an empty text', { note: '' }, false],
  ['needs a confirmation if a remark was typed', { remark: 'Met Anil' }, true],
  ['needs a confirmation if another action was chosen', { action: 'CLOSE' }, true],
  ['needs a confirmation if a stored value was emptied', { phone: '' }, true],
])('leaving a form %s', (_, typed, asks) => {
  const { unsaved, held } = formOf(typed);
  expect(unsaved.mayBeLeft(held)).toBe(asks ? 'ask' : true);
  expect(unsaved.mayBeLeft(held, true)).toBe(!asks);
});

it('updates untouched fields from the stored record, and keeps what was typed', () => {
  const { unsaved, held } = formOf({ remark: 'Met Anil', phone: '' });
  unsaved.renew(held, { remark: 'Called', phone: '98161', action: 'CLOSE', stops: ['Shop'] });
  expect(held).toMatchObject({ remark: 'Met Anil', phone: '', action: 'CLOSE', stops: ['Shop'] });
  Object.assign(held, { remark: '', phone: '98160' });
  expect(unsaved.isEntered(held)).toBe(false);
});

describe('saving a record that a colleague may have changed', () => {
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

  it('keeps the changes of both', async () => {
    const form = formOf({ remark: 'Met Anil' });
    expect(await save(form, { remark: '', phone: '98161' })).toBe(true);
    expect(form.held).toMatchObject({ remark: 'Met Anil', phone: '98161' });
  });

  it('saves nothing if the record cannot be loaded or was closed', async () => {
    const form = formOf({ remark: 'Met Anil' });
    expect([await save(form), await save(form, { remark: '', phone: '', closed: true })]).toEqual([false, false]);
    expect(user.internetchecker).toHaveBeenCalledTimes(1);
    expect(user.showtoast.mock.calls).toEqual([[`${isClosed} Nothing was saved.`]]);
    expect(form.held.phone).toBe('98160');
  });

  it('keeps a value that was changed back after a save without a response', async () => {
    const form = formOf({ phone: '98161' });
    await save(form, { remark: '', phone: '98160' });
    form.held.phone = '98160';
    await save(form, { remark: '', phone: '98161' });
    expect(form.held.phone).toBe('98160');
  });
});
