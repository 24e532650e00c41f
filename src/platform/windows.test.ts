import { inReportWindow } from './windows';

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
