/*
 * Measures how quickly the game boards answer a tap and how smoothly they move, in one browser
 * page that goes from game to game. Taps are timed by `tapFigure`, which asks for the next target
 * before each measurement; movement is timed by `framesOf`, which keeps the board busy while
 * frames are counted. The order counts, since the switch to a landscape screen and the held mouse
 * button stay in force for what follows.
 */
import type { Page } from '@playwright/test';
import { ARCADE_GAMES } from '@/android/arcade/catalogue';
import { allTiles, TILE_RUN_COLORS } from '@/android/arcade/tileRun/sets';
import { stageTable } from '../../../server/arcade/staging';
import { frameFigure, inBrowser } from '../inBrowser';
import { enabled, tapFigure } from './atTable';

const SECONDS = 6;

async function sitDown(page: Page, address: string) {
  await page.goto(`/arcade/offline/${address}`);
}

/**
 * Without bots the bench plays both sides. Of `e2e4`, the tap on e2 is made here, untimed, and e4
 * is handed back for the timed one. The list holds nine moves because `tapFigure` asks for nine.
 */
async function chess(page: Page, game: string) {
  await sitDown(page, `${game}?bots=0`);
  const moves = 'e2e4 e7e5 g1f3 b8c6 f1c4 f8c5 c2c3 g8f6 d2d3'.split(' ');
  const square = (name: string) => enabled(page, new RegExp(`^${name}`));
  return tapFigure(page, async (move) => {
    await square(moves[move].slice(0, 2)).click();
    return square(moves[move].slice(2));
  });
}

/** The frames while `act` is done again and again. */
async function framesOf(page: Page, act: () => Promise<unknown>): Promise<string> {
  let watching = true;
  // `finally` ends the loop below even when the measurement fails; the error then comes out of the
  // returned promise.
  const figure = frameFigure(page, SECONDS).finally(() => {
    watching = false;
  });
  while (watching) await act();
  return figure;
}

/** Eight runs of twelve: all but ten of the game's tiles lie on the table. */
function fullTable() {
  const tiles = allTiles();
  const tableSets = TILE_RUN_COLORS.flatMap((color) =>
    [0, 1].map((copy) => ({
      id: `${color}-${copy}`,
      tiles: tiles.filter((tile) => tile.color === color && tile.value < 13 && tile.id.endsWith(`-${copy}`)),
    })),
  );
  // What the runs leave over, the 13s and the jokers, is split five and five between the two
  // hands.
  const rest = tiles.filter(({ value, isJoker }) => isJoker || value === 13);
  return { tableSets, pool: [], hands: { 0: rest.slice(0, 5), 1: rest.slice(5) } };
}

export default () =>
  inBrowser('layla_n', async (page, { house }) => {
    await page.addInitScript('globalThis.zembRehearsal = { seed: 1 }');
    // With the intros marked as seen, `sitDown` needs no tap to close one.
    for (const game of ARCADE_GAMES) {
      await page.addInitScript(`localStorage.setItem('zemb.arcade.gameIntro.v1.${game}', '1')`);
    }
    const rows: { what: string; figure: string; aim: string }[] = [];
    const tapRow = (game: string, figure: string) =>
      rows.push({
        what: `${game}: from a tap to the own move drawn, CPU slowed 4×, median`,
        figure,
        aim: '100 ms',
      });

    tapRow('Chess', await chess(page, 'chess'));
    tapRow("Wizard's Chess", await chess(page, 'wizards_chess'));
    await sitDown(page, 'dots?bots=0&rules=6');
    tapRow('Dots, 6×6', await tapFigure(page, () => enabled(page, / line /).first()));

    await sitDown(page, 'ludo?bots=0&players=4');
    // The name fits the die as well as a piece, so the same key press rolls or moves, whichever
    // the turn allows.
    const ludoMove = enabled(page, /^(Die|Move piece)/).first();
    for (let move = 0; move < 60; move++) await ludoMove.press('Enter');
    tapRow('Ludo', await tapFigure(page, () => ludoMove));
    const walking = await framesOf(page, async () => {
      await ludoMove.press('Enter');
      await page.waitForTimeout(400);
    });
    rows.push({ what: "Ludo's walking pieces: frame", figure: walking, aim: 'p95 17 ms' });

    await page.setViewportSize({ width: 844, height: 390 });
    await sitDown(page, 'tile_run?players=4');
    const draw = enabled(page, /^Draw a tile/);
    const onTable = page.getByTestId('set').getByRole('button');
    for (let turn = 0; turn < 5; turn++) await draw.click();
    tapRow('Tile Run', await tapFigure(page, () => draw));
    const { id } = await stageTable(house, {
      game: 'tile_run',
      players: ['layla_n'],
      maxPlayers: 2,
      bots: true,
      turnTimeSec: 60,
      state: fullTable(),
    });
    await page.goto(`/arcade/table/${id}`);
    // A trial click waits until the button can be pressed, but draws nothing.
    await draw.click({ trial: true });
    await page.getByTestId('rack').getByRole('button').first().hover();
    // The button is never released, so the tile stays in hand for the whole measurement.
    await page.mouse.down();
    let sweeps = 0;
    // Even sweeps go to x = 720 and odd ones back to 120, each in 40 small moves, so the drag gets
    // a steady stream of events.
    const dragging = await framesOf(page, () =>
      page.mouse.move(sweeps++ % 2 ? 120 : 720, 140, { steps: 40 }),
    );
    const what = `Tile Run: dragging a tile over a table of ${await onTable.count()}: frame`;
    return [...rows, { what, figure: dragging, aim: 'p95 17 ms' }];
  });
