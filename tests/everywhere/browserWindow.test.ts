/*
 * Checks how the app behaves as a page in a browser: its column on a wide window, keys and wheel,
 * focus, the history behind Back and Forward, translation, and the first frames of a start. Noura
 * is signed in before each test. Much of this happens between two states, so many tests poll, hold
 * an animation still or put a small script into the page to catch the moment.
 */
import { boxOf, comeBack, expect, type Page, publish, test } from '../app';
import { caption } from '../sharing/composer';

/**
 * Publishes from 1 upwards, so the highest number is the newest post. The match is exact because
 * "Thought 2" is also the beginning of "Thought 20".
 */
async function showPosts(page: Page, count: number) {
  for (let number = 1; number <= count; number += 1) await publish(page, { body: `Thought ${number}` });
  await page.reload();
  await expect(page.getByText(`Thought ${count}`, { exact: true })).toBeInViewport();
}

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).first();
const search = (page: Page) => page.getByRole('search');
/**
 * Three different ways to open a dialog from the timeline. The tests of focus and of Back go
 * through them in turn, so each dialog must be closed completely before the next one opens.
 */
const openers = (page: Page) => [
  button(page, /^React or reply/),
  button(page, 'Create a post'),
  search(page),
];

test.beforeEach(async ({ server, openAs }) => {
  await server.people({ username: 'noura' });
  await openAs('noura');
});

test.describe('on a laptop', () => {
  test.use({ viewport: { width: 1440, height: 900 }, hasTouch: false });

  test('the app, its dialogs and what hangs from its buttons stand in one column', async ({ page }) => {
    await showPosts(page, 1);
    // The column is 420 wide and stands in the middle: (1440 - 420) / 2 = 510.
    await expect.poll(() => page.getByRole('article').boundingBox()).toMatchObject({ x: 510, width: 420 });

    const create = await button(page, 'Create a post').boundingBox();
    await button(page, 'Create a post').click();
    const close = page.getByRole('button', { name: 'Close create menu' }).last();
    // The button that closes the menu comes up where the one that opened it was, to within 12
    // pixels across.
    await expect.poll(async () => Math.abs((await boxOf(close)).x - create!.x)).toBeLessThan(12);
    await close.click();

    await search(page).click();
    await expect
      .poll(() => page.getByRole('dialog').boundingBox())
      .toEqual({ x: 510, y: 0, width: 420, height: 900 });
    // The window is now narrower than the column's 420, so the dialog takes all of its width.
    await page.setViewportSize({ width: 400, height: 700 });
    await expect
      .poll(() => page.getByRole('dialog').boundingBox())
      .toEqual({ x: 0, y: 0, width: 400, height: 700 });
  });

  test('the keys scroll the timeline, and so does the wheel beside it', async ({ page }) => {
    await showPosts(page, 20);
    // The whole width: no scroll bar takes a part of it.
    await expect.poll(() => page.getByRole('article').first().boundingBox()).toMatchObject({ width: 420 });
    const newest = page.getByText('Thought 20', { exact: true });
    // The key is pressed again until the newest post has left the view, so the test does not
    // depend on how far one press scrolls.
    await expect(async () => {
      await page.keyboard.press('PageDown');
      await expect(newest).not.toBeInViewport({ timeout: 500 });
    }).toPass();
    // The column begins at 510, so at 100 the mouse is well outside it.
    await page.mouse.move(100, 400);
    await expect(async () => {
      await page.mouse.wheel(0, -2000);
      await expect(newest).toBeInViewport({ timeout: 500 });
    }).toPass();
  });

  test('a mouse marks what stands in a field from its edge on, and does not leave the page', async ({
    page,
  }) => {
    await page.getByRole('tab', { name: 'Vozez Izir' }).click();
    await button(page, 'Search').click();
    const field = page.getByLabel('Search titles');
    await field.fill('night');
    const { x, y, height } = await boxOf(field);
    // Pressed 2 pixels inside the field's edge and drawn 200 to the right in eight small moves.
    // This is also the path of a swipe, which must mark the word and not lead back.
    await page.mouse.move(x + 2, y + height / 2);
    await page.mouse.down();
    await page.mouse.move(x + 200, y + height / 2, { steps: 8 });
    await page.mouse.up();
    expect(await page.evaluate('String(getSelection())')).toBe('night');
    await expect(page).toHaveURL('/discover');
  });

  test('what opens takes the focus, keeps it from the page and gives it back', async ({ page }) => {
    await showPosts(page, 3);
    for (const opener of openers(page)) {
      await opener.press('Enter');
      await expect(page.getByRole('dialog')).toBeVisible();
      // Tab must stay within the dialog.
      await page.keyboard.press('Tab');
      await expect(page.getByRole('dialog').locator(':focus')).toHaveCount(1);
      // The page behind is inert as long as the dialog is open: its posts can be neither focused
      // nor clicked.
      await expect(page.locator('[inert]').getByText('Thought 3')).toHaveCount(1);
      await page.keyboard.press('Escape');
      await expect(opener).toBeFocused();
      // Were anything still inert, the next opener could not be used.
      await expect(page.locator('[inert]')).toHaveCount(0);
    }
  });
});

