import { UserService } from '../../session/user/user.service';
import { markedRemark, queuedVisit, Visit, visitRequest } from './visit-record';

const now = new Date(2026, 2, 5, 9, 7, 3);
const user = {
  varUsr: 'RAVI',
  varCompany: 'R&D',
  varParam: '&CNSTR=x',
  nomachine: 'N',
  phoneyn: 'Y',
  appmode_yn: 'Y',
  getvarParam: () => '&CNSTR=x',
} as UserService;
const visit: Visit = { party: 'A & B', remark: 'Fine', action: 'VISIT AGAIN', followdt: '06-MAR-2026', img: 'a+b=' };

describe('the record of a visit', () => {
  it.each([
    ['CHECKIN', 'meter_reading=0&IMG=a%2Bb%3D', 45],
    ['DASHBOARD', 'ALLOW_TRANSPORT=&NOMACHINE=N', 46],
  ] as const)('from the %s has its own field order, with each value encoded once', (writer, end, count) => {
    const body = visitRequest(user, visit, writer, now);
    expect(body).toMatch(/^&CNSTR=x&LLUSR=RAVI&PARTY=A%20%26%20B&COMPNM=R%26D&LATI=&LNG=&REMARKS=Fine&/);
    expect(body.endsWith(end)).toBe(true);
    expect(body.split('&').length - 2).toBe(count);
  });

  it('is queued with its picture encoded, and without seconds or unset fields', () => {
    const entry = JSON.parse(JSON.stringify(queuedVisit(user, visit, 7, now)));
    expect(entry).toMatchObject({ CONN: '&CNSTR=x', IMG: 'a%2Bb%3D', dttm: '05-MAR-2026 9:07', SNO_LOCAL: 7 });
    expect([Object.keys(entry).slice(0, 8).at(-1), 'LATI' in entry, 'RECEIPT_START_NO' in entry]).toEqual([
      'PKGMODE',
      false,
      false,
    ]);
  });

  it("names the app's version in the remark", () => {
    localStorage.setItem('dorvik_verno', '3');
    expect(markedRemark(user, 'Fine', 'browser')).toBe('[Web- 3]  Fine');
  });
});
