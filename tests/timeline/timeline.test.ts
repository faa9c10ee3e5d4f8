/*
 * Drives the timeline in a browser while other changes reach the server through its API, then
 * checks what the reader sees: the kept place, news, reactions, deletions and pictures. Most tests
 * take the `sami` fixture, which creates both people and signs the friend in; the reader's page
 * follows through `signIn` or `openAs`. Network timing is steered with `page.route`, whose
 * handlers hold, refuse or drop calls while the screen is checked. Tests that provoke failed loads
 * push the expected message to `expectedErrors` first. Many checks come in pairs: one waits for
 * proof that the news has arrived, the next looks at what must not have changed.
 */
import { readFileSync } from 'node:fs';
import type { Route } from '@playwright/test';
import { test as base, boxOf, comeBack, expect, PASSWORD, type Page, publish, signIn } from '../app';
import { compose, demoPhoto, feedOf, pickFiles, shareAndWait } from '../sharing/composer';

/**
 * Asks for nothing but `request`, so the fixture below satisfies it without a browser page, and so
 * does a whole `Page`.
 */
type Friend = Pick<Page, 'request'>;

/** With `sami` there are "noura" and her friend "sami", who needs no page. */
const test = base.extend<{ sami: Friend }>({
  // The people must exist before the sign-in, and a failed sign-in stops the test here rather than
  // at its first post. Playwright keeps the cookies of `request` apart from those of the page, so
  // both people can be signed in at once.
  sami: async ({ server, request }, use) => {
    await server.people({ username: 'noura' }, { username: 'sami' });
    const data = { username: 'sami', password: PASSWORD };
    await expect(await request.post('/api/auth/sign-in/username', { data })).toBeOK();
    await use({ request });
  },
});

/** Posts "Thought number …" for each number. */
async function think(friend: Friend, from: number, to: number) {
  // Both ends are included, so 1 to 25 makes 25 posts. Each is awaited before the next, which
  // makes the highest number the newest; the tests rely on that order.
  for (let number = from; number <= to; number += 1)
    await publish(friend, { body: `Thought number ${number}` });
}

/** Turns the wheel over the timeline until `arrived` holds. */
async function scroll(page: Page, step: number, arrived: () => Promise<void>) {
  // Wheel events go to whatever lies under the mouse, so it has to rest over the list before the
  // first turn.
  await page.mouse.move(195, 500);
  await expect(async () => {
    // Each failed try turns the wheel by another `step`; a negative one goes up. `arrived` must
    // therefore fail quickly: if it waited long for something further down, the wheel would stand
    // still meanwhile. That is why callers pass short timeouts.
    await page.mouse.wheel(0, step);
    await arrived();
  }).toPass({ intervals: [100] });
}

