const { writeFileSync } = require('node:fs');
const { join, relative, sep } = require('node:path');
const { getDefaultConfig } = require('expo/metro-config');
const { forTheWeb } = require('./tools/web/libraries.cjs');

const config = getDefaultConfig(__dirname);
config.resolver.assetExts.push('woff2');
// The server, the tests and the tools live beside the app and are never bundled.
const beside = ['server', 'tests', 'tools', 'dist', '.data', 'test-results'].map((folder) =>
  join(__dirname, folder, sep).replace(/[.*+?^${}()|[\]\\]/g, '\\$&'),
);
config.resolver.blockList = [new RegExp(`^(${beside.join('|')}).*`), /.*\.test\.tsx?$/];

config.resolver.resolveRequest = (context, name, platform) => {
  // A megabyte of icons for the router's native tabs, which the app does not have.
  if (name.startsWith('@expo-google-fonts/material-symbols/')) return { type: 'empty' };
  const found = context.resolveRequest(context, name, platform);
  if (platform === 'web') return forTheWeb(found, context);
  // Every animated view would bring the functions along that move what comes and goes, and a phone compile them at each
  // start. Those animations bring them too.
  if (/animationsManager$/.test(name) && /AnimatedComponent\.tsx$/.test(context.originModulePath)) {
    return { type: 'empty' };
  }
  // Its toolbars, which the app does not have either, would need a second kit of native controls. That is no part of the
  // phone's build: see `exclude` in package.json.
  const isToolbar = /expo-router.*[/\\]toolbar[/\\].*\.android\.js$/.test(found.filePath);
  return isToolbar ? { ...found, filePath: found.filePath.replace('.android.js', '.js') } : found;
};

// These libraries are large, and an opening needs a part of them: each of their modules runs when it is first used. Not so
// the app's own, some of which begin to listen as they run. Metro looks up every file in `blockList`.
const RUN_AT_FIRST_USE =
  /[/\\]node_modules[/\\](expo-router|react-native-(web|reanimated|keyboard-controller))[/\\]/;
const others = new Proxy({}, { has: (_list, file) => !RUN_AT_FIRST_USE.test(file) });
const usual = config.transformer.getTransformOptions;
config.transformer.getTransformOptions = async (entries, options, dependenciesOf) => {
  if (options.dev) return usual(entries, options, dependenciesOf);
  const { transform } = options.platform === 'web' ? {} : await usual(entries, options, dependenciesOf);
  return { transform: { ...transform, inlineRequires: { blockList: others } } };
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
