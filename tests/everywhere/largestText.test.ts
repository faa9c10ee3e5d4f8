// What is too long for the smallest phone with the largest text shrinks or wraps.
import type { Locator } from '@playwright/test';
import { wait } from '@/core/time/wait';
import { TEXT_SIZE_MAX } from '@/design/appearanceStore';
import { boxOf, button, callsOf, expect, goTo, publish, test } from '../app';
import { fingersOn } from '../poofs/poofs';

test.use({ viewport: { width: 320, height: 640 } });

test.beforeEach(async ({ server, page }) => {
  await server.people({ username: 'noura' });
  // Runs before the page's own scripts at each load, so the app finds the largest size when it
  // starts and does not switch to it later. The storage holds strings, hence the conversion.
  await page.addInitScript((size) => localStorage.setItem('zemb.textSize', size), String(TEXT_SIZE_MAX));
});

/**
 * How much of a line is cut off, in pixels: text 350 wide in a box of 300 gives 50. It is 0 when
 * the text fits, as scrollWidth is at least as large as clientWidth.
 */
const hiddenWidth = (line: Locator) => line.evaluate((text) => text.scrollWidth - text.clientWidth);
const leftOf = (view: Locator) => view.evaluate((box) => box.getBoundingClientRect().left);
const heightOf = (view: Locator) => view.evaluate((box) => box.getBoundingClientRect().height);

test('a long title shrinks until it is whole, and grows again with the window', async ({ openAs }) => {
  const page = await openAs('noura', '/settings/privacy');
  const title = page.getByRole('heading', { name: 'Privacy and location' });
  await expect.poll(() => hiddenWidth(title)).toBe(0);
  // The height stands for the size of the letters. It is taken once nothing is cut off any more,
  // so that it is the shrunk one the wider window is compared with.
  const shrunk = await heightOf(title);
  await page.setViewportSize({ width: 430, height: 640 });
  await expect.poll(() => heightOf(title)).toBeGreaterThan(shrunk);
});

test('what takes its size from the room it has is right from the first frame', async ({ openAs }) => {
  const page = await openAs('noura', '/settings');
  await page.evaluate(() => {
    // Notes each label together with its height. A view drawn at 40 and then corrected to 36
    // leaves two entries, one that is right at once leaves one.
    const seen = new Set<string>();
    const look = () => {
      for (const shown of document.querySelectorAll('h1, [role=tab] [dir], [aria-label="Create a post"]')) {
        const { height } = shown.getBoundingClientRect();
        // A view that is there but not laid out has height 0 and would count as a second size.
        if (height > 0) seen.add(`${shown.ariaLabel ?? shown.textContent}: ${Math.round(height)}`);
      }
      requestAnimationFrame(look);
    };
    look();
    // Put on the window so that later calls can read it. A full load would throw it away, so from
    // here on the screens have to change within the same page.
    Object.assign(window, { seen });
  });
  const sizesOf = async (name: string) =>
    (await page.evaluate<string[]>('[...seen]')).filter((size) => size.startsWith(name));
  await button(page, 'Privacy and location').click();
  await expect(page.getByRole('switch', { name: 'Private profile' })).toBeVisible();
  // Exactly one entry: two mean that the size jumped, none that the title was not seen at all.
  expect(await sizesOf('Privacy and location')).toHaveLength(1);
  await goTo(page, '/inbox');
  await expect(page.getByRole('tab', { name: 'Notifications' })).toBeVisible();
  expect(await sizesOf('Notifications')).toHaveLength(1);
  await goTo(page, '/');
  await expect(page.getByText('No moments here yet.')).toBeVisible();
  expect(await sizesOf('Create a post')).toHaveLength(1);
});

test('who has reacted stands there from the first frame, and not as a number', async ({ openAs }) => {
  const page = await openAs('noura', '/inbox');
  const post = await publish(page, { body: 'One more dive' });
  // Sent past the app, straight to the server, so the app learns of the reaction only from what it
  // loads for the feed.
  await page.request.post(`/api/mobile/posts/${post}/reactions`, { data: { reaction: 'heart' } });
  await page.evaluate(() => {
    const drawn = new Set<string | null>();
    // Looks after each change to the tree, so that a text which stands for a moment and is then
    // replaced is kept too. Checking the finished page would miss it.
    new MutationObserver(() => {
      for (const { textContent } of document.querySelectorAll('[dir]')) drawn.add(textContent);
    }).observe(document.body, { subtree: true, childList: true });
    Object.assign(window, { drawn });
  });
  await goTo(page, '/');
  await expect(button(page, 'React or reply. 1')).toBeVisible();
  expect(await page.evaluate('[...drawn]')).toContain('1');
  expect(await page.evaluate('[...drawn]')).not.toContain('+1');
});

