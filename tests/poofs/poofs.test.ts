/*
 * Runs the life of a Poof, a photo that can be seen once, through real browser pages: taking,
 * editing, sending, viewing, answering and deleting it. The tests fill the server with people,
 * open pages in their names, act by taps and keys, and then compare the screen with what the
 * server says through trayOf and photoOf. The photo's status is the usual measure: 200 while it
 * can still be seen, 410 once it is used up, 404 for someone it was not sent to or after its
 * deletion. Races are staged by holding a call on a promise that the test resolves later, so
 * routes and waits have to be set up before the tap that sets off the call.
 */
import type { Locator } from '@playwright/test';
import sharp from 'sharp';
import { wait } from '@/core/time/wait';
import { BOOFS, type TrayAnswer } from '@/poofs/boof';
import {
  boxOf,
  button,
  callsOf,
  expect,
  expectMet,
  keptFiles,
  onNextSend,
  type Page,
  publish,
  tapTwice,
  test,
} from '../app';
import { fingersOn, holdCreate, openCamera, takePhoto } from './poofs';

// The tests bring about failures themselves, such as the 503 given to a reaction and the calls cut
// off as if there were no connection; the option names them for the whole file.
test.use({
  expectedErrors: ['status of 410', 'status of 429', 'status of 503', 'ERR_INTERNET_DISCONNECTED'],
});

/**
 * page.request carries the cookies of the page's context, so the answer is the tray of whoever is
 * signed in there, even while the page stands at about:blank. It passes by the handlers of
 * page.route, so a test can block the app's own calls and still ask the server.
 */
const trayOf = async (page: Page): Promise<TrayAnswer> => (await page.request.get(BOOFS)).json();
/**
 * Resolves with the response whatever its status, so callers compare 200, 404 and 410 themselves.
 * Asking does not use the Poof up: several tests ask again later and still expect 200.
 */
const photoOf = (page: Page, id: string) => page.request.get(`${BOOFS}/${id}/photo`);

/** The newest post of the demo is Maya's, and her avatar beside it wears the ring. */
async function tapMayas(page: Page) {
  // The exact name keeps out other buttons that merely contain it. Waiting for the ring and its
  // description makes sure that the page knows of an unseen Poof before the tap.
  const avatar = page.getByRole('article').getByRole('button', { name: 'Maya', exact: true }).first();
  await expect(avatar.locator('linearGradient')).toBeAttached();
  await expect(avatar).toHaveAccessibleDescription('New Poof');
  await avatar.click();
}

async function openMayas(page: Page) {
  // The viewing time is there only once a Poof is really shown. Tests that expect a vanished,
  // broken or covered one call tapMayas alone, as this wait would fail for them.
  await tapMayas(page);
  await expect(page.getByLabel('Viewing time')).toBeAttached();
}

/** Taps both in one moment: a third of a second later the next Poof is there, or none. */
const tapAtOnce = (page: Page, ...names: string[]) =>
  page.evaluate((names) => {
    // The whole loop runs in one task of the page, with no round trip between the taps. Each
    // button is looked up only after the tap before it has been handled, and a name that matches
    // none throws.
    for (const name of names)
      [...document.querySelectorAll<HTMLElement>('[role=button]')]
        .find((each) => (each.ariaLabel ?? each.textContent)?.endsWith(name))!
        .click();
  }, names);

async function setVisible(page: Page, state: 'hidden' | 'visible') {
  await page.evaluate((value) => {
    // An own property hides the browser's getter, and being configurable it can be set again by
    // the next call. It has to change before the event goes out, because listeners read the state
    // when they are called.
    Object.defineProperty(document, 'visibilityState', { value, configurable: true });
    document.dispatchEvent(new Event('visibilitychange'));
  }, state);
}

