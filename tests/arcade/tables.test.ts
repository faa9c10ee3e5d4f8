/*
 * Walks through visits to arcade tables with the pages of several people side by side: lobby,
 * chat, whispers, invitations, play and the result. press and say act as a person would, while
 * moves and states sent straight to the server bring a table to the point that matters. Single
 * requests are held back or failed on purpose, to see that nothing is lost or sent twice. Each
 * test sets up its own table, and its steps build on one another, so their order counts.
 */
import { HOUR } from '../../server/base/clock';
import { button, heardOn, loseAnswer, onNextSend } from '../app';
import { expect, type Page, test } from './table';

/**
 * Presses one after the other and takes the last match each time. A dialog often repeats the name
 * of the button that opened it, so 'Delete table', 'Delete table' opens the question and then
 * confirms it.
 */
async function press(page: Page, ...names: (string | RegExp)[]) {
  for (const name of names) await button(page, name).last().click();
}

async function say(page: Page, text: string) {
  await page.getByLabel('Message', { exact: true }).fill(text);
  await page.keyboard.press('Enter');
  // The field empties once the message is taken. Waiting for that keeps the next text from running
  // into this one.
  await expect(page.getByLabel('Message', { exact: true })).toHaveValue('');
}

const MESSAGES = '**/rooms/*/messages';

/** The server gets the page's next message, and a gateway tells the page that it has failed. */
const denyNext = (page: Page) =>
  onNextSend(page, MESSAGES, (call) =>
    call.fetch().then(() => call.fulfill({ status: 504, body: '<html>' })),
  );

test('two people open a table, join by its code, chat, play, and both see the result', async ({
  openArcade,
  server,
  expectedErrors,
}) => {
  const noura = await openArcade('noura', '/arcade');
  await press(noura, 'New table', 'Tic-Tac-Toe', 'Create table');
  await expect(noura.getByText('1 of 2 seated')).toBeVisible();
  await expect(button(noura, 'Start')).toBeDisabled();
  const code = await noura.getByTestId('table-code').innerText();

  const sami = await openArcade('sami', '/arcade');
  await press(sami, 'Join a table');
  // Typed in small letters, as the case of a code must not matter.
  await sami.getByLabel('Table code or player').fill(code.toLowerCase());
  await sami.keyboard.press('Enter');
  await press(sami, 'Join table');
  await expect(sami.getByText('Waiting for the host to start.')).toBeVisible();
  await press(noura, 'Start', 'Table chat');
  // Her first turn lasts until all has been said.
  const room = noura.url().split('/').at(-1);
  // The last part of the page's address is the id by which the server finds the table.
  await server.door(`table/${room}`, { state: { turnDeadlineAt: Date.now() + HOUR } });

  await expect(noura.getByText('No messages yet. Say hi to the table.')).toBeVisible();
  // It lies over the board.
  await expect(noura.getByRole('heading', { name: 'Your turn', exact: true })).toBeVisible();
  // Its answer is lost: it is sent again by itself, and is one message.
  expectedErrors.push('ERR_FAILED');
  await loseAnswer(noura, MESSAGES);
  await say(noura, 'Good luck');
  await press(sami, 'Table chat');
  // What has just been said also shows over the table for a while.
  await sami.getByRole('dialog').getByText('Good luck').click({ button: 'right' });
  await press(sami, 'Report');
  await expect(sami.getByText('Report sent.')).toBeVisible();
  await say(sami, 'You will need it');
  await expect(noura.getByText('You will need it')).toBeVisible();
  expect(await heardOn(noura)).toContain('Sami: You will need it');
  // Left unsent on purpose: the draft has to outlast the closed chat and the whole match, and is
  // looked for again after the result.
  await noura.getByLabel('Message', { exact: true }).fill('My turn first');
  for (const page of [noura, sami]) await press(page, 'Close');

  await expect(sami.getByText("Noura's turn")).toBeVisible();
  // Even turns are Noura's and odd ones Sami's: she takes 1, 2 and 3, the top row, while he gets
  // only 4 and 5.
  for (const [turn, square] of [1, 4, 2, 5, 3].entries())
    await press(turn % 2 ? sami : noura, `Square ${square}`);
  await expect(noura.getByText('You win')).toBeVisible();
  await expect(sami.getByText('Noura wins')).toBeVisible();
  await press(noura, 'Table chat');
  await expect(noura.getByLabel('Message', { exact: true })).toHaveValue('My turn first');
  await press(noura, 'Close');
  await expect(noura.getByTestId('result-card')).toContainText('You wonNoura');
  await expect(sami.getByTestId('result-card')).toContainText('Match completeNoura');

  // The result must still be there to post after a fresh load, and not only in the page that saw
  // the match end.
  await noura.reload();
  await press(noura, 'Post to Timeline');
  await noura.getByRole('switch', { name: /@sami/ }).click();
  await press(noura, 'Continue');
  await expect(noura).toHaveURL('/composer?kind=photo');
  const progress = await noura.evaluate(() => localStorage.getItem('zemb.arcade.progress.v1'));
  // The finished match was loaded a second time by the reload, yet counts once. If nothing was
  // stored, parsing the empty text throws and the test fails.
  expect(JSON.parse(progress ?? '').games.tictactoe).toMatchObject({ played: 1, wins: 1 });
});

