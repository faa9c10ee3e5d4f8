// What a writer does after the server has taken a post and the app has not heard of it.
import type { Route } from '@playwright/test';
import { DAY } from '@/core/time/dates';
import { button, expect, keptFiles, loseAnswer, onNextSend, type Page, setClocks, test } from '../app';
import {
  addPart,
  caption,
  compose,
  demoPhoto,
  feedOf,
  fromMenu,
  pickFiles,
  share,
  shareAndWait,
} from './composer';

const POSTS = '**/api/mobile/posts';

test.beforeEach(async ({ server, expectedErrors }) => {
  // Every test here breaks a call on purpose, and the browser logs each one as an error.
  expectedErrors.push('Failed to load resource', 'net::ERR');
  await server.people({ username: 'noura' });
});

const bodies = async (page: Page) => (await feedOf(page)).map(({ body }) => body);
const dialog = (page: Page) => page.getByRole('alertdialog');

/**
 * Sets a place, a photo and words, so that a post which comes back from a failure can be checked
 * for the loss of any of them.
 */
async function checkIn(page: Page, words: string) {
  await compose(page, 'Check in');
  await button(page, 'Home').click();
  await pickFiles(page, demoPhoto('balcony'));
  await expect(button(page, 'Photo options, 1 photos')).toBeVisible();
  await caption(page).fill(words);
}

async function think(page: Page, words: string) {
  await compose(page, 'Zemba');
  await caption(page).fill(words);
}

async function takeUpDraft(page: Page) {
  await compose(page, 'Zemba');
  await fromMenu(page, 'Saved drafts');
  await button(page, 'Use draft').click();
}

// Each round goes the same way: the server takes the post, the answer is lost, the post is changed
// past the page, and then the outbox sends it once more. The second sending must neither bring
// back, widen nor reword what was changed in between.
test('what another device did to a post stands when the outbox sends it again', async ({ openAs }) => {
  const page = await openAs('noura');
  // These calls go out through page.request, which shares the page's session but is not held up by
  // its routes. To the app they look like the work of another device.
  const deeds = {
    Deleted: (post: string) => page.request.delete(post),
    Narrowed: (post: string) => page.request.patch(post, { data: { audience: 'lock' } }),
    Corrected: (post: string) => page.request.patch(post, { data: { body: 'Other words' } }),
  };
  for (const [words, act] of Object.entries(deeds)) {
    await checkIn(page, words);
    await loseAnswer(page, POSTS);
    await share(page);
    await expect(dialog(page)).toContainText('when you');
    // The newest post comes first in the feed. That it is there at all shows that the server took
    // it, although the app was told nothing.
    const [{ id }] = await feedOf(page);
    await act(`/api/mobile/posts/${id}`);
    await button(page, 'Post when online').click();
    await expect(caption(page)).toBeHidden();
    await page.unrouteAll();
    await page.reload();
    await expect(button(page, 'Create a post')).toBeVisible();
    // An empty queue folder means that the outbox is done with the post. Before that, the next
    // round or the final look at the feed could come too early.
    await expect
      .poll(async () => (await keptFiles(page)).filter((file) => file.includes('/queue/')))
      .toEqual([]);
  }
  // Newest first: the corrected post keeps the other device's words, the narrowed one its
  // audience, and the deleted one is absent. A resend taken for a new post would show up here as
  // an extra row.
  expect((await feedOf(page)).map(({ body, audience }) => [body, audience])).toEqual([
    ['Other words', 'friends'],
    ['Narrowed', 'lock'],
  ]);
});

/** From a failure to the post's end, by each way there is to throw it away. */
const ENDS: Record<string, { write: typeof think; end(page: Page): Promise<unknown> }> = {
  'waits for a connection': {
    write: think,
    async end(page) {
      // Or it goes out by itself before a slow page has got to its list.
      await page.route(POSTS, (call) => call.abort('internetdisconnected'));
      await button(page, 'Post when online').click();
      await page.getByText('Waiting to post').click();
      await button(page, 'Delete').click();
      await dialog(page).getByRole('button', { name: 'Delete' }).click();
    },
  },
  'is a saved draft': {
    write: think,
    // "Not now" puts a thought among the saved drafts and closes the composer, so it has to be
    // opened again to reach the list.
    async end(page) {
      await button(page, 'Not now').click();
      await compose(page, 'Zemba');
      await fromMenu(page, 'Saved drafts');
      await button(page, 'Delete').click();
      await dialog(page).getByRole('button', { name: 'Delete' }).click();
    },
  },
  'stands in its composer': {
    write: checkIn,
    // A check-in stays open in its composer after "Not now", so it is closing and discarding that
    // throws it away.
    async end(page) {
      await button(page, 'Not now').click();
      await button(page, 'Close composer').click();
      await button(page, 'Discard').click();
    },
  },
};

