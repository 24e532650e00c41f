import { demoPassword, timezone } from './demo/companies';
import type { Company } from './tables';

/** The names and logins of the demo companies, by edition. */
const companies: Record<string, [name: string, logins: string]> = {
  TASK: ['Tasks', 'RAVI (supervisor), AMIT (technician), ADMIN (manager)'],
  COMPLAINT: ['Complaints', 'MEENA (takes the calls), AMIT (technician), ADMIN (manager)'],
  PROJECT: ['Projects', 'RAVI (supervisor), AMIT (technician), ADMIN (manager)'],
  MARKETING: ['Field sales', 'JOSEPH (sales), ADMIN (manager)'],
  DORVIK: ['Shop counter', 'RAVI (at the counter), JOSEPH (at one without a network), ADMIN (manager)'],
  SUPERVISOR: ['Patrols', 'RAVI (works without a network), ADMIN (manager)'],
  OPTION: ['All of these', 'ADMIN (changes from one to another)'],
};

/** Containers and remote machines run in UTC, while the browser that opens the app mostly doesn't. */
const zoneHint =
  timezone === 'UTC'
    ? `
  Only browsers in this machine's time zone, UTC, can log in. For another one: TZ=Europe/Paris npm start`
    : '';

/** The text that the server prints to the terminal when it is ready. */
export function welcome(held: Company[], appPort: number | string, port: number): string {
  const lines = held.map(({ tenant, edition }) => {
    const [name, logins] = companies[edition];
    return `  ${name.padEnd(13)} http://localhost:${appPort}/login?id=${tenant}   ${logins}`;
  });
  const [discounts] = held.flatMap(({ counter }) => counter.POS_DISCPWD?.[0]?.NAME ?? []);
  return `
Velmora is ready. Every demo login has the password ${demoPassword}.

${lines.join('\n')}

  To open another company, log out first.
  The counter opens from the dashboard, with "Sale/View Order". Its discounts have the password ${discounts}.
  What the app sent by messenger, mail or printer: http://localhost:${port}/outbox${zoneHint}
`;
}