test('the host arranges the lobby and posts it; a guest sees the table close', async ({
  onlineTable,
  server,
}) => {
  const table = await onlineTable({ game: 'whist', players: ['noura', 'sami'], lobby: true });
  const [noura, sami] = [await table.open('noura'), await table.open('sami')];
  await press(noura, 'Add bot');
  await expect(sami.getByText('3 of 4 seated')).toBeVisible();
  // Arranging the seats is for the host alone; the guest can only choose a seat for himself.
  await expect(button(sami, /Add bot|Remove/)).toHaveCount(0);
  await press(sami, 'Sit here');
  await expect(noura.getByText('Sami · Team A')).toBeVisible();
  await press(noura, 'Remove', 'Post to timeline', 'Post');
  await expect(button(noura, 'Posted to timeline')).toBeDisabled();
  // The page has read the table since.
  await noura.waitForResponse('**/arcade/rooms/*');
  // The post is looked up in the feed to learn its id, which is needed to open it and later to
  // delete it.
  const { posts } = await (await noura.request.get('/api/mobile/feed')).json();
  await noura.goto(`/post/${posts[0].id}`);
  await expect(button(noura, /^Zemb Arcade Whist/)).toBeVisible();
  // A new load has no memory of the press, so the disabled button must come from what the server
  // knows.
  await noura.goto(`/arcade/table/${table.id}`);
  await expect(button(noura, 'Posted to timeline')).toBeDisabled();
  // Requests made outside the page carry no Origin header of their own, so it is given here.
  await noura.request.delete(`/api/mobile/posts/${posts[0].id}`, { headers: { origin: server.origin } });
  // Adding a bot changes the table, and with the new state the page learns that its post is gone.
  await press(noura, 'Add bot');
  await expect(button(noura, 'Post to timeline')).toBeEnabled();
  await press(noura, 'Delete table', 'Delete table');
  await expect(noura).toHaveURL('/arcade');
  await expect(sami.getByText('This table was closed.')).toBeVisible();
});