test('a page whose fields grow while it opens stays at its beginning', async ({ page, openAs }) => {
  // Until the font is there, its fields are lower.
  await page.route('**/source-sans-*', (call) => wait(500).then(() => call.fallback()));
  // Set up before the page opens, so that the calls of its start are known to it, and awaited
  // below once the button is there.
  const atRest = callsOf(page);
  await openAs('noura', '/settings/profile');
  const photo = button(page, 'Change profile photo');
  await expect(photo).toBeVisible();
  await atRest();
  // The button belongs near the top of the page. When the late font makes the fields grow, the
  // page must not have moved down with them.
  await expect(photo).toBeInViewport({ timeout: 1000 });
});

test('the buttons of a question stay inside it', async ({ openAs }) => {
  const page = await openAs('noura', '/settings/data');
  await page.getByRole('button', { name: 'Request account deletion' }).click();
  const question = page.getByRole('alertdialog');
  const cancel = question.getByRole('button', { name: 'Cancel' });
  expect(await leftOf(cancel)).toBeGreaterThan(await leftOf(question));
  // As low as a phone on its side, where the words need more room than there is.
  await page.setViewportSize({ width: 320, height: 280 });
  // The whole button has to be in sight, so the words must give way or scroll and not push the
  // answers out.
  await expect(question.getByRole('button', { name: 'Request deletion' })).toBeInViewport({ ratio: 1 });
});

test('an answer of two words keeps clear of the ends of its button', async ({ openAs }) => {
  const page = await openAs('noura', '/profile/me', { locale: 'ar' });
  await page.getByRole('button', { name: 'خيارات صورة الملف' }).click();
  // Waited for before the click that opens it, as the event could otherwise pass unheard.
  const choosing = page.waitForEvent('filechooser');
  await page.getByRole('menuitem', { name: 'Change profile photo' }).click();
  await (await choosing).setFiles('server/demo/pictures/posts/cat.webp');
  const answer = page.getByRole('button', { name: 'استخدم الصورة' });
  const [ground, words] = [await boxOf(answer), await boxOf(answer.locator('div'))];
  // Measures the right end: in a button that begins at 20 and is 200 wide, the words must end
  // before 212.
  expect(words.x + words.width).toBeLessThan(ground.x + ground.width - 8);
});

test('a status of two lines stays clear of the buttons above it, and a menu fits half of a divided screen', async ({
  server,
  openAs,
}) => {
  await server.callAs('noura', 'profile/status', {
    text: 'Back from the coast at long last',
    mood: 'smile',
    until: null,
  });
  const page = await openAs('noura', '/profile/me');
  const bubble = await boxOf(page.getByRole('button', { name: 'Set status' }));
  const settings = await boxOf(page.getByRole('button', { name: 'Settings' }));
  // The top of the bubble may touch the lower edge of the button but not pass it: with settings at
  // 10 and 44 high, the bubble starts at 54 or below.
  expect(bubble.y).toBeGreaterThanOrEqual(settings.y + settings.height);
  await page.setViewportSize({ width: 320, height: 280 });
  await page.getByRole('button', { name: 'Profile photo options' }).click();
  const last = page.getByRole('menuitem', { name: 'Change cover photo' });
  // Scrolling helps only if the menu can scroll within the low window; an entry beyond its reach
  // would fail the next line.
  await last.scrollIntoViewIfNeeded();
  await expect(last).toBeInViewport({ ratio: 1 });
});

test('a refused sign-in says why in sight', async ({ page, expectedErrors }) => {
  expectedErrors.push('status of 401');
  await page.goto('/');
  await page.getByRole('button', { name: 'Log in' }).click();
  await page.getByLabel('Username or email').fill('noura');
  await page.getByLabel('Password', { exact: true }).fill('wrong');
  await page.keyboard.press('Enter');
  // Being on the page is not enough here: with the largest text on a small window the message
  // could stand below the edge.
  await expect(page.getByText('That username and password do not match.')).toBeInViewport({ ratio: 0.9 });
});

test('the finger whose hold has opened the arcade taps nothing there when it lifts', async ({
  page,
  openAs,
}) => {
  await page.addInitScript(() => localStorage.setItem('zemb.arcade.welcome.v1', '1'));
  await openAs('noura');
  await expect(page.getByText('No moments here yet.')).toBeVisible();
  // Measured beforehand, since the arcade takes the place of the button while the finger is still
  // down.
  const { x, y, width, height } = await boxOf(button(page, 'My profile'));
  const fingers = await fingersOn(page);
  await fingers.press([x + width / 2, y + height / 2]);
  await expect(page.getByText('Daily Check-In & Challenges')).toBeVisible();
  await fingers.lift();
  // Had the lifting finger pressed something in the arcade, this button might be covered or gone,
  // or the address would no longer be that of the arcade.
  await button(page, 'Arcade settings').tap();
  await expect(button(page, 'Medals and rewards')).toBeVisible();
  await expect(page).toHaveURL('/arcade');
});
