// npm start: the whole app on one address, from a fresh clone. `npm start -- --fresh` forgets all data first.
import { spawn } from 'node:child_process';
import { rmSync } from 'node:fs';
import { join } from 'node:path';
import { buildWeb, installPackages, root } from './setup.mjs';

installPackages();
buildWeb();
if (process.argv.includes('--fresh')) rmSync(join(root, '.data'), { recursive: true, force: true });

const server = spawn(process.execPath, ['--import', 'tsx', 'server/main.ts'], {
  cwd: root,
  stdio: 'inherit',
  env: { DEMO: '1', ...process.env },
});
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => server.kill(signal));
server.on('exit', (code) => process.exit(code ?? 0));
