/*
 * A browser context is taken, filled with leftovers, given back and taken again, and must then
 * look just as it did at first. `lookInto` takes the same picture both times, so the first has to
 * come before anything is left behind. At the end a context with an installed clock is given back,
 * and that one must not be handed out again.
 */
import type { BrowserContext } from '@playwright/test';
import { expect, test } from '../app';

test('a browser that goes from one test to the next brings nothing along', async ({
  devices,
  browser,
  _combinedContextOptions,
}) => {
  const lookInto = async (context: BrowserContext) => {
    const page = await context.newPage();
    await page.goto('/test/outbox');
    return page.evaluate(async () => ({
      cookies: document.cookie,
      items: Object.keys(localStorage),
      databases: await indexedDB.databases(),
      caches: await caches.keys(),
      location: (await navigator.permissions.query({ name: 'geolocation' })).state,
      isOnline: navigator.onLine,
      screens: history.length,
    }));
  };
  const used = await devices.take(browser, _combinedContextOptions);
  const asNew = await lookInto(used);
  const page = await used.newPage();
  await page.goto('/');
  await page.evaluate(async () => {
    indexedDB.open('left');
    await (await caches.open('left')).put('/left', new Response('1'));
    // Its last work takes longer than the browser waits for it.
    addEventListener('pagehide', () => {
      for (const end = Date.now() + 2000; Date.now() < end; ) localStorage.setItem('left', '1');
    });
  });
  await used.addCookies([{ name: 'left', value: '1', url: page.url() }]);
  await used.grantPermissions(['geolocation']);
  await used.setOffline(true);
  expect(await page.evaluate('navigator.onLine')).toBe(false);
  await devices.giveBack(used);

  const next = await devices.take(browser, _combinedContextOptions);
  // Without this a fresh context would pass the comparison below without any cleaning having been
  // done.
  expect(next).toBe(used);
  expect(await lookInto(next)).toEqual(asNew);
  await next.clock.install();
  await devices.giveBack(next);
  expect(await devices.take(browser, _combinedContextOptions)).not.toBe(next);
});
