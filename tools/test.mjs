// npm test: everything, from a fresh clone. CI calls exactly this.
import { needBrowser } from './browser.mjs';
import { commandOf, gatherTexts, installPackages, node, sideBySide } from './setup.mjs';

installPackages();
needBrowser();
gatherTexts();
await sideBySide([
  { name: 'checks', args: ['tools/check.mjs'] },
  { name: 'phone tests', args: ['tools/testPhone.mjs'] },
  { name: 'bundles', args: ['tools/build.mjs'], isQuiet: true },
]);
node([commandOf('@playwright/test'), 'test']);
