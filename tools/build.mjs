// Both bundles, as far as their sources have changed.
import { buildAndroid, buildWeb } from './setup.mjs';

buildWeb();
buildAndroid();
