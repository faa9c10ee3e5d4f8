/*
 * Walks through the arcade home in a browser: its welcome and settings, making and finding tables,
 * the ranking and the rewards. Noura and Sami exist on the server before each test, and a page
 * that starts on the home has to get past the welcome before anything else can be tapped. Balances
 * and a finished match are set straight on the server through server.door, and the effects are
 * read from the page or asked of the API with the page's own session.
 */
import { DAY } from '@/core/time/dates';
import { button, expect, onNextSend, type Page, setClocks, test } from '../app';

async function skipWelcome(page: Page) {
  await button(page, 'Skip').click();
  // Waits until the home has taken the place of the welcome. Without exact, the text would also
  // match inside "No open tables right now." and the locator would be ambiguous.
  await expect(page.getByText('Open tables', { exact: true })).toBeVisible();
}

test.beforeEach(({ server }) =>
  server.people({ username: 'noura', displayName: 'Noura' }, { username: 'sami', displayName: 'Sami' }),
);

test('the welcome is shown once, and favourites and switches outlive a reload', async ({ openAs }) => {
  const page = await openAs('noura', '/arcade');
  await expect(page.getByRole('heading', { name: 'Welcome to Zemb Arcade' })).toBeVisible();
  await button(page, 'Next').click();
  await button(page, 'Next').click();
  await expect(page.getByRole('heading', { name: '3 of 6' })).toBeVisible();
  // Escape goes back one step instead of closing the welcome, so the loop picks up at 2 of 6 after
  // 3 of 6 was reached.
  await page.keyboard.press('Escape');
  for (const number of [2, 3, 4, 5]) {
    await expect(page.getByRole('heading', { name: `${number} of 6` })).toBeVisible();
    await button(page, 'Next').click();
  }
  await button(page, 'Start playing').click();
  await expect(page.getByText('Noura')).toBeVisible();
  await expect(page.getByText('No open tables right now.')).toBeVisible();

  await button(page, 'Edit favourites').click();
  for (const game of ['Baloot', 'Chess', 'Dots', 'Whist', /^Solo/, 'Snake']) {
    await page.getByRole('dialog').getByRole('button', { name: game }).click();
  }
  await expect(page.getByRole('heading', { name: 'Favourites (4/4)' })).toBeVisible();
  await button(page, 'Done').click();
  await button(page, 'Arcade settings').click();
  await page.getByRole('switch', { name: 'Arcade sounds' }).click();

  await page.reload();
  // A list given to toHaveText checks number and order together. Snake, tapped last, comes first,
  // and Baloot, tapped first, has no place among the four. The pattern still names Baloot, so that
  // its button would count as a fifth match and fail the check.
  await expect(button(page, /^(Baloot|Chess|Dots|Whist|Snake)$/)).toHaveText([
    'Snake',
    'Whist',
    'Dots',
    'Chess',
  ]);
  await button(page, 'Arcade settings').click();
  await expect(page.getByRole('switch', { name: 'Arcade sounds' })).not.toBeChecked();
});

test('the home moves until less motion is asked for', async ({ openAs }) => {
  const page = await openAs('noura', '/arcade');
  await skipWelcome(page);
  const canvas = page.getByTestId('arcade-backdrop').locator('canvas');
  // Compares the pixels of the canvas before and after twenty animation frames. Each awaited frame
  // gives the page its chance to draw; reading twice in a row would show no difference even on a
  // moving canvas.
  const movesInTwentyFrames = () =>
    canvas.evaluate(async (drawn: HTMLCanvasElement) => {
      const before = drawn.toDataURL();
      for (let frame = 0; frame < 20; frame++) await new Promise(requestAnimationFrame);
      return drawn.toDataURL() !== before;
    });
  // Polled, because the first sample may fall before the drawing has begun, and the one after the
  // switch may still catch its last change.
  await expect.poll(movesInTwentyFrames).toBe(true);
  await button(page, 'Arcade settings').click();
  await page.getByRole('switch', { name: 'Reduced motion' }).click();
  await expect.poll(movesInTwentyFrames).toBe(false);
  // Nor does the rim around the player's picture turn any more.
  await expect.poll(() => page.evaluate(() => document.getAnimations().length)).toBe(0);
});

