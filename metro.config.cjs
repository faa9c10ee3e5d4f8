const { join } = require('node:path');
const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);
config.resolver.assetExts.push('woff2');
// The server, the tests and the tools live beside the app and are never bundled.
const beside = ['server', 'tests', 'tools', 'dist', '.data', 'test-results'].map((folder) =>
  `${__dirname}/${folder}/`.replace(/[.*+?^${}()|[\]\\]/g, '\\$&'),
);
config.resolver.blockList = [new RegExp(`^(${beside.join('|')}).*`), /.*\.test\.tsx?$/];

// In the browser, react-native's own Dimensions and Modal are ours, so that no screen has to know of the frame
// that the app stands in, or of the browser's Back. Each stand-in itself still gets the library's.
const standIns = { Dimensions: 'Dimensions.web.ts', Modal: 'Modal.web.tsx' };
const LIBRARY_PIECE =
  /react-native-web[\\/]dist[\\/](?:cjs[\\/])?exports[\\/](Dimensions|Modal)[\\/]index\.js$/;
config.resolver.resolveRequest = (context, name, platform) => {
  const found = context.resolveRequest(context, name, platform);
  const piece = LIBRARY_PIECE.exec(found.filePath ?? '')?.[1];
  const filePath = piece && join(__dirname, 'src/platform/window', standIns[piece]);
  return filePath && filePath !== context.originModulePath ? { type: 'sourceFile', filePath } : found;
};

module.exports = config;
