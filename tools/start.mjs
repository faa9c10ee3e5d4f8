// npm start: the whole app on one address, from a fresh clone. `npm start -- --fresh` forgets its data first.
import { spawn } from 'node:child_process';
import { buildWeb, installPackages, root } from './setup.mjs';

installPackages();
buildWeb();

const server = spawn(process.execPath, ['--import', 'tsx', 'server/main.ts', ...process.argv.slice(2)], {
  cwd: root,
  stdio: 'inherit',
  env: { DEMO: '1', ...process.env },
});
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => server.kill(signal));
server.on('exit', (code) => process.exit(code ?? 0));
