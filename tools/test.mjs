// npm test: everything, from a fresh clone. CI calls exactly this.
import { commandOf, gatherTexts, node, sideBySide } from './setup.mjs';

await sideBySide([
  { name: 'packages', args: ['tools/setup.mjs'], isQuiet: true },
  { name: 'browser', args: ['tools/browser.mjs'], isQuiet: true },
]);
gatherTexts();
await sideBySide([
  { name: 'checks', args: ['tools/check.mjs'] },
  { name: 'phone tests', args: ['tools/testPhone.mjs'] },
  { name: 'bundles', args: ['tools/build.mjs'], isQuiet: true },
]);
node([commandOf('@playwright/test'), 'test']);
