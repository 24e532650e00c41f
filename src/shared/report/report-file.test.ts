import { UserService } from '../../session/user/user.service';
import { downloadReport } from './report-file';

it.each<[unknown, string]>([
  ['Tasks-5.xlsx', '/api/download.php?file=Tasks-5.xlsx'],
  [{ MESSAGE: 'Orders 5.xls' }, '/api/download.php?file=files/Orders%205.xls'],
  [{ STATUS: 'success', MESSAGE: 'Orders.csv' }, '/api/download.php?file=files/Orders.csv'],
  [{ STATUS: 'error', MESSAGE: 'Orders.xlsx' }, 'Orders.xlsx'],
  [{ MESSAGE: 'ORA-01403: no data found' }, 'ORA-01403: no data found'],
  [{ MESSAGE: '../server.csv' }, '../server.csv'],
  [[{ errocr: 'Not Allowed', message: 'Ask your manager.' }], 'Ask your manager.'],
  [undefined, 'Some error occurred in service'],
])('the response %j leads to the download or message "%s"', (answer, expected) => {
  const showtoast = vi.fn();
  const opened = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
    showtoast(this.getAttribute('href'));
  });
  downloadReport({ varUrl: '/api/', showtoast } as unknown as UserService, answer);
  expect(showtoast).toHaveBeenCalledExactlyOnceWith(expected);
  opened.mockRestore();
});
