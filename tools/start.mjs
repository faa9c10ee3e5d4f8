// npm start: the whole app on one address, from a fresh clone. `npm start -- --fresh` forgets its data first.
import { buildWeb, installPackages } from './setup.mjs';

installPackages();
buildWeb();
await import('./serve.mjs');
