import { askBeforeUnload, inReportWindow } from './windows';

it.each<[string, () => Promise<boolean>, number]>([
  ['stays for what is printed', () => Promise.resolve(true), 0],
  ['closes where nothing came', () => Promise.resolve(false), 1],
  ['closes where nobody answered', () => Promise.reject(new Error('offline')), 1],
])('a report opens its window within the tap, which %s', async (_, print, closed) => {
  const shown = { close: vi.fn(), location: {} };
  const open = vi.spyOn(window, 'open').mockReturnValue(shown as unknown as Window);
  const printing = inReportWindow(print).catch(() => undefined);
  expect(open).toHaveBeenCalledTimes(1);
  await printing;
  expect(shown.close).toHaveBeenCalledTimes(closed);
  open.mockRestore();
});

it('a tapped phone number costs nothing, a reload does', async () => {
  askBeforeUnload(() => true);
  const asks = (): boolean => !dispatchEvent(new Event('beforeunload', { cancelable: true }));
  const link = document.createElement('a');
  link.href = 'tel:9811000000';
  const asked: boolean[] = [];
  link.addEventListener('click', event => {
    event.preventDefault();
    asked.push(asks());
  });
  document.body.append(link);
  link.click();
  await new Promise(done => setTimeout(done));
  expect([...asked, asks()]).toEqual([false, true]);
  link.remove();
});
