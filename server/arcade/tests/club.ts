import { afterAll, beforeAll, beforeEach, expect, vi } from 'vitest';
import { type ArcadeRoom, ROOMS, type TableState } from '@/android/arcade/table/room';
import { clock } from '../../base/clock';
import { startAreas, stopAreas } from '../../base/house';
import { named, sql } from '../../base/sql';
import { type Call, startServer, type TestServer } from '../../testing';
import { type StagedTable, stageTable } from '../staging';
import { findTable } from '../table';

export const NAMES = ['ali', 'badr', 'reem', 'sara', 'hana', 'zaid', 'lina', 'nour'];

/** A server with eight people, all friends of Ali but for Nour. Each test begins without tables, coins or scores. */
export function openClub() {
  let server: TestServer;
  const calls: Record<string, Call> = {};
  const ids: Record<string, string> = {};

  beforeAll(async () => {
    // Time passes only when a test lets it, so that no turn runs out because the machine is busy.
    vi.useFakeTimers({ toFake: ['Date', 'performance'] });
    server = await startServer();
    for (const name of NAMES) ({ id: ids[name], call: calls[name] } = await server.person(name));
    for (const name of NAMES.slice(1, -1)) await server.befriend(ids.ali, ids[name]);
  });
  beforeEach(async () => {
    const { house } = server.app;
    await stopAreas(house);
    const emptied = ['arcadeTable', 'wallet', 'arcadeScore', 'block', 'feature'];
    await house.store.batch(emptied.map((table) => sql`DELETE FROM ${named(table)}`));
    await startAreas(house);
  });
  afterAll(() => server.stop());

  /** `ask('ali', 'POST /ABCDEF/join')`: a request below the path of the rooms. */
  const ask = (name: string, request: string, body?: object) => {
    const [method, path = ''] = request.split(' ');
    return calls[name](`${method} ${ROOMS}${path}`, body);
  };

  /** The same, for a request that must be granted. */
  async function room<State = TableState>(name: string, request: string, body?: object) {
    const answer = await ask(name, request, body);
    expect(answer.status, `${request} ${JSON.stringify(body)}: ${answer.body.error}`).toBe(200);
    return answer.body.room as ArcadeRoom<State>;
  }

  const wallet = async (name: string) => (await calls[name]('GET /api/mobile/arcade/coins')).body.wallet;
  const record = (id: string) => findTable(server.app.house.store, id);

  return {
    server: () => server,
    calls,
    ids,
    ask,
    room,
    wallet,
    balances: (names: string[]) =>
      Promise.all(names.map(async (name) => (await wallet(name)).balance as number)),
    stage: (wanted: StagedTable) => stageTable(server.app.house, wanted),
    record,
    /** Lets time pass until the server has done the next thing that it does by itself at this table. */
    waitAt: async (id: string) => clock.advance(Math.max(0, (await record(id)).dueAt! - clock.now())),
  };
}
