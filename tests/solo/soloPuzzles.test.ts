// Solitaire, Snake, Minefield, Loop Sort, Stack Drop, Sudoku and Trio Match, played by touches and keys. Chance
// is pinned to one number, so that the rules tell the test what lies on the screen.

import { startLoop, tapShuttle } from '@/android/arcade/solo/loopSort/rules';
import { dig, startMines } from '@/android/arcade/solo/minefield/rules';
import { cardSize, layOut, printedRank, STOCK } from '@/android/arcade/solo/solitaire/layout';
import * as solitaire from '@/android/arcade/solo/solitaire/rules';
import { startSudoku } from '@/android/arcade/solo/sudoku/rules';
import { boardHeight } from '@/android/arcade/solo/trioMatch/places';
import { covered, pickToken, startTrio, TOKEN_KINDS } from '@/android/arcade/solo/trioMatch/rules';
import { boxOf, button, comeBack, expect, tapTwice } from '../app';
import { drag, nextResult, score, test } from './solo';

// The test plays a copy of the game by the same rules: it asks the copy for a hint, taps that card
// on the page and then makes the move in the copy. Both must stay in step, or the next tap goes to
// the wrong place.
test('Solitaire: a card is dragged and taken back, and the game is tapped to a win that finishes itself', async ({
  page,
  play,
}) => {
  let game = solitaire.deal(1, await play('solitaire', 0.922));
  // Without motion a card is in its place as soon as it is played.
  await button(page, 'Arcade settings').click();
  await page.getByRole('switch', { name: /motion/i }).click();
  await page.keyboard.press('Escape');
  // A trial tap only waits until Stock could be tapped, and so until the closing dialog no longer
  // covers it. No card is drawn, which would put the page ahead of the copy.
  await button(page, 'Stock').tap({ trial: true });

  // No tap is the second half of a double tap.
  await page.evaluate(() => {
    const now = performance.now.bind(performance);
    let ahead = 0;
    // Each touch puts this clock another second ahead. The listener captures on the window, so the
    // time has already moved when the touched element hears of it.
    performance.now = () => now() + ahead;
    addEventListener('touchstart', () => (ahead += 1000), true);
  });

  // The layout's places are counted from the corner of Stock, so its box turns them into points on
  // the page.
  const board = await boxOf(button(page, 'Stock'));
  let dragged = false;
  while (!solitaire.canAutoFinish(game)) {
    const hint = solitaire.hint(game);
    // Only the first hint that leads from column to column is also dragged; the check after the
    // loop makes sure that there was one.
    if (hint?.source.from === 'column' && hint.target.to === 'column' && !dragged) {
      const [first] = solitaire.cardsAt(game, hint.source);
      const card = button(page, `${printedRank(first)} ${first.suit}`);
      // This goes farther left than the board is wide, so the card must return and no move be
      // counted: after both drags the page shows just one move more than the copy.
      await drag(page, card, -400, 0);
      // Columns lie about 51 pixels apart, seven of them in a width of 358. From column 5 to
      // column 3 the card goes 102 pixels to the left.
      await drag(page, card, 51 * (hint.target.column - hint.source.column), 60);
      await expect(page.getByText(`${game.moves + 1} moves`)).toBeVisible();
      // The copy never made the dragged move. Taking it back brings both level again, and the same
      // hint is then played by a tap.
      await button(page, 'Undo').click();
      await expect(page.getByText(`${game.moves} moves`)).toBeVisible();
      dragged = true;
    }
    const card = hint && solitaire.cardsAt(game, hint.source)[0];
    // Without a hint no card is found, the tap falls on Stock, and the copy draws as well.
    const { x, y } = layOut(game, cardSize(358)).find((laid) => laid.card === card) ?? STOCK;
    await page.touchscreen.tap(board.x + x + 20, board.y + y + 10);
    game = hint ? solitaire.move(game, hint.source, hint.target, 'normal', 0) : solitaire.drawStock(game);
  }
  expect(dragged).toBe(true);
  await expect(score(page)).toHaveText(`${game.score}`);

  // The wait has to begin before the click, since it sees only requests that are sent after it.
  const result = nextResult(page);
  await button(page, 'Auto finish').click();
  await expect(page.getByText('You win!')).toBeVisible();
  expect(await result).toMatchObject({ won: true, score: Number(await score(page).textContent()) });

  await button(page, 'Draw 1').click();
  await expect(button(page, 'Draw 3')).toBeVisible();
  await expect(score(page)).toHaveText('0');
});