for (const [name, { write, end }] of Object.entries(ENDS)) {
  // The first half covers a post that had not reached the server when it was thrown away, the
  // second one that had. Only in the second is there anything left to decide, so only there is the
  // writer asked.
  test(`a post that ${name} and is thrown away cannot arrive; if it is out, its writer decides`, async ({
    openAs,
  }) => {
    const page = await openAs('noura');
    await write(page, 'Regretted');
    // Until the send has been caught this gives 0, so a handler that never ran cannot pass for the
    // 404 expected below.
    let late = async () => 0;
    await onNextSend(page, POSTS, async (call) => {
      // Headers and body are copied before the call is aborted. Sent again later, they make the
      // same request arrive after the post was thrown away, as a slow network could.
      const [headers, data] = [await call.request().allHeaders(), call.request().postData()!];
      late = async () => (await page.request.post('/api/mobile/posts', { headers, data })).status();
      await call.abort('internetdisconnected');
    });
    await share(page);
    await expect(dialog(page)).toContainText('Regretted');
    // Set up before the post is thrown away, because the answer to the DELETE may come at once.
    // The late copy may be sent only after the server has been told.
    const told = page.waitForResponse((answer) => answer.request().method() === 'DELETE');
    await end(page);
    await told;
    // The list is worked out from left to right, so the feed is read after the late copy has come
    // in. It gets 404 and leaves no post.
    expect([await late(), await bodies(page)]).toEqual([404, []]);

    await page.unrouteAll();
    await page.goto('/');
    // The words of each post are also the name of the button that is pressed. "Keep it" stays in
    // the feed after the first round; in the second, "Delete" goes and "Keep it" must still be
    // there, so both rounds expect the same list.
    for (const answer of ['Keep it', 'Delete']) {
      await write(page, answer);
      await loseAnswer(page, POSTS);
      await share(page);
      await expect(dialog(page)).toContainText(answer);
      await end(page);
      await expect(dialog(page)).toContainText('It is out already');
      await dialog(page).getByRole('button', { name: answer }).click();
      await expect(dialog(page)).toBeHidden();
      await expect.poll(() => bodies(page)).toEqual(['Keep it']);
      // Takes away the routes that this round and its ending have set, so the next round starts
      // with a working connection.
      await page.unrouteAll();
      await page.goto('/');
    }
  });
}

test('what is thrown away without a connection is made good later', async ({ openAs }) => {
  const page = await openAs('noura');
  await think(page, 'Regretted');
  await loseAnswer(page, POSTS);
  await share(page);
  // The button appears once the send has failed. Cutting the connection any earlier could keep the
  // post from reaching the server, and there would be no deletion to make good.
  await button(page, 'Post when online').waitFor();
  await page.route('**/api/**', (call) => call.abort('internetdisconnected'));
  await button(page, 'Post when online').click();
  await page.getByText('Waiting to post').click();
  await button(page, 'Delete').click();
  await dialog(page).getByRole('button', { name: 'Delete' }).click();
  // The post leaves the list at once, although the server could not be told of the deletion yet.
  await expect(page.getByText('Waiting to post')).toBeHidden();
  // A sign-out would forget it.
  await page.goto('/settings');
  await button(page, 'Sign out').click();
  await expect(dialog(page)).toContainText('The deletion of “Regretted”');
  await button(page, 'Cancel').click();
  await page.unrouteAll();
  await page.reload();
  // With the connection back, the app finds that the post is out and asks again, since the first
  // "Delete" was meant for a post that was still waiting.
  await expect(dialog(page)).toContainText('Regretted');
  await dialog(page).getByRole('button', { name: 'Delete' }).click();
  await expect.poll(() => bodies(page)).toEqual([]);
});

