/** Capacitor, which only the installed app has. */
const frame = (globalThis as { Capacitor?: { isNativePlatform(): boolean; getPlatform(): string } }).Capacitor;
const installed = frame?.isNativePlatform() ?? false;

/** From this width on, a page has room for a list beside its details. */
const wide = '(min-width: 768px)';

export const deviceKind = (): 'app' | 'browser' =>
  installed && frame?.getPlatform() === 'android' ? 'app' : 'browser';

/** "desktop" in a wide window, else "android", "ios" or "mobileweb". */
export function firstPlatformName(): string {
  if (matchMedia(wide).matches) return 'desktop';
  return installed ? (frame?.getPlatform() ?? '') : 'mobileweb';
}

/**
 * Whether the app was opened from an iPhone's home screen. A download would replace it in its only window, with no way
 * back. An app in a Mac's Dock is `standalone`, too, but saves files as a browser does.
 */
export const hasOneWindow = !!(navigator as { standalone?: boolean }).standalone && navigator.maxTouchPoints > 0;

export const onWidthChange = (action: () => void): void => matchMedia(wide).addEventListener('change', action);

/**
 * Whether the user points with a finger. The window's width doesn't tell: tablets, and phones that show desktop pages,
 * have wide ones, too.
 */
export const isTouched = (): boolean => matchMedia('(pointer: coarse)').matches;

/** Styles the status bar of the installed app; a browser has none. */
export async function showStatusBar(): Promise<void> {
  if (!installed) return;
  const { StatusBar, Style } = await import('@capacitor/status-bar');
  await StatusBar.setStyle({ style: Style.Default });
}

/**
 * Writes the text to a file and lets the user share it, since the installed app's web view can't save downloads from
 * memory. Returns false in a browser, which can.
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
  // Rejects when the user cancels.
  await Share.share({ title: name, files: [uri] }).catch(() => undefined);
}

export async function hideSplash(): Promise<void> {
  if (!installed) return;
  const { SplashScreen } = await import('@capacitor/splash-screen');
  await SplashScreen.hide();
}
