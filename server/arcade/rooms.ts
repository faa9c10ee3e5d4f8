import type { FastifyInstance, FastifyRequest } from 'fastify';
import { z } from 'zod';
import {
  type ArcadeRoom,
  isOpenlyOnTurn,
  ROOMS,
  type SentInvitation,
  type SentSeat,
  type SentStart,
} from '@/android/arcade/table/room';
import { clock, DAY, HOUR, MINUTE } from '../base/clock';
import { originOf } from '../base/gate';
import type { House } from '../base/house';
import { attemptOf, once } from '../base/once';
import { Refusal, read } from '../base/refusal';
import { schemaOf } from '../base/schema';
import { sql } from '../base/sql';
import { announceTable } from './invitation';
import { changeTable, lookAtTable } from './keeper';
import { changeSeat, join, leave, newRoom, openTable, requireLobby, requireSeat, start } from './lobby';
import { play } from './match';
import { isInAudience, isOpenTo, roomFor, sightOf, sightOfTable } from './roomView';
import { wake } from './staging';
import { lacksCoins } from './stakes';
import { findTable, seatOf, type Table } from './table';

export interface AtTable {
  Params: { id: string };
}

const LISTED = 40;
/** A result is worth another look, but must not push the open tables down the page. */
const LATEST_RESULTS = 2;
const RESULTS_LISTED_FOR = 15 * MINUTE;
/** For whoever was away at the end, and has not looked at the table since. */
const NEWS_LISTED_FOR = DAY;

/** After that nobody waits at an open table any more. Those who were asked to it still find it by its code or link. */
const WAITED_AT_FOR = 12 * HOUR;

const LATEST_DEEDS = 20;

/** The fields of a move are read one by one where its game is known. */
const move = z.looseObject({ action: z.string().max(40), version: z.int().optional() });
const starting = schemaOf<SentStart>()(
  z.object({ fillBots: z.boolean().default(false), mode: z.string().max(40).optional() }),
);
const seating = schemaOf<SentSeat>()(
  z.object({ action: z.enum(['move', 'add_bot', 'remove_bot']), seatIndex: z.int() }),
);
const posting = schemaOf<SentInvitation>()(
  z.object({
    audience: z.enum(['friends', 'inner_circle']).default('friends'),
    // The table itself knows whether it takes any.
    allowSpectators: z.boolean().optional(),
  }),
);

/** What waits for the viewer comes first, what is over last. */
function urgency(room: ArcadeRoom): number {
  if (isOpenlyOnTurn(room)) return 0;
  if (room.status === 'finished') return 3;
  return room.mySeat === null ? 2 : 1;
}

function withLatestResults(tables: Table[], userId: string): Table[] {
  const listedFor = (table: Table) => (seatOf(table, userId)?.sawEnd ? RESULTS_LISTED_FOR : NEWS_LISTED_FOR);
  const results = tables
    .filter((table) => table.status === 'finished' && clock.now() - table.finishedAt! < listedFor(table))
    .sort((one, other) => other.finishedAt! - one.finishedAt!);
  return [...tables.filter(({ status }) => status !== 'finished'), ...results.slice(0, LATEST_RESULTS)];
}

