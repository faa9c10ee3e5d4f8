const { createHash } = require('node:crypto');
const { readFileSync } = require('node:fs');
const { relative } = require('node:path');
const { createTransformer } = require('babel-jest');

/** Jest has no `import()`. On the phone it is a `require` that answers a moment later, and so it is here. */
const lazyImports = ({ template }) => ({
  visitor: {
    CallExpression(path) {
      const { callee, arguments: names } = path.node;
      if (callee.type !== 'Import') return;
      path.replaceWith(template.expression.ast`Promise.resolve().then(() => require(${names[0]}))`);
    },
  },
});

const babel = createTransformer({
  presets: ['babel-preset-expo'],
  plugins: [lazyImports],
  // Without the engine, classes run in sloppy mode and hide a lost `this`.
  caller: { name: 'metro', bundler: 'jest', platform: 'android', engine: 'hermes' },
});

const tools = createHash('sha1')
  .update(readFileSync(__filename))
  .update(readFileSync(require.resolve('../../../package-lock.json')));

module.exports = {
  process: babel.process,
  // Jest's own key holds the project's folder, so each checkout would spend a minute on the same libraries.
  getCacheKey: (code, path, { config }) =>
    tools.copy().update(relative(config.rootDir, path)).update(code).digest('hex'),
};
