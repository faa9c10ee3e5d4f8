/*
 * Loads pages in a real browser and checks what arrives over the network, and what people see
 * while scripts, fonts or looked-up texts are late, refused or cut off. The faults are made from
 * outside the app, with routes or by taking the browser offline, and several tests then lift them
 * and expect the page to mend without a new visit. Where a test provokes errors, it names them in
 * expectedErrors before it causes them. A route or listener has to stand before the step whose
 * calls it is to catch.
 */
import { button, expect, goTo, rest, test } from '../app';
import { holdCreate } from '../poofs/poofs';

/** Bytes on the wire, some more than people get: see tests/build.ts. dist/web.first.txt lists the modules of the first script, each with who imports it. */
const BUDGET = 630_000;

test('the scripts and fonts of the first page stay within their budget', async ({ server, openAs, page }) => {
  await server.demo();
  await openAs('noura_k', '/', { locale: 'en' });
  await page
    .getByLabel(/^React or reply/)
    .first()
    .waitFor();
  // The feed standing there is not enough: scripts and fonts may still be on their way, and what
  // is missing at the count would make the total too small.
  await page.waitForLoadState('networkidle');

  // The browser's own record of what the page fetched. encodedBodySize is the body as it was sent,
  // still compressed. The pattern ends at the end of the address, so a file with a query behind
  // its name is not counted.
  const fetched = await page.evaluate(() =>
    (performance.getEntriesByType('resource') as PerformanceResourceTiming[])
      .filter(({ name }) => /\.(js|woff2)$/.test(name))
      .map(({ name, encodedBodySize }) => ({ name, bytes: encodedBodySize })),
  );
  const total = fetched.reduce((sum, { bytes }) => sum + bytes, 0);
  const list = fetched.map(({ name, bytes }) => `${bytes} ${name}`).join('\n');
  // The lower bound, 315,000 bytes, guards the measurement itself: a filter that finds nothing, or
  // sizes reported as 0, would otherwise pass as a very small download. The list is the message of
  // the failure, one file a line with its bytes first.
  expect(total, list).toBeGreaterThan(BUDGET / 2);
  expect(total, list).toBeLessThan(BUDGET);

  // An older iPhone runs nothing of a script in which a pattern looks back, and its page stays empty.
  for (const { name } of fetched.filter((file) => file.name.endsWith('.js'))) {
    const script = await (await page.request.get(name)).text();
    // Finds (?<= and (?<! but lets a named group such as (?<year> pass, as there a letter follows
    // the bracket.
    expect(/\(\?<[!=]/.test(script), name).toBe(false);
  }
});

test('a page whose script is still on its way is not blank', async ({ page }) => {
  // A handler that does nothing leaves the call open: the script neither comes nor fails. The
  // page's load event may then not come either, so the next line waits for no more than the
  // commit.
  await page.route('**/main-*.js', () => {});
  await page.goto('/', { waitUntil: 'commit' });
  const opacity = () => page.locator('#root').evaluate((root) => Number(getComputedStyle(root).opacity));
  // The dot comes and goes.
  await expect.poll(opacity).toBeLessThan(0.8);
  // Both bounds are needed: a root that stays at 0 passes the first and fails here, one that stays
  // at 1 fails the first.
  await expect.poll(opacity).toBeGreaterThan(0.2);
});

test('a page whose first script broke off begins again once there is a connection', async ({
  page,
  expectedErrors,
}) => {
  expectedErrors.push('ERR_INTERNET_DISCONNECTED', 'ERR_FAILED', '502');
  // One call is lost; when the page begins again, its script gets through.
  await page.route('**/main-*.js', (call) => call.abort(), { times: 1 });
  await page.goto('/');
  await page.context().setOffline(true);
  // The page asking for itself again, and failing as it is offline, shows that it tries without
  // anybody's help.
  await page.waitForEvent('requestfailed', (call) => new URL(call.url()).pathname === '/');
  // The gateway answers before the server does.
  const atGateway = (url: URL) => url.pathname === '/';
  // Set up while still offline, so that no attempt after the return can slip past it. Two attempts
  // get the 502, and the one after them reaches the server: a single retry would not be enough.
  await page.route(atGateway, (call) => call.fulfill({ status: 502, body: 'Bad Gateway' }), { times: 2 });
  await page.context().setOffline(false);
  await expect(button(page, 'Log in')).toBeVisible();
});

test('a reader of Arabic gets the looked-up texts, which are not in the first script', async ({
  server,
  openAs,
}) => {
  await server.people({ username: 'noura' });
  const page = await openAs('noura', '/', { locale: 'ar', tour: true });
  await expect(page.getByText('تخطَّ الجولة')).toBeVisible();
});

test('Arabic that is chosen without a connection is whole once there is one', async ({
  server,
  openAs,
  page,
  expectedErrors,
}) => {
  expectedErrors.push('ERR_INTERNET_DISCONNECTED');
  await server.people({ username: 'noura' });
  await openAs('noura', '/settings/appearance', { locale: 'en' });
  const arabic = page.getByRole('tab', { name: 'العربية' });
  await expect(arabic).toBeVisible();
  await page.context().setOffline(true);
  await arabic.click();
  // A text that stands beside its view in both languages, and one that is looked up.
  await expect(page.getByText('إذا حبيبك عسل لا تلحسه كله')).toBeVisible();
  // The label that has to be looked up stays in English for now, rather than empty. After the
  // return the same label turns Arabic with no further tap.
  await expect(page.getByText('Text size')).toBeVisible();
  await page.context().setOffline(false);
  await expect(page.getByText('حجم الخط')).toBeVisible();
});

test('the create menu has its signs also when it first opens without a connection', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('ERR_INTERNET_DISCONNECTED');
  await server.people({ username: 'noura' });
  const page = await openAs('noura');
  // Listened for before the rest begins, as the answer may come during it and would then be
  // missed.
  const moon = page.waitForResponse('**/glyphs/moon.*');
  await rest(page);
  // A response is reported once its headers are there. Going offline before the body is complete
  // would cut the picture off.
  await (await moon).finished();
  await page.context().setOffline(true);
  await button(page, 'Create a post').click();
  const sign = button(page, 'Sleep').locator('div').last();
  // The computed mask reads url("address"), so cutting five characters in front and two behind
  // leaves the bare address. Fetching it offline succeeds just when the browser already holds the
  // picture.
  const loads = sign.evaluate((drawn) =>
    fetch(getComputedStyle(drawn).maskImage.slice(5, -2)).then(({ ok }) => ok),
  );
  expect(await loads).toBe(true);
});