test('a kept draft whose post was deleted is posted anew, and one whose post stands says so', async ({
  openAs,
}) => {
  const page = await openAs('noura');
  await think(page, 'Once more');
  await loseAnswer(page, POSTS);
  await share(page);
  await button(page, 'Not now').click();
  const [{ id }] = await feedOf(page);
  // Deleted past the page, so the draft still belongs to a post that no longer exists.
  await page.request.delete(`/api/mobile/posts/${id}`);
  await takeUpDraft(page);
  await loseAnswer(page, POSTS);
  await share(page);
  await button(page, 'Not now').click();
  // One post, not none: sharing the draft again made a new one, though this answer was lost as
  // well.
  expect(await bodies(page)).toEqual(['Once more']);

  await takeUpDraft(page);
  // This time the post stands and the draft is unchanged, so the app reports it as shared, adds no
  // second one and drops the draft.
  await share(page);
  await expect(page.getByText('It was shared already')).toBeVisible();
  expect(await bodies(page)).toEqual(['Once more']);
  await compose(page, 'Zemba');
  await fromMenu(page, 'Saved drafts');
  await expect(page.getByText('No saved drafts.')).toBeVisible();
});

test('a corrected thought that waits for a connection does not become a second one unasked', async ({
  openAs,
}) => {
  const page = await openAs('noura');
  await think(page, 'Helo');
  await loseAnswer(page, POSTS);
  await share(page);
  await button(page, 'Not now').click();
  await takeUpDraft(page);
  // The post with "Helo" is out already. The changed words make this neither a plain repeat nor
  // clearly a new post, and that is why the app has to ask.
  await caption(page).fill('Hello');
  await onNextSend(page, POSTS, (call) => call.abort('internetdisconnected'));
  await share(page);
  await button(page, 'Post when online').click();
  await expect(page.getByText('Waiting to post')).toBeVisible();
  await page.reload();
  // The s flag lets the dot match line breaks too, as the two texts may stand in separate
  // paragraphs.
  await expect(dialog(page)).toContainText(/It is out already.*Hello/s);
  await button(page, 'Change it').click();
  // A single entry: the change went into the post that was out instead of standing beside it.
  await expect.poll(() => bodies(page)).toEqual(['Hello']);
});

test('a saved draft that one tab takes up is no longer offered by another', async ({ openAs, context }) => {
  const page = await openAs('noura');
  await think(page, 'Once');
  await loseAnswer(page, POSTS);
  await share(page);
  await button(page, 'Not now').click();
  const other = await context.newPage();
  await other.goto('/');
  await compose(other, 'Zemba');
  await fromMenu(other, 'Saved drafts');
  // The list must be open and showing the draft before the first tab takes it, or an empty list
  // would prove nothing about the two tabs.
  await expect(button(other, 'Use draft')).toBeVisible();
  await takeUpDraft(page);
  await expect(other.getByText('No saved drafts.')).toBeVisible();
});

test('a page that is closed over a thread says at its next start what is missing', async ({ openAs }) => {
  const page = await openAs('noura');
  await think(page, 'One');
  for (const words of ['Two', 'Three']) {
    await addPart(page, 'Text post');
    await caption(page).fill(words);
  }
  // Parts one and two go through, while the call for "Three" is held and handed to the test. The
  // page can then be closed at a moment when it does not know how that part ended.
  const last = new Promise<Route>((resolve) => {
    void page.route(POSTS, (call) =>
      call.request().postDataJSON().body === 'Three' ? resolve(call) : call.continue(),
    );
  });
  await share(page);
  const unsent = await last;
  await page.goto('about:blank');
  // Aborted only after the page has gone, so the app never sees the failure and the part never
  // gets to the server.
  await unsent.abort();
  await page.unrouteAll({ behavior: 'ignoreErrors' });
  await page.goto('/');
  await expect(dialog(page)).toContainText(/Three.*Open Zemba to try again/s);
  await button(page, 'OK').click();
  await button(page, 'Create a post').click();
  await button(page, 'Zemba').click();
  await expect(caption(page)).toHaveValue('Three');
  await shareAndWait(page);
  // The one entry in the feed is the whole thread: "One" with the two parts that follow it. Had
  // "Three" gone out by itself, there would be a second entry and a count of 1.
  expect(await feedOf(page)).toMatchObject([{ body: 'One', chainCount: 2 }]);
});