test('a Poof is posted as it was edited, also after a cut connection, to the picked friend alone', async ({
  server,
  openAs,
}) => {
  await server.people({ username: 'maya' }, { username: 'sami', displayName: 'Sami' }, { username: 'omar' });
  const maya = await openAs('maya');
  await openCamera(maya);
  await takePhoto(maya);
  const fingers = await fingersOn(maya);
  await button(maya, 'Text').click();
  // Solid blocks leave no gaps as letters would, so the pixel in the middle of the text has the
  // text's own colour when the finished photo is sampled below.
  await maya.getByLabel('Text on the photo').fill('███');
  await button(maya, 'Blue').click();
  await button(maya, 'Done').click();
  await expect(button(maya, 'Done')).toBeHidden();
  // The text starts in the middle of a screen of 390 by 844 and is let go at (100, 200), the very
  // point whose colour is checked later.
  await fingers.drag([195, 422], [100, 200]);
  await button(maya, 'More tools').click();
  await button(maya, 'Draw').click();
  await button(maya, 'Red').click();
  await fingers.press([200, 600]);
  // The last of the red drawings has to follow the finger, while the first must keep the markup it
  // had when the finger came down. With one drawing for both, the comparison after the move would
  // fail.
  const drawings = maya.locator('svg:has(path[stroke="#EF4444"])');
  const drawn = await drawings.first().innerHTML();
  await fingers.move([220, 600]);
  await expect(drawings.last().locator('path')).toHaveAttribute('d', /L 220 600$/);
  // A phone would paint the whole screen anew with each movement.
  expect(await drawings.first().innerHTML()).toBe(drawn);
  // Forty small steps, as a finger makes them, take the line to x = 300. The points checked later,
  // 210, 250 and 290, lie along it.
  for (let x = 222; x <= 300; x += 2) await fingers.move([x, 600]);
  await fingers.lift();
  await button(maya, 'Done').click();
  await maya.getByLabel('Caption').fill('Only for you');
  // On a phone it would lie over the beginning of an Arabic caption, and over “Poof it”.
  await expect(button(maya, 'More tools')).toBeHidden();
  // Android's back button puts the keyboard away and leaves the focus.
  await maya.evaluate(() => {
    const view = visualViewport!;
    const { height } = view;
    // A height of 844 goes to 544 and back to 844, with a resize event each time, while the
    // caption keeps the focus. The tools must come back on the height alone.
    for (const value of [height - 300, height]) {
      Object.defineProperty(view, 'height', { value, configurable: true });
      view.dispatchEvent(new Event('resize'));
    }
  });
  await expect(button(maya, 'More tools')).toBeVisible();
  await button(maya, /Friends/).click();
  await maya.getByRole('radio', { name: 'Pick people' }).click();
  await maya.getByRole('checkbox', { name: 'Sami' }).click();
  await button(maya, 'Done · 1').click();

  // The first upload is cut off, and the dialog has to stay open with the edited photo in it, so
  // that the same button can be tapped again without doing the work anew.
  await onNextSend(maya, `**${BOOFS}`, (route) => route.abort('internetdisconnected'));
  await button(maya, /Poof it/).click();
  await expect(maya.getByRole('dialog').getByText(/fetch|connect/i)).toBeVisible();
  await button(maya, /Poof it/).click();
  await expect(maya.getByLabel('Caption')).toBeHidden();

  const [{ id }] = (await trayOf(maya)).authors.find(({ isOwn }) => isOwn)!.boofs;
  // Stretched to the size of the screen, the photo can be read at the same coordinates that the
  // fingers used, whatever size it was stored in.
  const pixels = await sharp(await (await photoOf(maya, id)).body())
    .resize(390, 844, { fit: 'fill' })
    .raw()
    .toBuffer();
  // Raw pixels lie row by row with three bytes each: (100, 200) starts at 3 * (390 * 200 + 100) =
  // 234300.
  const colourAt = (x: number, y: number) => [...pixels.subarray(3 * (390 * y + x)).subarray(0, 3)];
  // A precision of -1.8 allows a difference of 10^1.8 / 2, about 31 of 255 steps for each channel.
  // That leaves room for what compression does to colours but still tells blue from red.
  const near = (...channels: number[]) => channels.map((value) => expect.closeTo(value, -1.8));
  expect(colourAt(100, 200)).toEqual(near(0x3b, 0x82, 0xf6));
  for (const x of [210, 250, 290]) expect(colourAt(x, 600)).toEqual(near(0xef, 0x44, 0x44));

  const [sami, omar] = [await openAs('sami', 'about:blank'), await openAs('omar', 'about:blank')];
  // An array in toMatchObject has to match in length too, so Sami sees exactly one author with
  // exactly one Poof.
  expect((await trayOf(sami)).authors).toMatchObject([{ boofs: [{ id, caption: 'Only for you' }] }]);
  expect((await trayOf(omar)).authors).toEqual([]);
  expect((await photoOf(omar, id)).status()).toBe(404);

  // Her timeline has not been loaded since.
  await server.callAs('sami', `boofs/${id}/capture`, { kind: 'screenshot' });
  await button(maya, 'Your Poof').click();
  await expect(maya.getByText('· 1 capture')).toBeVisible();
  await button(maya, 'Delete Poof').click();
  await button(maya, 'Poof now').click();
  // Sami had been let in and had not used it up, so 404 here comes from the deletion; a Poof that
  // was seen answers 410 instead.
  await expect.poll(async () => (await photoOf(sami, id)).status()).toBe(404);
});

async function reply(page: Page, text: string) {
  await page.getByPlaceholder('Reply before 24h ends…').fill(text);
  await button(page, 'Send reply').click();
}

/**
 * The emptied field shows that the text was taken over. The text is then sought inside the dialog,
 * so that the same words in the page behind it cannot satisfy the check.
 */
async function seeReply(page: Page, text: string) {
  await expect(page.getByPlaceholder('Reply before 24h ends…')).toHaveValue('');
  await expect(page.getByRole('dialog').getByText(text)).toBeVisible();
}

