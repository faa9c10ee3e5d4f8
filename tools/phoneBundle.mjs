// Proves that the phone's bundle builds, if its sources have changed.
import { buildAndroid } from './setup.mjs';

buildAndroid();
