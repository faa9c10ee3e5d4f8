/** Our own push server: a device holds a socket here, and is sent what it has not yet acknowledged. */
import type { FastifyInstance, FastifyRequest } from 'fastify';
import type { WebSocket } from 'ws';
import { z } from 'zod';
import type { NotificationItem } from '@/inbox/notification';
import { BEAT } from '@/platform/network/beat';
import {
  CHANNEL_PATH,
  type DeviceFrame,
  type PushMessage,
  type ServerFrame,
  UNREGISTERED,
} from '@/platform/zembNative/pushFrames';
import { clock, DAY, MINUTE, SECOND } from '../base/clock';
import { PUBLIC } from '../base/gate';
import { hearInOrder, keepBeating } from '../base/hearing';
import { type House, perHouse } from '../base/house';
import { schemaOf } from '../base/schema';
import { anyOf, type Sql, sql } from '../base/sql';
import type { Store } from '../base/store';
import { isSameSecret, viewerWithId } from '../base/viewer';
import { entriesFor } from '../notifications/entries';
import { readsArabic } from '../settings/settings';
import { isUnmet, RINGING_AGAIN } from './ringing';
import { wordsOf } from './words';

/** After a long absence only the latest ring; the inbox has the rest. */
const MOST_AT_ONCE = 30;
const WORTH_RINGING = 3 * DAY;

const LONGEST_BEAT = 15 * MINUTE;

/** For whoever has the app open on another device: a phone beside a computer is not to ring for each line of a chat. */
const TIME_TO_READ = 2 * SECOND;

const word = z.string().max(2000);
const deviceFrame = schemaOf<DeviceFrame>()(
  z.discriminatedUnion('kind', [
    z.object({
      kind: z.literal('listen'),
      installation: word,
      auth: word,
      beat: z.number().min(BEAT).max(LONGEST_BEAT).optional(),
    }),
    z.object({ kind: z.literal('shown'), id: word }),
    z.object({ kind: z.literal('gone'), slot: word }),
    z.object({ kind: z.literal('beat') }),
  ]),
);

interface Line {
  socket: WebSocket;
  installation: string;
  beat: number;
  /** Sent on this socket, and not yet acknowledged: the ids of messages, with their slots. */
  underWay: Map<string, string | undefined>;
  /** The slots that it was asked to empty. */
  leaving: Set<string>;
}

/** By installation. The tabs of one browser are one installation, and only the latest of them rings. */
const linesOf = perHouse(() => new Map<string, Line[]>());

const send = (socket: WebSocket, frame: ServerFrame) => socket.send(JSON.stringify(frame));

/** A long chat is one notification, not a pile of them; so are the reactions to a post. */
function slotOf({ id, type, linkHref }: NotificationItem): string {
  if (RINGING_AGAIN.includes(type) && linkHref) return linkHref;
  // Whoever has the post open is told nothing of it: the device knows that by how the slot begins.
  return `${linkHref?.split('?')[0] ?? ''}?${type === 'reaction' ? type : id}`;
}

function toMessage(owner: string, item: NotificationItem, arabic: boolean): PushMessage {
  const { id, linkHref, actorUsername } = item;
  return {
    id,
    slot: slotOf(item),
    ...wordsOf(item, arabic),
    subject: { owner, linkHref, actorUsername },
  };
}

/** A sign-in that has expired tells its device nothing any more. Sessions go by the real time. */
const isSignedIn = () => sql`pushInstallation.session IN
  (SELECT token FROM session WHERE expiresAt > ${new Date(clock.real())})`;

/** What waits is worded only now, so that nothing comes that was read, undone or blocked in the meantime. */
async function deliver(house: House, installation: string): Promise<void> {
  const { store } = house;
  const line = linesOf(house).get(installation)?.at(-1);
  if (!line) return;
  const waiting = await store.all<{
    id: string;
    userId: string;
    quiet: number;
  }>(sql`SELECT notificationId AS id,
      userId, quiet FROM pushWaiting JOIN pushInstallation USING (installation)
    WHERE installation = ${installation} AND ${isSignedIn()}`);
  const ids = waiting.map(({ id }) => id).filter((id) => !line.underWay.has(id));
  for (const id of ids) line.underWay.set(id, undefined);
  const reader = ids.length > 0 && (await viewerWithId(store, waiting[0].userId));
  if (!reader) return;

  const isFresh = sql`${isUnmet(reader.id)} AND notification.createdAt > ${new Date(clock.now() - WORTH_RINGING)}`;
  const items = await entriesFor(
    house,
    reader,
    sql`notification.id IN ${anyOf(ids)} AND ${isFresh}`,
    MOST_AT_ONCE,
  );
  const arabic = await readsArabic(store, reader);
  const messages = items.toReversed().map((item) => toMessage(reader.id, item, arabic));
  // Of those for one slot the latest speaks for all.
  const sent = [...new Map(messages.map((message) => [message.slot, message])).values()];
  const shown = await shownOn(store, installation);
  const ringing = sent.filter((message) => {
    const grows = message.slot.endsWith('?reaction') && shown.some(({ slot }) => slot === message.slot);
    return !grows && !waiting.some(({ id, quiet }) => id === message.id && quiet === 1);
  });
  // A phone that was off for days would not stop ringing: of what comes late, only the latest does.
  const isLate = (message: PushMessage) =>
    items.some(({ id, createdAt }) => id === message.id && clock.now() - Date.parse(createdAt) > MINUTE);
  const aloud = ringing.filter((message, place) => place === ringing.length - 1 || !isLate(message));
  for (const message of sent) {
    line.underWay.set(message.id, message.slot);
    send(line.socket, { kind: 'message', message: { ...message, quiet: !aloud.includes(message) } });
  }
  await settle(
    house,
    line,
    ids.filter((id) => !sent.some((message) => message.id === id)),
  );
}

