/** The frame of an installed app; browsers have none. */
const frame = (globalThis as { Capacitor?: { isNativePlatform(): boolean; getPlatform(): string } }).Capacitor;
const installed = frame?.isNativePlatform() ?? false;

/** From this width on a page has room for a list beside its detail. */
const wide = '(min-width: 768px)';

export const deviceKind = (): 'app' | 'browser' =>
  installed && frame?.getPlatform() === 'android' ? 'app' : 'browser';

/** "desktop" where the window is wide, else the phone's kind. */
export function firstPlatformName(): string {
  if (matchMedia(wide).matches) return 'desktop';
  return installed ? (frame?.getPlatform() ?? '') : 'mobileweb';
}

/**
 * On an iPhone's home screen a download takes the app's only window, and no way leads back. An app in a Mac's Dock, which
 * knows the same sign, saves files as a browser does.
 */
export const hasOneWindow = !!(navigator as { standalone?: boolean }).standalone && navigator.maxTouchPoints > 0;

export const onWidthChange = (action: () => void): void => matchMedia(wide).addEventListener('change', action);

/** Whether it is a finger that points. Tablets, and phones that show desktop pages, have wide windows, too. */
export const isTouched = (): boolean => matchMedia('(pointer: coarse)').matches;

/** An installed app has a status bar and a splash screen; a browser has neither. */
export async function showStatusBar(): Promise<void> {
  if (!installed) return;
  const { StatusBar, Style } = await import('@capacitor/status-bar');
  await StatusBar.setStyle({ style: Style.Default });
}

/**
 * An installed app's web view saves no download that exists in memory alone: there the text is written as a file, and
 * the user says who or what gets it. False in a browser.
 */
export function shareText(name: string, text: string): boolean {
  if (!installed) return false;
  void writeAndShare(name, text);
  return true;
}

async function writeAndShare(name: string, data: string): Promise<void> {
  const [{ Directory, Encoding, Filesystem }, { Share }] = await Promise.all([
    import('@capacitor/filesystem'),
    import('@capacitor/share'),
  ]);
  const file = { path: name, data, directory: Directory.Cache, encoding: Encoding.UTF8 };
  const { uri } = await Filesystem.writeFile(file);
  // It rejects when the user turns away.
  await Share.share({ title: name, files: [uri] }).catch(() => undefined);
}

export async function hideSplash(): Promise<void> {
  if (!installed) return;
  const { SplashScreen } = await import('@capacitor/splash-screen');
  await SplashScreen.hide();
}
