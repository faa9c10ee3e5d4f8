// What is said at a table. Who may read a message is settled when it is sent, and kept with it.
import type { FastifyInstance, FastifyRequest } from 'fastify';
import { z } from 'zod';
import type { Seat } from '@/android/arcade/seats';
import {
  ROOMS,
  type SentTableMessage,
  type TableChatChannel,
  type TableChatMessage,
} from '@/android/arcade/table/room';
import { clock, MINUTE } from '../base/clock';
import type { House } from '../base/house';
import { attemptOf, once } from '../base/once';
import { Refusal, read } from '../base/refusal';
import { schemaOf } from '../base/schema';
import { sql } from '../base/sql';
import { newId } from '../base/store';
import type { Viewer } from '../base/viewer';
import { signalNews } from '../notifications/news';
import { notify } from '../notifications/notify';
import { hiddenFrom } from '../people/blocks';
import { GAMES } from './games';
import type { Readers } from './games/game';
import { lookAtTable } from './keeper';
import { isOutOfMatch } from './match';
import type { AtTable } from './rooms';
import { audienceOf, isInAudience, sightOfTable } from './roomView';
import { seatOf, type Table } from './table';

/** `readers` is a list of seats, or none for everybody. */
export const tables = `
  CREATE TABLE tableMessage (
    id TEXT PRIMARY KEY,
    tableId TEXT NOT NULL REFERENCES arcadeTable ON DELETE CASCADE,
    channel TEXT NOT NULL,
    readers TEXT,
    senderId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    senderName TEXT NOT NULL,
    body TEXT NOT NULL,
    sentAt INTEGER NOT NULL
  );
  CREATE INDEX messagesOfTable ON tableMessage (tableId, channel);
  CREATE INDEX tableMessagesOfSender ON tableMessage (senderId, sentAt);
`;

const SHOWN = 150;
const MESSAGES_A_MINUTE = 30;

const inChannel = z.object({ channel: z.enum(['town', 'evil', 'whisper', 'storyteller']).default('town') });
const writing = schemaOf<SentTableMessage>()(
  inChannel.extend({
    body: z.string().trim().min(1, 'Write something first.').max(500, 'That message is too long.'),
    recipientSeat: z.int().nullish(),
    nudgeSeat: z.int().optional(),
  }),
);

function readersOf(table: Table, sender: Seat | null, channel: TableChatChannel): Readers {
  const { readers } = GAMES[table.game];
  if (readers && table.match && table.status === 'playing') return readers(table.match, sender, channel);
  return channel === 'town' ? 'everybody' : { refusal: 'This channel is closed.' };
}

/** A condition on `tableMessage`. */
export const readableAt = (seat: Seat | null) =>
  sql`(readers IS NULL OR ${seat} IN (SELECT value FROM json_each(readers)))`;

const listed = (seats: Seat[]) => JSON.stringify(seats.toSorted((one, other) => one - other));

/** A message that may not go to its channel is refused: it is never sent to another one. */
export async function say(
  house: House,
  table: Table,
  sender: Viewer,
  { channel, body, recipientSeat }: z.output<typeof writing>,
): Promise<TableChatMessage> {
  const sitter = seatOf(table, sender.id);
  const senderSeat = sitter?.seatIndex ?? null;
  const readers = readersOf(table, senderSeat, channel);
  if (typeof readers === 'object' && 'refusal' in readers) throw new Refusal(403, readers.refusal);
  const seats = readers === 'everybody' ? null : readers;
  // It was written for a partner who has since been changed for another.
  if (channel === 'whisper' && typeof recipientSeat === 'number' && !seats?.includes(recipientSeat)) {
    throw new Refusal(409, 'That whisper has ended.');
  }
  const senderName = sitter?.name ?? (sender.displayName || sender.name);
  const message = { id: newId(), channel, body, senderSeat, senderName };
  await house.store.run(sql`INSERT INTO tableMessage
      (id, tableId, channel, readers, senderId, senderName, body, sentAt)
    VALUES (${message.id}, ${table.id}, ${channel}, ${seats && listed(seats)}, ${sender.id},
      ${message.senderName}, ${body}, ${clock.now()})`);
  // Nobody else may learn that something was said.
  const hearers = table.seats.filter(({ seatIndex }) => !seats || seats.includes(seatIndex));
  const ids = new Set(hearers.flatMap(({ userId }) => userId ?? []));
  if (!seats) for (const id of await audienceOf(house.store, table)) ids.add(id);
  ids.delete(sender.id);
  signalNews(house, 'talk', [...ids]);
  return message;
}

