// What a browser test of a table or a board stands on: a seeded match, opened past the game's intro.
import { ARCADE_GAMES } from '@/android/arcade/catalogue';
import type { TurnGame } from '@/android/arcade/table/games';
import type { OfflineParams } from '@/android/arcade/table/offlineSetup';
import type { Rehearsal } from '@/android/arcade/table/rehearsal';
import type { StagedTable } from '../../server/arcade/staging';
import type { Table } from '../../server/arcade/table';
import { HOUR } from '../../server/base/clock';
import { test as base, type Page, type Visit } from '../app';

export { expect, type Page } from '../app';

export interface OnlineTable extends Pick<Table, 'id' | 'code'> {
  /** The table on another person's phone: a player's, or a spectator's who is made for it. */
  open(username: string, visit?: Visit): Promise<Page>;
  /** Lets time run out `until` a phase or for some `steps`, or lays fields over the `state` of the rules. */
  playOn(staging: Pick<StagedTable, 'until' | 'steps' | 'state'>): Promise<Table>;
  /** All that the server knows of it, every hand and role included. */
  record(): Promise<Table>;
}

interface Fixtures {
  /** Opens an address of the arcade as a person, who is made if need be. "noura" is shown as "Noura". */
  openArcade(username: string, address: string, options?: Visit & Partial<Rehearsal>): Promise<Page>;
  /** `await offlineTable('dots', { players: '3', rules: '4' }, { seed: 7, locale: 'ar' })`; bots do not pause. */
  offlineTable(game: TurnGame, params?: OfflineParams, options?: Visit & Partial<Rehearsal>): Promise<Page>;
  /** `await (await onlineTable({ game: 'whist', players: ['noura', 'sami'] })).open('noura')`; no turn runs out. */
  onlineTable(wanted: StagedTable): Promise<OnlineTable>;
  /** Makes those of these people who do not exist yet. Who is made together is friends, as the players of a table are. */
  cast(...usernames: string[]): Promise<void>;
}

export const test = base.extend<Fixtures>({
  cast: async ({ server }, use) => {
    const made = new Set<string>();
    await use(async (...usernames) => {
      const missing = usernames.filter((username) => !made.has(username));
      for (const username of missing) made.add(username);
      const people = missing.map((name) => ({
        username: name,
        displayName: name[0].toUpperCase() + name.slice(1),
      }));
      if (people.length) await server.people(...people);
    });
  },
  openArcade: ({ openAs, cast }, use) =>
    use(async (username, address, { seed = 1, botsPause, ...visit } = {}) => {
      await cast(username);
      const page = await openAs(username, 'about:blank', visit);
      const seen = ['welcome.v1', ...ARCADE_GAMES.map((game) => `gameIntro.v1.${game}`)];
      await page.addInitScript(
        ({ seen, zembRehearsal }) => {
          Object.assign(globalThis, { zembRehearsal });
          if (location.protocol === 'about:') return;
          for (const key of seen) localStorage.setItem(`zemb.arcade.${key}`, '1');
        },
        { seen, zembRehearsal: { seed, botsPause } },
      );
      await page.goto(address);
      return page;
    }),
  offlineTable: ({ openArcade }, use) =>
    use((game, params = {}, options = {}) =>
      openArcade('noura', `/arcade/offline/${game}?${new URLSearchParams(params)}`, options),
    ),
  onlineTable: ({ server, cast, openArcade }, use) =>
    use(async (wanted) => {
      await cast(...wanted.players);
      const { id, code } = await server.door<Table>('table', { turnMs: HOUR, ...wanted });
      return {
        id,
        code,
        open: (username, visit) => openArcade(username, `/arcade/table/${id}`, visit),
        playOn: (staging) => server.door(`table/${id}`, staging),
        record: () => server.door(`table/${id}`),
      };
    }),
});