test('Snake: a swipe starts it towards the food; a tap and leaving the app pause it', async ({
  page,
  play,
}) => {
  // The food lies six cells over the head.
  await play('snake', 200.5 / 349, 'easy');
  const board = page.getByLabel('Snake board, swipe to steer');
  // Starting 10 pixels below the board's upper edge, the swipe ends 20 pixels above it. No further
  // steering is needed to reach the food.
  await drag(page, board, 0, -30);
  await expect(score(page)).not.toHaveText('0');
  // The words take the tap that they ask for; what holds them gets it.
  await page.getByText('Tap to pause').tap({ force: true });
  await expect(page.getByText('Swipe to start')).toBeVisible();
  await page.keyboard.press('ArrowUp');
  await expect(page.getByText('Tap to pause')).toBeVisible();
  await comeBack(page);
  await expect(page.getByText('Swipe to start')).toBeVisible();
});

test('Snake: the last food of a stage opens the next level', async ({ page, play }) => {
  // Every food comes to lie in the row along which the snake runs.
  await play('snake', 0.857, 'hard');
  // The tap only sets the snake off; it is never steered, as all the food lies ahead of it.
  await page.getByLabel('Snake board, swipe to steer').tap();
  await expect(page.getByText(/^Stage 2/)).toBeVisible();
  await expect(button(page, 'Level 2')).toBeEnabled();
});

test('Snake: quick bites go on counting for a few seconds, also after the page was loaded anew', async ({
  page,
  play,
}) => {
  // Now and then the browser would be done with the page before it has its last write.
  await page.addInitScript(() => {
    const now = performance.now.bind(performance);
    addEventListener('unload', () => {
      // Only a busy loop can hold the page here, because an unload waits for no timer and no
      // promise.
      for (const end = now() + 500; now() < end; );
    });
  });
  await page.clock.install();
  await play('snake', 0.857, 'hard');
  const board = page.getByLabel('Snake board, swipe to steer');
  await board.tap();
  await expect(page.getByText(/^Stage 2/)).toBeVisible();
  await page.reload();
  const combo = page.getByText('×5');
  await expect(combo).toBeVisible();
  // There is no food in the row of the second stage.
  await board.tap();
  await page.clock.runFor(5000);
  // The installed clock goes on running by itself, so the short timeout makes sure that the five
  // seconds ended the combo, and not a long wait for it.
  await expect(combo).toBeHidden({ timeout: 1000 });
});

test('Minefield: a cleared field is posted as a win, with its bonus', async ({ page, play }) => {
  const chance = await play('minesweeper', 0.61, 'easy');
  let game = startMines('easy', 11);
  const result = nextResult(page);
  while (game.status === 'playing') {
    // Picks the first closed cell without a mine. Cells count from 0 and their buttons from 1, so
    // cell 0 is "Hidden 1". One dig may open several cells, hence the new search each time.
    const cell = game.cells.findIndex(({ mine, open }) => !mine && !open);
    await button(page, `Hidden ${cell + 1}`).tap();
    game = dig(game, cell, 'easy', Number.POSITIVE_INFINITY, chance);
  }
  await expect(page.getByText('Field cleared!')).toBeVisible();
  const posted = await result;
  expect(posted).toMatchObject({ won: true, score: Number(await score(page).textContent()) });
  // The copy's score is what digging alone has earned; an equal score would mean that the bonus is
  // lacking.
  expect(posted.score).toBeGreaterThan(game.score);
});

