const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);
config.resolver.assetExts.push('woff2');
// The server, the tests and the tools live beside the app and are never bundled.
const beside = ['server', 'tests', 'tools', 'dist', '.data', 'test-results'].map((folder) =>
  `${__dirname}/${folder}/`.replace(/[.*+?^${}()|[\]\\]/g, '\\$&'),
);
config.resolver.blockList = [new RegExp(`^(${beside.join('|')}).*`), /.*\.test\.tsx?$/];

module.exports = config;
