// Tables that are set up at a stroke, for the demo and for tests: seated, dealt, and played on to some point.
import { z } from 'zod';
import { AWAY_STEP_MS } from '@/android/arcade/seats';
import type { TurnState } from '@/android/arcade/table/game';
import { TABLE_FACTS } from '@/android/arcade/tableGames';
import { clock } from '../base/clock';
import type { House } from '../base/house';
import { notFound, Refusal } from '../base/refusal';
import type { Store } from '../base/store';
import { type Viewer, viewerWithId } from '../base/viewer';
import { idCalled } from '../people/usernames';
import { changeTable } from './keeper';
import { fillWithBots, join, newRoom, openTable } from './lobby';
import { advance, startMatch, stepUnasked } from './match';
import type { Table } from './table';

const LONGEST_MATCH = 5000;

export const staging = z.object({
  /** Lets everybody's time run out, step by step, until the match is in this phase ("finished" is one). */
  until: z.string().optional(),
  /** Or for so many steps. */
  steps: z.int().optional(),
  /** Fields laid over the state of the rules, hidden ones too. */
  state: z.record(z.string(), z.unknown()).optional(),
});

export const stagedTable = newRoom.extend(staging.shape).extend({
  /** Usernames, in the order of their seats. The first is the host. */
  players: z.array(z.string()).min(1),
  /** True leaves the table in its lobby. */
  lobby: z.boolean().default(false),
  /** Whether bots take the open places at the start, in a duel too. */
  bots: z.boolean().default(true),
  botsPause: z.boolean().default(false),
  /** Longer than people can choose: a busy machine takes its time with every tap of a test. */
  turnMs: z.int().optional(),
  seed: z.int().default(1),
});

export type Staging = z.output<typeof staging>;
export type StagedTable = z.input<typeof stagedTable>;

export async function personCalled(store: Store, username: string): Promise<Viewer> {
  const person = await viewerWithId(store, await idCalled(store, username));
  if (!person) throw notFound(`There is nobody called ${username}.`);
  return person;
}

/** Goes on from here with everybody back in their seats and a full turn ahead. */
function goOn(store: Store, table: Table, fields: object = {}): Promise<void> {
  const match = table.match as TurnState;
  const deadline = clock.now() + table.turnMs;
  const fresh =
    'turnSeat' in match ? { autoPlaySeats: [], turnDeadlineAt: deadline } : { phaseDeadlineAt: deadline };
  table.botAt = undefined;
  table.touchedAt = clock.now();
  return advance(store, table, { ...match, ...fresh, ...fields });
}

export async function playOn(store: Store, table: Table, { until, steps, state }: Staging) {
  const { botsHurry } = table;
  table.botsHurry = false;
  let left = steps ?? (until ? LONGEST_MATCH : 0);
  // Else nothing would come of the match.
  if (left > 0) for (const sitter of table.seats) sitter.hasMoved = true;
  for (; left > 0 && table.status === 'playing' && table.match?.phase !== until; left -= 1) {
    await stepUnasked(store, table, table.dueAt ?? undefined);
  }
  if (until && table.match?.phase !== until) throw new Refusal(409, `The match never came to "${until}".`);
  table.botsHurry = botsHurry;
  if (table.status === 'playing' && (until || steps || state)) await goOn(store, table, state);
}

export function stageTable(house: House, wanted: StagedTable): Promise<Table> {
  const { store } = house;
  const { players, lobby, bots, botsPause, turnMs, seed, ...asked } = stagedTable.parse(wanted);
  return store.transaction(async () => {
    const { id } = await openTable(house, await personCalled(store, players[0]), asked);
    return changeTable(house, id, async (table) => {
      Object.assign(table, { seed, botsHurry: !botsPause, turnMs: turnMs ?? table.turnMs });
      for (const username of players.slice(1)) await join(store, table, await personCalled(store, username));
      if (lobby) return;
      if (bots && !TABLE_FACTS[table.game].storyteller) fillWithBots(table);
      await startMatch(store, table);
      await playOn(store, table, asked);
    });
  });
}

/** The demo's matches stand still until somebody first looks at them; else they would be over by then. */
export async function wake(house: House, table: Table): Promise<Table> {
  if (table.status !== 'playing' || table.dueAt !== null) return table;
  return changeTable(house, table.id, (held) => {
    if (held.dueAt !== null) return;
    const { autoPlaySeats = [], turnSeat } = held.match as TurnState;
    held.startedAt = clock.now();
    const atOnce = autoPlaySeats.includes(turnSeat) && { turnDeadlineAt: clock.now() + AWAY_STEP_MS };
    return goOn(house.store, held, { autoPlaySeats, ...atOnce });
  });
}
