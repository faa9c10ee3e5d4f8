// npm test: everything, from a fresh clone. CI calls exactly this.
import { browserPath, buildAndroid, buildWeb, installPackages, run } from './setup.mjs';

installPackages();
run('node', ['tools/check.mjs']);
buildWeb();
buildAndroid();
run('npx', ['playwright', 'test'], { CHROMIUM_PATH: browserPath() ?? '' });