test('a font that did not come is asked for until it does', async ({ page, expectedErrors }) => {
  expectedErrors.push('ERR_CONNECTION_RESET');
  // Before the page is opened, so that the timers its scripts set run on this clock and can be
  // sent forward.
  await page.clock.install();
  const lost: string[] = [];
  const fetched: string[] = [];
  page.on('requestfailed', (call) => lost.push(call.url()));
  page.on('response', (answer) => fetched.push(answer.url()));
  // The route stays to the end: of a call that leaves while it is taken away, the test would never hear.
  let isDown = true;
  await page.route('**/*.woff2', (call) => (isDown ? call.abort('connectionreset') : call.continue()));
  await page.goto('/auth');
  const minutesLater = () => page.clock.fastForward('05:00');
  // Counts how often the first lost font has failed, and gives 0 while none has. More than 2 means
  // that the same file was asked for three times at least, not that three files failed once.
  const timesLost = () => lost.filter((font) => font === lost[0]).length;
  await expect.poll(() => minutesLater().then(timesLost)).toBeGreaterThan(2);
  isDown = false;
  // The clock goes on five minutes at each look, since the next attempt may wait for a timer.
  await expect.poll(() => minutesLater().then(() => fetched)).toContain(lost[0]);
});

test('what somebody types shows before its fonts have come', async ({ page }) => {
  await page.goto('/auth');
  await button(page, 'Log in').click();
  const field = page.getByRole('textbox').first();
  await field.fill('سلام 🦒');
  const displays = await field.evaluate((typed) => {
    // The names come quoted or bare depending on who wrote them, so quotes are dropped on both
    // sides before they are compared.
    const families = getComputedStyle(typed).fontFamily.replaceAll('"', '').split(', ');
    return [...document.fonts]
      .filter(({ family }) => families.includes(family.replaceAll('"', '')))
      .map(({ display }) => display);
  });
  expect(displays.length).toBeGreaterThan(1);
  // With swap the browser draws the text in a fallback font at once. One face of the field with
  // another setting would add a second value to the set and fail here.
  expect(new Set(displays)).toEqual(new Set(['swap']));
});

test('code that cannot be fetched is told as a lost connection', async ({
  server,
  openAs,
  page,
  expectedErrors,
}) => {
  expectedErrors.push('ERR_INTERNET_DISCONNECTED');
  await server.people({ username: 'noura' });
  await openAs('noura');
  await page.getByRole('tab', { name: 'Inbox' }).click();
  await expect(page.getByText("You're all caught up.")).toBeVisible();
  // Scripts alone are cut off and the server still answers, so the message can come from nothing
  // but the missing code.
  await page.route('**/*.js', (call) => call.abort('internetdisconnected'));
  await page.getByRole('tab', { name: 'Messages' }).click();
  await expect(page.getByText("Couldn't reach Zemb")).toBeVisible();
});

for (const [played, next] of [
  ['/arcade/solo/game2048', '/arcade/solo/sudoku'],
  ['/arcade/offline/chess', '/arcade/offline/tile_run'],
])
  test(`a game says so whose code cannot be fetched: ${next}`, async ({
    server,
    openAs,
    page,
    expectedErrors,
  }) => {
    expectedErrors.push('ERR_INTERNET_DISCONNECTED');
    await server.people({ username: 'noura' });
    await openAs('noura', played);
    await expect(page.getByRole('dialog')).toBeVisible();
    // The first game must have settled, or the route would cut off code that it is still fetching
    // itself.
    await page.waitForLoadState('networkidle');
    await page.route('**/*.js', (call) => call.abort('internetdisconnected'));
    await goTo(page, next);
    await expect(page.getByText("Couldn't reach Zemb")).toBeVisible();
  });

test('a screen whose code takes its time says so, and leads back', async ({ server, openAs, page }) => {
  await server.people({ username: 'noura' });
  await openAs('noura');
  await expect(page.getByText('No moments here yet.')).toBeVisible();
  // Left open rather than aborted: there is no error to show, so the screen has to tell of the
  // wait by itself and still offer a way back.
  await page.route('**/*.js', () => {});
  await goTo(page, '/support');
  await expect(page.getByLabel('Loading').filter({ visible: true })).toBeVisible();
  await page.getByRole('button', { name: 'Back' }).click();
  await expect(page.getByText('No moments here yet.')).toBeVisible();
  // So does the camera of Poofs, which is no screen but lies over one.
  await holdCreate(page, page.getByRole('dialog').getByLabel('Loading'));
  await page.getByRole('button', { name: 'Back' }).click();
  await expect(page.getByRole('dialog')).toBeHidden();
});