test('a friend opens the ring, replies and captures; the author hears of both', async ({
  server,
  openAs,
}) => {
  await server.demo();
  const omar = await openAs('omar_dunes');
  // It is a dialog before it has faded in, or on a busy device it would take that from what opens over it.
  const device = await omar.context().newCDPSession(omar);
  await device.send('Animation.enable');
  // At a thousandth of the speed a fade of 300 ms would last five minutes, so the dialog below has
  // to be found while it is still fading in. These commands need a Chromium browser.
  await device.send('Animation.setPlaybackRate', { playbackRate: 0.001 });
  await openMayas(omar);
  await expect(omar.getByRole('dialog')).toBeVisible();
  await device.send('Animation.setPlaybackRate', { playbackRate: 1 });
  await omar.keyboard.press('PrintScreen');
  await expect(omar.getByText('Protected Poof')).toBeVisible();
  // On a slow connection, too, the last choice holds.
  await onNextSend(omar, '**/react', (call) => wait(500).then(() => call.continue()));
  // The wait is set up before the taps, or the answer could be missed. The smile's call is held
  // for half a second while the heart is already tapped, so the two could reach the server in the
  // wrong order.
  const first = omar.waitForResponse((answer) => !!answer.request().postData()?.includes('smile'));
  for (const face of ['smile', 'heart']) await button(omar, face).click();
  await first;
  const reaction = async () =>
    (await trayOf(omar)).authors.find(({ name }) => name === 'Maya')?.boofs[0].myReaction;
  await expect.poll(reaction).toBe('heart');
  // A finger that comes down twice does not take it back.
  await omar.evaluate('window.tapPause = 300');
  // The heart is already chosen, so an ordinary tap would be read as taking it back. It must still
  // be pressed afterwards, and the setting is deleted again so that later taps are not affected.
  await button(omar, 'heart').click();
  await omar.evaluate('delete window.tapPause');
  await expect(button(omar, 'heart')).toHaveAttribute('aria-pressed', 'true');
  await button(omar, /Reply/).click();
  // The thread is closed and opened again before the server has the reply.
  let arrive = () => {};
  // The executor runs at once, so from here on arrive is the function that resolves the promise.
  // The reply's call waits for it until the thread has been opened a second time.
  const reopened = new Promise<void>((resolve) => (arrive = resolve));
  await onNextSend(omar, '**/replies', (call) => reopened.then(() => call.continue()));
  await reply(omar, 'What a view');
  await omar.keyboard.press('Escape');
  await button(omar, /Reply/).click();
  // This proves that the reopened thread was shown without the reply. After arrive() it has to
  // turn up by itself, with no further tap.
  await expect(omar.getByText('No replies yet.')).toBeVisible();
  arrive();
  await seeReply(omar, 'What a view');
  const field = omar.getByPlaceholder('Reply before 24h ends…');
  // Text that was not sent has to outlive the closing of the thread. It is cleared afterwards, so
  // no draft is left behind.
  await field.fill('Half a thought');
  await omar.keyboard.press('Escape');
  await button(omar, /Reply/).click();
  await expect(field).toHaveValue('Half a thought');
  await field.fill('');
  await omar.keyboard.press('Escape');
  await expect(button(omar, 'Send reply')).toBeHidden();
  await button(omar, 'Close').click();
  await expect(omar.getByText('Protected Poof')).toBeHidden();

  const maya = await openAs('maya_rose');
  await maya.getByRole('tab', { name: /Inbox/ }).click();
  await maya.getByText(/took a screenshot of your Poof/).click();
  // One entry has to add up everything Omar did: a single view, the reply and the PrintScreen. The
  // thread is then reached from this list of activity.
  await button(maya, /1 view · 1 reply.*1 capture/).click();
  await expect(maya.getByText('Omar · screenshot')).toBeVisible();
  await button(maya, /What a view/).click();
  await reply(maya, 'I saw that');
  await seeReply(maya, 'I saw that');
  await expectMet(maya, 'boof_reply');
});

test('a thread opens at its newest reply, also once the Poof is seen; a reaction outlasts a failing server', async ({
  server,
  openAs,
}) => {
  await server.demo();
  // At about:blank both are signed in with no app running, so the calls below decide alone what
  // has been seen and answered.
  const [omar, maya] = [await openAs('omar_dunes', 'about:blank'), await openAs('maya_rose', 'about:blank')];
  const { id } = (await trayOf(omar)).authors.find(({ name }) => name === 'Maya')!.boofs[0];
  const { user } = await (await omar.request.get('/api/auth/get-session')).json();
  // Checks the answer as well, so that a failed preparation shows up here and not as a puzzling
  // failure on the screen later.
  const send = async (page: Page, deed: string, data: object) =>
    expect(await page.request.post(`${BOOFS}/${id}/${deed}`, { data })).toBeOK();
  await send(omar, 'consume', {});
  // A thread is named by its viewer, which is why Maya's answers below carry Omar's id too: the
  // same id puts both sides into one conversation.
  await send(omar, 'replies', { threadViewerId: user.id, text: 'What a view' });
  for (const text of ['I saw that', ...Array.from({ length: 12 }, (_, more) => `And more: ${more + 1}`)])
    await send(maya, 'replies', { threadViewerId: user.id, text });

  await maya.goto('/inbox');
  await maya.getByText(/replied to your Poof/).click();
  await expect(maya.getByRole('dialog').getByRole('heading', { name: 'Omar' })).toBeVisible();

  await omar.goto('/inbox');
  // What else the timeline asks for has no answer yet.
  await omar.route(`**${BOOFS}`, () => {});
  // The handler of the tray neither answers the call nor passes it on, so the thread has to open
  // from the notification without waiting for the tray.
  await omar.getByText(/answered you about their Poof/).click();
  await expect(omar.getByText('Poof vanished · replies stay until 24h')).toBeVisible();
  await omar.unroute(`**${BOOFS}`);
  await expect(omar.getByRole('dialog').getByText('And more: 12')).toBeInViewport();
  await expect(omar.getByRole('dialog').getByText('I saw that')).not.toBeInViewport();
  // The keyboard opens.
  const { width, height } = omar.viewportSize()!;
  // On a screen only 400 high the newest reply must still be in view as a whole: a ratio of 1 asks
  // for all of the element, where the check before was content with any part.
  await omar.setViewportSize({ width, height: 400 });
  await expect(omar.getByRole('dialog').getByText('And more: 12')).toBeInViewport({ ratio: 1 });
  await omar.setViewportSize({ width, height });
  await reply(omar, 'Good night');
  await expect(omar.getByRole('dialog').getByText('Good night')).toBeInViewport({ ratio: 1 });
  // Maya's thread has stayed open since she came from her inbox, so the new reply must reach it
  // without a reload and be scrolled to.
  await expect(maya.getByRole('dialog').getByText('Good night')).toBeInViewport({ ratio: 1 });

  // Her other Poof is the last: the one that he has answered is only kept for its replies.
  await omar.goto('/');
  await openMayas(omar);
  // The server fails just then, and hears of it when he comes back to the app.
  await onNextSend(omar, '**/react', (call) => call.fulfill({ status: 503, json: {} }));
  // The faked 503 counts as a response, so this wait ends with the failure. Only after that does
  // the test play leaving and coming back.
  const failed = omar.waitForResponse('**/react');
  await button(omar, 'smile').click();
  await failed;
  const reactions = async () => {
    // Each round of the poll takes the app away and brings it back, which is its occasion to send
    // the reaction again, before the server is asked. The result covers all of Maya's Poofs, as
    // the answered one is still in the tray.
    for (const state of ['hidden', 'visible'] as const) await setVisible(omar, state);
    const { boofs } = (await trayOf(omar)).authors.find(({ name }) => name === 'Maya')!;
    return boofs.map(({ myReaction }) => myReaction);
  };
  await expect.poll(reactions).toContain('smile');
  await button(omar, 'Next Poof').press('Enter');
  await expect(button(omar, 'Close')).toBeHidden();
  await maya.goto('/inbox');
  await maya
    .getByText(/reacted to your Poof/)
    .first()
    .click();
  // The caption belongs to the Poof that was reacted to, so the notification has opened that one
  // and not the one with the long thread.
  await expect(maya.getByText('And now this')).toBeVisible();
});

