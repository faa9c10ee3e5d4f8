import { buildWeb } from '../tools/setup.mjs';

/** Runs before the first test: they drive the app as its sources are now. */
export default buildWeb;
