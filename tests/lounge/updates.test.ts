/*
 * Follows an update of the app from the offer to the installer, with builds that the test itself
 * writes into the server's release folder. A package that differs from its manifest must be
 * refused and leave nothing behind, while the right one is kept over a reload and handed over byte
 * for byte. The folder is emptied after each test, or the next one would find a build on offer.
 */
import { readFileSync } from 'node:fs';
import { button, comeBack, expect, type Page, test } from '../app';
import { PACKAGE, publish, unpublish } from './releases';

/**
 * In the browser a downloaded package is kept in the local storage under a key that ends in .apk.
 */
const keptPackages = (page: Page) =>
  page.evaluate(() => Object.keys(localStorage).filter((key) => key.endsWith('.apk')));

test.afterEach(({ server }) => unpublish(server));

test('a tampered package is refused and deleted; a good one gets as far as the installer', async ({
  page,
  server,
}) => {
  // Opens on the beta channel, while `publish` writes to the stable one alone.
  await page.goto('/updates?channel=beta');
  await button(page, 'Check for beta builds').click();
  await expect(page.getByText('No beta build is published right now.')).toBeVisible();
  await button(page, 'Stable release').click();

  // The first has the right length and wrong bytes, so only the checksum can tell. The second
  // begins with the right bytes but is twice as long. The size on the page stays 3.0 MB, as it
  // comes from the manifest.
  for (const tampered of [Buffer.alloc(PACKAGE.length, 'evil'), Buffer.concat([PACKAGE, PACKAGE])]) {
    publish(server, 2, tampered);
    await button(page, 'Check for updates').click();
    await expect(page.getByText('A new version of Zemb is available.')).toBeVisible();
    await expect(page.getByText('Zemb 1.2.0 · 3.0 MB')).toBeVisible();
    await button(page, 'Download update').click();
    await expect(page.getByText('The download is not the published update')).toBeVisible();
    await expect(button(page, 'Install update')).toBeHidden();
    expect(await keptPackages(page)).toEqual([]);
  }

  publish(server, 2);
  // No new check is needed, as version and manifest are those of the refused package.
  await button(page, 'Download update').click();
  await expect(page.getByText('The update is verified and ready to install.')).toBeVisible();

  // It waits for its own channel, also after a restart.
  await page.reload();
  // The address still names the beta channel, so the stable package is offered again only once its
  // channel is chosen.
  await expect(page.getByText('Installed: 1.0.0 (1)')).toBeVisible();
  await expect(button(page, 'Install update')).toBeHidden();
  await button(page, 'Stable release').click();
  const saving = page.waitForEvent('download');
  await button(page, 'Install update').click();
  expect(readFileSync(await (await saving).path()).equals(PACKAGE)).toBe(true);
  await expect(page.getByText('Confirm the update in Android’s installer.')).toBeVisible();
});

test('the timeline offers a newer build until that one is dismissed', async ({ server, openAs }) => {
  await server.people({ username: 'noura' });
  publish(server, 2);
  const page = await openAs('noura');
  await expect(page.getByText('Update available · v1.2.0')).toBeVisible();
  await button(page, 'Dismiss').click();
  await expect(page.getByText('Update available')).toBeHidden();
  // What is remembered is the version code, not the fact of dismissing. Code 3 therefore brings
  // the offer back.
  expect(await page.evaluate(() => localStorage['zemb.updatePill.dismissedCode.v1'])).toBe('2');

  publish(server, 3);
  await comeBack(page);
  await expect(page.getByText('Update available · v1.3.0')).toBeVisible();
  await button(page, 'Update app').click();
  await expect(page.getByText('Keep Zemb up to date')).toBeVisible();
});
