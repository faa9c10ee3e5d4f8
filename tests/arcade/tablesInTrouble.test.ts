/*
 * Plays at online tables while something stands in the way: a cut line, a stopped server, a block
 * between two people, or coins that are already spent on another entry fee. The table is set up
 * first, then opened as one or two of its people, and the outcome is judged by the texts they see.
 */
import { button } from '../app';
import { expect, test } from './table';

test.use({ expectedErrors: ['net::ERR_', '/api/mobile/arcade/rooms'] });

test('a match goes on through a cut line and a restart of the server', async ({ onlineTable, server }) => {
  const table = await onlineTable({ game: 'tictactoe', players: ['noura', 'sami'] });
  const [noura, sami] = [await table.open('noura'), await table.open('sami')];
  const unreachable = /Couldn't reach Zemb/;
  // Noura takes 1, 2 and 3, a whole row, while Sami takes 4 and 5, so her third move ends the
  // match.
  await button(noura, 'Square 1').click();
  await expect(sami.getByText('Your turn')).toBeVisible();

  await noura.context().setOffline(true);
  // Sami moves while Noura is offline, so her page must catch up with his move before square 2 can
  // be hers.
  await button(sami, 'Square 4').click();
  await expect(noura.getByText(unreachable)).toBeVisible();
  await noura.context().setOffline(false);
  await button(noura, 'Square 2').click();
  await expect(sami.getByText('Your turn')).toBeVisible();

  await server.stop();
  try {
    await expect(sami.getByText(unreachable)).toBeVisible();
  } finally {
    // Stands in finally so that a failed expectation does not leave the server stopped.
    await server.start();
  }
  await expect(sami.getByText(unreachable)).toBeHidden();
  await button(sami, 'Square 5').click();
  await button(noura, 'Square 3').click();
  await expect(noura.getByText('You win')).toBeVisible();
  await expect(sami.getByText('Noura wins')).toBeVisible();
});

test('a block hides the table from whoever does not sit at it', async ({ onlineTable, cast }) => {
  await cast('noura', 'sami');
  const table = await onlineTable({ game: 'dominoes', players: ['noura'], lobby: true });
  const sami = await table.open('sami');
  for (const name of ['Noura', 'Block Noura', 'Block']) await button(sami, name).click();
  await expect(sami.getByText('Blocked.')).toBeVisible();

  const gone = sami.getByText('This table is closed, or its code is not right.');
  await button(sami, 'Join table').click();
  await expect(gone).toBeVisible();
  // The first refusal met a page that was open before the block; a fresh load by the code must be
  // refused too.
  await sami.goto(`/arcade/room/${table.code}`);
  await expect(gone).toBeVisible();
  await expect(button(sami, 'Join table')).toHaveCount(0);
});

test('why somebody cannot join stays on the screen while the table is followed', async ({ onlineTable }) => {
  // His coins lie on another table.
  await onlineTable({ game: 'tictactoe', players: ['sami', 'omar'], entryFee: 500 });
  const table = await onlineTable({ game: 'dominoes', players: ['noura'], entryFee: 100, lobby: true });
  const sami = await table.open('sami');
  await button(sami, 'Join table').click();
  const reason = sami.getByText('This table costs 100 coins, and you have 0.');
  await expect(reason).toBeVisible();
  // Two more answers about the table arrive here, so the next check proves that following it does
  // not wipe the reason away.
  for (const _ of [1, 2]) await sami.waitForResponse(`**/arcade/rooms/${table.id}`);
  await expect(reason).toBeVisible();
});
