import { defaultDateRange } from '../../src/platform/dates';
import { Scripts } from '../call';
import { issueHandle } from '../login';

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

  'devparty.php': ({ company, user, text }) => {
    const own = text('FIX_PARTY') === 'Y';
    return { data: own ? company.parties.filter(({ AGENT }) => AGENT === user.USR).slice(0, 1) : company.parties };
  },

  /** A user may work in every edition that knows the user. */
  'companies_apptype.php': ({ data, user }) =>
    data.companies
      .filter(({ edition, users }) => edition !== 'OPTION' && users.some(({ USR }) => USR === user.USR))
      .map(({ edition, tenant, connusr }) => ({
        APP_TYPE: edition,
        CONNSTR: issueHandle(data, { tenant, user: user.USR }),
        CONNUSR: connusr,
      })),
};