// The place is tested twice: first after leaving for a post and going back, then after `comeBack`
// without opening a post.
test('what a friend posts shows after a refresh, and the reader keeps the place', async ({ page, sami }) => {
  await think(sami, 1, 25);
  await signIn(page, 'noura');
  await expect(page.getByText('Thought number 25', { exact: true })).toBeVisible();

  const watched = page.getByText('Thought number 15', { exact: true });
  await scroll(page, 200, async () => {
    // A row that is not drawn yet would be waited for, and the wheel never turned again.
    expect((await watched.boundingBox({ timeout: 500 }))?.y).toBeLessThan(500);
  });
  // Waits until the row stands still.
  await watched.click({ trial: true });
  // The trial click may itself scroll the row into view, so the place is measured after it. The
  // real click further down then has no reason to move the list.
  const before = await watched.boundingBox();
  // Climbs from the row to the first ancestor that is scrolled, which is the list itself. This
  // works only while the reader is below the top: with every `scrollTop` at 0 the loop ends at
  // null and reading `scrollHeight` throws.
  const listHeight = () =>
    watched.evaluate((row) => {
      let list: Element | null = row;
      while (list && list.scrollTop === 0) list = list.parentElement;
      return list!.scrollHeight;
    });
  const height = await listHeight();
  // Published while the timeline is open, so the post is not part of the height just measured.
  await publish(sami, { body: 'Something new' });
  await watched.click();
  await expect(page).toHaveURL(/\/post\//);
  await page.goBack();
  // The growth has to be seen first. Until the new post is in the list, the row stands at its old
  // place anyway and the next check would prove nothing.
  await expect.poll(listHeight).toBeGreaterThan(height);
  // With 0 digits the two values may differ by less than half a pixel.
  await expect.poll(async () => (await watched.boundingBox())?.y).toBeCloseTo(before!.y, 0);

  // Measured anew because the first round allowed a fraction of a pixel, while this round compares
  // exactly.
  const place = (await boxOf(watched)).y;
  const grown = await listHeight();
  await publish(sami, { body: 'Newer still' });
  await comeBack(page);
  await expect.poll(listHeight).toBeGreaterThan(grown);
  await expect.poll(async () => (await boxOf(watched)).y).toBe(place);

  // The news was added above the reader without being shown, so it must be found by scrolling up.
  await scroll(page, -600, () => expect(page.getByText('Something new')).toBeInViewport({ timeout: 100 }));
});

// One new post leaves the reader at number 1. After 34 more, 37 to 70, the newest has to be in
// view instead.
test('the place at the very end of the timeline is kept too; when nothing of it is left, the reader begins at the top', async ({
  page,
  sami,
}) => {
  await think(sami, 1, 35);
  await signIn(page, 'noura');
  // Without `exact`, number 1 would also match 10 to 19 and the locator would be ambiguous.
  const thought = (number: number) => page.getByText(`Thought number ${number}`, { exact: true });
  await expect(thought(35)).toBeVisible();
  await scroll(page, 2000, () => expect(thought(1)).toBeInViewport({ timeout: 100 }));
  await thought(1).click({ trial: true });
  const place = (await boxOf(thought(1))).y;

  // Returns once a feed answer containing the given post has come in. The wait starts before
  // `comeBack`, so a quick answer is not missed. The closing quote in the search text ends the
  // number: 7 would not be found in "Thought number 70".
  const isShown = async (number: number) => {
    const answer = page.waitForResponse(
      async (answer) =>
        /mobile\/feed/.test(answer.url()) && (await answer.text()).includes(`Thought number ${number}"`),
    );
    await comeBack(page);
    await answer;
  };
  await think(sami, 36, 36);
  await isShown(36);
  // `isShown` knows only that the answer has arrived, not that it is drawn, so the row gets time
  // to settle before its place is compared.
  await thought(1).click({ trial: true });
  await expect.poll(async () => (await boxOf(thought(1))).y).toBe(place);

  await think(sami, 37, 70);
  await isShown(70);
  await expect(thought(70)).toBeInViewport();
});

test('whoever has read far down learns there what was deleted and corrected', async ({ page, sami }) => {
  // The elements are awaited in order, so "A secret" is the older post. Published before the 35
  // thoughts, both end up at the bottom of the timeline.
  const [regretted, misspelt] = [
    await publish(sami, { body: 'A secret' }),
    await publish(sami, { body: 'Tee at six' }),
  ];
  await think(sami, 1, 35);
  await signIn(page, 'noura');
  await scroll(page, 2000, () => expect(page.getByText('A secret')).toBeInViewport({ timeout: 300 }));
  // Both changes are made behind the reader's back and far from the newest posts. A refresh that
  // looked only at the head of the feed would miss them.
  await sami.request.delete(`/api/mobile/posts/${regretted}`);
  await sami.request.patch(`/api/mobile/posts/${misspelt}`, { data: { body: 'Tea at six' } });
  await comeBack(page);
  await expect(page.getByText('Tea at six')).toBeInViewport();
  await expect(page.getByText('A secret')).toHaveCount(0);
});

// Number 41 arrives while the inbox covers the timeline. It must be drawn there, but numbers 12
// and 1, far below it, must stay out of the document.
test('a timeline that gets news behind another tab draws only the rows of its window', async ({
  sami,
  openAs,
}) => {
  await think(sami, 1, 40);
  const page = await openAs('noura');
  const thought = (number: number) => page.getByText(`Thought number ${number}`, { exact: true });
  await thought(40).click();
  await expect(page).toHaveURL(/post/);
  await publish(sami, { body: 'Thought number 41' });

  // Coming back asks for the feed, whose answer finds the reader in the inbox.
  let answer = () => {};
  // A promise runs its function at once, so `answer` is already the resolver when it is called
  // below. The empty function only gives the variable a value until then.
  const inInbox = new Promise<void>((resolve) => {
    answer = resolve;
  });
  // Every feed call waits for the same promise; once that is resolved, later calls pass without
  // delay.
  await page.route(/mobile\/feed/, (call) => inInbox.then(() => call.continue()));
  const asked = page.waitForRequest(/mobile\/feed/);
  await page.goBack();
  // The tab is changed only after the feed has been asked for, so the request belongs to the
  // timeline and its answer comes during the inbox.
  await asked;
  await page.getByRole('tab', { name: 'Inbox' }).click();
  await expect(page.getByRole('tab', { name: 'Messages' })).toBeVisible();
  answer();
  // Attached rather than visible, since another tab is in front. It also shows that the news has
  // been worked in; before that, the two negative checks below could pass too early.
  await expect(thought(41)).toBeAttached();
  await page.getByRole('tab', { name: 'Messages' }).click();
  await expect(page.getByRole('button', { name: 'New chat' })).toBeVisible();
  await expect(thought(12)).not.toBeAttached();
  await expect(thought(1)).not.toBeAttached();

  await page.getByRole('tab', { name: 'Timeline' }).click();
  await expect(thought(41)).toBeInViewport();
});

// Goes through three fates of the call: answered late, refused while the timeline is open, and
// refused after the reader has gone to the inbox.
test('a reaction shows at once, survives a slow answer and goes back when refused', async ({
  page,
  sami,
  expectedErrors,
}) => {
  expectedErrors.push('Failed to load resource');
  await publish(sami, { body: 'React to me' });
  await signIn(page, 'noura');

  const react = async (kind: string) => {
    await page
      .getByRole('button', { name: /^React or reply/ })
      .first()
      .click();
    await page.getByRole('button', { name: `React ${kind}` }).click();
  };
  const count = page.getByRole('button', { name: /^React or reply/ }).first();
  // The handler only stores the route, so the call stays open until the test continues it.
  const held: Route[] = [];
  await page.route('**/reactions', (route) => held.push(route));
  await react('heart');
  await expect(count).toHaveAccessibleName('React or reply. 1');
  // Exactly one call is waiting and none has been answered, so the 1 on the button comes from the
  // app itself.
  await expect.poll(() => held.length).toBe(1);
  // The wait and the release start together, so the answer cannot slip by. The count is then
  // checked again because the real answer must not change it.
  const [answer] = await Promise.all([page.waitForResponse('**/reactions'), held[0].continue()]);
  await answer.finished();
  await expect(count).toHaveAccessibleName('React or reply. 1');

  await page.unroute('**/reactions');
  await page.route('**/reactions', (route) =>
    route.fulfill({ status: 422, json: { error: 'Reactions are resting.' } }),
  );
  // A second heart takes the first one back, so the refusal has to restore the 1. The message is
  // awaited first, because the count was already 1 before the tap.
  await react('heart');
  await expect(page.getByText('Reactions are resting.')).toBeVisible();
  await expect(count).toHaveAccessibleName('React or reply. 1');

  // The refusing handler is still registered, but Playwright asks the newest one first. This one
  // hands its route to the promise and leaves the call open.
  const late = new Promise<Route>((resolve) => page.route('**/reactions', resolve));
  await react('heart');
  const call = await late;
  await page.getByRole('tab', { name: 'Inbox' }).click();
  await expect(count).toBeHidden();
  // The refusal comes when the reaction button is already hidden, so the message has to appear
  // outside the timeline.
  await call.fulfill({ status: 422, json: { error: 'Too late.' } });
  await expect(page.getByRole('status').getByText('Too late.')).toBeVisible();
});

test('a reaction made in the post shows in the timeline before that is read again; a lost answer takes none away', async ({
  sami,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('Failed to load resource');
  await publish(sami, { body: 'React to me' });
  const page = await openAs('noura');
  // The timeline and the opened post can both have such a button in the document. Keeping to the
  // visible one makes the locator unambiguous on either screen.
  const pill = page.getByRole('button', { name: /^React or reply/ }).filter({ visible: true });
  const react = async (kind: string) => {
    await pill.click();
    await page.getByRole('button', { name: `React ${kind}` }).click();
  };
  await page.getByText('React to me').click();
  await react('heart');
  await expect(pill).toHaveAccessibleName('React or reply. 1');
  // A handler that does nothing leaves the feed unanswered, so the 1 on the timeline cannot come
  // from a fresh read.
  await page.route(/mobile\/feed/, () => {});
  await page.goBack();
  await expect(page.getByRole('tab', { name: 'Timeline' })).toBeVisible();
  await expect(pill).toHaveAccessibleName('React or reply. 1');

  const taken = page.waitForResponse('**/reactions');
  await react('heart');
  await expect(pill).toHaveAccessibleName('React or reply. 0');
  // This call must be over before the next handler is registered, or it could be counted among the
  // lost ones.
  await (await taken).finished();
  // `fetch` carries the request to the server and `abort` then hides the answer: the server has
  // acted while the app sees a failure.
  await page.route('**/reactions', async (route) => {
    await route.fetch();
    await route.abort();
  });
  await react('heart');
  await expect(page.getByText("Couldn't reach Zemb", { exact: false }).first()).toBeVisible();
  await expect(pill).toHaveAccessibleName('React or reply. 0');
  await page.unroute('**/reactions');
  const kept = page.waitForResponse('**/reactions');
  // The server already has the heart from the lost call, while the pill shows 0. If the repeat
  // merely toggled what the server holds, it would remove the heart and the reload would show 0
  // instead of 1.
  await react('heart');
  await expect(pill).toHaveAccessibleName('React or reply. 1');
  await kept;
  // Released before the reload, which has to read the count from the server.
  await page.unroute(/mobile\/feed/);
  await page.reload();
  await expect(pill).toHaveAccessibleName('React or reply. 1');
});

test('the menu of a post beside the dock can be reached', async ({ page, sami }) => {
  await publish(sami, { body: 'Low on the screen' });
  // So low a window brings the only post close to the dock. Playwright clicks only where the
  // element itself receives the pointer, so a covered menu item would time the test out.
  await page.setViewportSize({ width: 390, height: 480 });
  await signIn(page, 'noura');
  await page.getByRole('button', { name: /^React or reply/ }).click();
  await page.getByRole('button', { name: 'Comment', exact: true }).click();
  await expect(page).toHaveURL(/\/post\//);
});

test('posts of people who are no friends any more are gone', async ({ page, sami }) => {
  await publish(sami, { body: 'For friends only' });
  await signIn(page, 'noura');
  await expect(page.getByText('For friends only')).toBeVisible();
  // Asked as sami, `viewerId` is sami's own id, which noura needs to star him.
  const { viewerId } = await (await sami.request.get('/api/mobile/messages')).json();
  await page.request.post('/api/mobile/friends', { data: { action: 'star', userId: viewerId } });
  await comeBack(page);
  const star = page.getByRole('button', { name: 'Inner Circle' });
  await star.click();
  await expect(star).toHaveAttribute('aria-pressed', 'true');
  // The friendship ends from sami's side, so noura's page learns of it only when it asks again.
  await sami.request.post('/api/mobile/profiles/noura', { data: { action: 'unfriend' } });
  await comeBack(page);
  await expect(page.getByText('For friends only')).toBeHidden();
  // Nobody else is in the circle, and the reader is still there.
  await star.click();
  await expect(star).toBeHidden();
  await page.reload();
  // Awaited before the last check, since a page that is still blank would also count as not
  // showing the post.
  await expect(page.getByRole('button', { name: 'Create a post' })).toBeVisible();
  await expect(page.getByText('For friends only')).toBeHidden();
});

test('without a connection the last timeline is there', async ({ page, sami, expectedErrors }) => {
  expectedErrors.push('net::ERR');
  await publish(sami, { body: 'Read me on the plane' });
  await signIn(page, 'noura');
  await expect(page.getByText('Read me on the plane')).toBeVisible();
  // Only the API is cut off; the page itself still loads. After the reload the post can therefore
  // come only from what the app has kept in the browser.
  await page.route('**/api/**', (route) => route.abort('internetdisconnected'));
  await page.reload();
  await expect(page.getByText('Read me on the plane')).toBeVisible();
});

test('the first tap after a long touch on the star counts', async ({ page, server, openAs }) => {
  await server.demo();
  await openAs('layla_n');
  const star = page.getByRole('button', { name: 'Inner Circle' });
  await star.tap({ trial: true });
  const { x, y, width, height } = await boxOf(star);
  // Playwright's own `tap` puts the finger down and lifts it in one go. Holding it needs raw touch
  // events over the DevTools protocol, which ties this test to Chromium.
  const finger = await page.context().newCDPSession(page);
  const touchPoints = [{ x: x + width / 2, y: y + height / 2 }];
  await finger.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints });
  // The finger stays down until the star under it has given way to the mark of the Primes.
  const leave = page.getByRole('button', { name: 'Leave Zemb Primes' });
  await expect(leave).toBeAttached();
  await expect(page.getByRole('button', { name: 'Skip' })).toBeHidden();
  // The protocol wants an empty list of points when the last finger is lifted.
  await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  // A single tap must be enough: had the long touch swallowed it, the star would not come back.
  await leave.tap();
  await expect(star).toBeVisible();
});

test('the sleep tile waits until the server has said whether the reader sleeps', async ({
  page,
  server,
  openAs,
}) => {
  await server.people({ username: 'noura' });
  await openAs('noura');
  await expect(page.getByRole('button', { name: 'Create a post' })).toBeVisible();
  // Sent beside the app, so the open page has no way of knowing that the reader now sleeps.
  await page.request.post('/api/mobile/sleep', { data: {} });
  let answer = () => {};
  const answered = new Promise<void>((resolve) => {
    answer = resolve;
  });
  await page.route('**/api/mobile/sleep', async (call) => {
    await answered;
    await call.fallback();
  });
  await page.getByRole('button', { name: 'Create a post' }).click();
  // Either label will do while the answer is held; what matters is that it cannot be tapped on a
  // guess.
  await expect(page.getByRole('button', { name: /^(Sleep|Wake up)$/ })).toBeDisabled();
  answer();
  await expect(page.getByRole('button', { name: 'Wake up' })).toBeEnabled();
});

test('a tag is searched from the inbox too', async ({ sami, openAs }) => {
  const answered = await publish(sami, { body: 'Beans again #coffee' });
  const page = await openAs('noura');
  await page.request.post(`/api/mobile/posts/${answered}/comments`, { data: { body: 'Finally' } });
  // The mention is what gives noura a link in her inbox. It leads to the post, where the tag is
  // tapped.
  await sami.request.post(`/api/mobile/posts/${answered}/comments`, { data: { body: '@noura come over' } });
  await page.getByRole('tab', { name: 'Inbox' }).click();
  await page.getByRole('link', { name: /come over/ }).click();
  await page.getByRole('link', { name: '#coffee' }).click();
  await expect(page.getByRole('search')).toContainText('#coffee');
  await expect(page.getByText('Beans again')).toBeVisible();
});

test('a lost answer neither wakes a sleeper nor keeps a deleted post, and a late call sends nobody back to bed', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('Failed to load resource');
  await server.people({ username: 'noura' });
  const page = await openAs('noura');
  await publish(page, { body: 'Forget this' });
  // Lets reading pass and hides the outcome of everything else: the server carries out the call,
  // then the app gets a failure.
  const loseAnswers = (address: string) =>
    page.route(address, async (call) => {
      if (call.request().method() === 'GET') return call.fallback();
      await call.fetch();
      await call.abort();
    });
  const tap = (name: string | RegExp) => page.getByRole('button', { name, exact: true }).click();
  const unreachable = page.getByText("Couldn't reach Zemb");
  const closeMenu = () => page.getByRole('button', { name: 'Close create menu' }).last().click();
  // Here even the question whether the reader sleeps fails, so opening the menu is enough for the
  // message.
  await page.route('**/api/mobile/sleep', (call) => call.abort());
  await tap('Create a post');
  await expect(unreachable).toBeVisible();
  await closeMenu();
  await page.unrouteAll();

  await loseAnswers('**/api/mobile/sleep');
  await tap('Create a post');
  await expect(unreachable).toBeHidden();
  await tap('Sleep');
  await expect(unreachable).toBeVisible();
  await page.unrouteAll();
  // Catches the second tap on "Sleep", whose request is kept to be sent again later.
  const falling = page.waitForRequest((call) => call.url().endsWith('/sleep') && call.method() === 'POST');
  await tap('Sleep');
  await tap('Create a post');
  await tap('Wake up');
  // The waking must be through before the old request is repeated, or the repeat would not be
  // late.
  await expect(page.getByRole('button', { name: 'Wake up' })).toBeHidden();
  const stuck = await falling;
  const sent = { headers: await stuck.allHeaders(), data: stuck.postData()! };
  // The same headers and body arrive once more, like a call held up on its way. The server accepts
  // it, yet the reader must stay awake.
  await expect(await page.request.post(stuck.url(), sent)).toBeOK();
  expect(await (await page.request.get(stuck.url())).json()).toEqual({ asleep: false });

  // A single star stops at the next slash, so this catches calls to a post itself but not to its
  // comments.
  await loseAnswers('**/api/mobile/posts/*');
  await expect(page.getByText('Forget this')).toBeVisible();
  await page
    .getByRole('button', { name: /^React or reply/ })
    .last()
    .click();
  const remove = async () => {
    await tap('Delete post');
    await page.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click();
  };
  await remove();
  await expect(page.getByRole('alertdialog')).toContainText('Could not delete the post');
  await page.unrouteAll();
  await tap('OK');
  // The first deletion reached the server, so this one concerns a post that is already gone there.
  // It must still clear the post from the screen.
  await remove();
  await expect(page.getByText('Forget this')).toBeHidden();
});