test('Poofs that could not be fetched at the start come with the connection', async ({ server, openAs }) => {
  await server.demo();
  const page = await openAs('layla_n', 'about:blank');
  let tries = 0;
  await page.route(`**${BOOFS}`, (call) => {
    tries += 1;
    return call.abort('internetdisconnected');
  });
  await page.goto('/');
  // At least three calls have to fail first, which shows that the app keeps trying by itself. Once
  // the route is gone the ring must appear without a reload.
  await expect.poll(() => tries).toBeGreaterThan(2);
  await page.unroute(`**${BOOFS}`);
  await openMayas(page);
});

test('time stands still under a finger and while the app is away; what was seen elsewhere has vanished', async ({
  server,
  openAs,
  page,
}) => {
  await server.demo();
  // The clock has to be replaced before the app loads, or its timers would run on the real one and
  // fastForward would not move them.
  await page.clock.install();
  await openAs('layla_n');
  await openMayas(page);
  await expect(page.getByText('@layla_n').first()).toBeAttached();
  const [first, second] = (await trayOf(page)).authors.find(({ name }) => name === 'Maya')!.boofs;
  const fingers = await fingersOn(page);

  await fingers.press([195, 400]);
  // Twenty seconds pass under the finger here and twenty more below while the app is hidden. Both
  // are far more than the seven that end the Poof once time runs again, so the 200 further down
  // shows that neither was counted.
  await page.clock.fastForward(20_000);
  await setVisible(page, 'hidden');
  await expect(page.getByText('Protected Poof')).toBeVisible();
  await fingers.move([195, 350]);
  await fingers.lift();
  await page.clock.fastForward(20_000);
  // The second Poof is used up past the page, as if on another device, so it has already vanished
  // when its turn comes after the first.
  await page.request.post(`${BOOFS}/${second.id}/consume`, { data: {}, headers: { origin: server.origin } });
  expect((await photoOf(page, first.id)).status()).toBe(200);

  await setVisible(page, 'visible');
  await expect(page.getByRole('progressbar')).toBeAttached();
  await page.clock.fastForward(7000);
  await expect(page.getByText('Poof! It vanished.')).toBeVisible();
  await expect.poll(async () => (await photoOf(page, first.id)).status()).toBe(410);
  // A swipe that comes at once was meant for the Poof before.
  await page.clock.fastForward(1000);
  await fingers.drag([195, 300], [195, 500]);
  await expect(page.getByText('Poof! It vanished.')).toBeHidden();
  // With the first seen here and the second elsewhere nothing new is left, so the ring has to go.
  await expect(page.getByRole('article').first().locator('linearGradient')).not.toBeAttached();
});

test('a Poof is seen once, also when it is opened again at once or the page is loaded anew', async ({
  server,
  openAs,
}) => {
  await server.demo();
  const page = await openAs('layla_n');
  const photo = page.locator('img[src^="data:image"]');
  // On a slow connection the server hears late that it was seen.
  let arrive = () => {};
  const openedAgain = new Promise<void>((resolve) => (arrive = resolve));
  // The server does not yet know that the first Poof was seen when it is opened again. The app has
  // to remember that itself, as the server would still hand out the photo.
  await onNextSend(page, '**/consume', (call) => openedAgain.then(() => call.continue()));
  await openMayas(page);
  const [first, { id }] = (await trayOf(page)).authors.find(({ name }) => name === 'Maya')!.boofs;
  await expect(photo).toBeVisible();
  await button(page, 'Close').click();
  await expect(button(page, 'Close')).toBeHidden();
  await tapMayas(page);
  await expect(page.getByText('Poof! It vanished.')).toBeVisible();
  arrive();
  // Pressed while no photo is showing, this must not count as a capture. The check for zero below
  // depends on it.
  await page.keyboard.press('PrintScreen');

  await button(page, 'Next Poof').click();
  // Only what has come into sight is used up.
  await expect(page.getByLabel('Viewing time')).toBeAttached();
  expect((await photoOf(page, id)).status()).toBe(200);
  await page.keyboard.press('PrintScreen');
  const maya = await openAs('maya_rose', 'about:blank');
  const capturesOf = async (boofId: string) =>
    (await (await maya.request.get(`${BOOFS}/${boofId}/activity`)).json()).captures.length;
  // Waiting for the later capture first gives the zero below its weight: had the earlier key press
  // been reported too, it would have been sent before this one.
  await expect.poll(() => capturesOf(id)).toBe(1);
  expect(await capturesOf(first.id)).toBe(0);
  await page.reload();
  await expect.poll(async () => (await photoOf(page, id)).status()).toBe(410);
});

