/*
 * Drives the queue of unsent posts through the app's own pages. Instead of writing posts in the
 * composer, queue puts them straight into browser storage; three tests then load the page again
 * and follow the "Waiting to post" line, while the last one looks at what a sign-out leaves in
 * that storage. Routes that abort or answer 503 take the place of a lost connection or a failing
 * server. They have to be set before the page loads again, or the posts could go out too early.
 */
import { expect, keptFiles, type Page, signIn, signOut, test } from '../app';

const PIXEL =
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==';

interface Waiting {
  id: string;
  body: string;
  /** "lost" is a photo whose file has gone. */
  photo?: 'kept' | 'lost';
}

/** Lays posts into the account's queue, as the composer does when it cannot reach the server. */
async function queue(page: Page, userId: string, posts: Waiting[]) {
  // The inner function runs in the browser and sees nothing of this module, so the picture is
  // handed over as an argument next to the posts.
  await page.evaluate(
    async ({ userId, posts, pixel }) => {
      const folder = `zemb-file:/documents/zemb-offline/${userId}/queue/`;
      // All contents are made before the transaction opens. IndexedDB commits a transaction that
      // has no request pending, so waiting for the fetch in the middle of one would end it.
      const files: [string, Blob][] = [];
      for (const [index, { id, body, photo }] of posts.entries()) {
        const picture = `${folder}${id}/photo-0.jpg`;
        // The times count up from 1 in the order given, so three posts get 1, 2 and 3, and the
        // first of them is the oldest.
        const record = {
          id,
          createdAt: index + 1,
          path: '/api/mobile/posts',
          body: { idempotencyKey: id, kind: photo ? 'photo' : 'post', audience: 'friends', body },
          preview: body,
          photos: photo && [{ uri: picture, mimeType: 'image/png' }],
        };
        files.push([`${folder}${id}.json`, new Blob([JSON.stringify(record)])]);
        // A lost photo is still named in its record; only the file behind that name is never
        // stored.
        if (photo === 'kept')
          files.push([picture, await (await fetch(`data:image/png;base64,${pixel}`)).blob()]);
      }
      // The upgrade handler runs only if there is no database of this version yet, so this works
      // both before and after the app has opened its own.
      const opening = indexedDB.open('zemb-files', 1);
      await new Promise((resolve, reject) => {
        opening.onupgradeneeded = () => opening.result.createObjectStore('files');
        opening.onerror = reject;
        opening.onsuccess = resolve;
      });
      const transaction = opening.result.transaction('files', 'readwrite');
      for (const [uri, content] of files) {
        // A file is kept in two places: its content in IndexedDB and its name in localStorage. The
        // sign-out test takes away just the second.
        localStorage.setItem(`zemb-file-index:${uri}`, '1');
        transaction.objectStore('files').put(content, uri);
      }
      // The commit is awaited, not just the puts, so a reload right after this finds every file.
      await new Promise((resolve) => {
        transaction.oncomplete = resolve;
      });
    },
    { userId, posts, pixel: PIXEL },
  );
}

test('posts made without a connection wait over a reload, and one lost photo holds up no other', async ({
  page,
  server,
  expectedErrors,
}) => {
  expectedErrors.push('net::ERR', 'Failed to load resource');
  const { noura } = await server.people({ username: 'noura' });
  await signIn(page, 'noura');
  // Cut off before anything is queued, so that the open page cannot send a post ahead of the
  // reload.
  await page.route('**/api/**', (route) => route.abort('internetdisconnected'));
  await queue(page, noura, [
    { id: 'first', body: 'A photo that is gone', photo: 'lost' },
    { id: 'second', body: 'A photo from the road', photo: 'kept' },
    { id: 'third', body: 'Only words' },
  ]);
  await page.reload();
  await expect(page.getByText('Waiting to post · 3')).toBeVisible();

  const sent: string[] = [];
  // An aborted request fires "requestfailed" instead, so the list holds only posts that got an
  // answer.
  page.on('requestfinished', (request) => {
    if (request.method() === 'POST' && request.url().endsWith('/api/mobile/posts')) {
      sent.push(request.postDataJSON().idempotencyKey);
    }
  });
  // Else the old page might begin to send, and be cut off by the reload.
  await page.goto('about:blank');
  await page.unroute('**/api/**');
  await page.goto('/');
  await expect(page.getByText('Waiting to post · 1')).toBeVisible();
  // Oldest first, and "first" is missing: without its file it stays behind as the one still
  // waiting.
  await expect.poll(() => sent).toEqual(['second', 'third']);

  const feed = await page.request.get('/api/mobile/feed');
  const { posts } = await feed.json();
  // The feed runs from new to old, the reverse of the order of sending, which makes posts[1] the
  // one with the photo.
  expect(posts.map((post: { body: string }) => post.body)).toEqual(['Only words', 'A photo from the road']);
  expect(posts[1].imageUrl).toContain('/uploads/');
});

