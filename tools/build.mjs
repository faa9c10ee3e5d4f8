// The bundles that are named, "web" or "android", as far as their sources have changed.
import { buildAndroid, buildWeb } from './setup.mjs';

if (process.argv.includes('web')) buildWeb();
if (process.argv.includes('android')) buildAndroid();
