/*
 * Plays chess, wizard chess and dots and boxes through the page, finding each square and line by
 * its accessible name. Online games open one page per player, and a move made on one page is
 * awaited on the other; offline games pass a single page between players or bots. Turn order
 * carries most scripts, since the same helper taps for whichever side is to move.
 */
import { boxOf, button, glimpse } from '../app';
import { expect, type Page, test } from './table';

const result = (page: Page) => page.getByTestId('result-card');
/**
 * The optional suffix is a space and a two-character piece, so 'e2' is found empty or occupied,
 * and the locator still fits after a move.
 */
const square = (page: Page, name: string) => button(page, new RegExp(`^${name}( ..)?$`));
/**
 * First in document order, which is how the tests read which way the board is turned.
 */
const topLeft = (page: Page) => button(page, /^[a-h][1-8]( ..)?$/).first();

async function tap(page: Page, names: string) {
  for (const name of names.split(' ')) await square(page, name).click();
}

test('chess online: black sees the board turned, the clock runs, and a mate ends it for everybody', async ({
  onlineTable,
}) => {
  const table = await onlineTable({ game: 'chess', players: ['noura', 'sami'] });
  const [white, black] = [await table.open('noura'), await table.open('sami')];
  await expect(topLeft(white)).toHaveAccessibleName('a8 br');
  await expect(topLeft(black)).toHaveAccessibleName('h1 wr');
  await expect(black.getByText(/^· \d+s$/)).toBeVisible();
  // It is White's turn, so this tap must offer Black nothing; the same tap by White offers e3 and
  // e4.
  await tap(black, 'e2');
  await expect(black.getByTestId('target')).toHaveCount(0);
  await tap(white, 'e2');
  await expect(white.getByTestId('target')).toHaveCount(2);

  // Even entries are White's and odd ones Black's. Waiting for 'Your turn' keeps a tap from
  // landing before the opponent's move has arrived.
  for (const [turn, move] of ['f2 f3', 'e7 e5', 'g2 g4', 'd8 h4'].entries()) {
    const [page, other] = turn % 2 ? [black, white] : [white, black];
    await expect(page.getByText('Your turn')).toBeVisible();
    await tap(page, move);
    await expect(button(other, move.slice(0, 2))).toBeVisible();
  }
  await expect(result(black)).toContainText('You won');
  await expect(white.getByText('Sami wins')).toBeVisible();
});

test('whoever only hears a board learns what may be played, and of each move and check', async ({
  onlineTable,
}) => {
  const table = await onlineTable({ game: 'chess', players: ['noura', 'sami'] });
  const [white, black] = [await table.open('noura'), await table.open('sami')];
  await square(white, 'e2').press('Enter');
  await expect(square(white, 'e4')).toHaveAccessibleDescription('You can choose it now');
  await square(white, 'e4').press('Enter');
  await expect(black.getByText('White pawn e4')).toHaveAttribute('aria-live', 'polite');
  // The pawn leaving d7 opens the diagonal from b5 to the king on e8, and e2 is already empty for
  // the bishop, so its move gives check.
  for (const [page, move] of [
    [black, 'd7 d5'],
    [white, 'f1 b5'],
  ] as const) {
    await expect(page.getByText('Your turn')).toBeVisible();
    await tap(page, move);
  }
  await expect(black.getByText(/^White bishop b5, Check$/)).toBeVisible();
});

test('wizard chess on one phone: each spell is cast once, and the match is played to its mate', async ({
  offlineTable,
}) => {
  const page = await offlineTable('wizards_chess', { bots: '0' });
  const cast = async (spell: string, squares: string) => {
    await button(page, `${spell} ×1`).click();
    await tap(page, squares);
  };
  // The tap on empty e5 is passed over: b1 trades places with c1 and then holds the bishop.
  await cast('Apparate', 'b1 e5 c1');
  await expect(square(page, 'b1')).toHaveAccessibleName('b1 wb');
  await expect(topLeft(page)).toHaveAccessibleName('a8 br');
  await cast('Protego', 'a7');
  await expect(page.getByText('PROTEGO · A7 IS SHIELDED')).toBeVisible();
  await expect(button(page, 'Apparate ×0')).toBeDisabled();

  // A spell uses up the turn: Black's bishop goes to a3, White burns it instead of moving, and
  // Black's queen mates at once.
  await tap(page, 'f2 f3 e7 e6 g2 g4 f8 a3');
  await cast('Incendio', 'a3');
  await expect(square(page, 'a3')).toHaveAccessibleName('a3');
  await tap(page, 'd8 h4');
  await expect(page.getByText('Player 2 wins')).toBeVisible();
});

test('one line closes two boxes', async ({ offlineTable }) => {
  const page = await offlineTable('dots', { bots: '0', rules: '4' });
  // With four flat lines to a row, 1 and 5 enclose the first box and 2 and 6 the second; upright 2
  // is the side they share. Six lines close nothing, so the seventh is Player 1's, who scores 2
  // and stays on turn.
  const lines = [
    'Flat line 1',
    'Flat line 2',
    'Flat line 5',
    'Flat line 6',
    'Upright line 1',
    'Upright line 3',
  ];
  for (const line of lines) await button(page, line).click();
  await glimpse(page, 'Double box!', () => button(page, 'Upright line 2').click());
  await expect(page.getByText('Player 1 2')).toBeVisible();
  await expect(page.getByText("Player 1's turn")).toBeVisible();
  await expect(button(page, 'Upright line 2')).toBeDisabled();
});

test('a finger that comes down beside a line draws that one, and not the next', async ({ offlineTable }) => {
  const page = await offlineTable('dots', { bots: '0', rules: '6' });
  await page.setViewportSize({ width: 360, height: 640 });
  const line = button(page, 'Flat line 15');
  // Measured after the resize, because the smaller viewport moves the lines.
  const { x, y, width, height } = await boxOf(line);
  await page.mouse.click(x + width / 2 + 9, y + height / 2 + 9);
  await expect(line).toBeDisabled();
});

test('dots and boxes is played against two bots until the last box', async ({ offlineTable }) => {
  const page = await offlineTable('dots', { players: '3', rules: '4' });
  const free = page.getByRole('button', { name: /^(Flat|Upright) line/, disabled: false }).first();
  for (;;) {
    // Waits through the bots' turns until a line is free for the player or the result is up.
    await expect(free.or(result(page))).toBeVisible();
    if (await result(page).isVisible()) break;
    await free.click();
  }
  // The last word is the score: 'Bot 1 5' gives 5, not 1. Together the scores must make 4 × 4 = 16
  // boxes.
  const scores = await page.getByText(/^(You|Bot \d) \d+$/).allInnerTexts();
  expect(scores.reduce((sum, score) => sum + Number(score.split(' ').at(-1)), 0)).toBe(16);
});
