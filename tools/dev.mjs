// npm run dev: hot reload and the API on one address. A small proxy sends the app's pages and code to the
// bundler and everything else, sockets included, to the server.
import { spawn } from 'node:child_process';
import http from 'node:http';
import { commandOf, gatherTexts, installPackages, root } from './setup.mjs';

// Both children run from installed packages, tsx and expo, so this has to be finished before they
// start.
installPackages();
gatherTexts();
const port = Number(process.env.PORT ?? 4600);
/**
 * With the default port 4600 the server gets 4601 and the bundler 4602, so three ports in a row
 * have to be free.
 */
const [serverPort, bundlerPort] = [port + 1, port + 2];
const start = (args, env) =>
  spawn(process.execPath, args, { cwd: root, stdio: 'inherit', env: { ...process.env, ...env } });
const children = [
  start(['--watch', '--import', 'tsx', 'server/main.ts'], {
    HOST: '127.0.0.1',
    PORT: serverPort,
    PUBLIC_PORT: port,
    DEMO: '1',
  }),
  start([commandOf('expo'), 'start', '--web', '--port', bundlerPort], {
    CI: '',
    BROWSER: 'none',
    EXPO_NO_TELEMETRY: '1',
  }),
];

const BUNDLED =
  /^\/(_expo|assets|hot|message|inspector|symbolicate|logs|favicon\.ico)(\/|\?|$)|\.(bundle|map)(\?|$)/;
const SERVERS_PAGES = /^\/(api|uploads|terms|privacy|status|reset-password)(\/|\?|$)/;
/**
 * A browser that opens /friends asks for text/html and gets the app's page from the bundler.
 * /terms asks for the same and goes to the server, as does a request without an Accept header
 * unless BUNDLED names its path.
 */
const isAppPage = ({ url, headers }) => headers.accept?.startsWith('text/html') && !SERVERS_PAGES.test(url);
const targetOf = (request) => (BUNDLED.test(request.url) || isAppPage(request) ? bundlerPort : serverPort);
const forward = (request) =>
  http.request({
    host: '127.0.0.1',
    port: targetOf(request),
    path: request.url,
    method: request.method,
    headers: request.headers,
  });

const proxy = http.createServer((request, response) => {
  const out = forward(request);
  out.on('response', (answer) => {
    response.writeHead(answer.statusCode, answer.headers);
    answer.pipe(response);
  });
  out.on('error', () => {
    response.writeHead(503, { 'content-type': 'text/plain', 'retry-after': '1' });
    response.end('Still starting. Reload in a moment.');
  });
  request.pipe(out);
});
proxy.on('upgrade', (request, socket, head) => {
  const out = forward(request);
  out.on('upgrade', (answer, upstream, upstreamHead) => {
    const lines = Object.entries(answer.headers).map(([name, value]) => `${name}: ${value}`);
    socket.write(`HTTP/1.1 101 Switching Protocols\r\n${lines.join('\r\n')}\r\n\r\n`);
    // Bytes that arrived together with either handshake are already read off their socket, so pipe
    // would not bring them. They go ahead of it by hand, to keep the order.
    upstream.write(head);
    socket.write(upstreamHead);
    upstream.pipe(socket).pipe(upstream);
    // An error event that nobody listens for would end this process. One broken side takes the
    // other down with it.
    for (const side of [socket, upstream])
      side.on('error', () => {
        socket.destroy();
        upstream.destroy();
      });
  });
  out.on('error', () => socket.destroy());
  out.end();
});
proxy.listen(port, process.env.HOST ?? '127.0.0.1', () => console.log(`http://localhost:${port}`));

const stop = () => {
  for (const child of children) child.kill();
  process.exit(0);
};
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, stop);