/**
 * A nudge is a message to the whole table that also rings one player's phone. Only a player's does, and however many
 * nudge, the phone rings once a minute. Nobody waits for those who are out of the match.
 */
async function nudge(house: House, table: Table, sender: Viewer, seat: Seat, content: string) {
  const sitter = table.seats.find(({ seatIndex }) => seatIndex === seat);
  const to = sitter?.userId;
  if (!to || sitter.hasLeft || isOutOfMatch(table, sitter) || !seatOf(table, sender.id)) return;
  const rangLately = await house.store.get(sql`SELECT 1 FROM notification
    WHERE userId = ${to} AND type = 'table_nudge' AND createdAt > ${new Date(clock.now() - MINUTE)}`);
  if (rangLately) return;
  const link = `/arcade/room/${table.id}` as const;
  await notify(house, { type: 'table_nudge', actorId: sender.id, to, about: table.id, content, link });
}

type Said = Omit<TableChatMessage, 'senderSeat'> & { senderId: string };

export function routes(app: FastifyInstance, house: House) {
  const { store } = house;

  async function tableOf({ params, viewer }: FastifyRequest<AtTable>): Promise<Table> {
    const table = await lookAtTable(house, params.id);
    if (seatOf(table, viewer.id) || isInAudience(table, await sightOfTable(store, viewer, table)))
      return table;
    throw new Refusal(403, 'This chat is for the people at the table.');
  }

  app.get<AtTable>(`${ROOMS}/:id/messages`, async (request) => {
    const { viewer } = request;
    const { channel } = read(inChannel, request.query);
    const table = await tableOf(request);
    const seat = seatOf(table, viewer.id)?.seatIndex ?? null;
    // A whisper shows what these two have said, not what either said to somebody else.
    const pair = channel === 'whisper' && readersOf(table, seat, channel);
    const ofThisPair = pair ? sql`readers = ${Array.isArray(pair) ? listed(pair) : null}` : sql`1`;
    const newest = await store.all<Said>(sql`SELECT id, channel, body, senderId, senderName
      FROM tableMessage
      WHERE tableId = ${table.id} AND channel = ${channel} AND ${readableAt(seat)} AND ${ofThisPair}
        AND senderId NOT IN ${hiddenFrom(viewer.id)}
      ORDER BY rowid DESC LIMIT ${SHOWN}`);
    // Their seat is the one of now: before the match people move, and others sit down where they sat.
    const messages = newest.toReversed().map(
      ({ senderId, ...said }): TableChatMessage => ({
        ...said,
        senderSeat: seatOf(table, senderId)?.seatIndex ?? null,
      }),
    );
    return { messages };
  });

  app.post<AtTable>(`${ROOMS}/:id/messages`, async (request) => {
    const { viewer } = request;
    const written = read(writing, request.body);
    const { channel, nudgeSeat, body } = written;
    // The key outlasts the table, so it keeps no words.
    const said = await once<Omit<TableChatMessage, 'body'>>(
      store,
      attemptOf(request, 'tableMessage', written),
      async (earlier) => {
        const table = await tableOf(request);
        // Corrected before its writer knew that it had arrived. What was said long ago stays said.
        await store.run(sql`DELETE FROM tableMessage
          WHERE id = ${earlier?.id} AND senderId = ${viewer.id} AND sentAt > ${clock.now() - MINUTE}`);
        const now = clock.now();
        // A clock that ran ahead may have dated some of them later than now.
        const lately = await store.all(sql`SELECT 1 FROM tableMessage
          WHERE senderId = ${viewer.id} AND sentAt > ${now - MINUTE} AND sentAt <= ${now}`);
        if (lately.length >= MESSAGES_A_MINUTE)
          throw new Refusal(429, 'You are going a little fast. Wait a moment, then try again.');
        const { body: _words, ...message } = await say(house, table, viewer, written);
        if (channel === 'town' && nudgeSeat !== undefined) await nudge(house, table, viewer, nudgeSeat, body);
        return message;
      },
    );
    return { message: { ...said, body } };
  });
}

/** Keys from before held them. */
export const forgetOldWords = sql`UPDATE once SET answer = json_remove(answer -> '$.message', '$.body')
  WHERE action = 'tableMessage' AND answer ->> '$.message' IS NOT NULL`;