test('a big flock plays while the window shows it, and rests once it is scrolled away', async ({
  server,
  openAs,
}) => {
  await server.demo();
  const page = await openAs('layla_n');
  const card = page.getByRole('article').filter({ hasText: 'Sleeping in Berlin' });
  const poses = () =>
    card.evaluate((row) =>
      Array.from(row.querySelectorAll<HTMLElement>('[style*=translate]'), (figure) => figure.style.transform),
    );
  // Compares all figures 300 ms apart; one changed transform is enough to count as moving.
  const moved = async () => {
    const before = await poses();
    await page.waitForTimeout(300);
    return (await poses()).join() !== before.join();
  };

  // Without figures two empty lists would be equal, and a missing flock would pass for a resting
  // one.
  await expect.poll(async () => (await poses()).length).toBeGreaterThan(10);
  await expect(card).not.toBeInViewport();
  await expect.poll(moved).toBe(false);
  await card.scrollIntoViewIfNeeded();
  await expect.poll(moved).toBe(true);
  await page.mouse.move(195, 500);
  await page.mouse.wheel(0, -2000);
  await expect(card).not.toBeInViewport();
  await expect.poll(moved).toBe(false);
});

test('whoever has scrolled down learns there what failed', async ({ sami, openAs, expectedErrors }) => {
  expectedErrors.push('Failed to load resource');
  await think(sami, 1, 32);
  const page = await openAs('noura');
  const refuse = (address: RegExp, error: string) =>
    page.route(address, (call) => call.fulfill({ status: 422, json: { error } }));
  // Only addresses with a cursor are refused, which are the requests for older posts; the head of
  // the feed still loads.
  await refuse(/feed.*cursor/, 'The past is closed.');
  const told = page.getByText('The past is closed.');
  await scroll(page, 900, () => expect(told).toBeInViewport({ timeout: 100 }));

  await refuse(/reactions/, 'Reactions are resting.');
  await page
    .getByRole('button', { name: /^React or reply/ })
    .last()
    .click();
  await page.getByRole('button', { name: 'React heart' }).click();
  await expect(page.getByRole('status').getByText('Reactions are resting.')).toBeInViewport();

  await page.unroute(/feed.*cursor/);
  await comeBack(page);
  // Number 1 is the oldest of 32 and gets drawn without another turn of the wheel, so the refused
  // part was asked for again on coming back.
  await expect(page.getByText('Thought number 1', { exact: true })).toBeAttached();
});