async function settle({ store }: House, { installation, underWay }: Line, ids: string[]) {
  if (ids.length === 0) return;
  await store.run(
    sql`DELETE FROM pushWaiting WHERE installation = ${installation} AND notificationId IN ${anyOf(ids)}`,
  );
  for (const id of ids) underWay.delete(id);
}

const shownOn = (store: Store, installation: string) =>
  store.all<{ slot: string; id: string; userId: string }>(sql`SELECT slot, notificationId AS id, userId
    FROM pushShown JOIN pushInstallation USING (installation) WHERE installation = ${installation}`);

async function hasShown(house: House, line: Line, id: string) {
  const slot = line.underWay.get(id);
  if (slot === undefined) return;
  // A tab that was asleep may answer only now that it has emptied the slot.
  for (const { leaving } of linesOf(house).get(line.installation) ?? []) leaving.delete(slot);
  await house.store.run(sql`INSERT OR REPLACE INTO pushShown (installation, slot, notificationId)
    VALUES (${line.installation}, ${slot}, ${id})`);
  await settle(house, line, [id]);
  // It may have been undone or read while it was on its way.
  await clearShade(house, line.installation);
}

/** Takes from a device what was undone, or read somewhere else. Any of a browser's tabs may have shown it. */
async function clearShade(house: House, installation: string): Promise<void> {
  const lines = linesOf(house).get(installation) ?? [];
  const newest = lines.at(-1);
  const shown = newest ? await shownOn(house.store, installation) : [];
  const reader = shown.length > 0 && (await viewerWithId(house.store, shown[0].userId));
  if (!newest || !reader) return;
  const wanted = sql`notification.id IN ${anyOf(shown.map(({ id }) => id))} AND ${isUnmet(reader.id)}`;
  const unmet = await entriesFor(house, reader, wanted, shown.length);
  const renewed = [...newest.underWay.values()];
  for (const { slot, id } of shown) {
    if (renewed.includes(slot) || unmet.some((item) => item.id === id)) continue;
    for (const { leaving, socket } of lines) {
      if (leaving.has(slot)) continue;
      leaving.add(slot);
      send(socket, { kind: 'gone', slot });
    }
  }
}

/** On the devices of one person, or on all: what a block hides, or time ends, tells nobody by itself. */
export async function clearShades(house: House, userId?: string): Promise<void> {
  const devices = userId
    ? await house.store.all<{ installation: string }>(
        sql`SELECT installation FROM pushInstallation WHERE userId = ${userId}`,
      )
    : [...linesOf(house).keys()].map((installation) => ({ installation }));
  for (const { installation } of devices) await clearShade(house, installation);
}

/** Whoever signs a lost phone out from another one does not leave it connected, with notifications in its shade. */
export async function endSignedOut(house: House): Promise<void> {
  const lines = linesOf(house);
  const listening = [...lines.keys()];
  const known = await house.store.all<{ installation: string }>(
    sql`SELECT installation FROM pushInstallation WHERE installation IN ${anyOf(listening)} AND ${isSignedIn()}`,
  );
  const signedIn = new Set(known.map(({ installation }) => installation));
  for (const installation of listening) {
    if (signedIn.has(installation)) continue;
    for (const { socket } of lines.get(installation) ?? []) socket.close(UNREGISTERED);
  }
}

