/*
 * Joins the parts of the arcade into one area: their SQL into a single schema, their routes onto
 * the app, and their background work into one start and one stop. At the start old chat words are
 * forgotten, then the table timers are set, and only then does the watch for deleted or closed
 * accounts begin. The test routes stage tables and set balances through the same changeTable and
 * changeWallet that keep ordinary changes.
 */
import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import type { Area, House } from '../base/house';
import { read } from '../base/refusal';
import * as chat from './chat';
import { seedArcade } from './demo';
import { changeTable, startTimers } from './keeper';
import * as leavers from './leavers';
import * as ranking from './ranking';
import * as rooms from './rooms';
import * as safety from './safety';
import { personCalled, playOn, stagedTable, stageTable, staging } from './staging';
import * as table from './table';
import * as voice from './voice/routes';
import * as wallet from './wallet';

/** Each path for tables answers the whole record, whose `match` holds every hand and role. */
function testRoutes(door: FastifyInstance, house: House) {
  const { store } = house;

  door.post('/table', ({ body }) => stageTable(house, read(stagedTable, body)));

  door.get<rooms.AtTable>('/table/:id', ({ params }) => table.findTable(store, params.id));

  door.post<rooms.AtTable>('/table/:id', ({ params, body }) =>
    changeTable(house, params.id, (held) => playOn(store, held, read(staging, body))),
  );

  door.post('/coins', async ({ body }) => {
    const { username, balance } = read(z.object({ username: z.string(), balance: z.int().min(0) }), body);
    const { id } = await personCalled(store, username);
    return wallet.changeWallet(store, id, (held) => Object.assign(held, { balance }));
  });
}

export const arcade: Area = {
  tables: [table, chat, safety, wallet, ranking, leavers].map((part) => part.tables).join(''),
  routes(app, house) {
    for (const part of [rooms, chat, voice, safety, wallet, ranking]) part.routes(app, house);
  },
  demo: seedArcade,
  testRoutes,
  async start(house) {
    await house.store.note(chat.forgetOldWords);
    const stopTimers = await startTimers(house);
    const stopWatching = leavers.watchLeavers(house);
    // Stopped in the reverse order, for the watch changes tables, and those changes set timers.
    return () => {
      stopWatching();
      stopTimers();
    };
  },
};
