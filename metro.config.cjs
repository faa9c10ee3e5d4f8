const { writeFileSync } = require('node:fs');
const { join, relative, sep } = require('node:path');
const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);
config.resolver.assetExts.push('woff2');
// The server, the tests and the tools live beside the app and are never bundled.
const beside = ['server', 'tests', 'tools', 'dist', '.data', 'test-results'].map((folder) =>
  join(__dirname, folder, sep).replace(/[.*+?^${}()|[\]\\]/g, '\\$&'),
);
config.resolver.blockList = [new RegExp(`^(${beside.join('|')}).*`), /.*\.test\.tsx?$/];

// In the browser, react-native's own Dimensions and Modal are ours, so that no screen has to know of the frame
// that the app stands in, or of the browser's Back. Each stand-in itself still gets the library's.
const standIns = { Dimensions: 'Dimensions.web.ts', Modal: 'Modal.web.tsx' };
const LIBRARY_PIECE =
  /react-native-web[\\/]dist[\\/](?:cjs[\\/])?exports[\\/](Dimensions|Modal)[\\/]index\.js$/;
config.resolver.resolveRequest = (context, name, platform) => {
  // A megabyte of icons for the router's native tabs, which the app does not have.
  if (name.startsWith('@expo-google-fonts/material-symbols/')) return { type: 'empty' };
  const found = context.resolveRequest(context, name, platform);
  const piece = LIBRARY_PIECE.exec(found.filePath ?? '')?.[1];
  const filePath = piece && join(__dirname, 'src/platform/window', standIns[piece]);
  return filePath && filePath !== context.originModulePath ? { type: 'sourceFile', filePath } : found;
};

/** Who imports whom, outright or by `import()`: tools/web/pack.ts cuts the bundle by it. */
function noteGraph(file, { dependencies: modules }, idOf) {
  const graph = {};
  for (const { path, dependencies } of modules.values()) {
    const found = [...dependencies.values()].filter(({ absolutePath }) => modules.has(absolutePath));
    const ids = (lazy) =>
      found
        .filter(({ data }) => !!data.data.asyncType === lazy)
        .map(({ absolutePath }) => idOf(absolutePath));
    graph[idOf(path)] = { path: relative(__dirname, path), needs: ids(false), opens: ids(true) };
  }
  writeFileSync(file, JSON.stringify(graph));
}

if (process.env.MODULE_GRAPH) {
  const serialize = config.serializer.customSerializer;
  config.serializer.customSerializer = async (entry, before, graph, options) => {
    const bundle = await serialize(entry, before, graph, options);
    noteGraph(process.env.MODULE_GRAPH, graph, options.createModuleId);
    return bundle;
  };
}

module.exports = config;