test('a Poof that broke on its way comes by itself; as its viewer leaves, or is away, that does not use it up', async ({
  server,
  openAs,
}) => {
  await server.demo();
  const page = await openAs('layla_n');
  const callsEnd = callsOf(page);
  const [{ id }] = (await trayOf(page)).authors.find(({ name }) => name === 'Maya')!.boofs;
  let arrive = () => {};
  const left = new Promise<void>((resolve) => (arrive = resolve));
  // Playwright tries the handler added last first. The first call therefore gets the broken
  // picture, and as that handler serves only once, later calls come to this one and wait until the
  // viewer has been left.
  await page.route('**/photo', (call) => left.then(() => call.fallback()));
  await page.route('**/photo', (call) => call.fulfill({ contentType: 'image/jpeg', body: 'cut' }), {
    times: 1,
  });
  await tapMayas(page);
  await expect(page.getByText('Could not load this Poof.')).toBeVisible();
  // They may have been deleted with it.
  await expect(page.getByText('The view from the late shift')).toBeHidden();
  // The sheet holds the viewer, who has left it already.
  await tapAtOnce(page, 'Close', 'Reply');
  arrive();
  await expect(page.locator('img[src^="data:image"]')).toBeAttached();
  await callsEnd();
  await page.keyboard.press('Escape');
  await expect(button(page, 'Report')).toBeHidden();
  // Two minutes on the server's clock would end any viewing time that had begun. The photo still
  // answers 200, so arriving in a viewer that was already left did not start it.
  await server.door('clock', { advanceMs: 2 * 60_000 });
  expect((await photoOf(page, id)).status()).toBe(200);

  // Added last, this handler runs before the one above and hides the page just ahead of the
  // photo's arrival. The promise there is resolved by now, so the call goes straight on to the
  // server.
  await page.route('**/photo', async (call) => {
    await setVisible(page, 'hidden');
    await call.fallback();
  });
  await tapMayas(page);
  await expect(page.getByText('Protected Poof')).toBeVisible();
  await page.goto('about:blank');
  await page.goto('/');
  // Waiting for the started app gives it the chance to report anything it might have noted wrongly
  // before the photo is asked for again.
  await expect(button(page, 'Create a post')).toBeVisible();
  expect((await photoOf(page, id)).status()).toBe(200);
});

test('whoever reaches for "Reply" as the time runs out still writes it', async ({ server, openAs }) => {
  await server.demo();
  const page = await openAs('layla_n');
  await openMayas(page);
  await expect(page.getByLabel('Viewing time')).toBeAttached();
  // Going on to the next Poof stands in for the time running out in the same moment as the tap on
  // “Reply”. The reply field has to open all the same, and the next caption is looked for only
  // after the sheet is closed.
  await tapAtOnce(page, 'Next Poof', 'Reply');
  await reply(page, 'Just in time');
  await seeReply(page, 'Just in time');
  await page.keyboard.press('Escape');
  await expect(page.getByText('And now this')).toBeVisible();
});

// Each row becomes a test of its own. Inside the loop button is the label from the row and hides
// the imported helper of that name. The first row presses and lets go without a click; the second
// delivers only the click that ends a tap begun earlier.
for (const [taps, button, events] of [
  ['taps on until a Poof shows', 'Next Poof', ['mousedown', 'mouseup']],
  ['gives up waiting just as a Poof shows', 'Close', ['click']],
] as const)
  test(`whoever ${taps} sees it all the same`, async ({ server, openAs }) => {
    await server.demo();
    const page = await openAs('layla_n');
    const [{ id }] = (await trayOf(page)).authors.find(({ name }) => name === 'Maya')!.boofs;
    await page.evaluate(
      ([button, events]) => {
        // The observer is in place before the avatar is tapped. Its callback runs right after the
        // change to the document and before the next frame is painted, so these events come before
        // anyone could have seen the photo.
        new MutationObserver((_, shown) => {
          if (!document.querySelector('[aria-label="Viewing time"]')) return;
          // Disconnected at once, so that the events are sent a single time and changes they cause
          // do not start it again.
          shown.disconnect();
          const under = document.querySelector(`[aria-label="${button}"]`);
          for (const type of events)
            under?.dispatchEvent(
              new MouseEvent(type, { buttons: Number(type === 'mousedown'), detail: 1, bubbles: true }),
            );
          document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }));
          // Tells whether the button was there at all. Without it the check below would pass for a
          // tap that never landed; so the poll for true fails instead.
          Object.assign(window, { isTapped: under !== null });
        }).observe(document.body, { subtree: true, childList: true });
      },
      [button, events] as const,
    );
    await tapMayas(page);
    await expect.poll(() => page.evaluate('window.isTapped')).toBe(true);
    // That something does not happen cannot be polled for, so a report of the Poof as seen gets a
    // second in which it would show.
    await wait(1000);
    expect((await photoOf(page, id)).status()).toBe(200);
  });