test('a spectator cheers and blocks, but cannot play; a forfeit ends the match', async ({
  onlineTable,
  cast,
  expectedErrors,
}) => {
  expectedErrors.push('504');
  // Made in one call, so that Reem is a friend of both players. Left to onlineTable and open, she
  // would be made later and alone.
  await cast('noura', 'sami', 'reem');
  const table = await onlineTable({
    game: 'connect_four',
    players: ['noura', 'sami'],
    allowSpectators: true,
  });
  const [noura, reem] = [await table.open('noura'), await table.open('reem')];
  await expect(reem.getByText("You're watching this table.")).toBeVisible();
  await expect(button(reem, 'Column 1').first()).toBeDisabled();
  // What belongs to a seat is missing for a spectator altogether, while the board is there but
  // disabled.
  await expect(button(reem, /Join voice|Forfeit match|Leave table/)).toHaveCount(0);
  await press(reem, 'Table chat');
  await denyNext(reem);
  await reem.getByLabel('Message', { exact: true }).fill('Well played');
  await press(reem, 'Send');
  // The server has it all the same.
  await expect(reem.getByLabel('Message', { exact: true })).toHaveValue('');
  // Closes the chat, opens Sami's name at the table, and confirms the block with the second press.
  await press(reem, 'GG', 'Close', 'Sami', 'Block Sami', 'Block');
  await expect(reem.getByText('Blocked.')).toBeVisible();

  await press(noura, 'Table chat');
  // A locator that matches twice fails here, so this also shows that the message reported as
  // failed was not sent again.
  for (const said of ['Well played', 'GG'])
    await expect(noura.getByRole('dialog').getByText(said)).toBeVisible();
  // The second press confirms the forfeit in its dialog.
  await press(noura, 'Close', 'Forfeit match', 'Forfeit match');
  await expect(reem.getByText('Sami wins')).toBeVisible();
  await expect(reem.getByText('Noura forfeited')).toBeVisible();
  await expect(button(reem, 'Flex')).toHaveCount(0);
});

test('what is sent while the last message is on its way follows it', async ({ onlineTable }) => {
  const table = await onlineTable({ game: 'chess', players: ['noura', 'sami'] });
  const page = await table.open('noura');
  await press(page, 'Table chat');
  let arrive = () => {};
  // A promise runs its function at once, so arrive already holds the real resolver when it is
  // called below.
  const onItsWay = new Promise<void>((resolve) => {
    arrive = resolve;
  });
  // The first message waits here until arrive is called. Only the next send is caught, so the one
  // after it goes straight through.
  await onNextSend(page, '**/rooms/*/messages', (call) => onItsWay.then(() => call.fallback()));
  const input = page.getByLabel('Message', { exact: true });
  await input.fill('Good evening');
  await page.keyboard.press('Enter');
  // Typing has to go on behind whatever the field still holds, and not in the middle of it.
  await input.press('End');
  await page.keyboard.type(' Shall we?');
  await page.keyboard.press('Enter');
  // Never sent: these letters must stay in the field when both messages have gone.
  await page.keyboard.type('Or');
  arrive();
  const said = async () => {
    const answer = await page.request.get(`/api/mobile/arcade/rooms/${table.id}/messages`);
    return (await answer.json()).messages.map(({ body }: { body: string }) => body);
  };
  // The second message must arrive without the words of the first, although it was typed on behind
  // them, and in this order.
  await expect.poll(said).toEqual(['Good evening', 'Shall we?']);
  await expect(input).toHaveValue('Or');
});

