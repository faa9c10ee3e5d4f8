// The real server in a process of its own, on an empty store: for the browser's tests and the phone's.
import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Conversation } from '../server/messages/demo/script';

export const PASSWORD = 'demo-evening';

export interface Person {
  username: string;
  displayName?: string;
  gender?: 'male' | 'female';
  email?: string;
  homeCity?: string;
  locale?: 'en' | 'ar-SA';
  note?: 'two-factor' | 'unverified' | 'restricted';
}

export class Server {
  private child?: ChildProcess;

  constructor(
    /** The system chooses it at the first start, so that nobody can take it in between; a restart keeps it. */
    public port = '0',
    readonly data = mkdtempSync(join(tmpdir(), 'zemb-test-')),
  ) {}

  get origin() {
    return `http://localhost:${this.port}`;
  }

  /** Where packages of the app are published; it is not there until a test makes it. */
  get releases() {
    return join(this.data, 'releases');
  }

  get pid() {
    return this.child?.pid;
  }

  /** Every byte of its database and files, also of what was deleted since `startAnew`. */
  kept(): Buffer {
    const entries = readdirSync(this.data, { recursive: true, withFileTypes: true });
    // The check of the server's health writes one and removes it at once.
    const files = entries.filter((entry) => entry.isFile() && entry.name !== 'probe.part');
    return Buffer.concat(files.map((file) => readFileSync(join(file.parentPath, file.name))));
  }

  async start() {
    const env = {
      ...process.env,
      PORT: this.port,
      DATA_DIR: this.data,
      TEST_DOOR: '1',
    };
    // Whoever starts more than a few has built it before.
    const { BUILT_SERVER } = process.env;
    const program = BUILT_SERVER
      ? ['--enable-source-maps', BUILT_SERVER]
      : ['--import', 'tsx', 'server/main.ts'];
    this.child = spawn(process.execPath, program, { env, stdio: 'pipe' });
    this.child.stderr?.pipe(process.stderr);
    this.port = await new Promise((resolve, reject) => {
      this.child?.stdout?.on('data', (text) => {
        const port = /Zemb is at .*:(\d+)/.exec(String(text))?.[1];
        if (port) resolve(port);
      });
      this.child?.once('exit', (code) => reject(new Error(`The server ended with ${code}.`)));
    });
  }

  /** With "SIGKILL" it has no time to finish anything. */
  async stop(signal: NodeJS.Signals = 'SIGTERM') {
    if (!this.child || this.child.exitCode !== null || this.child.signalCode) return;
    const ended = once(this.child, 'exit');
    this.child.kill(signal);
    await ended;
  }

  async close() {
    await this.stop();
    rmSync(this.data, { recursive: true, force: true });
  }

  /** On an empty folder: a reset leaves the uploads of earlier tests, and their rows in the database's free pages. */
  async startAnew() {
    await this.close();
    await this.start();
  }

  /** One call through the door for tests; server/testDoor.ts lists them. */
  async door<T>(path: string, body?: object): Promise<T> {
    const answer = await fetch(`${this.origin}/test/${path}`, {
      method: body ? 'POST' : 'GET',
      // A busy machine may load the code under test for longer than the server keeps a silent connection.
      headers: { 'content-type': 'application/json', connection: 'close' },
      body: body && JSON.stringify(body),
    });
    if (!answer.ok) throw new Error(`/test/${path}: ${await answer.text()}`);
    return answer.json() as Promise<T>;
  }

  people = (...people: Person[]) =>
    this.door<{ ids: Record<string, string> }>('people', { people }).then(({ ids }) => ids);

  /** Fills the store with the demo people and all that they have. */
  demo = () => this.door('reset', { seed: 'demo' });

  /** A really encrypted conversation, which also gives its people keys; it needs no lines. Answers its id. */
  conversation = (conversation: Conversation) =>
    this.door<{ threadId: string }>('conversation', conversation).then(({ threadId }) => threadId);

  /** One call to "/api/mobile/…" by somebody who needs no screen in the test. */
  async callAs(username: string, path: string, body: object): Promise<void> {
    const post = (address: string, data: object, cookie = '') =>
      fetch(`${this.origin}/api/${address}`, {
        method: 'POST',
        headers: { 'content-type': 'application/json', origin: this.origin, cookie },
        body: JSON.stringify(data),
      });
    const signedIn = await post('auth/sign-in/username', { username, password: PASSWORD });
    const cookies = signedIn.headers.getSetCookie().map((cookie) => cookie.split(';')[0]);
    const answer = await post(`mobile/${path}`, body, cookies.join('; '));
    if (!answer.ok) throw new Error(`${path} as ${username}: ${await answer.text()}`);
  }

  /** The newest code or link mailed to an address. */
  async mailed(to: string): Promise<string> {
    const { letters } = await this.door<{ letters: { to: string; secret: string }[] }>('outbox');
    const letter = letters.findLast((each) => each.to === to);
    if (!letter) throw new Error(`Nothing was mailed to ${to}.`);
    return letter.secret;
  }
}