test('without a connection a Poof is seen once all the same, and its author hears of all that was done with it', async ({
  server,
  openAs,
  context,
}) => {
  await server.demo();
  const omar = await openAs('omar_dunes');
  await openMayas(omar);
  await expect(omar.getByText('@omar_dunes').first()).toBeAttached();
  // A sheet holds the Poof's time, which would be over before all this is done on a busy machine.
  await button(omar, 'Report').click();
  // Both ids are read while the Poofs are unseen, for the checks at the server after the app has
  // been ended twice.
  const [{ id }, next] = (await trayOf(omar)).authors.find(({ name }) => name === 'Maya')!.boofs;
  // This goes on failing once there is a connection.
  await omar.route(/(begin|consume)$/, (call) => call.abort('internetdisconnected'));
  await context.setOffline(true);
  await omar.keyboard.press('PrintScreen');
  await omar.keyboard.press('Escape');
  await button(omar, 'heart').click();
  await button(omar, 'Report').click();
  await button(omar, 'Harassment').click();
  await expect(button(omar, 'Close')).toBeHidden();
  // Set up before the connection returns, because the kept report may go out at once.
  const reported = omar.waitForResponse('**/report');
  const callsEnd = callsOf(omar);
  await context.setOffline(false);
  expect((await reported).ok()).toBe(true);
  // The app goes on trying, and a call that outlives its page gets past the route above.
  await context.setOffline(true);
  await callsEnd();
  await omar.goto('about:blank');
  await context.setOffline(false);
  await omar.goto('/');
  // The server has not been told, since the calls to begin and consume are still cut off. That the
  // Poof counts as vanished after a new start can only come from what the app has stored.
  await tapMayas(omar);
  await expect(omar.getByText('Poof! It vanished.')).toBeVisible();
  await button(omar, 'Next Poof').press('Enter');
  await expect(omar.locator('img[src^="data:image"]')).toBeVisible();
  // The app ends over this one, once that is on the disk.
  await expect.poll(() => keptFiles(omar)).toContainEqual(expect.stringContaining(`seen-${next.id}`));
  await omar.goto('about:blank');
  // Only now can the app tell the server. After one more start it has to send what it stored for
  // both Poofs, and each photo then turns to 410.
  await omar.unroute(/(begin|consume)$/);
  await omar.goto('/');
  for (const each of [id, next.id])
    await expect.poll(async () => (await photoOf(omar, each)).status()).toBe(410);

  const maya = await openAs('maya_rose');
  const captures = async () => (await (await maya.request.get(`${BOOFS}/${id}/activity`)).json()).captures;
  // The list must hold exactly one entry, so the attempts made without a connection have not added
  // up to several captures.
  await expect.poll(captures).toMatchObject([{ name: 'Omar', kind: 'screenshot' }]);
  await maya.goto('/inbox');
  await expect(maya.getByText(/reacted to your Poof/)).toBeVisible();

  await maya.goto('/');
  await button(maya, 'Your Poof').click();
  const remove = async () => {
    await button(maya, 'Delete Poof').click();
    await button(maya, 'Poof now').click();
  };
  // The viewer has to be loaded before the connection is cut. Maya has a browser context of her
  // own, so this does not touch Omar's.
  await expect(button(maya, 'Delete Poof')).toBeVisible();
  await maya.context().setOffline(true);
  await remove();
  await expect(maya.getByText('The photo is still out. Please try again.')).toBeVisible();
  await maya.context().setOffline(false);
  // Now only the answer gets lost, after a while.
  let answer = () => {};
  const asked = new Promise<void>((resolve) => {
    answer = resolve;
  });
  // The call is held so that the loading state can be seen. Then fetch lets the server carry out
  // the deletion, while the app gets a broken connection as its answer. It must still find out
  // that the Poof is gone and go on to the next.
  await onNextSend(maya, `**${BOOFS}/*`, async (call) => {
    await asked;
    await call.fetch();
    await call.abort('internetdisconnected');
  });
  await remove();
  await expect(maya.getByLabel('Loading')).toBeVisible();
  answer();
  await expect(maya.getByText('And now this')).toBeVisible();
});

/** Which edges of a red frame show, each within its own fifth of the screen. */
async function redEdges(page: Page) {
  // Without alpha each pixel takes three bytes, which the loop below steps by. Places are turned
  // into fractions of the width and height, so the density of the screen makes no difference.
  const { data, info } = await sharp(await page.screenshot())
    .removeAlpha()
    .raw()
    .toBuffer({ resolveWithObject: true });
  const found = new Set<string>();
  for (let at = 0; at < data.length; at += 3) {
    const [x, y] = [(at / 3) % info.width, Math.floor(at / 3 / info.width)].map(
      (place, axis) => place / (axis ? info.height : info.width),
    );
    // Under the bands of the viewer it is darker.
    if (data[at] < 90 || data[at + 1] > 50 || data[at + 2] > 50) continue;
    // Only narrow bands through the middle are looked at: this one across at half height, the next
    // down at half width. Red between a fifth and four fifths of the way is noted as “inside” and
    // makes the comparison with the four edges fail.
    if (Math.abs(y - 0.5) < 0.05) found.add(x < 0.2 ? 'left' : x > 0.8 ? 'right' : 'inside');
    if (Math.abs(x - 0.5) < 0.05) found.add(y < 0.2 ? 'top' : y > 0.8 ? 'bottom' : 'inside');
  }
  return [...found].sort();
}

test('a Poof is seen whole on a phone of another shape', async ({ server, openAs }) => {
  await server.people({ username: 'maya', displayName: 'Maya' }, { username: 'sami' });
  const [maya, sami] = [await openAs('maya', 'about:blank'), await openAs('sami', 'about:blank')];
  // Maya's avatar is looked for in an article, so she needs a post before her ring can be tapped.
  await publish(maya, { body: 'Look' });
  const [small, tall] = [
    { width: 360, height: 640 },
    { width: 390, height: 844 },
  ];
  // Both directions are needed. Filling the tall screen with the small photo, 376 by 656 with its
  // frame, would scale it by 1.29 to a width of about 484 and cut some 47 off each side, and the
  // red edge with it. The other way round, the top and bottom would be lost.
  for (const [made, shown] of [
    [small, tall],
    [tall, small],
  ]) {
    const buffer = await sharp({ create: { ...made, channels: 3, background: 'teal' } })
      .extend({ top: 8, bottom: 8, left: 8, right: 8, background: 'red' })
      .jpeg()
      .toBuffer();
    const file = { name: 'boof.jpg', mimeType: 'image/jpeg', buffer };
    const multipart = { file, audience: 'friends', viewSeconds: '15' };
    await maya.request.post(BOOFS, { multipart, headers: { origin: server.origin } });
    await sami.setViewportSize(shown);
    await sami.goto('/');
    await openMayas(sami);
    // Polled because the viewer may still be fading in; the names come sorted, so their order here
    // is the alphabet's.
    await expect.poll(() => redEdges(sami)).toEqual(['bottom', 'left', 'right', 'top']);
    await button(sami, 'Close').click();
  }
});

