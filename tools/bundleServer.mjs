import { renameSync } from 'node:fs';
import { buildSync } from 'esbuild';

const [, , file] = process.argv;
buildSync({
  entryPoints: ['server/main.ts'],
  outfile: `${file}.next`,
  bundle: true,
  packages: 'external',
  platform: 'node',
  target: 'node20',
  format: 'esm',
  sourcemap: 'inline',
  sourcesContent: false,
});
// At once: another process may be about to start it.
renameSync(`${file}.next`, file);
