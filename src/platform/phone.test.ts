import { dialled } from './phone';

it.each(['98110 00001', '098110-00001', '919811000001', '+91 98110 00001', '00919811000001'])(
  '%s is dialled once',
  typed => expect(dialled(typed)).toBe('+919811000001'),
);

it('a number abroad keeps its country', () => expect(dialled('+977 1 4220000')).toBe('+97714220000'));