test('Minefield: flags by long press and by mode, a shield for the first mine and none for the second', async ({
  page,
  play,
}) => {
  const chance = await play('minesweeper', 0.61);
  // The chance goes into the first dig, so the copy has to dig before its mines can be read. Its
  // cell 58 is the page's "Hidden 59".
  const game = dig(startMines('normal'), 58, 'normal', 0, chance);
  const [first, second, third] = game.cells.flatMap(({ mine }, cell) => (mine ? [cell + 1] : []));
  await button(page, 'Hidden 59').tap();
  await expect(score(page)).toHaveText(`${game.score}`);

  await button(page, `Hidden ${first}`).hover();
  await page.mouse.down();
  // The flag must appear while the button is still held, and letting go must not take it away: the
  // count then stands at 19 of 20.
  await expect(button(page, `Flag ${first}`)).toBeVisible();
  await page.mouse.up();
  await expect(page.getByText('Mines 19')).toBeVisible();
  await button(page, 'Flag').tap();
  await button(page, `Flag ${first}`).tap();
  await expect(page.getByText('Mines 20')).toBeVisible();

  await button(page, 'Dig').tap();
  await button(page, `Hidden ${second}`).tap();
  // The shield turns the first mine that is hit into a flagged one, and is used up by it.
  await expect(button(page, `Flag ${second}`)).toBeVisible();
  await expect(page.getByText('Shield on')).toBeHidden();
  await button(page, `Hidden ${third}`).tap();
  await expect(page.getByText('Boom. You hit a mine.')).toBeVisible();
  // Of the 20 mines the second keeps the flag that the shield gave it, which leaves 19 to be
  // shown.
  await expect(button(page, 'Mine')).toHaveCount(19);
});

test('Minefield: on a low phone the hardest field is in sight with its buttons', async ({ page, play }) => {
  await page.setViewportSize({ width: 360, height: 640 });
  await play('minesweeper', 0.61, 'hard');
  for (const name of ['Hidden 1', 'Dig', 'Flag'])
    await expect(button(page, name)).toBeInViewport({ ratio: 1 });
});

test('Loop Sort: a cleared level leads to the next, and is there after a reload', async ({ page, play }) => {
  const chance = await play('loop', 0.3);
  // A double tap takes blocks, and does not throw them back.
  await button(page, /^Shuttle 3,/).evaluate((shuttle: HTMLElement) => {
    // Both clicks happen within one task of the page, so that no delay of the test can come
    // between them.
    shuttle.click();
    shuttle.click();
  });
  // The copy takes one tap only. Had the second click counted, the number of blocks in the
  // shuttle's name would differ.
  const begun = tapShuttle(startLoop('normal', chance), 2, 0, 'normal', chance);
  await expect(button(page, `Shuttle 3, ${begun.shuttles[2].blocks.length} of 4`)).toBeVisible();
  // The shortest way through the rest of the level, breadth first.
  const ways = [{ game: begun, taps: [] as number[] }];
  // The loop also visits what is pushed while it runs. Shorter ways stand before longer ones, [0]
  // and [1] before [0, 0], so the first cleared game has the fewest taps. Positions seen before
  // are not left out, so the queue grows by a factor of the number of shuttles with each further
  // tap, which suits short levels only.
  for (const { game, taps } of ways) {
    if (game.cleared) break;
    for (const index of game.shuttles.keys())
      ways.push({ game: tapShuttle(game, index, 0, 'normal', chance), taps: [...taps, index] });
  }
  for (const index of ways.find(({ game }) => game.cleared)!.taps)
    await button(page, new RegExp(`^Shuttle ${index + 1},`)).tap();
  await expect(page.getByText('Level 2 · Swap Gate')).toBeVisible();
  // The button's name carries the uses left, so after the only one it is found as "Valve 0".
  await button(page, 'Valve 1').tap();
  await expect(button(page, 'Valve 0')).toBeDisabled();

  await page.reload();
  await expect(page.getByText('Level 2 · Swap Gate')).toBeVisible();
  await expect(button(page, 'Level 1')).toContainText('★★★');
});