test('the chat turns to a whisper, whose half-written words are put aside when it ends', async ({
  onlineTable,
  server,
}) => {
  const players = ['noura', 'sami', 'reem', 'omar', 'lina'];
  const table = await onlineTable({ game: 'watertower', players, until: 'day' });
  const page = await table.open('noura');
  async function act(move: object) {
    // The version is read afresh before each move, because a move made on an older state of the
    // table could be refused.
    const data = { ...move, version: (await table.record()).version };
    // The request shares the cookies of the page, so the move is Noura's, though her page has to
    // find out about it by itself.
    await expect(await page.request.post(`/api/mobile/arcade/rooms/${table.id}/action`, { data })).toBeOK();
  }
  const input = page.getByLabel('Message', { exact: true });
  const greet = (body: string) =>
    server.callAs('reem', `arcade/rooms/${table.id}/messages`, { channel: 'town', body });
  // Seat 1 is Sami's, the second of the players.
  await act({ action: 'start_whisper', targetSeat: 1 });
  await expect(button(page, 'Leave the whisper with Sami')).toBeVisible();
  // What the town says opens among its own.
  await greet('Morning, all');
  await press(page, /Morning, all/);
  await expect(page.getByRole('dialog').getByText('Morning, all')).toBeVisible();
  await press(page, 'Close', 'Table chat');
  // The rules tell this town's story.
  await expect(page.getByRole('button', { name: 'Storyteller' })).toHaveCount(0);
  await expect(page.getByText('To Sami')).toBeVisible();
  await say(page, 'Can I trust you?');
  // These words belong to the whisper with Sami. They must show up neither for Reem nor for the
  // town, and come back when he is whispered to again.
  await input.fill('I am the demon');
  // The next whisper may begin as this one ends: the rest of the sentence is not for Reem.
  await table.playOn({ state: { activeWhispers: [{ id: '0-2', seats: [0, 2] }] } });
  await expect(page.getByText('To Reem')).toBeVisible();
  await expect(input).not.toBeFocused();
  // Puts the focus back, as the next check that it is lost would otherwise prove nothing.
  await input.click();

  await act({ action: 'leave_whisper' });
  await expect(input).toHaveValue('');
  // Or the rest of the sentence would go to the town.
  await expect(input).not.toBeFocused();
  // What was said in the whisper must not be on show once the chat is the town's again.
  await expect(page.getByText('Can I trust you?')).toBeHidden();
  await say(page, 'Good morning');
  // A second draft, this time for the town, so that two of them are kept side by side from here
  // on.
  await input.fill('Did you sleep?');
  await press(page, 'Close');
  await greet('Hello again');
  await press(page, /Hello again/);
  await expect(input).toHaveValue('Did you sleep?');
  // On the table's tab the partner's words would be missed.
  await act({ action: 'start_whisper', targetSeat: 1 });
  // Reem's whisper and the town's talk have come in between, and the draft for Sami is still his.
  await expect(input).toHaveValue('I am the demon');
  await press(page, 'Table');
  await expect(input).toHaveValue('Did you sleep?');
  // An emptied field is a draft too: going to the whisper and back must not bring the deleted
  // words up again.
  await input.fill('');
  await press(page, 'Whisper', 'Table');
  await expect(input).toHaveValue('');

  await table.playOn({ state: { storytellerMode: 'human' } });
  // The tab exists only while a person tells the story, so the state is changed first.
  await press(page, 'Storyteller');
  await input.click();
  // The Storyteller leaves in the middle of a question.
  await table.playOn({ state: { storytellerMode: 'auto' } });
  await expect(page.getByRole('button', { name: 'Storyteller' })).toHaveCount(0);
  await expect(input).not.toBeFocused();
});

test('an invitation goes out as an encrypted message', async ({ onlineTable, cast }) => {
  // All three are made together and so are friends, which puts Sami and Zaid on Noura's list of
  // people to invite.
  await cast('noura', 'sami', 'zaid');
  const table = await onlineTable({ game: 'dominoes', maxPlayers: 3, players: ['noura'], lobby: true });
  const sami = await table.open('sami');
  await sami.goto('/messages');
  // By then he has keys, and can be written to.
  await button(sami, 'Set PIN').waitFor();
  const noura = await table.open('noura');
  await press(noura, 'Invite in chat');
  await noura.getByRole('checkbox', { name: /@sami/ }).click();
  await press(noura, 'Invite selected (1)');
  await expect(noura.getByText('Sent 1 invite.')).toBeVisible();
  const { threads } = await (await sami.request.get('/api/mobile/messages')).json();
  // The list must have exactly one thread, with its last message in encrypted form.
  expect(threads).toMatchObject([{ otherName: 'Noura', lastMessageCiphertext: expect.any(String) }]);
  // The code would let its reader into the table, so it may stand nowhere in what the server hands
  // out.
  expect(JSON.stringify(threads)).not.toContain(table.code);

  // Zaid has no keys yet. Whoever got the invitation before him is not invited again by the next try.
  await press(noura, 'Invite in chat');
  for (const name of [/@sami/, /@zaid/]) await noura.getByRole('checkbox', { name }).click();
  await press(noura, 'Invite selected (2)');
  await expect(noura.getByText(/^Zaid can’t get encrypted messages/)).toBeVisible();
  // Only Zaid is still ticked, so pressing again would try him alone.
  await expect(noura.getByRole('checkbox', { checked: true })).toHaveAccessibleName(/@zaid/);
});

