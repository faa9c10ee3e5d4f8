/*
 * Signs in one person, uploads large random files for them and then lets three tasks run at once:
 * a child process fetches the export, one loop times small requests, another samples the server's
 * memory. They share `running`; the end of the download clears it and so ends both loops. The rows
 * give the rise in memory over the level before the export and the 95th percentile of the waits.
 */
import { execFile } from 'node:child_process';
import { randomBytes } from 'node:crypto';
import { setTimeout } from 'node:timers/promises';
import { promisify } from 'node:util';
import { PASSWORD, Server } from '../../tests/server';
import { percentile } from './percentile';

const FILES = 50;
const FILE_SIZE = 5_000_000;

/** Prints an answer's size. It runs apart: taking in so much would hold up the process that measures. */
const DOWNLOAD = `const [address, cookie] = process.argv.slice(1);
  let size = 0;
  for await (const piece of (await fetch(address, { headers: { cookie } })).body) size += piece.length;
  console.log(String(size));`;

/** One person's export from a server in a process of its own, while other requests go on. */
export default async function measure() {
  const server = new Server();
  await server.start();
  await server.people({ username: 'bench_owner' });
  const { origin } = server;
  const signedIn = await fetch(`${origin}/api/auth/sign-in/username`, {
    method: 'POST',
    headers: { 'content-type': 'application/json', origin },
    body: JSON.stringify({ username: 'bench_owner', password: PASSWORD }),
  });
  // Only the name and value of each cookie go back; the attributes after the first semicolon
  // belong to the answer.
  const headers = {
    cookie: signedIn.headers
      .getSetCookie()
      .map((cookie) => cookie.split(';')[0])
      .join('; '),
  };
  for (let index = 0; index < FILES; index++) {
    const body = new FormData();
    // Begins as an MP4 file does; the rest is random, so compression cannot make the export small.
    // Fifty files come to about 250 MB.
    body.append('file', new Blob(['\0\0\0\x18ftypmp42', randomBytes(FILE_SIZE)]), 'video.mp4');
    const answer = await fetch(`${origin}/api/videos`, { method: 'POST', headers, body });
    if (!answer.ok) throw new Error(await answer.text());
  }

  // `ps` gives the resident size in kilobytes, so 204800 becomes 200.
  const memory = async () =>
    Number((await promisify(execFile)('ps', ['-o', 'rss=', '-p', String(server.pid)])).stdout) / 1024;
  const before = await memory();
  let most = before;
  let size = 0;
  let running = true;
  const waits: number[] = [];
  const meanwhile = async () => {
    while (running) {
      const started = performance.now();
      await (await fetch(`${origin}/api/mobile/features`, { headers })).text();
      waits.push(performance.now() - started);
    }
  };
  const watch = async () => {
    // Seldom: starting a process holds this one up, and would count as the server's delay.
    for (; running; await setTimeout(200)) most = Math.max(most, await memory());
  };
  const download = async () => {
    const fetcher = ['--input-type=module', '-e', DOWNLOAD, `${origin}/api/export`, headers.cookie];
    size = Number((await promisify(execFile)(process.execPath, fetcher)).stdout);
    // Set only after the child has ended, so that the loops cover the whole download.
    running = false;
  };
  await Promise.all([meanwhile(), watch(), download()]);
  await server.close();

  const what = `export of ${Math.round(size / 1e6)} MB`;
  return [
    {
      what: `${what}: the server's memory grows by`,
      figure: `${Math.round(most - before)} MB`,
      aim: '100 MB',
    },
    {
      what: `${what}: ${waits.length} requests meanwhile`,
      figure: `p95 ${percentile(waits, 0.95)}`,
      aim: 'p95 25 ms',
    },
  ];
}
