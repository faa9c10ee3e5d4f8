// Tells the open chats of a conversation to load again. The signals carry nothing: no text, not even a sender.
import type { FastifyInstance, FastifyRequest } from 'fastify';
import type { WebSocket } from 'ws';
import { z } from 'zod';
import type { RealtimeConfig, ThreadEvent } from '@/messages/state/records';
import { clock, SECOND } from '../base/clock';
import { originOf, PUBLIC } from '../base/gate';
import { hearInOrder, sendAndWait } from '../base/hearing';
import { type House, perHouse } from '../base/house';
import { sql } from '../base/sql';
import { viewerWithId } from '../base/viewer';

/**
 * What follows the prefix is the conversation's id: `realtime:dm:c1` stands for `c1`. admissionTo
 * cuts by this length, so it first checks that the topic starts with it.
 */
const TOPIC = 'realtime:dm:';
/**
 * Counted per socket: a twenty-first topic is refused until another is left.
 */
const MAX_CHANNELS = 20;
/** Clients beat every 25 seconds. */
const SILENCE_MS = 70_000;

const reference = z.string().max(40).nullable();
/**
 * Join reference, reference, topic, event, payload: hear, its reply and the frame in signal rely
 * on the same positions.
 */
const frameShape = z.tuple([
  reference,
  reference,
  z.string().max(120),
  z.string().max(40),
  z.object({ access_token: z.string().max(4000).nullish() }),
]);
type Frame = z.output<typeof frameShape>;

/** What a token admits its bearer by. */
interface Admission {
  signIn: unknown;
  /**
   * In milliseconds, to compare with Date.now(). A token without a usable expiry gives NaN, and as
   * NaN is greater than nothing, it admits nobody.
   */
  until: number;
}

/** By topic, the sockets that have joined it. */
const channelsOf = perHouse(() => new Map<string, Map<WebSocket, Admission>>());

/** Whoever has signed out since, or whose account is closed, would still learn when somebody writes. */
const isSignedIn = async ({ store }: House, { signIn, until }: Admission) =>
  until > Date.now() &&
  (await store.get(sql`SELECT 1 FROM session JOIN user ON user.id = userId
    WHERE session.id = ${String(signIn)} AND expiresAt > ${new Date(clock.real())} AND NOT restricted`)) !==
    undefined;

export function signal(house: House, conversationId: string, event: ThreadEvent): void {
  const topic = TOPIC + conversationId;
  const frame = JSON.stringify([null, null, topic, 'broadcast', { type: 'broadcast', event, payload: {} }]);
  // The commit comes first, or a chat would load again and still find the old state. Admissions
  // are tested anew at each signal, since signing out does not take a socket off its channel.
  house.store.afterCommit(async () => {
    for (const [socket, admission] of channelsOf(house).get(topic) ?? [])
      if (await isSignedIn(house, admission)) socket.send(frame);
  });
}

/** Nothing unless the token is a member's. */
async function admissionTo(house: House, topic: string, token?: string | null) {
  if (!token || !topic.startsWith(TOPIC)) return undefined;
  const { auth, store } = house;
  const { payload } = await auth.api.verifyJWT({ body: { token } });
  const viewer = payload && (await viewerWithId(store, payload.sub));
  const member =
    viewer &&
    (await store.get(sql`SELECT 1 FROM conversationMember
      WHERE conversationId = ${topic.slice(TOPIC.length)} AND userId = ${viewer.id}`));
  if (!member) return undefined;
  const admission: Admission = { signIn: payload.signIn, until: Number(payload.exp) * SECOND };
  return (await isSignedIn(house, admission)) ? admission : undefined;
}

function serve(house: House, socket: WebSocket, request: FastifyRequest) {
  const channels = channelsOf(house);
  const joined = new Set<string>();

  function leave(topic: string) {
    joined.delete(topic);
    channels.get(topic)?.delete(socket);
    if (channels.get(topic)?.size === 0) channels.delete(topic);
  }

  async function join(topic: string, token?: string | null): Promise<boolean> {
    const admission = await admissionTo(house, topic, token);
    // The old admission holds while the new token is checked, then goes whatever the outcome. So a
    // renewal that fails ends the channel, and a socket with twenty topics can rejoin one of them,
    // as it counts nineteen here.
    leave(topic);
    // readyState is asked after the wait: a socket that closed meanwhile has already run its close
    // handler, and nothing would take it off the channel again.
    if (!admission || joined.size >= MAX_CHANNELS || socket.readyState !== socket.OPEN) return false;
    joined.add(topic);
    channels.set(topic, (channels.get(topic) ?? new Map()).set(socket, admission));
    return true;
  }

  async function hear([joinRef, ref, topic, event, { access_token: token }]: Frame) {
    if (event === 'phx_leave') leave(topic);
    // A new token for a topic that is not joined changes nothing and is still answered with ok, as
    // is an event that is not named here.
    const renews = event === 'access_token' && joined.has(topic);
    const isFine = event === 'phx_join' || renews ? await join(topic, token) : true;
    const reply = isFine
      ? { status: 'ok', response: {} }
      : { status: 'error', response: { reason: 'Only members can join this channel.' } };
    await sendAndWait(socket, JSON.stringify([joinRef, ref, topic, 'phx_reply', reply]));
  }

  // One beat may be lost, as the next comes at 50 seconds; after two, the 70 are over before the
  // third at 75. terminate waits for no closing handshake, which a dead line would not answer, and
  // the close handler still cleans up.
  const awaitWord = () => setTimeout(() => socket.terminate(), SILENCE_MS);
  let silence = awaitWord();
  socket.on('message', () => {
    clearTimeout(silence);
    silence = awaitWord();
  });
  hearInOrder(socket, request, (frame) => hear(frameShape.parse(frame)));
  socket.on('close', () => {
    clearTimeout(silence);
    for (const topic of joined) leave(topic);
  });
}

export function realtimeRoutes(app: FastifyInstance, house: House) {
  // The client insists on a key; it opens nothing.
  app.get(
    '/api/mobile/realtime-config',
    async (request): Promise<RealtimeConfig> => ({ supabaseUrl: originOf(request), publishableKey: 'zemb' }),
  );
  // Each channel asks for a token of its own.
  app.get('/realtime/v1/websocket', { ...PUBLIC, websocket: true }, (socket, request) =>
    serve(house, socket, request),
  );
}
