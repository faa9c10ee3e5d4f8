// Runs the server as a process of its own, and ends as it ends: a service manager starts it anew after a crash.
import { spawn } from 'node:child_process';
import { buildServer, root } from './setup.mjs';

buildServer();

const args = ['--enable-source-maps', process.env.BUILT_SERVER, ...process.argv.slice(2)];
const server = spawn(process.execPath, args, {
  cwd: root,
  stdio: 'inherit',
  env: { DEMO: '1', ...process.env },
});
let isStopping = false;
for (const signal of ['SIGINT', 'SIGTERM']) {
  process.on(signal, () => {
    isStopping = true;
    server.kill(signal);
  });
}
server.on('exit', (code, signal) => {
  if (signal && !isStopping) console.error(`The server has crashed (${signal}).`);
  process.exit(code ?? (isStopping ? 0 : 1));
});
