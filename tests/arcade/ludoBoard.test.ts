/*
 * Plays Ludo against a bot, on one phone and between two online players. The offline matches are
 * driven by presses on the die and the pieces and then checked in the play-by-play. The online
 * match starts from a prepared position, so that a capture, a warning about sixes and auto-play
 * can be checked without depending on the dice.
 */
import { button, tapTwice } from '../app';
import { expect, type Page, test } from './table';

const die = (page: Page) => page.getByRole('button', { name: /^Die/ });
const pieces = (page: Page) => button(page, /^Move piece \d$/);

test('Ludo is played against a bot to its recap', async ({ offlineTable }) => {
  const page = await offlineTable('ludo');
  await button(page, 'Play-by-play').click();
  await expect(page.getByText('No plays yet.')).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(button(page, 'Auto-play')).toHaveCount(0);

  // Some two hundred presses: made inside the page, one with every frame.
  await page.waitForFunction(() => {
    const controls = ':is([aria-label^="Die"], [aria-label^="Move piece"]):not([aria-disabled="true"])';
    document.querySelector<HTMLElement>(controls)?.click();
    return document.querySelector('[data-testid="result-card"]');
  });
  await expect(page.getByText('4/4').first()).toBeVisible();
  await expect(page.getByText(/^≥\d+$/)).toBeVisible();
  await button(page, 'Play-by-play').click();
  await expect(page.getByRole('dialog')).toContainText('wins the match!');
});

test('on one phone the next player may roll at once', async ({ offlineTable }) => {
  const page = await offlineTable('ludo', { bots: '0' });
  await tapTwice(button(page, 'Die'));
  await button(page, 'Play-by-play').click();
  // Two entries show that the second tap was taken as a roll of its own, whereas in Connect Four a
  // second tap is ignored.
  await expect(page.getByRole('dialog').getByText(/^Rolled/)).toHaveCount(2);
});

test('online, a capture is seen by both; a player hands over to auto-play and nudges the other', async ({
  onlineTable,
}) => {
  // Keys are seats, so two players sit at 0 and 2. With a 4 only the pieces at 24 and 40 can move;
  // 56 counts as home, hence '1/4 home' below. Positions are relative to the seat: Noura's 28 is
  // the field of Sami's 2, which makes the capture.
  const tokens = { 0: [24, 40, -1, 56], 2: [2, -1, -1, -1] };
  const table = await onlineTable({
    game: 'ludo',
    maxPlayers: 2,
    players: ['noura', 'sami'],
    state: { tokens, phase: 'move', dice: 4 },
  });
  const [noura, sami] = [await table.open('noura'), await table.open('sami')];
  await expect(sami.getByText("Noura's turn")).toBeVisible();
  await expect(die(sami)).toBeDisabled();
  await expect(pieces(sami)).toHaveCount(0);
  await expect(pieces(noura)).toHaveCount(2);
  await button(noura, 'Move piece 1').tap();
  await expect(sami.getByText('Noura ate Sami! Bonus roll!').first()).toBeVisible();
  await expect(noura.getByText('Tap the die to roll')).toBeVisible();

  // Only the count of sixes is set; it is still Noura's turn from the bonus roll.
  await table.playOn({ state: { consecutiveSixes: 2 } });
  await expect(noura.getByText('Two sixes! A third forfeits the turn.')).toBeVisible();
  await button(sami, 'Auto-play').click();
  await button(sami, 'Stop auto-play').click();
  await expect(button(sami, 'Auto-play')).toBeVisible();
  await button(sami, /Noura 1\/4 home/).click();
  await expect(sami.getByRole('dialog')).toContainText('Noura');
});