test.describe('new tables', () => {
  // The tests in this group make requests below this path fail on purpose: a table that costs too
  // much, a deletion answered with 503, and a list that is cut off.
  test.use({ expectedErrors: ['/api/mobile/arcade/rooms'] });

  test('a table is created as chosen; a friend finds it, and its host deletes it', async ({
    openAs,
    server,
  }) => {
    // 300 lies between the two fees tried below: 500 is refused and 250 goes through.
    await server.door('coins', { username: 'noura', balance: 300 });
    const host = await openAs('noura', '/arcade');
    await skipWelcome(host);
    for (const name of ['New table', 'Dominoes', 'American · 4 ends', '2 vs 2', '500'])
      await button(host, name).click();
    // The sum covers the four seats of 2 vs 2 at the chosen fee: 4 × 500 = 2000.
    await expect(host.getByText('2000 coins')).toBeVisible();
    await button(host, 'Create table').click();
    await expect(host.getByText('This table costs 500 coins, and you have 300.')).toBeVisible();
    await button(host, '250').click();
    await button(host, 'Create table').click();
    await expect(host).toHaveURL(/\/arcade\/table\/.+/);
    const id = host.url().split('/').at(-1);
    const { room } = await (await host.request.get(`/api/mobile/arcade/rooms/${id}`)).json();
    expect(room).toMatchObject({
      game: 'dominoes',
      maxPlayers: 4,
      teamMode: true,
      state: { mode: 'all_fives' },
    });

    const friend = await openAs('sami', '/arcade');
    await skipWelcome(friend);
    await expect(button(friend, /Dominoes · 2v2.*Noura · 3 seats left.*Join/)).toBeVisible();
    await button(friend, 'Join a table').click();
    // No field is clicked first, so this holds only if the field has the focus once it opens. The
    // text is read in two ways at once: as the code NOU and as the start of Noura's name.
    await friend.keyboard.type('nou');
    await expect(button(friend, 'Join code NOU')).toBeVisible();
    await expect(friend.getByText(`Noura · ${room.code}`)).toBeVisible();
    await friend.getByLabel('Table code or player').fill(room.code.toLowerCase());
    // When the text is the code of a listed table, in small letters too, the separate offer to
    // join by code goes away and Enter opens that table.
    await expect(button(friend, /^Join code/)).toBeHidden();
    await friend.keyboard.press('Enter');
    await expect(friend).toHaveURL(`/arcade/table/${room.code}`);
    // Leaves the app, so that this page asks for nothing more while the host deletes the table.
    await friend.goto('about:blank');

    await button(host, "Got it, let's play").click();
    await button(host, 'Back').click();
    await onNextSend(host, '**/rooms/*', (call) => call.fulfill({ status: 503, json: {} }));
    const failure = host.getByText('The request failed (503)');
    // Cancel must not send anything. If it did, it would use up the 503 prepared above, and the
    // failure would not show after Confirm.
    for (const name of ['Delete table', 'Cancel', 'Delete table', 'Confirm'])
      await button(host, name).click();
    await expect(failure).toBeVisible();
    for (const name of ['Delete table', 'Confirm']) await button(host, name).click();
    await expect(host.getByText('No open tables right now.')).toBeVisible();
    // A second attempt that succeeds has to take the message of the first one away with it.
    await expect(failure).toBeHidden();
    expect(await (await host.request.get('/api/mobile/arcade/rooms')).json()).toEqual({ rooms: [] });
  });

  test('without the server a game still starts on this phone', async ({ openAs, page }) => {
    // Set on the page before openAs loads the arcade in it, so that even the first request for
    // tables fails.
    await page.route('**/api/mobile/arcade/rooms', (call) => call.abort());
    await openAs('noura', '/arcade');
    await skipWelcome(page);
    await expect(
      page.getByText('Online tables are unavailable. You can still play on this phone.'),
    ).toBeVisible();
    // Nobody knows whether there are any.
    await expect(page.getByText('No open tables right now.')).toBeHidden();
    for (const name of [
      'New table',
      'Mafia',
      'All games',
      'Tic-Tac-Toe',
      'This phone',
      'Infinity',
      'Hard',
      'Start game',
    ]) {
      await button(page, name).click();
    }
    // Two players, one of them at the phone, leave bots=1. Nothing of Mafia, which was opened and
    // left through All games, remains in the address.
    await expect(page).toHaveURL(
      '/arcade/offline/tictactoe?bots=1&difficulty=hard&players=2&teams=0&rules=infinity',
    );
  });
});

