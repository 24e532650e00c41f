import { Direction, staying } from './page-stack';

const pages = ['/new-task-in', '/checkin', '/saleord-fre'].map(url => ({ url }));

it.each<[Direction, string, string[]]>([
  ['forward', '/newparty', ['/new-task-in', '/checkin', '/saleord-fre']],
  ['forward', '/checkin', ['/new-task-in', '/checkin']],
  ['back', '/checkin', ['/new-task-in', '/checkin']],
  ['back', '/home', []],
  ['root', '/checkin', ['/checkin']],
  ['root', '/dashboard', []],
])('navigating "%s" to %s keeps these pages open: %s', (direction, target, stay) => {
  expect(staying(pages, target, direction).map(({ url }) => url)).toEqual(stay);
});
