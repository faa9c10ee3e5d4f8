/*
 * A design is published while the app runs, and the test follows what comes of it: a button's
 * words change, another button moves, and no page load takes place. The mark `sameRun` on the
 * window is set before and read after, since a load would wipe it. The position is measured
 * beforehand too, as the expected one is counted from it.
 */
import { keyFor } from '@/design/catalog/copyKey';
import { DEFAULT_REMOTE_CONFIG } from '@/design/publication/schema';
import { comeBack, expect, signIn, test } from '../app';

test('a new design changes the running app', async ({ page, server }) => {
  await server.door('people', { strangers: true, people: [{ username: 'noura' }, { username: 'sami' }] });
  await server.callAs('sami', 'profiles/noura', { action: 'friend' });
  await signIn(page, 'noura');
  const create = page.getByRole('button', { name: 'Create a post' });
  await expect(create).toBeVisible();
  await page.getByRole('tab', { name: 'Inbox' }).click();
  await expect(page.getByText('Accept', { exact: true })).toBeVisible();
  const before = await create.boundingBox();
  await page.evaluate(() => Object.assign(window, { sameRun: true }));

  const look = {
    slug: 'test-look',
    label: 'Test',
    description: null,
    tokens: { colorScheme: 'light', bg: '#123456' },
  };
  await server.door('publication', {
    ...DEFAULT_REMOTE_CONFIG,
    revision: 1_000_000,
    appearance: { ...DEFAULT_REMOTE_CONFIG.appearance, defaultLookSlug: 'test-look', looks: [look] },
    ios: {
      ...DEFAULT_REMOTE_CONFIG.ios,
      copy: { [keyFor('Accept')]: 'Gladly' },
      screenPacks: { shared: { elements: { dock: { bottomPadding: 24 } } } },
    },
  });
  // The app asks for a newer one every half a minute at most, and no second time while it is asking.
  await page.clock.setSystemTime(Date.now() + 60_000);
  await expect(async () => {
    await comeBack(page);
    await expect(page.getByText('Gladly')).toBeVisible({ timeout: 2000 });
  }).toPass();
  // `y` is counted from the top, so more padding under the dock lifts the button: one measured at
  // 580 before has to come to 564.
  await expect.poll(async () => (await create.boundingBox())?.y).toBe((before?.y ?? 0) - 16);
  await expect(page.locator('body')).toBeVisible();
  expect(await page.evaluate(() => 'sameRun' in window)).toBe(true);
});
