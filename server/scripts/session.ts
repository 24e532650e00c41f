import { defaultDateRange } from '../../src/platform/dates';
import { sum } from '../../src/platform/money';
import { changes, Scripts } from '../call';
import { isOpen, issueHandle, loginOf } from '../login';
import { listedParties } from '../party-table';
import { soldSince } from './pos';

/** Scripts for the login, the switch to another edition and the start pages. */
export const sessionScripts: Scripts = {
  'compinfo.php': ({ company }) => [company.info],

  'lgusrdet.php': ({ company, user }) => {
    const party = company.parties.find(({ AGENT }) => AGENT === user.USR) ?? company.parties[0];
    const { PARTY, GSTIN, ADD1, ADD2, ADD3, BGRP, AGENT, TERMS } = party;
    return [{ PARTY, GSTIN, ADD1, ADD2, ADD3, BGRP, AGENT, TERMS }];
  },

  'order_mindt.php': ({ company }) => [{ ORDER_MINDT: company.info.SDATE }],
  'P_item_list.php': call => {
    const sold = soldSince(call);
    return call.company.items.map(item =>
      item.CALSTOCK === 'Y' ? { ...item, CURSL: String(sum([item.CURSL, sold.get(item.CODE)])) } : item,
    );
  },
  'gentbl_online.php': ({ company }) => company.settings,
  'getcommon_gentbl.php': call => call.settings(call.text('TYPE')),
  'getdata_dates.php': () => defaultDateRange(),

  'devparty.php': call => ({ data: listedParties(call) }),

  /** Lists the companies to which a user of the edition "OPTION" may switch, each with a connection string. */
  'companies_apptype.php': changes(({ data, home, user, text }) => {
    const login = loginOf(data, text('CNSTR'));
    const own = home.edition === 'OPTION' ? home.users.find(({ USR }) => USR === user.USR)?.companies : undefined;
    return data.companies
      .filter(({ tenant, users }) => own?.includes(tenant) && users.some(held => held.USR === user.USR && isOpen(held)))
      .map(({ edition, tenant, connusr }) => ({
        APP_TYPE: edition,
        CONNSTR: issueHandle(data, { tenant, user: user.USR, home: home.tenant, login }),
        CONNUSR: connusr,
      }));
  }),
};