export function routes(app: FastifyInstance, house: House) {
  const { store } = house;

  async function answer(request: FastifyRequest, table: Table): Promise<{ room: ArcadeRoom }> {
    const sight = await sightOfTable(store, request.viewer, table);
    if (table.status === 'playing' && !seatOf(table, request.viewer.id) && !isInAudience(table, sight)) {
      throw new Refusal(403, 'This match has already started.');
    }
    return { room: roomFor(table, sight, originOf(request)) };
  }

  const change = (request: FastifyRequest<AtTable>, work: (table: Table) => unknown) =>
    changeTable(house, request.params.id, async (table) => {
      const { key } = attemptOf(request, 'deed', undefined);
      const { deeds = [] } = table;
      // A phone sends it again by itself when its line has died over it: a second time it would be refused, or take itself back.
      if (key && deeds.includes(key)) return;
      table.touchedAt = clock.now();
      await work(table);
      if (key) table.deeds = [...deeds, key].slice(-LATEST_DEEDS);
    });

  app.get(ROOMS, async (request) => {
    const { viewer } = request;
    const rows = await store.all<{ record: string }>(sql`SELECT record FROM arcadeTable WHERE id IN (
        SELECT tableId FROM tableGuest WHERE userId = ${viewer.id}
        UNION SELECT offered.id FROM friendship AS mine
          JOIN arcadeTable AS offered ON offered.hostId = mine.friendId
          JOIN friendship AS theirs ON theirs.userId = mine.friendId AND theirs.friendId = mine.userId
          WHERE mine.userId = ${viewer.id}
            AND (offeredTo = 'friends' OR (offeredTo = 'inner_circle' AND theirs.innerCircle))
            AND (offered.status <> 'lobby' OR offered.record ->> 'touchedAt' > ${clock.now() - WAITED_AT_FOR}))
      AND status <> 'canceled'
      ORDER BY status = 'finished', id IN (SELECT tableId FROM tableGuest WHERE userId = ${viewer.id}) DESC,
        rowid DESC
      LIMIT ${LISTED}`);
    const tables = withLatestResults(
      rows.map(({ record }): Table => JSON.parse(record)),
      viewer.id,
    );
    const sight = await sightOf(store, viewer, tables);
    const rooms = tables
      .filter((table) => isOpenTo(table, sight))
      .map((table) => roomFor(table, sight, originOf(request)));
    return { rooms: rooms.sort((one, other) => urgency(one) - urgency(other)) };
  });

  app.post(ROOMS, async (request) => {
    const { viewer } = request;
    const asked = read(newRoom, request.body);
    const id = await once<string>(store, attemptOf(request, 'table', asked), async (earlier) => {
      const isOpen = await store.get(sql`SELECT 1 FROM arcadeTable
        WHERE id = ${earlier} AND hostId = ${viewer.id} AND status = 'lobby'`);
      // The same table, with other choices.
      if (earlier && isOpen) await changeTable(house, earlier, (table) => leave(store, table, viewer));
      return (await openTable(house, viewer, asked)).id;
    });
    return answer(request, await findTable(store, id));
  });

  app.get<AtTable>(`${ROOMS}/:id`, async (request) => {
    const table = await wake(house, await lookAtTable(house, request.params.id));
    const place = table.seats.findIndex(({ userId }) => userId === request.viewer.id);
    // Noted beside `changeTable`: it is nobody else's news, and a result can be looked at on a full disk.
    if (table.status === 'finished' && place >= 0 && !table.seats[place].sawEnd) {
      await store.note(sql`UPDATE arcadeTable
        SET record = json_set(record, ${`$.seats[${place}].sawEnd`}, json('true')) WHERE id = ${table.id}`);
    }
    return answer(request, table);
  });

  app.post<AtTable>(`${ROOMS}/:id/action`, async (request) => {
    const asked = read(move, request.body);
    const played = change(request, (table) => play(store, table, requireSeat(table, request.viewer), asked));
    return answer(request, await played);
  });

  app.post<AtTable>(`${ROOMS}/:id/start`, async (request) => {
    const { fillBots, mode } = read(starting, request.body);
    let penniless: string | undefined;
    const table = await change(request, async (held) => {
      penniless = await start(store, held, request.viewer, fillBots, mode);
    });
    if (penniless !== undefined) throw lacksCoins(penniless);
    return answer(request, table);
  });

  app.post<AtTable>(`${ROOMS}/:id/join`, async (request) => {
    const joined = change(request, async (table) => {
      await sightOfTable(store, request.viewer, table);
      await join(store, table, request.viewer);
    });
    return answer(request, await joined);
  });

  app.post<AtTable>(`${ROOMS}/:id/seat`, async (request) => {
    const { action, seatIndex } = read(seating, request.body);
    return answer(
      request,
      await change(request, (table) => changeSeat(table, request.viewer, action, seatIndex)),
    );
  });

  app.post<AtTable>(`${ROOMS}/:id/invite-post`, async (request) => {
    const { audience } = read(posting, request.body);
    const { postId } = await change(request, (table) => {
      requireSeat(table, request.viewer);
      // Whoever was asked whether to post the lobby may answer once there is nothing left to join.
      if (!table.postId) requireLobby(table);
      return announceTable(store, table, request.viewer, audience);
    });
    return { postId };
  });

  app.delete<AtTable>(`${ROOMS}/:id`, async (request) => {
    await change(request, (table) => leave(store, table, request.viewer));
    return { ok: true };
  });
}