test('a page that the browser has translated goes on showing what changes', async ({ page }) => {
  const post = await publish(page, { body: 'Tea ☕ at six' });
  await page.reload();
  await expect(page.getByText('Tea ☕ at six')).toBeVisible();
  // Does what a browser's translator does: each text node gives way to a font element with other
  // words. The nodes are collected first, since replacing them during the walk would take the
  // walker's current node out of the document.
  await page.evaluate(() => {
    const words = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
    const found: Text[] = [];
    while (words.nextNode()) found.push(words.currentNode as Text);
    for (const text of found) {
      const translation = document.createElement('font');
      translation.textContent = text.data.replace('Tea', 'Thee');
      text.replaceWith(translation);
    }
  });
  await expect(page.getByText('Thee ☕ at six')).toBeVisible();
  // The post changes on the server alone, so the app must show the new words where the text nodes
  // it once made are gone.
  await page.request.patch(`/api/mobile/posts/${post}`, { data: { body: 'Dinner at eight' } });
  await comeBack(page);
  await expect(page.getByText('Dinner at eight')).toBeVisible();
  // The translated words must go, too, and not stay beside the new ones.
  await expect(page.getByText('Thee')).toBeHidden();
});

test("the browser's Back closes what is open, and otherwise goes back by one screen", async ({ page }) => {
  await showPosts(page, 1);
  const dialog = page.getByRole('dialog');
  for (const opener of openers(page)) {
    await opener.click();
    await expect(dialog).toBeVisible();
    // The browser steps onto the entry that catches Back in its own time.
    await page.waitForFunction('history.state.spare');
    // Back is used up by closing the dialog, and the address remains that of the timeline.
    await page.goBack();
    await expect(dialog).toHaveCount(0);
    await expect(page).toHaveURL('/');
  }

  // A screen that opens out of the fan is one step away, and leaves nothing of the fan in the history.
  await button(page, 'Create a post').click();
  await button(page, 'Zemba').click();
  await expect(page).toHaveURL(/composer/);
  await page.goBack();
  await expect(page).toHaveURL('/');

  // From a tab Back will lead to the timeline, and meanwhile Forward still leads on.
  await page.getByRole('tab', { name: 'Vozez Izir' }).click();
  await button(page, 'Search').click();
  await expect(page).toHaveURL('/discover');
  await page.goBack();
  await expect(page).toHaveURL('/');
  // With an arrow this key is Forward.
  await page.keyboard.press('Alt');
  // A new history entry would throw away what lies ahead, and Forward would lead nowhere. The
  // pause leaves time for such an entry to show itself after the key.
  await page.waitForTimeout(200);
  await page.goForward();
  await expect(page).toHaveURL('/discover');
  await page.goBack();
  await page.getByRole('tab', { name: 'Now' }).click();
  await page.waitForFunction('history.state.spare');
  await page.goBack();
  await expect(search(page)).toBeVisible();

  // Whoever came back by the app's own button has touched the page.
  await page.getByRole('tab', { name: 'Vozez Izir' }).click();
  await button(page, 'Search').click();
  await button(page, 'Back').click();
  await page.waitForFunction('history.state.spare');
  await page.goBack();
  await expect(search(page)).toBeVisible();

  await button(page, 'Create a post').click();
  await expect(dialog).toBeVisible();
  await page.keyboard.press('Escape');
  // The closed dialog may leave no entry behind, so one step back from the timeline leaves the app
  // for the blank page on which the tab began.
  await page.evaluate('history.back()');
  await expect(page).toHaveURL('about:blank');
});

