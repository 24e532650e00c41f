import type { AnyRow, StatusReply } from '../../src/session/rows';
import { Call, changes, Scripts } from '../call';

const refused = (MESSAGE: string): StatusReply => ({ STATUS: 'error', MESSAGE });
const same = (a: string | null | undefined, b: string): boolean => a?.toUpperCase() === b.toUpperCase();

const smsGroups = ({ settings }: Call): AnyRow[] =>
  settings('SMS GROUP').map(({ NAME, PRODISC, PRODCONS }) => ({ GRP: NAME, HEADING: PRODISC, BHEAD: PRODCONS }));

function saveSmsGroup(call: Call): StatusReply {
  const [NAME, PRODISC] = [call.text('GRP').trim().toUpperCase(), call.text('HEADING').trim()];
  if (!NAME || NAME.length > 3 || !PRODISC) return refused('A group needs a code of up to 3 characters and a heading.');
  const isThere = smsGroups(call).some(({ GRP }) => GRP === NAME);
  if (call.isTaken(`SMS GROUP ${NAME}`, isThere)) return refused(`The group ${NAME} is there already.`);
  const PRODCONS = call.text('ID') === 'Y' ? 'Y' : 'N';
  if (!isThere) call.company.settings.push({ TYPE: 'SMS GROUP', NAME, PRODISC, PRODCONS });
  return { STATUS: 'success' };
}

function saveItem(call: Call): StatusReply {
  const NAME = call.text('NAME').trim();
  const IMGPATH = call.text('IMG');
  const { items } = call.company;
  if (!NAME || !IMGPATH.startsWith('/tesmar/imgs/')) return refused('An item needs a name and an uploaded picture.');
  const isThere = items.some(item => same(item.NAME, NAME));
  if (call.isTaken(`ITEM ${NAME}`, isThere)) return refused(`${NAME} is there already.`);
  if (isThere) return { STATUS: 'success' };
  const CODE = String(Math.max(...items.map(item => Number(item.CODE))) + 1);
  items.push({ CODE, NAME, ALTCODE: `A${CODE}`, IMGPATH, RATE: '0', UNIT: 'PCS' });
  return { STATUS: 'success' };
}

const isSave = ({ text }: Call): boolean => text('MODE') === 'SAVE';

/** Scripts for settings by type, and for the short lists that users can extend: message groups and products. */
export const listScripts: Scripts = {
  'list_parameters.php': ({ settings, text }) => [{ [text('type')]: settings(text('type')) }],
  'compdet_gentbl.php': ({ settings, text }) => settings(text('type')),

  'pgrp_list.php': changes(
    call =>
      call.text('MODE') === 'SAVE'
        ? saveSmsGroup(call)
        : { pgrp: smsGroups(call), USER_LIST: call.company.users.map(({ USR }) => ({ ENTUSR: USR })) },
    isSave,
  ),

  'saveProduct.php': changes(
    call => (call.text('MODE') === 'SAVE' ? saveItem(call) : { STATUS: 'success', DATA: call.company.items }),
    isSave,
  ),
};
