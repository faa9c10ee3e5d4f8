// What the web build takes of its libraries: metro.config.cjs asks here for every import that it has resolved.
const { join } = require('node:path');

const root = join(__dirname, '../..');
const ours = (name) => join(root, 'src', name);

/** Files of the libraries, and what is bundled in their place. */
const STAND_INS = [
  // So that no screen has to know of the frame that the app stands in.
  [
    /react-native-web\/dist\/(cjs\/)?exports\/Dimensions\/index\.js$/,
    ours('platform/window/Dimensions.web.ts'),
  ],
  [
    /react-native-web\/dist\/(cjs\/)?exports\/StyleSheet\/index\.js$/,
    ours('platform/views/StyleSheet.web.ts'),
  ],
  [/react-native-web\/dist\/modules\/useLocale\/isLocaleRTL\.js$/, ours('platform/text/isLocaleRTL.web.ts')],
  [/expo-router\/build\/.*\/NativeStackView\.js$/, ours('platform/window/ScreenStack.web.tsx')],
  [/expo-router\/_ctx\.web\.js$/, ours('core/shell/fetchedRoutes.tsx')],
  [/expo-router\/build\/views\/SuspenseFallback\.js$/, ours('core/shell/ScreenComing.tsx')],
  // The router only sets its switches.
  [
    /react-native-screens\/lib\/module\/index\.js$/,
    join(root, 'node_modules/react-native-screens/lib/module/flags.js'),
  ],
];

// The router imports all that it offers, and with the web library's index all of that one too: a browser would load
// and run it at every opening. The app's own imports go past that index, and bring what they name.
const ROUTER_UNUSED = new RegExp(
  `expo-router/build/(${[
    'layouts/(Tabs|experimental-stack/index)',
    'standard-navigation/index',
    'link/ExpoLink',
    'views/(ErrorBoundary|Sitemap|Toast)',
  ].join('|')})\\.js$`,
);
const LIBRARY_INDEX = /react-native-web\/dist\/index\.js$/;
const TAKEN_FROM_INDEX =
  /\/exports\/(createElement|I18nManager|Image|Platform|Pressable|StyleSheet|Text|useColorScheme|View)\//;

const slashed = (path) => path.replaceAll('\\', '/');

exports.forTheWeb = (found, { originModulePath, dev }) => {
  const file = slashed(found.filePath ?? '');
  // A stand-in may itself build on what it replaces.
  const filePath = STAND_INS.find(([theirs, its]) => theirs.test(file) && its !== originModulePath)?.[1];
  if (filePath) return { type: 'sourceFile', filePath };
  const unused = LIBRARY_INDEX.test(slashed(originModulePath))
    ? file.includes('/exports/') && !TAKEN_FROM_INDEX.test(file)
    : ROUTER_UNUSED.test(file);
  // The tools of development use more of both.
  return unused && !dev ? { type: 'empty' } : found;
};