test('Stack Drop: a move starts it, and buttons, swipes and keys pile it to the top', async ({
  page,
  play,
}) => {
  await play('tetris', 0.5, 'easy');
  await expect(button(page, 'Start')).toBeVisible();
  // It acts when the finger comes down, and goes on while it stays.
  const softDrop = await boxOf(button(page, 'Soft drop'));
  await page.mouse.move(softDrop.x + 20, softDrop.y + 20);
  await page.mouse.down();
  // The score has to climb while the button is held down, without another press.
  await expect.poll(async () => Number(await score(page).innerText())).toBeGreaterThan(4);
  await page.mouse.up();
  await button(page, 'Soft drop').press('Enter');
  await button(page, 'Pause').tap();
  // The game was paused just before; that "Pause" is offered again shows that the swipe set it
  // going.
  await drag(page, page.getByLabel(/^Well/), 0, 40);
  await expect(score(page)).not.toHaveText('1');
  await expect(button(page, 'Pause')).toBeVisible();
  // No piece is steered aside, so twenty drops have to be enough to fill the well to its top.
  for (let piece = 0; piece < 20; piece += 1) await page.keyboard.press('Space');
  await expect(page.getByText('Stack reached the top.')).toBeVisible();
  await expect(button(page, 'Rotate')).toBeDisabled();
  await button(page.getByTestId('solo-board'), 'New game').tap();
  await expect(button(page, 'Start')).toBeVisible();
});

test('Sudoku: a wrong digit is counted and goes; the win is posted with its bonus', async ({
  page,
  play,
}) => {
  const { board, solution } = startSudoku('easy', await play('sudoku', 0.44, 'easy'));
  // Names count from 1: cell 40 is "Row 5 column 5". The pattern is open at its end, as the name
  // may go on after the column.
  const cellAt = (cell: number) =>
    button(page, new RegExp(`^Row ${Math.floor(cell / 9) + 1} column ${(cell % 9) + 1}`));
  const key = (digit: number) => button(page, new RegExp(`^${digit}, \\d left`));
  const empty = [...board.keys()].filter((cell) => board[cell] === 0);

  // Takes a digit that is missing in another empty cell, so its key still has at least one left,
  // though it is wrong for the first empty cell.
  await key(empty.map((cell) => solution[cell]).find((digit) => digit !== solution[empty[0]])!).tap();
  await expect(page.getByText('Mistakes 1/5')).toBeVisible();
  await expect(cellAt(empty[0])).toHaveText('');
  await button(page, 'Notes').tap();
  // The right digit is only noted here: the cell shows it, yet the score stays at 0. Notes must be
  // off again before the digits below are entered.
  await key(solution[empty[0]]).tap();
  await expect(cellAt(empty[0])).toHaveText(`${solution[empty[0]]}`);
  await expect(score(page)).toHaveText('0');
  await button(page, 'Notes').tap();

  // Two boxes are measured once and all other places reckoned from them. Cell 40 lies 4.5 cells
  // right of and below the corner; the key for 5 lies 4.5 steps from the left edge of the first, a
  // step being a key and its gap of 4.
  const [corner, one] = [await boxOf(cellAt(0)), await boxOf(key(1))];
  for (const cell of empty.slice(1)) {
    await page.touchscreen.tap(
      corner.x + corner.width * ((cell % 9) + 0.5),
      corner.y + corner.height * (Math.floor(cell / 9) + 0.5),
    );
    await page.touchscreen.tap(one.x + (one.width + 4) * (solution[cell] - 0.5), one.y + 20);
  }
  // The first empty cell was left out above to be solved by keys: the cell below it is selected,
  // and the arrow moves up to it.
  await cellAt(empty[0] + 9).tap();
  await page.keyboard.press('ArrowUp');
  const result = nextResult(page);
  await page.keyboard.press(`Digit${solution[empty[0]]}`);
  await expect(page.getByText('Solved!')).toBeVisible();
  expect(await result).toMatchObject({ won: true, score: Number(await score(page).textContent()) });
});

