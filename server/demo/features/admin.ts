import type { Company } from '../../tables';

const editions = ['TASK', 'COMPLAINT', 'PROJECT', 'MARKETING', 'DORVIK', 'SUPERVISOR'];

/** Adds the data of the dashboard and administration to a demo company. */
export function addAdministration(company: Company): void {
  for (const user of company.users) {
    if (user.agent_dealer === 'ADMIN') user.login = { ...user.login, defusr: 'Y' };
  }
  company.subadmins = { MEENA: ['AMIT', 'SUNIL'] };
  const others = company.users.filter(({ USR }) => USR !== 'ADMIN').map(({ USR }) => USR);
  company.telegramMarks = { MEENA: ['AMIT', 'SUNIL'], ADMIN: others };
  company.videos = editions.map(NAME => ({ NAME, PRODISC: 'Your first day', PRODCONS: '/help/first-day.webm' }));

  company.categoryPictures = {};

  // Two groups for messages: parties in VIP are reached by phone, and those in DLR by the id of a group chat.
  company.parties.slice(0, 24).forEach((party, i) => {
    party.PGRP = i % 4 ? 'VIP' : 'DLR';
    party.MKTMGR = i % 4 ? '' : `9198110000${10 + i}-group`;
  });
  company.items.slice(0, 6).forEach(item => {
    item.NAR = item.IMGPATH = `/help/imgs/items/${item.CODE}.svg`;
  });
}
