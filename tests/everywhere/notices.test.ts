// Whatever the app has to tell at the top of the screen, one notice covers neither another nor the page's controls.
import { boxOf, comeBack, expect, test } from '../app';

test('notices stand one below the other, and the page below those that last', async ({
  page,
  context,
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('net::ERR', 'Failed to load resource');
  await server.people({ username: 'noura' });
  const shop = {
    id: 'shop',
    enabled: true,
    platform: 'all',
    maxBuild: null,
    tone: 'info',
    title: 'New stickers',
  };
  const notices = { maintenanceBanner: 'Zemb rests from 2 to 3.', targetedBanners: [shop] };
  // Answered by the test, and from the first load on, so that both lasting notices are there
  // without any record on the server.
  await page.route('**/api/app-update', (call) => call.fulfill({ json: notices }));
  await page.setViewportSize({ width: 360, height: 640 });
  await openAs('noura', '/settings');
  await expect(page.getByRole('heading', { name: 'Settings', level: 1 })).toBeVisible();

  const maintenance = page.getByText(notices.maintenanceBanner);
  const offline = page.getByText('Offline. Showing your last update');
  const song = page.getByText('Song link copied');
  const stickers = page.getByText('New stickers');
  const back = page.getByRole('button', { name: 'Back' });
  const edges = async (shown: typeof back) => {
    const { y, height } = await boxOf(shown);
    return { top: y, bottom: y + height };
  };
  await expect(maintenance).toBeVisible();
  // The distance from the lower edge of the notice to the top of the Back button: 128 - 120 gives
  // 8. At 0 or below they touch or overlap. It is polled because the page may still be moving.
  await expect.poll(async () => (await edges(back)).top - (await edges(stickers)).bottom).toBeGreaterThan(0);

  // The link has to be in place before the return to the app, which is when the notice about it is
  // expected.
  await page.evaluate(() =>
    Object.assign(globalThis, { zembSenses: { clipboardText: 'https://song.link/s/1' } }),
  );
  await context.setOffline(true);
  await comeBack(page);
  await expect(offline).toBeVisible();
  await expect(song).toBeVisible();
  await expect.poll(async () => (await edges(back)).top - (await edges(stickers)).bottom).toBeGreaterThan(0);
  // Goes through the notices in their order from the top. The first has none above it and passes;
  // each later one must begin below the lower edge of the one before.
  const areApart = async () => {
    const stack = await Promise.all([offline, maintenance, stickers, song].map(edges));
    return stack.every(({ top }, place) => place === 0 || top > stack[place - 1].bottom);
  };
  await expect.poll(areApart).toBe(true);

  await context.setOffline(false);
  await comeBack(page);
  await expect(offline).toBeHidden();
  await page.getByRole('button', { name: 'Dismiss' }).first().click();
  await expect(stickers).toBeHidden();
  // With two notices gone the page has to move up again, and not keep the room they took.
  await expect.poll(async () => (await edges(back)).top).toBeLessThan(60);
});
