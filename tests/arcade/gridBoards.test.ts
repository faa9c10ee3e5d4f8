/*
 * Plays Connect Four and tic-tac-toe offline, against a bot or with friends on one phone. Cells
 * are buttons named by column or square, and a taken cell carries its owner in aria-description,
 * so the tests count marks by owner. Some matches are scripted move by move, where the order of
 * taps decides whose mark each one is; others only take whatever cell is open until the result
 * card appears.
 */
import { button, tapTwice } from '../app';
import { expect, type Page, test } from './table';

const result = (page: Page) => page.getByTestId('result-card');
const marks = (page: Page, owner: string) => page.locator(`[aria-description="${owner}"]`);

/** Takes the first open cell, turn after turn, until the match is over. */
async function playToTheEnd(page: Page) {
  // The locator is resolved anew at each use, so a cell that has been filled or closed drops out
  // and the next open one becomes the first.
  const open = page.getByRole('button', { name: /^(Column|Square) \d+$/, disabled: false }).first();
  for (;;) {
    // Sits out the bot's move: the loop goes on only once a cell is open or the match is over.
    await expect(open.or(result(page))).toBeVisible();
    if (await result(page).isVisible()) return;
    await open.click();
  }
}

test.describe('without a connection', () => {
  test.use({ expectedErrors: ['ERR_INTERNET_DISCONNECTED'] });

  test('Connect Four is played against a bot, counted once, and dealt again', async ({ offlineTable }) => {
    const page = await offlineTable('connect_four', { difficulty: 'hard' });
    await expect(button(page, 'Column 1')).toHaveCount(6);
    // The connection is cut only after the page has loaded, so the whole match, its result and the
    // new deal must work without it.
    await page.context().setOffline(true);
    await playToTheEnd(page);
    await expect(page.getByText('Bot 1 wins')).toBeVisible();
    await expect(result(page)).toContainText('Match complete');
    await button(page, 'Play again').click();
    await expect(page.getByText('Your turn')).toBeVisible();
    await expect(marks(page, 'Red')).toHaveCount(0);
    // Read after the new deal, so played: 1 also shows that dealing again counts nothing.
    const progress = await page.evaluate(() => localStorage.getItem('zemb.arcade.progress.v1'));
    expect(JSON.parse(progress ?? '').games.connect_four).toMatchObject({ played: 1, wins: 0 });
  });
});

test("a second tap on one phone does not make the next player's move", async ({ offlineTable }) => {
  const page = await offlineTable('connect_four', { bots: '0' });
  // nth counts from zero, so this is the sixth free cell of the column. Had the second tap
  // counted, Yellow's disc would be in column 4 and not in column 5.
  await tapTwice(page.locator('[aria-label="Column 4"]:not([aria-description])').nth(5));
  await button(page, 'Column 5').first().click();
  await expect(marks(page, 'Yellow')).toHaveAccessibleName('Column 5');
});

test('friends on one phone fill a column, which closes, and nobody is "you"', async ({ offlineTable }) => {
  const page = await offlineTable('connect_four', { bots: '0' });
  // Six alternating discs give neither player four in a row and bring Player 1 back on turn.
  // Player 1 then takes 2, 3 and 4, which join the lowest disc of column 1, while Player 2 spends
  // two turns on column 7.
  for (let disc = 0; disc < 6; disc++) await button(page, 'Column 1').last().click();
  await expect(page.getByRole('button', { name: 'Column 1', disabled: true })).toHaveCount(6);
  await expect(page.getByText("Player 1's turn")).toBeVisible();
  for (const column of [2, 7, 3, 7, 4]) await button(page, `Column ${column}`).first().click();
  await expect(page.getByText('Player 1 wins')).toBeVisible();

  // The wait starts before the click, or a quick download could be missed.
  const saved = page.waitForEvent('download');
  await button(page, 'Flex').click();
  expect((await saved).suggestedFilename()).toBe('zemb-arcade-result.png');
});

test('a match on one phone is left only by somebody who means it', async ({ offlineTable }) => {
  const page = await offlineTable('tictactoe', { bots: '0' });
  await button(page, 'Square 5').click();
  for (const back of [() => page.keyboard.press('Escape'), () => button(page, 'Back').click()]) {
    await back();
    await expect(page.getByRole('alertdialog')).toContainText('Leave this match?');
    await button(page, 'Cancel').click();
    await expect(marks(page, 'X')).toHaveCount(1);
  }
  const asked = page.waitForEvent('dialog');
  // The timer lets evaluate return before the reload begins, leaving the test free to answer the
  // dialog. Dismissing it stays on the page.
  await page.evaluate('setTimeout(() => location.reload()), 0');
  // The browser's own question.
  await (await asked).dismiss();
  await expect(marks(page, 'X')).toHaveCount(1);
  await button(page, 'Back').click();
  await button(page, 'Leave').click();
  await expect(page).toHaveURL('/arcade');
});

test('in endless tic-tac-toe the oldest mark fades and then goes', async ({ offlineTable }) => {
  const page = await offlineTable('tictactoe', { bots: '0', rules: 'infinity' });
  const firstSquare = button(page, 'Square 1').locator('> div');
  // X holds 1, 3 and 8, but O is to move, so square 1 is still solid. After O's 4 it fades, being
  // the next to go, and X's 6 removes it: three X marks remain and square 1 is open again.
  for (const square of [1, 2, 3, 5, 8]) await button(page, `Square ${square}`).click();
  await expect(firstSquare).toHaveCSS('opacity', '1');
  await button(page, 'Square 4').click();
  await expect(firstSquare).toHaveCSS('opacity', '0.4');
  await button(page, 'Square 6').click();
  await expect(marks(page, 'X')).toHaveCount(3);
  await expect(button(page, 'Square 1')).toBeEnabled();
});

test('tic-tac-toe on sixteen squares is played to its end', async ({ offlineTable }) => {
  const page = await offlineTable('tictactoe', { rules: 'quad' });
  await expect(button(page, /^Square/)).toHaveCount(16);
  await playToTheEnd(page);
  await expect(result(page)).toContainText('Tic-Tac-Toe');
});
