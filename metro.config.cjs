const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);
config.resolver.assetExts.push('woff2');
// The server, the tests and the tools live beside the app and are never bundled.
config.resolver.blockList = [/\/(server|tests|tools|dist|\.data|test-results)\/.*/, /.*\.test\.tsx?$/];

module.exports = config;
