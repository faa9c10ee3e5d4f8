/*
 * Runs the demo's protected photo through a real browser twice, at two addresses. The first test
 * opens the app at the server's own origin and follows the photo through key presses. The second
 * puts a route between page and server, so that the same app appears under a made-up host while
 * the route lists the photo files it asks for.
 */
import { expect, test } from '../app';

test('a protected photo shows whole from loopback, until the Print Screen key is pressed over it', async ({
  server,
  openAs,
}) => {
  await server.demo();
  const page = await openAs('maya_rose', '/?q=tidies');
  const photo = page.getByRole('img', { name: 'Protected photo' }).first();
  await expect(photo.getByText('@maya_rose').first()).toBeAttached();
  // What is captured of another tab is not told to the photo's author, and does not hide it.
  await page.getByRole('tab', { name: /Inbox/ }).click();
  await expect(photo).toBeHidden();
  await page.keyboard.press('PrintScreen');
  await page.getByRole('tab', { name: /Timeline/ }).click();
  await expect(photo.getByText('@maya_rose').first()).toBeAttached();
  // The wait begins before the key is pressed, because it sees only requests made after it was set
  // up.
  const reported = page.waitForRequest((request) => request.url().endsWith('/social'));
  await page.keyboard.press('PrintScreen');
  expect((await reported).postDataJSON()).toEqual({ action: 'screenshot' });
  await expect(photo.getByText('Protected photo')).toBeVisible();
});

test('from any other address a protected photo stays blurred, and is never fetched whole', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  // What the page still asks for once the made-up address is gone.
  expectedErrors.push('net::ERR');
  await server.demo();
  const page = await openAs('maya_rose', '/settings');
  const elsewhere = 'http://zemb.example';
  const photos: string[] = [];
  await page.route(`${elsewhere}/**`, async (route) => {
    const url = route.request().url().replace(elsewhere, server.origin);
    if (url.includes('/photos/')) photos.push(url);
    const headers = { ...route.request().headers(), origin: server.origin };
    await route.fulfill({ response: await route.fetch({ url, headers }) });
  });
  // Storage belongs to one origin, so the made-up host starts without any. The script sets the
  // flag before the page's own scripts run.
  await page.addInitScript(() => localStorage.setItem('zemb.shell-tour.seen', '1'));
  await page.goto(`${elsewhere}/?q=tidies`);
  const photo = page.getByRole('img', { name: 'Protected photo' }).first();
  await expect(photo.getByText('Protected photo')).toBeVisible();
  await expect(photo.getByText('Open it in the Android app.')).toBeVisible();
  expect(photos.filter((url) => !url.endsWith('?variant=preview'))).toEqual([]);
  await page.unrouteAll({ behavior: 'ignoreErrors' });
});
