/*
 * Loads a server with 250 tables of four players and reports how long polls and moves take and how
 * much memory the server then holds. People are created and signed in first, then seated at tables
 * through the server's door. After that each player polls and moves in a loop of their own, with
 * one more loop per table for the chat, until a shared deadline. The loops all record through
 * timed, which needs the start of the measured window fixed before they run.
 */
import { execFileSync } from 'node:child_process';
import { Agent, request } from 'node:http';
import { text } from 'node:stream/consumers';
import { setTimeout as sleep } from 'node:timers/promises';
import type { ArcadeGame } from '@/android/arcade/catalogue';
import { type ArcadeRoom, roomPath } from '@/android/arcade/table/room';
import type { Table } from '../../../server/arcade/table';
import { anyMove } from '../../../server/arcade/tests/players';
import { PASSWORD, Server } from '../../../tests/server';
import { percentile } from '../percentile';

const TABLES = 250;
const GAMES: ArcadeGame[] = ['baloot', 'whist', 'dominoes', 'zemb_one', 'ludo', 'tile_run', 'dots', 'mafia'];
const WARM_UP_MS = 5000;
const MEASURED_MS = 30_000;
const POLL_MS = 1500;
const CHAT_MS = 2000;
const THINKING_MS = 700;

/** 250 tables of four people, who poll, move and keep a chat open as the app does, on a server of its own. */
export default async function measure() {
  const server = new Server();
  await server.start();
  const agent = new Agent({ keepAlive: true });

  // Resolves once the whole body has been read, whatever the status, so a timing covers the full
  // answer. A failed request or a broken read rejects.
  const send = (path: string, cookie: string, body?: object) =>
    new Promise<{ status: number; cookies: string[]; body: string }>((resolve, reject) => {
      const headers = { cookie, origin: server.origin, ...(body && { 'content-type': 'application/json' }) };
      request(server.origin + path, { agent, headers, method: body ? 'POST' : 'GET' }, (answer) => {
        const head = { status: answer.statusCode!, cookies: answer.headers['set-cookie'] ?? [] };
        text(answer).then((body) => resolve({ ...head, body }), reject);
      })
        .on('error', reject)
        .end(body && JSON.stringify(body));
    });

  async function signIn(username: string) {
    const { cookies } = await send('/api/auth/sign-in/username', '', { username, password: PASSWORD });
    // Keeps the name and value of each cookie and drops its attributes, so 'a=1; Path=/' becomes
    // 'a=1', the form that a Cookie header takes.
    return cookies.map((cookie) => cookie.split(';')[0]).join('; ');
  }

  try {
    const groups: { players: string[]; cookies: string[] }[] = [];
    for (let table = 0; table < TABLES; table++) {
      const players = [0, 1, 2, 3].map((seat) => `player_${table}_${seat}`);
      await server.people(...players.map((username) => ({ username })));
      groups.push({ players, cookies: await Promise.all(players.map(signIn)) });
    }
    const seated: { path: string; cookies: string[] }[] = [];
    for (const [seed, { players, cookies }] of groups.entries()) {
      // The games take turns: 250 tables over 8 games give the first two 32 tables and the others
      // 31.
      const game = GAMES[seed % GAMES.length];
      const { id } = await server.door<Table>('table', {
        game,
        players,
        seed,
        entryFee: 100,
        botsPause: true,
      });
      seated.push({ path: roomPath(id), cookies });
    }

    const from = performance.now() + WARM_UP_MS;
    const until = from + MEASURED_MS;
    const times = { poll: [] as number[], move: [] as number[] };

    async function timed(path: string, cookie: string, move?: object): Promise<ArcadeRoom | undefined> {
      const started = performance.now();
      const { status, body } = await send(path, cookie, move);
      // Judged by when the request began, so one sent during the warm-up is left out even if its
      // answer comes after it.
      if (started >= from) times[move ? 'move' : 'poll'].push(performance.now() - started);
      // Two people may ask for the next hand at once.
      if (status !== 200 && status !== 409) throw new Error(`${path}: ${status} ${body}`);
      return JSON.parse(body).room;
    }

    async function every(pause: number, work: () => Promise<unknown>) {
      // The random first wait spreads the callers over the interval. The pause follows the work,
      // so a round with a move lasts at least 700 + 1500 ms.
      await sleep(Math.random() * pause);
      for (; performance.now() < until; await sleep(pause)) await work();
    }

    async function look(path: string, cookie: string) {
      const room = await timed(path, cookie);
      const move = room && anyMove(room, Math.random);
      if (!move) return;
      await sleep(THINKING_MS);
      await timed(`${path}/action`, cookie, { ...move, version: room.version });
    }

    await Promise.all(
      seated.flatMap(({ path, cookies }) => [
        ...cookies.map((cookie) => every(POLL_MS, () => look(path, cookie))),
        every(CHAT_MS, () => timed(`${path}/messages?channel=town`, cookies[0])),
      ]),
    );

    const kilobytes = Number(
      execFileSync('ps', ['-o', 'rss=', '-p', String(server.pid)], { encoding: 'utf8' }),
    );
    // The rate is taken over the measured window: 300 requests in 30,000 ms make 10 a second.
    const row = (what: string, taken: number[]) => ({
      what: `${TABLES} tables, 1,000 players: ${Math.round((taken.length * 1000) / MEASURED_MS)} ${what} a second`,
      figure: `p50 ${percentile(taken, 0.5)}, p95 ${percentile(taken, 0.95)}`,
      aim: 'p95 10 ms',
    });
    return [
      row('polls', times.poll),
      row('moves', times.move),
      { what: "the server's memory then", figure: `${Math.round(kilobytes / 1024)} MB`, aim: 'under 300 MB' },
    ];
  } finally {
    agent.destroy();
    await server.close();
  }
}
