import { defaultDateRange } from '../../src/platform/dates';
import { changes, Scripts } from '../call';
import { issueHandle, loginOf } from '../login';

/** What the login sequence, the edition switch and the start pages ask. */
export const sessionScripts: Scripts = {
  'compinfo.php': ({ company }) => [company.info],

  'lgusrdet.php': ({ company, user }) => {
    const party = company.parties.find(({ AGENT }) => AGENT === user.USR) ?? company.parties[0];
    const { PARTY, GSTIN, ADD1, ADD2, ADD3, BGRP, AGENT, TERMS } = party;
    return [{ PARTY, GSTIN, ADD1, ADD2, ADD3, BGRP, AGENT, TERMS }];
  },

  'order_mindt.php': ({ company }) => [{ ORDER_MINDT: company.info.SDATE }],
  'P_item_list.php': ({ company }) => company.items,
  'gentbl_online.php': ({ company }) => company.settings,
  'getcommon_gentbl.php': call => call.settings(call.text('TYPE')),
  'getdata_dates.php': () => defaultDateRange(),

  'devparty.php': ({ parties }) => ({ data: parties }),

  /** A login of the edition "OPTION" may change to the companies that its own users table names. */
  'companies_apptype.php': changes(({ data, home, user, text }) => {
    const login = loginOf(data, text('CNSTR'));
    const own = home.edition === 'OPTION' ? home.users.find(({ USR }) => USR === user.USR)?.companies : undefined;
    return data.companies
      .filter(({ tenant, users }) => own?.includes(tenant) && users.some(({ USR }) => USR === user.USR))
      .map(({ edition, tenant, connusr }) => ({
        APP_TYPE: edition,
        CONNSTR: issueHandle(data, { tenant, user: user.USR, home: home.tenant, login }),
        CONNUSR: connusr,
      }));
  }),
};
