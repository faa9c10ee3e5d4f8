// npm test: everything, from a fresh clone. CI calls exactly this.
import { needBrowser } from './browser.mjs';
import { buildAndroid, buildWeb, commandOf, installPackages, node } from './setup.mjs';

installPackages();
needBrowser();
node(['tools/check.mjs']);
node(['tools/testPhone.mjs']);
buildWeb();
buildAndroid();
node([commandOf('@playwright/test'), 'test']);