test.describe('without the server', () => {
  // The requests failed on purpose in this group are to addresses under this one.
  test.use({ expectedErrors: ['/api/mobile/arcade/rooms'] });

  test('an unknown table says so, and a cut line heals by itself', async ({ onlineTable, openArcade }) => {
    const table = await onlineTable({ game: 'tictactoe', players: ['noura', 'sami'] });
    const page = await openArcade('noura', '/arcade/room/NOSUCH');
    await expect(page.getByText('This table is closed, or its code is not right.')).toBeVisible();
    await expect(button(page, 'Try again')).toBeVisible();

    await page.goto(`/arcade/room/${table.id}`);
    await expect(button(page, 'Square 5')).toBeEnabled();
    // Only the next send is cut. Nobody presses the square again, so Sami's turn can come only if
    // the page repeats the move by itself.
    await onNextSend(page, '**/action', (call) => call.abort());
    await press(page, 'Square 5');
    await expect(page.getByText("Sami's turn")).toBeVisible();

    // Unlike the cut before, this one lasts until it is lifted, which gives the banner time to
    // appear.
    await page.route('**/messages?*', (call) => call.abort());
    await press(page, 'Table chat');
    const banner = page.getByRole('dialog').getByText(/Couldn't reach Zemb/);
    await expect(banner).toBeVisible();
    // Nothing is pressed after this: the banner has to go by the page's own next try.
    await page.unroute('**/messages?*');
    await expect(banner).toBeHidden();
  });
});

test('two tabs play nearby, and a guest who comes back finds the match', async ({ openArcade, context }) => {
  const host = await openArcade('noura', '/arcade/nearby');
  await press(host, 'Create table');
  await expect(host.getByText('Waiting for a player nearby…')).toBeVisible();
  // A plain new tab, which does not get the script that openArcade adds to the host's page.
  const guest = await context.newPage();
  await guest.goto('/arcade/nearby');
  await guest.getByLabel('Table code').fill((await host.getByTestId('table-code').innerText()).toLowerCase());
  await press(guest, 'Join');
  await expect(guest.getByText('Their turn')).toBeVisible();
  await press(host, 'Square 1');
  await press(guest, 'Square 4', 'Leave table');
  await expect(host.getByText('Waiting for a player nearby…')).toBeVisible();
  // It would be the host's turn after squares 1 and 4, but without a guest the board has to wait.
  await expect(button(host, 'Square 2')).toBeDisabled();

  await press(guest, 'Join');
  // The host now takes 2 and 9, the guest 5 and 6. The guest's row of 4, 5 and 6 needs the 4
  // played before leaving, so the win shows that the match was kept.
  for (const [turn, square] of [2, 5, 9, 6].entries())
    await press(turn % 2 ? guest : host, `Square ${square}`);
  await expect(guest.getByText('You win')).toBeVisible();
  await expect(host.getByText('They win')).toBeVisible();
  await press(guest, 'Play again');
  await expect(host.getByText('Your turn')).toBeVisible();

  // By the browser's Back, which brings a left page up again as it stood.
  await host.evaluate(() => {
    // With persisted set, these are the events a browser sends when it puts a page aside whole and
    // later shows it again without loading it.
    for (const event of ['pagehide', 'pageshow'])
      dispatchEvent(new PageTransitionEvent(event, { persisted: true }));
  });
  // The move must reach the guest, which shows that the two tabs are still connected after the
  // return.
  await press(host, 'Square 1');
  await expect(guest.getByText('Your turn')).toBeVisible();
});