test('a waiting post that the server refuses goes back into the composer with all that was written', async ({
  openAs,
}) => {
  const page = await openAs('noura');
  await checkIn(page, 'Refused');
  await onNextSend(page, POSTS, (call) => call.abort('internetdisconnected'));
  await share(page);
  await expect(dialog(page)).toContainText('when you');
  await page.unrouteAll();
  // Set before the button is pressed, because with a working connection the queue sends at once.
  await onNextSend(page, POSTS, (call) => call.fulfill({ status: 422, json: { error: 'Not like this.' } }));
  await button(page, 'Post when online').click();
  await page.getByText('Waiting to post').click();
  await expect(page.getByText('Not like this.')).toBeVisible();
  await button(page, 'Edit').click();
  await expect(caption(page)).toHaveValue('Refused');
  await expect(button(page, 'Photo options, 1 photos')).toBeVisible();
  await caption(page).fill('Accepted');
  await shareAndWait(page);
  await expect(page.getByText('Waiting to post')).toBeHidden();
  // The match also fixes the length of the list, so the refused version cannot stand beside the
  // accepted one. Place and photo have to come through the queue and back into the composer.
  expect(await feedOf(page)).toMatchObject([
    { body: 'Accepted', location: 'Home', imageUrl: expect.any(String) },
  ]);
});

test('on a full disk and without a connection a thought stays where it was written', async ({ openAs }) => {
  const page = await openAs('noura');
  await think(page, 'Nowhere else');
  await page.evaluate(() => {
    // Every write to IndexedDB in this page now fails as on a full disk. This lasts until the page
    // is loaded again, which the test never does, so the final share has to work without storage
    // too.
    IDBObjectStore.prototype.put = () => {
      throw new DOMException('Full', 'QuotaExceededError');
    };
  });
  await page.route('**/api/**', (call) => call.abort('internetdisconnected'));
  await share(page);
  await button(page, 'Post when online').click();
  await expect(dialog(page)).toContainText("Couldn't save the post");
  await button(page, 'OK').click();
  // The words are in neither the queue nor the drafts, so the open composer is the only place that
  // still has them.
  await expect(caption(page)).toHaveValue('Nowhere else');
  await page.unrouteAll();
  await shareAndWait(page);
  expect(await bodies(page)).toEqual(['Nowhere else']);
});

test('a photo kept for a thread that is deleted can be shared by itself', async ({ openAs }) => {
  const page = await openAs('noura');
  await think(page, 'The beginning');
  await shareAndWait(page);
  const [{ id }] = await feedOf(page);
  await page.goto(`/composer?kind=photo&continues=${id}`);
  await pickFiles(page, demoPhoto('sea'));
  await caption(page).fill('By itself');
  await button(page, 'Close composer').click();
  await button(page, 'Save draft').click();
  await expect(button(page, 'Create a post')).toBeVisible();
  // The saved draft still names this post as the one it continues, and from here on there is
  // nothing to continue.
  await page.request.delete(`/api/mobile/posts/${id}`);
  await page.goto('/');
  await expect(button(page, 'Create a post')).toBeVisible();
  // The app may need a moment to release the draft from its thread. The short timeout ends a pass
  // that opened an empty composer, and the next pass opens it again.
  await expect(async () => {
    await compose(page, 'Photo');
    await expect(caption(page)).toHaveValue('By itself', { timeout: 2000 });
  }).toPass();
  await shareAndWait(page);
  expect(await feedOf(page)).toMatchObject([{ body: 'By itself', kind: 'photo' }]);
});

test('a draft lives seven days from its last change, and its photos go up anew', async ({
  openAs,
  server,
}) => {
  const page = await openAs('noura');
  const start = Date.now();
  await compose(page, 'Photo');
  await pickFiles(page, demoPhoto('sea'));
  await caption(page).fill('Day one');
  await onNextSend(page, POSTS, (call) => call.abort('internetdisconnected'));
  await share(page);
  await button(page, 'OK').click();
  // Both days count from the start. Day 6 is within seven days of the first writing; day 12 is
  // past them, but only six days after the change on day 6. A draft that aged from its creation
  // would be gone by then.
  for (const days of [6, 12]) {
    // Server and page are moved together, so that both agree on how old the draft and its photo
    // are.
    await setClocks(server, page, start + days * DAY);
    await compose(page, 'Photo');
    await expect(caption(page)).toHaveValue(days === 6 ? 'Day one' : 'Day 6');
    await caption(page).fill(`Day ${days}`);
    if (days === 6) {
      await button(page, 'Close composer').click();
      await button(page, 'Save draft').click();
    }
  }
  await shareAndWait(page);
  expect(await feedOf(page)).toMatchObject([{ body: 'Day 12', imageUrl: expect.any(String) }]);
});