test('Sudoku: a double tap costs one mistake or hint, and after the last mistake begins no new game', async ({
  page,
  play,
  stopTime,
}) => {
  await page.clock.install();
  const { board, solution } = startSudoku('normal', await play('sudoku', 0.44));
  // These two lie where "New game" comes.
  const wrong = [6, 7].find((digit) => digit !== solution[board.indexOf(0)]);
  const key = button(page, new RegExp(`^${wrong}, \\d left`));
  // The second tap comes at once, however long a busy machine takes for it.
  await stopTime();
  // The number in the name falls with use, so the pattern leaves it out and goes on finding the
  // same button.
  const hint = button(page, /^Hint/);
  for (const [target, after] of [
    [key, 'Mistakes 1/3'],
    [key, 'Mistakes 2/3'],
    [hint, 'Hint (2)'],
  ] as const) {
    await target.tap();
    await target.tap();
    await expect(page.getByText(after)).toBeVisible();
    // A second on the stopped clock parts this pair from the next, whose first tap would otherwise
    // count as a slip too.
    await page.clock.runFor(1000);
  }
  // The second of these taps falls where "New game" has come up. Had it been taken, the notice of
  // the lost game would be gone.
  await tapTwice(key);
  await expect(page.getByText('Out of mistakes.')).toBeVisible();
});

test('Trio Match: a double tap picks one token, which is taken back, the magnet matches three, and the time runs out', async ({
  page,
  play,
  stopTime,
}) => {
  await page.clock.install();
  await play('triple', 0.52);
  const tokens = page.getByRole('button', { name: /^(heart|diamond|star|triangle|flash|ribbon)$/ });
  await tokens.first().waitFor();
  const count = await tokens.count();
  await expect(button(page, 'Undo 3')).toBeDisabled();
  await stopTime();
  const { x, y, width, height } = await boxOf(tokens.last());
  // Both taps go to a fixed point. A locator would look again after the first and find another
  // token as the last.
  for (const _ of ['pick', 'slip']) await page.touchscreen.tap(x + width / 2, y + height / 2);
  await expect(tokens).toHaveCount(count - 1);
  await page.clock.runFor(1000);
  await button(page, 'Undo 3').tap();
  await expect(tokens).toHaveCount(count);
  await button(page, 'Magnet 1').tap();
  await expect(score(page)).not.toHaveText('0');
  await page.clock.runFor(100_000);
  await expect(page.getByText("Time's up.")).toBeVisible();
});

test('Trio Match: the last goal clears the level and earns stars', async ({ page, play }) => {
  const chance = await play('triple', 0.52, 'easy');
  // What covers what depends on the board's proportions, so the copy needs those of the board on
  // the page to agree about which tokens are free.
  const aspect = boardHeight(358, 605) / 358;
  let game = startTrio('easy', chance);
  while (!game.cleared && !game.over) {
    const { pile, dock, goals } = game;
    const free = pile.filter((token) => !covered(pile, token, aspect));
    // Tokens in the dock count double, so sets already begun are finished first. Two in the dock
    // and one free, with the goal open, make 4 + 1 + 1 = 6; three free ones make only 3 + 1 = 4.
    const worth = (kind: number) =>
      [...dock, ...dock, ...free].filter((token) => token.kind === kind).length + (goals[kind] ? 1 : 0);
    // Tokens of one kind are worth the same, so the lowest id decides. The page is asked for the
    // first enabled token of that kind, which has to be the same one for the copy to stay true.
    const [token] = free.sort((one, other) => worth(other.kind) - worth(one.kind) || one.id - other.id);
    // Tokens overlap, and the middle of a free one may lie under a neighbour.
    await page
      .getByRole('button', { name: TOKEN_KINDS[token.kind].icon, exact: true, disabled: false })
      .first()
      .press('Enter');
    game = pickToken(game, token.id, aspect, 'easy', chance);
  }
  await expect(page.getByText(/^Level 2 · /)).toBeVisible();
  await expect(button(page, 'Level 1')).toContainText('★');
});