test('a waiting post is deleted once its writer has agreed', async ({
  page,
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('net::ERR', 'Failed to load resource');
  const { noura } = await server.people({ username: 'noura' });
  await openAs('noura');
  // Only an account that the server has confirmed is shown without a connection.
  await page.getByRole('button', { name: 'Create a post' }).waitFor();
  await page.route('**/api/**', (route) => route.abort('internetdisconnected'));
  await queue(page, noura, [
    { id: 'one', body: 'One' },
    { id: 'other', body: 'Other' },
  ]);
  await page.reload();
  await page.getByText('Waiting to post · 2').click();
  const asked = page.getByRole('alertdialog');
  // "Cancel" must leave both posts and "Delete" takes one, so 2 becomes 1. The topmost entry is
  // "One", which is why "Other" is what remains.
  for (const answer of ['Cancel', 'Delete']) {
    await page.getByRole('button', { name: 'Delete', exact: true }).first().click();
    await asked.getByRole('button', { name: answer }).click();
    await expect(asked).toBeHidden();
  }
  await expect(page.getByText('Waiting to post · 1')).toBeVisible();
  await expect(page.getByText('Other', { exact: true })).toBeVisible();
});

test('a post that met a failing server goes out by itself, and another tab counts along', async ({
  page,
  context,
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('Failed to load resource');
  const { noura } = await server.people({ username: 'noura' });
  // Installed before the app loads, so that the timer for the next try is one the test can move.
  await page.clock.install();
  await openAs('noura');
  await context.route('**/api/mobile/posts', (route) => route.fulfill({ status: 503, json: {} }));
  await queue(page, noura, [{ id: 'patient', body: 'Worth the wait' }]);
  const other = await context.newPage();
  // A route of the page goes before one of the context. This tab therefore keeps failing after the
  // context's route is lifted, and only the first tab can deliver the post.
  await other.route('**/api/mobile/posts', (route) => route.fulfill({ status: 503, json: {} }));
  await other.goto('/');
  await expect(other.getByText('Waiting to post · 1')).toBeVisible();

  await page.goto('about:blank');
  const refused = page.waitForResponse('**/api/mobile/posts');
  await page.goto('/');
  await refused;
  // Lifted only after a refusal, so the post needs a second try that nobody asks for.
  await context.unroute('**/api/mobile/posts');
  await expect(page.getByText('Waiting to post')).toBeVisible();
  // A leap of the clock would end every call that is still under way as unanswered.
  await page.waitForLoadState('networkidle');
  // Each pass listens first, then leaps 15 seconds. If the answer heard is the other tab's 503,
  // the pass fails and the next one leaps again.
  await expect(async () => {
    const answer = context.waitForEvent('response', {
      predicate: (sent) => sent.url().endsWith('/api/mobile/posts'),
      // A busy page may set its timer only after the leap.
      timeout: 5000,
    });
    await page.clock.fastForward(15_000);
    // The other tab, whose server still fails, may have been faster.
    expect((await answer).ok()).toBe(true);
  }).toPass();
  await expect(page.getByText('Waiting to post')).toBeHidden();
  await expect(page.getByRole('article').getByText('Worth the wait')).toBeVisible();
  // This tab was never loaded again, so it must have heard of the delivery from the first one.
  await expect(other.getByText('Waiting to post')).toBeHidden();
});

test('a sign-out leaves nothing of the account, and another tab follows it and the next sign-in', async ({
  page,
  context,
  server,
  openAs,
  expectedErrors,
}) => {
  // The other tab may ask for something before it hears of the sign-out.
  expectedErrors.push('401');
  const { noura } = await server.people(
    { username: 'noura' },
    { username: 'sami', displayName: 'Sami Haddad' },
  );
  await openAs('noura', '/settings');
  await queue(page, noura, [{ id: 'stray', body: 'Private words', photo: 'kept' }]);
  // As after a page that was closed while it removed them: the contents are there, the index lacks them.
  await page.evaluate(() => {
    // Both names contain the post's id, stray.json as well as stray/photo-0.jpg, so both leave the
    // index. Object.keys returns a finished list, which makes it fine to remove entries inside the
    // loop.
    for (const key of Object.keys(localStorage)) if (key.includes('stray')) localStorage.removeItem(key);
  });
  const other = await context.newPage();
  await other.goto('/');
  await expect(other.getByRole('button', { name: 'Create a post' })).toBeVisible();

  await signOut(page);
  await expect(other.getByRole('button', { name: 'Log in' })).toBeVisible();
  // The names carry the account's id, so files that belong to no account do not count. It is
  // polled because the removal may still be going on when the other tab already shows its login.
  await expect.poll(async () => (await keptFiles(page)).filter((uri) => uri.includes(noura))).toEqual([]);

  await signIn(page, 'sami');
  await expect(other.getByText('Sami Haddad')).toBeVisible();
});
