/*
 * Puts the real message engine on devices that live in memory, so that tests can drive it against
 * a test server. Each device has a client of its own, and both the host given to the engine and
 * the helpers returned beside it send their requests through that client, under one sign-in. A
 * device signs in first, since the host needs its user's id, and starts only when asked. Groups of
 * friends are built from such started devices.
 */
import { sha256 } from '@noble/hashes/sha2.js';
import { createEngine } from '@/messages/engine/engine';
import type { EngineHost } from '@/messages/engine/types';
import type { ChatThread, ConversationList } from '@/messages/state/records';
import { DEMO_PASSWORD } from '../demo/people';
import type { Answer, TestServer } from '../testing';

/**
 * The client hands back a refusal as an ordinary answer. Here a status of 400 or more becomes an
 * error that carries the server's code, so the engine sees a failed call and not an odd body.
 */
function accepted(answer: Answer): Answer {
  if (answer.status >= 400) throw Object.assign(new Error(answer.body.error), { code: answer.body.code });
  return answer;
}

/**
 * A newly signed-in device with the real engine on it, not yet started. Its files and secrets lie in memory. With
 * `byCode` its user has read a letter in place of typing the password.
 */
export async function newDevice(server: TestServer, username: string, { byCode = false } = {}) {
  const call = server.client();
  async function signIn(withCode = false) {
    if (!withCode) return call('POST /api/auth/sign-in/username', { username, password: DEMO_PASSWORD });
    const email = `${username}@demo.example`;
    await call('POST /api/auth/email-otp/send-verification-otp', { email, type: 'sign-in' });
    // Takes the last letter in the outbox, whoever it was for, so sign-ins by letter must run one
    // after another.
    const otp = server.app.house.outbox.letters.at(-1)?.secret;
    return call('POST /api/auth/sign-in/email-otp', { email, otp });
  }
  const userId: string = (await signIn(byCode)).body.user.id;
  const secrets = new Map<string, string>();
  const files = new Map<string, Uint8Array>();

  const host: EngineHost = {
    userId,
    deviceLabel: 'Test phone',
    call: async (path, { method = 'GET', body, headers } = {}) =>
      accepted(await call(`${method} ${path}`, body as object, headers)).body,
    async upload(path, content) {
      const form = new FormData();
      form.append('file', new Blob([content as BlobPart]), 'sealed.bin');
      return accepted(await call(`POST ${path}`, form)).body.url;
    },
    download: async (path) => accepted(await call(`GET ${path}`)).raw.rawPayload,
    digest: async (content) => sha256(content),
    readSecret: async (name) => secrets.get(name) ?? null,
    writeSecret: async (name, value) => void secrets.set(name, value),
    // Finds only what keepFile has stored, as the name it returns is the address used here. Any
    // other address gives undefined in spite of the type.
    readFile: async (uri) => files.get(uri)!,
    compressPhoto: async () => null,
    async keepFile(name, content) {
      files.set(name, await content());
      return name;
    },
  };
  const engine = await createEngine(host);

  const thread = async (id: string, query = '') =>
    (await host.call<ChatThread>(`/api/mobile/messages/${id}${query}`)).thread;

  return {
    ...engine,
    userId,
    call,
    signIn,
    host,
    files,
    thread,
    list: async () => (await host.call<ConversationList>('/api/mobile/messages')).threads,
    /** The bodies of the newest page, with "locked" for what this device cannot open. */
    async read(id: string): Promise<string[]> {
      const opening = (await thread(id)).messages.map(({ body }) => engine.decrypt(id, body));
      // Settling each on its own keeps the order and lets one failure stand alone: three messages
      // of which the second cannot be opened give the first, "locked" and the third.
      return (await Promise.allSettled(opening)).map((each) =>
        'value' in each ? each.value.body : 'locked',
      );
    },
  };
}

export type Device = Awaited<ReturnType<typeof newDevice>>;

export async function startedDevice(
  server: TestServer,
  username: string,
  signIn?: { byCode: boolean },
): Promise<Device> {
  const device = await newDevice(server, username, signIn);
  await device.start();
  return device;
}

/**
 * Counts on from call to call, so usernames do not repeat: two calls for two people make friend_1
 * and friend_2, then friend_3 and friend_4.
 */
let made = 0;

/** New people who are all friends, each on a first device. */
export async function friends(server: TestServer, count: number): Promise<(Device & { username: string })[]> {
  const people: (Device & { username: string })[] = [];
  while (people.length < count) {
    made += 1;
    const username = `friend_${made}`;
    const { id } = await server.person(username);
    // Runs before the newcomer joins the list, so nobody is befriended with themselves and each
    // pair is made once: four people take 0 + 1 + 2 + 3 = 6 calls.
    for (const other of people) await server.befriend(id, other.userId);
    people.push({ ...(await startedDevice(server, username)), username });
  }
  return people;
}
