import { crc32, deflateSync } from 'node:zlib';
import { getFormatDt } from '../../../src/platform/dates';
import type { Company, Files } from '../../tables';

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

/** Adds a checklist for each weekday. The first task of each is already done, with photos. */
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
        IMG: isDone ? '/tesmar/imgs/checklists/done-1.png' : null,
        DONE_DT: isDone ? getFormatDt(Date.now()) : '',
      });
    });
  });
  company.counters['CHECKLIST'] = company.checklists.length;
}

/** Draws a simple PNG picture: a grey wall above a coloured floor. */
function photo([red, green, blue]: number[]): Buffer {
  const [width, height] = [400, 280];
  const chunk = (type: string, data: Buffer): Buffer => {
    const body = Buffer.concat([Buffer.from(type), data]);
    const [length, sum] = [Buffer.alloc(4), Buffer.alloc(4)];
    length.writeUInt32BE(data.length);
    sum.writeUInt32BE(crc32(body));
    return Buffer.concat([length, body, sum]);
  };
  const row = (y: number): Buffer =>
    Buffer.from([0, ...Array.from({ length: width }, () => (y < 170 ? [214, 219, 226] : [red, green, blue])).flat()]);
  const head = Buffer.alloc(13);
  head.writeUInt32BE(width);
  head.writeUInt32BE(height, 4);
  head.set([8, 2], 8);
  const lines = Buffer.concat(Array.from({ length: height }, (_, y) => row(y)));
  const signature = Buffer.from('89504e470d0a1a0a', 'hex');
  return Buffer.concat([
    signature,
    chunk('IHDR', head),
    chunk('IDAT', deflateSync(lines)),
    chunk('IEND', Buffer.alloc(0)),
  ]);
}

/** Stores the photos of the tasks that are done: two, though there is room for three. */
export function putChecklistPhotos(files: Files): void {
  for (const [i, colour] of [
    [138, 90, 43],
    [27, 127, 59],
  ].entries())
    files.put(`checklists/done-${i + 1}.png`, photo(colour));
}