/** Keeps a notification for each of a person's devices, and sends it to those that listen once it is committed. */
export async function ring(
  house: House,
  userId: string,
  notificationId: string,
  quiet: boolean,
  /** The sign-ins of the person's open apps. */
  open: (string | undefined)[],
): Promise<void> {
  const devices = await house.store.all<{ installation: string; session: string }>(
    sql`INSERT INTO pushWaiting (installation, notificationId, quiet)
      SELECT installation, ${notificationId}, ${quiet} FROM pushInstallation
      WHERE userId = ${userId} AND ${isSignedIn()}
      RETURNING installation, (SELECT session FROM pushInstallation
        WHERE pushInstallation.installation = pushWaiting.installation) AS session`,
  );
  for (const { installation, session } of devices)
    house.store.afterCommit(() => {
      if (open.every((other) => other === session)) return deliver(house, installation);
      clock.after(TIME_TO_READ, () => deliver(house, installation));
    });
}

/** The devices that are yet to show a notification. */
export const devicesAwaiting = (store: Store, notificationId: string) =>
  store.all<{ installation: string; quiet: number }>(
    sql`SELECT installation, quiet FROM pushWaiting WHERE notificationId = ${notificationId}`,
  );

/** One that took the place of another is kept for the devices that had not shown that, and rings no others. */
export async function keepFor(
  house: House,
  devices: { installation: string; quiet: number }[],
  notificationId: string,
): Promise<void> {
  for (const { installation, quiet } of devices) {
    await house.store.run(sql`INSERT INTO pushWaiting (installation, notificationId, quiet)
      VALUES (${installation}, ${notificationId}, ${quiet})`);
    house.store.afterCommit(() => deliver(house, installation));
  }
}

/**
 * Reactions to a post lie in one place of the shade, and so do the messages of a group: where the latest was taken back,
 * the one before it speaks for those that remain. It rings nobody again.
 */
export async function showOthers(house: House, userId: string, undone: string, of: Sql) {
  const { store } = house;
  const next = await store.get<{ id: string }>(sql`SELECT id FROM notification
    WHERE userId = ${userId} AND ${of} AND ${isUnmet(userId)} ORDER BY createdAt DESC, id DESC LIMIT 1`);
  if (!next) return;
  await store.run(sql`UPDATE pushShown SET notificationId = ${next.id} WHERE notificationId = ${undone}`);
  await showAnew(house, sql`notification.id = ${next.id}`);
}

/** Brings these notifications up to date on the devices that show them. It rings nobody again. */
export async function showAnew(house: House, which: Sql): Promise<void> {
  const { store } = house;
  const devices = await store.all<{ installation: string }>(
    sql`INSERT OR IGNORE INTO pushWaiting (installation, notificationId, quiet)
      SELECT installation, notification.id, 1 FROM notification JOIN pushShown ON notificationId = notification.id
      WHERE ${which} RETURNING installation`,
  );
  for (const { installation } of devices) store.afterCommit(() => deliver(house, installation));
}

function serve(house: House, socket: WebSocket, request: FastifyRequest) {
  const lines = linesOf(house);
  let line: Line | undefined;

  async function listen({
    installation,
    auth,
    beat = BEAT,
  }: z.infer<typeof deviceFrame> & { kind: 'listen' }) {
    const known = await house.store.get<{ auth: string }>(
      sql`SELECT auth FROM pushInstallation WHERE installation = ${installation} AND ${isSignedIn()}`,
    );
    if (!known || !isSameSecret(known.auth, auth)) return socket.close(UNREGISTERED);
    if (line || socket.readyState !== socket.OPEN) return;
    line = { socket, installation, beat, underWay: new Map(), leaving: new Set() };
    lines.set(installation, [...(lines.get(installation) ?? []), line]);
    await clearShade(house, installation);
    await deliver(house, installation);
  }

  async function hear(frame: z.infer<typeof deviceFrame>) {
    if (frame.kind === 'listen') await listen(frame);
    if (frame.kind === 'shown' && line) await hasShown(house, line, frame.id);
    if (frame.kind === 'gone' && line?.leaving.delete(frame.slot)) {
      await house.store.run(
        sql`DELETE FROM pushShown WHERE installation = ${line.installation} AND slot = ${frame.slot}`,
      );
    }
  }

  // Whoever has not said who they are is not kept.
  keepBeating(
    socket,
    () => line !== undefined,
    () => line?.beat ?? BEAT,
  );
  hearInOrder(socket, request, (frame) => hear(deviceFrame.parse(frame)));
  socket.on('close', () => {
    if (!line) return;
    const others = lines.get(line.installation)?.filter((each) => each !== line) ?? [];
    if (others.length === 0) return void lines.delete(line.installation);
    lines.set(line.installation, others);
    // A failure leaves the notifications waiting.
    deliver(house, line.installation).catch(() => {});
  });
}

export function channelRoutes(app: FastifyInstance, house: House) {
  // A service in the background has no cookies: it shows the secret that its signed-in app registered.
  app.get(CHANNEL_PATH, { ...PUBLIC, websocket: true }, (socket, request) => serve(house, socket, request));
}