test('after a reload Back and Forward lead through the running app', async ({ page }) => {
  await showPosts(page, 1);
  // Counts how often the app asks who is signed in. The listener comes after showPosts, so its
  // loads are not counted.
  const signInChecks: string[] = [];
  page.on('request', (request) => {
    if (request.url().includes('/get-session')) signInChecks.push(page.url());
  });
  await button(page, 'My profile').click();
  // Friends who are sent this address would find themselves at "me".
  await expect(page).toHaveURL(/profile\/(?!me$)/);
  await page.reload();
  await expect(button(page, 'Back')).toBeVisible();
  await expect.poll(() => signInChecks).toHaveLength(1);

  await page.goBack();
  await expect(search(page)).toBeVisible();
  await page.goForward();
  await expect(button(page, 'Back')).toBeVisible();
  await page.goBack();
  await expect(search(page)).toBeVisible();
  // The one check belongs to the reload. Had Back or Forward started the app anew, there would be
  // more.
  expect(signInChecks).toHaveLength(1);
});

test('Escape is heard from the very moment that something opens', async ({ page }) => {
  await button(page, 'Create a post').waitFor();
  await page.evaluate(() => {
    // The observer is called right after the change to the document, before the browser paints, so
    // Escape arrives sooner than a person or Playwright could press it.
    new MutationObserver((_, observer) => {
      if (!document.querySelector('[role=dialog]')) return;
      // Stops first, so that later changes do not send a second Escape.
      observer.disconnect();
      document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }));
      document.body.dataset.escaped = 'yes';
    }).observe(document.body, { childList: true, subtree: true });
  });
  await button(page, 'Create a post').click();
  // The mark proves that a dialog was there and got its Escape. Without it the next check could
  // pass before anything had opened.
  await expect(page.locator('body')).toHaveAttribute('data-escaped');
  await expect(page.getByRole('dialog')).toHaveCount(0);
});

test('a field can be written in while a sheet still fades out, and its buttons stand above the keyboard', async ({
  page,
}) => {
  await page.goto('/composer');
  await button(page, 'Audience: Friends').click();
  const sheet = page.getByRole('dialog').filter({ hasText: 'Who can see it' });
  // The library gives this role once the sheet has faded in and holds the focus.
  await expect(sheet).toBeVisible();
  // Holds the fade still, so that the sheet is surely on the screen while the field is filled.
  const standstill = await page.addStyleTag({ content: 'body > div > div { animation-play-state: paused }' });
  await page.keyboard.press('Escape');
  await caption(page).fill('Dates');
  await expect(caption(page)).toHaveValue('Dates');

  await standstill.evaluate((style: Element) => style.remove());
  await expect(page.getByText('Who can see it')).toHaveCount(0);
  // The end of the fade must not hand the focus back to the button that opened the sheet.
  await expect(caption(page)).toBeFocused();

  // A phone's browser tells of its keyboard in this way.
  const [top, bottom] = await page.evaluate(() => {
    // Takes 300 pixels from the visible part and moves it down by 200. In a window 800 high it
    // would reach from 200 to 700, and the button would have to begin above 660.
    const view = visualViewport!;
    const height = view.height - 300;
    // Both values are read-only, so the object gets properties of its own in front of them; the
    // event then has to be sent by hand.
    Object.defineProperties(view, { height: { value: height }, offsetTop: { value: 200 } });
    view.dispatchEvent(new Event('resize'));
    return [200, 200 + height];
  });
  await expect.poll(async () => (await boxOf(button(page, 'Share moment'))).y).toBeLessThan(bottom - 40);
  expect((await boxOf(caption(page))).y).toBeGreaterThan(top);
});