test('a refused camera says so, leads to no settings that a page could not open, and is there once allowed', async ({
  server,
  openAs,
  page,
  context,
}) => {
  await server.people({ username: 'noura' });
  // Runs ahead of the page's own scripts, so it has to be added before the app is opened.
  await page.addInitScript(() => {
    const { mediaDevices } = navigator;
    const refuse = () => Promise.reject(new DOMException('No', 'NotAllowedError'));
    Object.defineProperty(mediaDevices, 'getUserMedia', { value: refuse, configurable: true });
  });
  await openAs('noura');
  await openCamera(page);
  await expect(page.getByText('Camera permission is needed to take a Poof.')).toBeVisible();
  await expect(button(page, 'Close')).toBeVisible();
  await expect(button(page, /Settings|Open camera|Take photo/)).toBeHidden();
  await context.grantPermissions(['camera']);
  await page.evaluate(() => {
    // The refusal was set on the object itself, so deleting it brings the browser's own method
    // back into view. The focus event then plays the return from the settings, upon which the app
    // has to ask again.
    Reflect.deleteProperty(navigator.mediaDevices, 'getUserMedia');
    window.dispatchEvent(new Event('focus'));
  });
  await expect(button(page, 'Take photo')).toBeEnabled();
});

test('the camera counts down, and may be unplugged; a text is pinched, edited and binned; going back discards', async ({
  server,
  openAs,
}) => {
  await server.people({ username: 'noura' });
  const page = await openAs('noura');
  await openCamera(page);
  await button(page, 'Flip').click();
  await expect(button(page, 'Flash')).toBeHidden();
  // One tap takes the viewing time from 7 to 10 seconds. It must still be 10 at the end, after the
  // photo has been discarded.
  await button(page, /Viewing time: 7/).click();
  await button(page, 'More tools').click();
  await button(page, 'Self-timer off').click();
  // On a busy machine the three seconds may be over before the next look from outside.
  await expect(button(page, 'Flip')).toBeEnabled();
  // Not awaited here: the observer has to be watching before the photo is taken, and the promise
  // resolves when the countdown disables the button, however short that moment is.
  const isHeld = button(page, 'Flip').evaluate(
    (tool) =>
      new Promise((resolve) =>
        new MutationObserver(() => tool.matches(':disabled, [aria-disabled=true]') && resolve(true)).observe(
          tool,
          {
            attributes: true,
          },
        ),
      ),
  );
  await button(page, 'Take photo').click();
  await isHeld;

  await button(page, 'Text').click();
  const field = page.getByLabel('Text on the photo');
  await field.fill('I love قهوة!');
  await button(page, 'Modern').click();
  // The same three styles are read from the field and from the text on the photo, which must
  // agree. The text begins with Latin letters, so it runs from left to right in spite of the
  // Arabic word in it.
  const looks = (shown: Locator) =>
    shown.evaluate((element) => {
      const { direction, fontWeight, color } = getComputedStyle(element);
      return { direction, fontWeight, color };
    });
  const written = await looks(field);
  expect(written).toMatchObject({ direction: 'ltr', fontWeight: '900' });
  await page.keyboard.press('Escape');
  const text = page.getByText('I love قهوة!', { exact: true });
  await expect(button(page, 'Done')).toBeHidden();
  expect(await looks(text)).toEqual(written);
  const width = async () => (await boxOf(text)).width;
  const before = await width();
  const fingers = await fingersOn(page);
  await fingers.press([150, 200], [200, 200]);
  // The fingers start 50 apart and end 190 apart, 3.8 times as far. The check asks for only one
  // and a half times the width, which leaves room for limits and rounding.
  for (const x of [230, 260, 340]) await fingers.move([150, 200], [x, 200]);
  await fingers.lift();
  await expect.poll(width).toBeGreaterThan(before * 1.5);
  // A wheel event goes to whatever is under the pointer, so the mouse has to be over the photo
  // first.
  await page.mouse.move(195, 300);
  await page.mouse.wheel(0, 1000);
  await expect.poll(width).toBeLessThan(before);

  await page.touchscreen.tap(195, 422);
  await expect(field).toHaveValue('I love قهوة!');
  await button(page, 'Done').click();
  await expect(button(page, 'Done')).toBeHidden();
  await fingers.drag([195, 422], [195, 780]);
  await expect(text).toBeHidden();

  await button(page, 'Place').click();
  await page.getByLabel('Search places', { exact: true }).fill('The old harbour');
  await button(page, 'Done').click();
  const place = page.getByText('The old harbour', { exact: true });
  await expect(place).toBeVisible();
  // Let go under the caption's field, it could never be taken up again.
  await fingers.drag([195, 562], [120, 760]);
  // The new place has to show before the height is measured, or the box could still be the one
  // from before the drag.
  await expect.poll(async () => (await boxOf(place)).x).toBeLessThan(100);
  const { y, height } = await boxOf(place);
  expect(y + height).toBeLessThan((await boxOf(page.getByLabel('Caption'))).y);

  await fingers.drag([250, 200], [100, 200]);
  await expect(button(page, 'Vivid')).toHaveAttribute('aria-pressed', 'true');
  await page.getByLabel('Caption').fill('Evening at the harbour');
  await page.goBack();
  await button(page, 'Keep editing').click();
  await expect(page.getByLabel('Caption')).toHaveValue('Evening at the harbour');
  // The button only asks; the photo is dropped by the choice of the same name in the alert, which
  // is why the second search is limited to it.
  await button(page, 'Discard photo').click();
  await page.getByRole('alertdialog').getByText('Discard photo', { exact: true }).click();
  await expect(button(page, 'Take photo')).toBeEnabled();
  await expect(button(page, /Viewing time: 10/)).toBeVisible();
  await page.locator('video').evaluate((video: HTMLVideoElement) => {
    const [camera] = (video.srcObject as MediaStream).getVideoTracks();
    // Stopping a track from a script does not fire “ended”, so the event that an unplugged camera
    // would cause is sent by hand.
    camera.dispatchEvent(new Event('ended'));
  });
  await expect(button(page, 'Open camera')).toBeVisible();
  await expect(button(page, 'Take photo')).toBeHidden();
  // An older browser does not tell that the device's own camera was left.
  await page.evaluate('HTMLInputElement.prototype.click = () => {}; 0');
  // With the input's click emptied no file chooser opens and no event comes back. “Close” must
  // still work, or the user would be stuck waiting for a picture.
  await button(page, 'Open camera').click();
  await expect(button(page, 'Open camera')).toBeHidden();
  await expect(button(page, 'Close')).toBeEnabled();
  await page.goBack();
  await expect(button(page, 'Close')).toBeHidden();
});