test('a picture whose own request failed comes by itself', async ({ openAs, server, expectedErrors }) => {
  expectedErrors.push('ERR_FAILED');
  await server.people({ username: 'noura' });
  const page = await openAs('noura');
  await compose(page, 'Photo');
  await pickFiles(page, demoPhoto('cat'));
  await shareAndWait(page);
  const [{ imageUrl }] = await feedOf(page);
  // Only the path is kept, because the query of the picture's address may differ from one request
  // to the next.
  const { pathname } = new URL(imageUrl!, page.url());
  let failed = 0;
  // Counts every call for the picture, but only the first is aborted.
  await page.route(`**${pathname}*`, (call) => {
    failed += 1;
    return failed === 1 ? call.abort() : call.continue();
  });
  await page.reload();
  const widths = () =>
    page
      .locator(`img[src*="${pathname}"]`)
      .evaluateAll((found) => found.map((picture) => (picture as HTMLImageElement).naturalWidth > 0));
  await expect.poll(() => failed).toBeGreaterThan(0);
  // A broken image has a natural width of 0, so this asks for exactly one picture that has really
  // loaded.
  await expect.poll(widths).toEqual([true]);
});

test('few photos load at once, and none that has been scrolled away', async ({ page, sami, openAs }) => {
  const file = { name: 'cat.webp', mimeType: 'image/webp', buffer: readFileSync(demoPhoto('cat')) };
  for (let number = 0; number < 12; number += 1) {
    const { url } = await (await sami.request.post('/api/upload', { multipart: { file } })).json();
    await publish(sami, { kind: 'photo', body: '', imageUrl: url });
  }
  const asked = new Set<string>();
  // The calls are noted and left unanswered, so each photo goes on loading and the size of the set
  // shows how many were begun.
  await page.route(/uploads.*pass=/, (call) => void asked.add(call.request().url()));
  await openAs('noura');
  // At least four photos must be drawn first; otherwise two requests might only mean that there
  // were two photos.
  await expect(page.getByRole('button', { name: 'View photo' }).nth(3)).toBeAttached();
  await expect.poll(() => asked.size).toBe(2);

  // The first two are still unanswered, so further requests can start only if photos scrolled away
  // give up their turn.
  await scroll(page, 900, async () => expect(asked.size).toBeGreaterThan(2));
});
