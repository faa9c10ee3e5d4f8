/*
 * Fills the arcade for a demo: it switches the Storyteller feature on, gives demo players coins,
 * wins and best scores, then stages a fixed list of tables and has people talk at them. The
 * figures come from one seeded source, so the order in which they are drawn matters. The tables
 * are staged one after another in the order of the list, and each gets its talk inside
 * `changeTable` once it stands.
 */
import { ARCADE_GAMES, SOLO_GAMES, type SoloGame } from '@/android/arcade/catalogue';
import { DIFFICULTIES } from '@/android/arcade/difficulty';
import { randomInt, seeded } from '@/core/random';
import { MINUTE } from '../base/clock';
import type { DemoIds, House } from '../base/house';
import { DEMO_PEOPLE } from '../demo/people';
import { switchFeature } from '../settings/settings';
import { say } from './chat';
import { changeTable } from './keeper';
import { STORYTELLER_SWITCH } from './lobby';
import { addWins, keepBest } from './ranking';
import { personCalled, type StagedTable, stageTable } from './staging';
import { changeWallet } from './wallet';

/**
 * The feature switch and the seat at the watertower table share this name, so that both go to the
 * same person.
 */
export const DEMO_STORYTELLER = 'omar_dunes';

type DemoTable = StagedTable & { said?: [username: string, body: string][] };

/** Oldest first. */
const TABLES: DemoTable[] = [
  {
    game: 'connect_four',
    players: ['layla_n', 'maya_rose'],
    entryFee: 100,
    until: 'finished',
    said: [
      ['maya_rose', 'Best of three next time'],
      ['layla_n', 'Any evening you like 😎'],
    ],
  },
  {
    game: 'watertower',
    players: [DEMO_STORYTELLER, 'layla_n', 'sami_waves', 'maya_rose', 'noura_k', 'yousef_q'],
    isPrivate: true,
    lobby: true,
    said: [[DEMO_STORYTELLER, 'Gather round. The town has five, and I have a story.']],
  },
  { game: 'mafia', players: ['hind_s', 'noura_k', 'tariq_b', 'yousef_q'], lobby: true },
  { game: 'ludo', players: ['maya_rose', 'clara_mint'], entryFee: 100, lobby: true },
  {
    game: 'baloot',
    players: ['tariq_b', 'noura_k', 'yousef_q', 'hind_s'],
    allowSpectators: true,
    steps: 55,
    // Nobody is there to play their cards, so they are on auto-play from the start.
    state: { autoPlaySeats: [0, 1, 2, 3] },
    said: [
      ['noura_k', 'هالمرة الصكة لنا'],
      ['tariq_b', 'قلتيها أمس 😂'],
      ['maya_rose', '👀'],
    ],
  },
  {
    game: 'dominoes',
    players: ['layla_n', 'sami_waves'],
    entryFee: 100,
    lobby: true,
    said: [['sami_waves', 'Ready when you are. Bots can take the other two seats.']],
  },
  { game: 'chess', players: ['layla_n', 'clara_mint'], turnTimeSec: 60, steps: 8 },
];

/** What a good evening at each game scores. */
const GOOD_SCORES: Record<SoloGame, number> = {
  solitaire: 900,
  sudoku: 1500,
  game2048: 14_000,
  snake: 700,
  tetris: 18_000,
  minesweeper: 1200,
  candy: 9000,
  blockblast: 3200,
  pacman: 8000,
  triple: 2400,
  loop: 1800,
  flow: 2600,
  jump_run: 21_000,
};

async function seedPlayers({ store }: House, ids: DemoIds) {
  // One sequence feeds all the draws below, so a person, a game or a draw added in the middle
  // changes the figures of whatever comes after it.
  const random = seeded(15);
  const players = DEMO_PEOPLE.filter(({ note, role }) => !note && role !== 'management');
  for (const userId of players.map(({ username }) => ids[username])) {
    await changeWallet(store, userId, (wallet) => {
      wallet.balance = 1500 + 25 * randomInt(80, random);
      wallet.checkInDays = 1 + randomInt(4, random);
    });
    for (const game of ARCADE_GAMES) {
      if (random() < 0.8) await addWins(store, userId, game, 1 + randomInt(24, random));
    }
    for (const game of SOLO_GAMES) {
      for (const difficulty of DIFFICULTIES) {
        // Between 15 and 100 percent of the good score, in tens: for sudoku a draw of 0.5 gives
        // 0.575 of 1500, that is 862.5, which becomes 860. It is drawn before the chance below, so
        // a score that is skipped uses up its draw too.
        const score = 10 * Math.round((GOOD_SCORES[game] * (0.15 + 0.85 * random())) / 10);
        if (random() < 0.7) await keepBest(store, userId, { game, difficulty, score });
      }
    }
  }
}

export async function seedArcade(house: House, ids: DemoIds): Promise<void> {
  const { store } = house;
  await switchFeature(store, STORYTELLER_SWITCH, true, ids[DEMO_STORYTELLER]);
  await seedPlayers(house, ids);
  for (const { said = [], ...wanted } of TABLES) {
    const { id } = await stageTable(house, { ...wanted, botsPause: true });
    await changeTable(house, id, async (table) => {
      // From here on chance is real, and a running match waits for its first viewer.
      Object.assign(table, { seed: undefined, dueAt: null });
      // A finished match is dated as if it had lasted four minutes. Tables without `finishedAt`
      // keep their start.
      if (table.finishedAt) table.startedAt = table.finishedAt - 4 * MINUTE;
      // Waiting for each message keeps the talk in its written order, by which the chat lists it.
      // `say` asks for no seat: maya_rose talks at the baloot table without being one of its
      // players.
      for (const [username, body] of said) {
        await say(house, table, await personCalled(store, username), { channel: 'town', body });
      }
    });
  }
}
