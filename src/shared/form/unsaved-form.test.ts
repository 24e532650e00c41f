import { UnsavedForm } from './unsaved-form';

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
