// npm test: everything, from a fresh clone. CI calls exactly this.
import { buildServer, commandOf, sideBySide } from './setup.mjs';

await sideBySide([
  { name: 'packages', args: ['tools/setup.mjs'], isQuiet: true },
  { name: 'browser', args: ['tools/browser.mjs'], isQuiet: true },
]);
buildServer();
// Each worker loads and warms up the same libraries: more of them would only take from the browser tests.
process.env.VITEST_MAX_WORKERS ??= '3';
process.env.BUILD_WORKERS ??= '2';
// All at once, for the browser tests alone would leave a fifth of the processors idle.
await sideBySide([
  { name: 'browser tests', args: [commandOf('@playwright/test'), 'test'], isLive: true },
  { name: 'checks', args: ['tools/check.mjs'] },
  { name: 'phone tests', args: ['tools/testPhone.mjs'] },
  { name: 'phone bundle', args: ['tools/phoneBundle.mjs'], isQuiet: true },
]);
