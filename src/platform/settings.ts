/** A deployment's `settings.json`, beside `index.html`. By default only the map's addresses are on another host. */
export interface Settings {
  tenant: string;
  /** The API folder; its path ends in /tesmar/api/. */
  main_varUrl: string;
  image_server: string;
  callUrl: string;
  cloud_image: string;
  report_folder: string;
  bot_api: string;
  bot_token: string;
  share_host: string;
  email_service: string;
  status_mail: string;
  map_key: string;
  map_script: string;
  /** The host of links to the map service's own pages, such as directions to a place. */
  map_host: string;
  /** The text of the provider's link in the main menu, and the address that it opens. */
  provider: string;
  provider_apps: string;
  /** The 19 characters that the server and the app append to a password before base64. */
  password_suffix: string;
  /** SHA-256 of the upper-case passwords that unlock renaming a party and the map of a colleague's day. */
  rename_password_sha256: string;
  map_password_sha256: string;
  /** Without a map key, the app only sketches maps. This lets the sketch's beelines count as travelled distances. */
  map_sketch: boolean;
  /** Users who may log in whatever time zone their device is set to. */
  timezone_exempt: string[];
}

export const settings: Settings = {
  tenant: '161',
  main_varUrl: '/tesmar/api/',
  image_server: '/image/tesmar/api/',
  callUrl: '/telephony/makeCall.php',
  cloud_image: '/dorvik_cloud_image/upload.php',
  report_folder: '/dorvik/TCPDF/reports/',
  bot_api: '/messenger',
  bot_token: '',
  share_host: location.origin,
  email_service: '/py/',
  status_mail: '/mail/tesmar/',
  map_key: '',
  map_script: 'https://maps.googleapis.com/maps/api/js',
  map_host: 'https://www.google.com',
  provider: location.host,
  provider_apps: location.origin,
  password_suffix: '',
  rename_password_sha256: '',
  map_password_sha256: '',
  map_sketch: false,
  timezone_exempt: ['TEST1', 'C.ENTRY', 'C.MIREL'],
};

/** `index.html` sends this request itself, so that the settings load at the same time as the app's own files. */
declare const settingsAnswer: Promise<Response>;

export async function loadSettings(): Promise<void> {
  try {
    const answer = await settingsAnswer;
    // For a missing file, static servers may send `index.html`.
    if (answer.ok && answer.headers.get('content-type')?.includes('json')) Object.assign(settings, await answer.json());
  } catch (failure) {
    console.warn('settings.json could not be read; the defaults hold', failure);
  }
}
