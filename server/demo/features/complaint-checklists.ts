import { getFormatDt } from '../../../src/platform/dates';
import type { Company } from '../../data';
import type { Files } from '../../files';

const days = ['SUN', 'MON', 'TUE', 'WED', 'THU', 'FRI', 'SAT'];
const lists: [name: string, ...tasks: [task: string, equipment: string][]][] = [
  ['Weekly stock count', ['Count the cold store', 'Scanner'], ['Check expiry dates', 'Date list']],
  ['Opening round', ['Clean the mixing line', 'Brush, hot water'], ['Test the metal detector', 'Test strip']],
  ['Water and air', ['Change the filter set', 'Filter set'], ['Read the air gauge', 'Gauge sheet']],
  ['Packing line', ['Oil the conveyor', 'Food-safe oil'], ['Check the seals', 'Pressure gauge']],
  ['Store room', ['Sweep behind the racks', 'Broom'], ['Check the traps', 'Gloves, torch']],
  ['Safety round', ['Test the fire alarm', 'Alarm key'], ['Check fire extinguishers', 'Check sheet']],
  ['Closing round', ['Wash the tanks', 'Hot water, soap'], ['Lock the cold store', 'Keys']],
];
const people = ['RAVI', 'AMIT', 'RAVI', 'MEENA'];

/** A checklist for each weekday. The first task of each is done already, with photos. */
export function addChecklists(company: Company): void {
  company.login.img_cnt = 3;
  company.settings.push(...['Morning', 'Evening', 'Night'].map(NAME => ({ TYPE: 'SHIFT', NAME })));
  lists.forEach(([BEATNM, ...tasks], weekday) => {
    people.forEach((USERNM, i) => {
      const [PARTYNM, EQUIPMENT] = tasks[i % tasks.length];
      const isDone = i === 0;
      company.checklists.push({
        SNO: String(company.checklists.length + 1),
        ENTDAY: days[weekday],
        BEATNM,
        PARTYNM: i < tasks.length ? PARTYNM : `${PARTYNM}, second time`,
        USERNM,
        ORDER_BY: String(i + 1),
        EQUIPMENT,
        SHIFT: i < tasks.length ? 'Morning' : 'Evening',
        ALLOCATE_TO: isDone ? 'Night team' : null,
        IMG: isDone ? '/tesmar/imgs/checklists/done-1.svg' : null,
        DONE_DT: isDone ? getFormatDt(Date.now()) : '',
      });
    });
  });
  company.counters['CHECKLIST'] = company.checklists.length;
}

const photo = (text: string, colour: string): string =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 400 280"><rect width="400" height="280" fill="${colour}"/>` +
  `<text x="200" y="150" font-family="sans-serif" font-size="28" fill="#fff" text-anchor="middle">${text}</text></svg>`;

/** The photos of the tasks that are done: two of three places are taken. */
export function addChecklistPhotos(files: Files): void {
  files.put('checklists/done-1.svg', Buffer.from(photo('Before', '#8a5a2b')));
  files.put('checklists/done-2.svg', Buffer.from(photo('After', '#1b7f3b')));
}
