import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { GentblRow } from './rows';
import { AppStorage } from './storage';
import { UserService } from './user/user.service';

describe("the company's settings", () => {
  const setUp = () => {
    TestBed.resetTestingModule().configureTestingModule({ providers: [provideHttpClient()] });
    return TestBed.inject(UserService);
  };

  it.each<[GentblRow, keyof UserService, string]>([
    [{ TYPE: 'ATTENDANCE CHECKIN FORM', NAME: 'Y' }, 'attendance_checkin_form', 'Y'],
    [{ TYPE: 'ATTENDANCE CHECKIN FORM', NAME: 'X' }, 'attendance_checkin_form', 'N'],
    [{ TYPE: 'CURRENT PARTY', NAME: '' }, 'current_party', 'N'],
    [{ TYPE: 'DASHBOARD BUTTONS', PRODISC: '4', PRODCONS: 'collection' }, 'expense_mode', 'COLLECTION'],
    [
      { TYPE: 'TRANSPORT ATTENDANCE CHECKIN', NAME: 'Y', PRODISC: 'Y', PRODCONS: 'N' },
      'transport_attendance_checkin_disable',
      'Y',
    ],
    [{ TYPE: 'FEEDBACK ALLOWED', NAME: 'Y' }, 'feedback_allowed', 'N'],
  ])('%o sets %s to "%s"', (row, field, value) => {
    const user = setUp();
    user.setgentbl_info([row]);
    expect(user[field]).toBe(value);
  });

  it('are restored from the storage', async () => {
    const user = setUp();
    await TestBed.inject(AppStorage).set('GENTBL_ONLINE', [{ TYPE: 'SHOWALLPARTY', NAME: 'Y' }]);
    await user.restoreSettings();
    expect([user.showparty, user.filter_gentbl('SHOWALLPARTY').length]).toEqual(['Y', 1]);
  });
});