test('a Poof too many for its day waits until its maker has deleted another one', async ({
  server,
  openAs,
}) => {
  await server.people({ username: 'noura' });
  const page = await openAs('noura');
  const photo = {
    name: 'boof.jpg',
    mimeType: 'image/jpeg',
    buffer: await sharp('server/demo/pictures/posts/cat.webp').jpeg().toBuffer(),
  };
  // The limit is taken from the server's answer, so the test goes on holding when the number
  // changes.
  const { maxActivePerDay } = await trayOf(page);
  for (let made = 0; made < maxActivePerDay; made += 1) {
    const answer = await page.request.post(BOOFS, { multipart: { audience: 'friends', file: photo } });
    // The second argument is the message shown on failure, here what the server answered.
    expect(answer.ok(), await answer.text()).toBe(true);
  }
  await openCamera(page);
  await takePhoto(page);
  await page.getByLabel('Caption').fill('One more');
  await button(page, /Poof it/).click();
  await expect(page.getByText(/this one is kept/)).toBeVisible();
  // Discarding clears the editor but not the kept Poof, which must still be offered after the
  // reload, when nothing is left in the page's memory.
  await button(page, 'Discard photo').click();
  await button(page, 'Close').click();

  await page.reload();
  await button(page, 'Your Poof').click();
  await button(page, 'Delete Poof').click();
  await button(page, 'Poof now').click();
  await button(page, 'Close').click();
  await holdCreate(page, page.getByText('Send it now?'));
  await button(page, 'Send').click();
  await expect(page.getByText('Poof sent')).toBeVisible();
  const [{ boofs }] = (await trayOf(page)).authors;
  // One was deleted and one was sent, so the day is exactly full again, with the kept Poof as the
  // last in the list.
  expect([boofs.length, boofs.at(-1)?.caption]).toEqual([maxActivePerDay, 'One more']);
});

test('without a live camera the device’s own leads on; the Poof has its look, and the profile offers it', async ({
  server,
  openAs,
  page,
}) => {
  await server.people({ username: 'noura' });
  await page.addInitScript(() => {
    navigator.mediaDevices.getUserMedia = () => Promise.reject(new DOMException('No', 'NotFoundError'));
  });
  // It opens by itself only if the tap before is recent enough for the browser.
  page.on('filechooser', (chooser) => chooser.setFiles('server/demo/pictures/posts/cat.webp'));
  await openAs('noura');
  await openCamera(page);
  // The chooser may open by itself or need the button, and which one happens depends on timing.
  // The block is repeated until the photo is there, with short limits so that a missed tap costs a
  // second at most.
  await expect(async () => {
    if (await button(page, 'Open camera').isVisible())
      await button(page, 'Open camera').click({ timeout: 1000 });
    await expect(button(page, /Poof it/)).toBeVisible({ timeout: 1000 });
  }).toPass();
  // What comes under the finger is not meant, but then each quick tap leads to the next look.
  await tapTwice(button(page, 'More tools'));
  await tapTwice(button(page, 'Filter'));
  await expect(button(page, 'Warm')).toHaveCount(2);
  await button(page, 'Mono').click();
  await button(page, /Poof it/).click();
  await expect(button(page, /Poof it/)).toBeHidden();
  const [{ id }] = (await trayOf(page)).authors[0].boofs;
  const { channels } = await sharp(await (await photoOf(page, id)).body()).stats();
  // In a picture without colour red and blue are alike: zero digits allow their means to differ by
  // less than 0.5. The spread checked next rules out an evenly filled picture, which would pass
  // this as well.
  expect(channels[0].mean).toBeCloseTo(channels[2].mean, 0);
  expect(channels[0].stdev).toBeGreaterThan(10);

  await page.goto('/profile/me');
  await button(page, 'Profile photo options').click();
  await page.getByRole('menuitem', { name: 'My Poof' }).click();
  await button(page, /0 views/).click();
  await expect(page.getByText('No activity yet.')).toBeVisible();
  // Must close only the list of activity; the viewer beneath it is still needed for the steps that
  // follow.
  await page.keyboard.press('Escape');
  await expect(page.getByText('No activity yet.')).toBeHidden();
  // Nothing leads past a photo that is still to come.
  await expect(page.getByRole('dialog').locator('img[src^="data:image"]')).toBeVisible();
  await button(page, 'Next Poof').press('Enter');
  // This is her only Poof, so going on from it ends the viewer.
  await expect(button(page, 'Delete Poof')).toBeHidden();
});