test('a tap on a card of the tour goes on, and Escape closes it for good', async ({ page }) => {
  await page.goto('/?tour=replay');
  await page.getByText('Tap anywhere to go on').click();
  await expect(page.getByText('Where you are')).toBeVisible();
  // Whoever taps on where "Back" then comes does not go back.
  await button(page, /^Next$/).click();
  const back = button(page, /^Back$/);
  // The card moves until it has found what it speaks of.
  let place = { x: 0, y: 0 };
  // Tells how far the button has moved since the last look. Two looks 500 ms apart with a
  // difference of 0 mean that the card stands still, and place then holds its final box.
  const move = async () => {
    const { y } = place;
    place = await boxOf(back);
    return place.y - y;
  };
  await expect.poll(move, { intervals: [500] }).toBe(0);
  const tap = () => page.mouse.click(place.x + 20, place.y + 20);
  await back.click();
  await expect(page.getByText('Where you are')).toBeVisible();
  // This tap comes right after the one on "Back" and hits the same spot. It must lead on, to the
  // card whose "Back" stands at that place again.
  await tap();
  await expect.poll(() => boxOf(back)).toEqual(place);
  // With this value set for a single tap, the same spot leads on once more, although "Back" is now
  // under the finger.
  await page.evaluate('window.tapPause = 300');
  await tap();
  await page.evaluate('delete window.tapPause');
  await expect(page.getByText('Find posts by words')).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(button(page, 'Skip tour')).toBeHidden();
  await expect(page).toHaveURL('/');

  // The address changed while the tour was open; going back must not find the old one.
  await button(page, 'My profile').click();
  await expect(page).toHaveURL(/profile/);
  await page.goBack();
  await expect(page).toHaveURL('/');
});

test('a screen that throws says so, and can be tried again', async ({ page, expectedErrors }) => {
  expectedErrors.push('broken on purpose');
  await showPosts(page, 1);
  // The fan is drawn with the screen, and reckons its places with this.
  await page.evaluate(`window.cos = Math.cos; Math.cos = () => { throw new Error('broken on purpose') }; 0`);
  // The screen is drawn anew for the menu and runs into the broken function.
  await button(page, 'Create a post').click();
  await expect(page.getByText('This screen could not be shown.')).toBeVisible();
  await expect(button(page, 'Back')).toBeVisible();
  // The function must work again before the second try, or the screen would fail as before. The
  // closing 0 makes the expression yield a plain number and not the function.
  await page.evaluate('Math.cos = window.cos; 0');
  await button(page, 'Try again').click();
  await expect(page.getByText('Thought 1', { exact: true })).toBeVisible();
});

test('a dark look is dark from the first frame of a start', async ({ openAs }) => {
  const page = await openAs('noura', '/', { dark: true });
  await button(page, 'Create a post').waitFor();
  // Kept as text, so that the settled page and the script below measure the ground in the same
  // way.
  const groundNow = 'getComputedStyle(document.documentElement).backgroundColor';
  const ground = await page.evaluate(groundNow);
  // Runs at the next load before the page's own scripts, and notes the colour at every frame from
  // the moment there is a body. The set keeps each colour once.
  await page.addInitScript(`
    window.grounds = new Set();
    const look = () => {
      if (document.body) grounds.add(${groundNow});
      requestAnimationFrame(look);
    };
    look();
  `);
  await page.reload();
  await button(page, 'Create a post').waitFor();
  // A single light frame would leave a second colour here, even if the page were dark right after
  // it.
  expect(await page.evaluate('[...grounds]')).toEqual([ground]);
});
