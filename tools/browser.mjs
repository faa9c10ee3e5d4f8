// The browser that tests and measurements drive.
import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { run } from './setup.mjs';

const {
  CHROMIUM_PATH,
  PATH = '',
  PROGRAMFILES,
  'PROGRAMFILES(X86)': PROGRAMFILES_32,
  LOCALAPPDATA,
} = process.env;

const within = (folders, names) =>
  names.flatMap((name) => folders.filter(Boolean).map((folder) => join(folder, name)));

const PLACES = [
  ...within(PATH.split(delimiter), [
    // The same browser without its own windows and menus, which cost a fifth of a test's time.
    'chromium-headless-shell',
    'chromium',
    'chromium-browser',
    'google-chrome',
    'google-chrome-stable',
  ]),
  ...within(
    ['/Applications'],
    ['Google Chrome', 'Chromium', 'Microsoft Edge'].map((name) => `${name}.app/Contents/MacOS/${name}`),
  ),
  ...within(
    [PROGRAMFILES, PROGRAMFILES_32, LOCALAPPDATA],
    ['Google/Chrome/Application/chrome.exe', 'Microsoft/Edge/Application/msedge.exe'],
  ),
];

const browserPath = () => CHROMIUM_PATH || PLACES.find((place) => existsSync(place));

export const FEATURES_OFF = [
  // Every new window would load its address bar's menus as pages of their own, and keep a process in reserve:
  // together as much work as starting the app.
  'WebUIOmniboxPopup',
  'WebUIOmniboxAimPopup',
  'SpareRendererForSitePerProcess',
  // Two pages that call each other would first have to look up each other's made-up names.
  'WebRtcHideLocalIpsWithMdns',
  // This list takes the place of Playwright's, so it repeats what we need of that.
  'AimEnabled',
  'AvoidCorsURLLoaderRestartOnRedirect',
  'AvoidUnnecessaryBeforeUnloadCheckSync',
  'DestroyProfileOnBrowserClose',
  'HttpsFirstBalancedModeAutoEnable',
  'HttpsUpgrades',
  'LensOverlay',
  'MediaRouter',
  'NetworkTimeServiceQuerying',
  'OptimizationHints',
  'PaintHolding',
  'PreconnectToSearch',
];

/** What Playwright starts the browser with. */
export const launchOptions = (...args) => ({
  executablePath: browserPath(),
  args: [`--disable-features=${FEATURES_OFF}`, '--font-render-hinting=none', ...args],
});

/** Installs Debian's package where that is ours to do, as on a build machine; elsewhere it says what is missing. */
function needBrowser() {
  if (browserPath()) return;
  if (process.getuid?.() !== 0 || !existsSync('/usr/bin/apt-get')) {
    console.error(
      'The browser tests need Chrome, Chromium or Edge. Install one, or name it in CHROMIUM_PATH.',
    );
    process.exit(1);
  }
  console.log('Installing a browser for the tests…');
  run('apt-get', ['update', '-qq']);
  run('apt-get', ['install', '-y', '-qq', '--no-install-recommends', 'chromium-headless-shell'], {
    DEBIAN_FRONTEND: 'noninteractive',
  });
}

if (process.argv[1] === import.meta.filename) needBrowser();
