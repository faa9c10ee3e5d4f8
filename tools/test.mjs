// npm test: everything, from a fresh clone. CI calls exactly this.
import { commandOf, gatherTexts, sideBySide } from './setup.mjs';

await sideBySide([
  { name: 'packages', args: ['tools/setup.mjs'], isQuiet: true },
  { name: 'browser', args: ['tools/browser.mjs'], isQuiet: true },
]);
gatherTexts();
await sideBySide([
  { name: 'checks', args: ['tools/check.mjs'] },
  { name: 'web app', args: ['tools/build.mjs', 'web'], isQuiet: true },
]);
// The browser tests leave room for these.
await sideBySide([
  { name: 'browser tests', args: [commandOf('@playwright/test'), 'test'], isLive: true },
  { name: 'phone tests', args: ['tools/testPhone.mjs'] },
  { name: 'phone bundle', args: ['tools/build.mjs', 'android'], isQuiet: true },
]);
