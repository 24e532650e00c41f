import { inReportWindow } from './windows';

it.each<[string, () => Promise<boolean>, number]>([
  ['keeps it for the printed report', () => Promise.resolve(true), 0],
  ['closes it if nothing is printed', () => Promise.resolve(false), 1],
  ['closes it if the request fails', () => Promise.reject(new Error('offline')), 1],
])('opens the report window within the tap, and %s', async (_, print, closed) => {
  const shown = { close: vi.fn(), location: {} };
  const open = vi.spyOn(window, 'open').mockReturnValue(shown as unknown as Window);
  const printing = inReportWindow(print).catch(() => undefined);
  expect(open).toHaveBeenCalledTimes(1);
  await printing;
  expect(shown.close).toHaveBeenCalledTimes(closed);
  open.mockRestore();
});