test('the ranking shows friends by their scores, and the home remembers the best rank', async ({
  openAs,
}) => {
  const score = async (page: Page, score: number) => {
    const data = { game: 'snake', difficulty: 'hard', score, durationSec: 600 };
    // page.request shares its cookies with the page, so the score goes to whoever is signed in
    // there.
    await expect(await page.request.post('/api/mobile/arcade/leaderboard', { data })).toBeOK();
  };
  const page = await openAs('noura', '/arcade');
  await score(page, 120);
  // Sami's page serves only to post his score. With 480 against 120 he is first, which makes Noura
  // #2.
  await score(await openAs('sami', '/arcade/ranking'), 480);

  await skipWelcome(page);
  await button(page, 'Leaderboard').click();
  await expect(page.getByText('No scores yet.')).toBeVisible();
  await button(page, 'Snake').click();
  await button(page, 'Hard').click();
  await expect(page.getByText('You: #2 · 120')).toBeVisible();
  await expect(page.getByText(/^(480|120)$/)).toHaveText(['480', '120']);
  await button(page, 'Back').click();
  await expect(page.getByText('#2', { exact: true })).toBeVisible();
});

test.describe('rewards', () => {
  test.use({ expectedErrors: ['/coins/claim'] });
  /** Far from midnight, which takes what a day has earned. */
  const noon = (Math.ceil(Date.now() / DAY) + 0.5) * DAY;
  test.beforeEach(({ server, page }) => setClocks(server, page, noon));

  test('the check-in pays once a day, on whichever phone', async ({ openAs, server }) => {
    await server.door('coins', { username: 'noura', balance: 1000 });
    const page = await openAs('noura', '/arcade');
    // Has to be loaded before the first phone checks in, so that it still offers a check-in that
    // has been paid by the time it is tapped.
    const otherPhone = await openAs('noura', '/arcade/rewards');
    await expect(button(otherPhone, 'Check in')).toBeEnabled();

    await skipWelcome(page);
    await expect(page.getByText('1 reward ready to claim')).toBeVisible();
    await button(page, 'Zemb Coins: 1,000').click();
    await expect(page).toHaveURL('/arcade');
    await button(page, 'Zemb Coins: 1,000').click();
    await button(page, 'Check in').click();
    await expect(button(page, 'Checked in today')).toBeDisabled();
    await expect(page.getByText('1,050')).toBeVisible();

    await button(otherPhone, 'Check in').click();
    await expect(button(otherPhone, 'Checked in today')).toBeDisabled();
    // The late tap pays nothing, so the balance is 1,050 and not 1,100, and it ends as checked in
    // rather than as an error.
    await expect(otherPhone.getByText('1,050')).toBeVisible();
    await expect(otherPhone.getByText('Couldn’t claim your reward. Try again.')).toBeHidden();
    await button(page, 'Back').click();
    await expect(page.getByText('Day 1/7 streak · View challenges')).toBeVisible();

    await setClocks(server, page, noon + DAY);
    await page.goto('/arcade/rewards');
    await button(page, 'Check in').click();
    // The second day in a row pays 75 after the 50 of the first: 1,050 + 75 = 1,125.
    await expect(page.getByText('1,125')).toBeVisible();
  });

  test('an online match that ends earns its challenge, also while the home is open', async ({
    openAs,
    server,
  }) => {
    const players = ['noura', 'sami'];
    const { id } = await server.door<{ id: string }>('table', { game: 'connect_four', players, entryFee: 0 });
    // With an empty balance and a table without a fee, the 100 at the end can only come from the
    // claim.
    await server.door('coins', { username: 'noura', balance: 0 });
    const page = await openAs('noura', '/arcade');
    await skipWelcome(page);
    await expect(page.getByText('1 reward ready to claim')).toBeVisible();
    // The match is finished on the server while the home stays open, so the count of rewards has
    // to rise without a reload.
    await server.door(`table/${id}`, { until: 'finished' });
    await page.getByText(/^[23] rewards ready to claim$/).click();
    await expect(page.getByText('Finish 3 online games today · 1/3 · +250')).toBeVisible();
    await button(page, 'Claim').first().click();
    await expect(page.getByText('Claimed', { exact: true })).toBeVisible();
    await expect(page.getByText('100', { exact: true })).toBeVisible();
  });
});
