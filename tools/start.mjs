// npm start: the whole app on one address, from a fresh clone. `npm start -- --fresh` forgets its data first.
import './build.mjs';

await import('./serve.mjs');
