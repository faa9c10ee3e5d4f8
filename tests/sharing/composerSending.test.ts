/*
 * Follows posts through everything that can happen between writing and arriving: lost connections
 * and answers, reloads, refusals, drafts, and audiences that must not grow. Routes on the page
 * play the bad network by aborting, answering or holding calls, while the server behind them is
 * real. What counts at the end is mostly the feed, which shows whether a post arrived once, twice
 * or not at all. Where a route is lifted halfway, the page is first sent to a blank one, so that
 * the old page cannot send in between.
 */
import { button, expect, goTo, onNextSend, type Page, test } from '../app';
import {
  addPart,
  caption,
  compose,
  cutConnection,
  demoPhoto,
  feedOf,
  fromMenu,
  mendConnection,
  pickFiles,
  share,
  shareAndWait,
  starFriend,
} from './composer';

/**
 * Matches only the sending of posts. Uploads and the feed have other addresses, so they still work
 * while this one is blocked.
 */
const POSTS = '**/api/mobile/posts';

// Sami is the friend who gets picked, and Hind the one who does not. Hind has no display name, so
// her checkbox carries the username.
test.beforeEach(({ server }) =>
  server.people({ username: 'noura' }, { username: 'sami', displayName: 'Sami' }, { username: 'hind' }),
);

async function writePhotoPost(page: Page) {
  await compose(page, 'Photo');
  await caption(page).fill('From the road');
  await pickFiles(page, demoPhoto('dunes'), demoPhoto('camp'));
  // Both photos must be counted before a caller goes on, since several cut the connection or share
  // right after this.
  await expect(button(page, 'Photo options, 2 photos')).toBeVisible();
}

test('a chain whose second part fails goes on without doubling the first', async ({
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('Failed to load resource');
  const page = await openAs('noura');
  const sent: string[] = [];
  await page.route(POSTS, (route) => {
    sent.push(route.request().postDataJSON().body);
    // Only the second call fails. The list is longer than two when "Two" is sent again, so that
    // call goes through.
    return sent.length === 2
      ? route.fulfill({ status: 503, json: { error: 'Not just now.' } })
      : route.continue();
  });
  await compose(page, 'Zemba');
  await caption(page).fill('One');
  await addPart(page, 'Photo post');
  // `keyboard.type` writes wherever the focus is. Without this wait the words could still land in
  // the part before.
  await expect(caption(page)).toBeFocused();
  await page.keyboard.type('Two');
  await pickFiles(page, demoPhoto('cat'));
  await addPart(page, 'Text post');
  await expect(caption(page)).toBeFocused();
  await page.keyboard.type('Three');
  await share(page);

  await expect(page.getByRole('dialog').getByText('Not just now.')).toBeVisible();
  // The composer returns to the part that failed. The first is already posted, so its button is
  // disabled and it can no longer be changed.
  await expect(caption(page)).toHaveValue('Two');
  await expect(page.getByRole('dialog').getByRole('button', { name: 'One' })).toBeDisabled();
  await shareAndWait(page);
  // "One" is sent once and "Two" twice, the first time in vain. In the feed the chain is a single
  // post with two that follow it.
  expect(sent).toEqual(['One', 'Two', 'Two', 'Three']);
  expect(await feedOf(page)).toMatchObject([{ body: 'One', chainCount: 2 }]);
});

test('a photo post made offline is kept, outlives a reload and is sent once', async ({
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('Failed to load resource');
  const page = await openAs('noura');
  await writePhotoPost(page);
  await cutConnection(page);
  await share(page);
  // The `s` flag lets the pattern run across a line break between the two sentences.
  await expect(page.getByRole('alertdialog')).toContainText(/Couldn't reach Zemb.*Your photo post is saved/s);

  // The second try arrives, but its answer is lost.
  await mendConnection(page);
  // `route.fetch` carries the call to the server, and only then does the page get an error. The
  // post exists now, although its writer is told that it failed.
  await onNextSend(page, POSTS, (route) => route.fetch().then(() => route.abort()));
  await page.reload();
  await compose(page, 'Photo');
  await expect(caption(page)).toHaveValue('From the road');
  await share(page);
  await button(page, 'OK').click();

  // From here on uploads are noted. The third try must reuse the files that the second one brought
  // to the server, and the feed must still hold one post: `imageUrl` and one extra make its two
  // photos.
  const uploads: string[] = [];
  page.on('request', (request) => request.url().endsWith('/api/upload') && uploads.push(request.url()));
  await compose(page, 'Photo');
  await shareAndWait(page);
  expect(uploads).toEqual([]);
  expect(await feedOf(page)).toMatchObject([{ body: 'From the road', extraImageUrls: [expect.any(String)] }]);
  // Once the post is sent, nothing of it may be left: the composer offers its empty tile again.
  await compose(page, 'Photo');
  await expect(button(page, 'Add a photo or video')).toBeVisible();
});

test('photos on their way leave the way to the messages open', async ({ openAs }) => {
  const page = await openAs('noura');
  await page.setViewportSize({ width: 360, height: 640 });
  // The handler neither answers nor passes the call on, so the upload stays under way for the
  // whole test.
  await page.route('**/api/upload', () => {});
  await writePhotoPost(page);
  await share(page);
  await page.getByRole('tab', { name: 'Inbox' }).click();
  await expect(page.getByRole('status')).toHaveText('Preparing media…');
  const messages = page.getByRole('tab', { name: 'Messages' });
  await messages.click();
  await expect(messages).toHaveAttribute('aria-selected', 'true');
  // A page that is closed lets go of what it held: the upload would reach the next test's server.
  await page.goto('about:blank');
});

test('a thought and a check-in with a photo wait for the connection', async ({ openAs, expectedErrors }) => {
  expectedErrors.push('Failed to load resource');
  const page = await openAs('noura');
  await compose(page, 'Check in');
  await button(page, 'Home').click();
  await pickFiles(page, demoPhoto('balcony'));
  await expect(button(page, 'Photo options, 1 photos')).toBeVisible();
  await cutConnection(page);
  await share(page);
  await button(page, 'Post when online').click();
  await expect(page.getByText('Waiting to post · 1')).toBeVisible();

  // Only calls to "/api/" are cut, so the page itself still loads. The post that waits must be
  // found again after this, which the count of 2 below shows.
  await page.reload();
  await compose(page, 'Zemba');
  await caption(page).fill('No signal up here');
  await share(page);
  await button(page, 'Post when online').click();
  await expect(page.getByText('Waiting to post · 2')).toBeVisible();

  // Else the old page might begin to send, and be cut off by the reload.
  await page.goto('about:blank');
  await mendConnection(page);
  await page.goto('/');
  // A first call that a busy machine leaves unanswered for 8 s is followed by the next one 15 s later.
  await expect(page.getByRole('article')).toHaveCount(2, { timeout: 90_000 });
  // The thought was written last and stands first, as the feed begins with the newest. The
  // check-in must have kept its photo through the wait.
  expect(await feedOf(page)).toMatchObject([
    { body: 'No signal up here' },
    { location: 'Home', imageUrl: expect.any(String) },
  ]);
});

test('a post that was accepted for later outlives a reload in that very moment', async ({
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('Failed to load resource');
  const page = await openAs('noura');
  await page.route(POSTS, (route) => route.abort('internetdisconnected'));
  // The first round starts with nothing waiting, the second with one post already kept, which must
  // not be lost when another joins it.
  for (const count of [1, 2]) {
    await compose(page, 'Check in');
    await button(page, 'Home').click();
    await pickFiles(page, demoPhoto('balcony'));
    await expect(button(page, 'Photo options, 1 photos')).toBeVisible();
    await share(page);
    // The banner counts the post once it is accepted; the page reloads itself before it draws again.
    await page.evaluate((count) => {
      // An observer's callback runs right after the script that changed the page, before the next
      // drawing. It stops watching before it reloads, so one change causes one reload.
      new MutationObserver((_, watch) => {
        if (!document.body.textContent?.includes(`Waiting to post · ${count}`)) return;
        watch.disconnect();
        location.reload();
      }).observe(document.body, { childList: true, subtree: true, characterData: true });
    }, count);
    // The wait for the load starts together with the click, because the reload may begin before
    // the click has returned.
    await Promise.all([page.waitForEvent('load'), button(page, 'Post when online').click()]);
    await page.goto('/');
    await expect(page.getByText(`Waiting to post · ${count}`)).toBeVisible();
  }
  await page.goto('about:blank');
  await page.unroute(POSTS);
  await page.goto('/');
  // Sending goes on in the background, so the feed is asked until both are there. Only posts with
  // a picture count: a check-in that lost its photo would leave the number short.
  await expect.poll(async () => (await feedOf(page)).filter((post) => post.imageUrl)).toHaveLength(2);
});

test('the photo of a check-in can be taken off again', async ({ openAs }) => {
  const page = await openAs('noura', '/checkin');
  await pickFiles(page, demoPhoto('balcony'));
  await button(page, 'Photo options, 1 photos').click();
  await button(page, 'Remove').click();
  await expect(button(page, 'Add a photo')).toBeVisible();
});

test('a photo draft comes back after a reload, until it is discarded', async ({ openAs }) => {
  const page = await openAs('noura');
  await writePhotoPost(page);
  await page.keyboard.press('Escape');
  await button(page, 'Save draft').click();
  await expect(page).toHaveURL('/');

  await page.reload();
  await compose(page, 'Photo');
  await expect(caption(page)).toHaveValue('From the road');
  const thumbnail = button(page, 'Photo options, 2 photos').locator('img');
  // An image that failed to load, or has not loaded yet, has a natural width of 0. More than that
  // shows that the photo itself came back, not just the number of photos.
  await expect
    .poll(() => thumbnail.evaluate((image: HTMLImageElement) => image.naturalWidth))
    .toBeGreaterThan(0);

  // Going back in the browser asks the same question as Escape did above. This time the answer
  // throws the draft away, so the next composer must be empty.
  await page.goBack();
  await button(page, 'Discard').click();
  await compose(page, 'Photo');
  await expect(button(page, 'Add a photo or video')).toBeVisible();
});

test('a thought is saved as a draft and taken up again', async ({ openAs }) => {
  const page = await openAs('noura');
  await compose(page, 'Zemba');
  await caption(page).fill('Half an idea');
  await button(page, 'Add connected thought').click();
  await page.getByLabel('Connected thought 2').fill('and a quarter');
  await button(page, 'Close composer').click();
  await button(page, 'Save draft').click();
  await compose(page, 'Zemba');
  await caption(page).fill('Another one');
  await fromMenu(page, 'Saved drafts');
  // There is just one draft at this point, so the button is found without saying which one is
  // meant.
  await button(page, 'Use draft').click();
  await expect(caption(page)).toHaveValue('Half an idea');
  await expect(page.getByLabel('Connected thought 2')).toHaveValue('and a quarter');
  // What stood there has made room, and is a draft now.
  await fromMenu(page, 'Saved drafts');
  await expect(page.getByText('Another one')).toBeVisible();
});

test('a draft that begins a thread shows its other parts to nobody new', async ({ openAs }) => {
  const page = await openAs('noura');
  // Starts a post with the given words and audience and leaves the composer open, so the caller
  // decides whether it becomes a draft or a thread.
  const write = async (words: string, circle: string) => {
    await compose(page, 'Zemba');
    await caption(page).fill(words);
    await button(page, /^Audience/).click();
    await button(page, circle).click();
  };
  await write('For all', 'Everyone');
  await button(page, 'Close composer').click();
  await button(page, 'Save draft').click();
  await write('First', 'Inner circle');
  await addPart(page, 'Text post');
  await caption(page).fill('For a few');
  // The draft replaces the part that is open, so the test first goes back to the one that begins
  // the thread.
  await page.getByRole('dialog').getByRole('button', { name: 'First' }).click();
  await fromMenu(page, 'Saved drafts');
  await button(page, 'Use draft').click();
  await expect(caption(page)).toHaveValue('For all');
  // The words come from the draft, but its "Everyone" does not. Taking that over would open the
  // thread to people outside the inner circle for whom the second part was not written.
  await expect(button(page, 'Audience: Inner circle')).toBeVisible();
});

test('a post for a friend who has left comes back to its writer, who can keep it private then', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('422');
  const page = await openAs('noura');
  await writePhotoPost(page);
  await button(page, 'Audience: Friends').click();
  await button(page, 'Only me or selected friends').click();
  await page.getByRole('checkbox', { name: 'Sami' }).click();
  await button(page, 'Done · 1').click();
  // Sami leaves after having been picked, so the page still holds a choice that the server no
  // longer accepts.
  await server.callAs('sami', 'profiles/noura', { action: 'unfriend' });
  await share(page);
  const refusal = page.getByRole('alertdialog');
  await expect(refusal).toContainText('Nobody you picked is your friend any more.');
  await button(refusal, 'OK').click();
  await expect(refusal).toBeHidden();
  await compose(page, 'Photo');
  await button(page, 'Audience: Selected friends').click();
  await button(page, 'Selected friends').click();
  // Once Hind's name is there, the list has loaded. "Done · 0" then shows that Sami is no longer
  // counted among those picked.
  await expect(page.getByRole('checkbox', { name: 'hind' })).toBeVisible();
  await button(page, 'Done · 0').click();
  await shareAndWait(page);
  // With nobody picked the audience is "lock", which leaves the post to its writer.
  expect(await feedOf(page)).toMatchObject([{ body: 'From the road', audience: 'lock' }]);
});

test('a locked post reaches only its people, and so does what continues it', async ({ openAs }) => {
  const page = await openAs('noura');
  await compose(page, 'Zemba');
  await caption(page).fill('Between us');
  await button(page, 'Audience: Friends').click();
  await button(page, 'Only me or selected friends').click();
  await page.getByRole('checkbox', { name: 'Sami' }).click();
  await button(page, 'Done · 1').click();
  await shareAndWait(page);

  const [{ id }] = await feedOf(page);
  // Firefox takes its time to go back.
  await page.addInitScript(() => {
    const { go } = History.prototype;
    // Delays each call of `history.go` by 300 ms and sets a flag after 900 ms. The flag thus comes
    // well after the step back, when a composer that returned by mistake would be in sight.
    History.prototype.go = function (steps) {
      setTimeout(() => go.call(this, steps), 300);
      setTimeout(() => Object.assign(window, { isBack: true }), 900);
    };
  });
  await page.goto(`/composer?continues=${id}`);
  await caption(page).fill('And this too');
  // What continues a post has no audience of its own to choose: it takes that of the post it
  // follows.
  await expect(button(page, /^Audience/)).toBeHidden();
  await shareAndWait(page);
  // Waits for the late step back to be over. Only then does a hidden caption mean that the
  // composer is gone for good.
  await expect.poll(() => page.evaluate('window.isBack')).toBe(true);
  await expect(caption(page)).toBeHidden({ timeout: 1000 });

  // Sami gets the post with its continuation counted, while Hind's feed stays empty, so neither of
  // the two has reached her.
  expect(await feedOf(await openAs('sami'))).toMatchObject([{ body: 'Between us', chainCount: 1 }]);
  expect(await feedOf(await openAs('hind'))).toEqual([]);
});

test('a choice that a voice note does not offer reaches nobody new, as its button says', async ({
  openAs,
  server,
}) => {
  // The people made before each test have no gender given, so this test adds a woman, to whom
  // "Girls only" is offered.
  await server.people({ username: 'maha', gender: 'female' });
  const page = await openAs('maha');
  await compose(page, 'Zemba');
  await caption(page).fill('Hear this');
  await button(page, 'Audience: Friends').click();
  await button(page, 'Girls only · Public').click();
  await fromMenu(page, 'Voice note');
  // A voice note has no "Girls only · Public". The choice must become the narrower one for
  // friends, and the button has to say so before anything is shared.
  await expect(button(page, 'Audience: Girls only · Friends')).toBeVisible();
  await button(page, 'Record').click();
  await expect(page.getByText(/Recording · [1-9]/)).toBeVisible();
  await button(page, 'Stop recording').click();
  await button(page, 'Use recording').click();
  await shareAndWait(page);
  expect(await feedOf(page)).toMatchObject([{ kind: 'voice_note', audience: 'girls_only' }]);
});

test('a shared song is posted once, although its first answer is lost', async ({
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('Failed to load resource');
  const page = await openAs('noura', '/share?text=Loud&url=https://open.spotify.com/track/papermoons04');
  await expect(page.getByText('Spotify')).toBeVisible();
  // The inner circle takes posts only when a friend is starred, so this comes before that audience
  // is chosen.
  await starFriend(page);
  await onNextSend(page, POSTS, (route) => route.fetch().then(() => route.abort()));
  await button(page, 'Inner circle').click();
  await button(page, 'Post now').click();
  await expect(page.getByText("Couldn't reach Zemb").first()).toBeVisible();
  // The server already has the post from the first try. This second one must end like a success
  // and leave a single post in the feed.
  await button(page, 'Post now').click();
  await expect(page).toHaveURL('/');
  expect(await feedOf(page)).toMatchObject([
    { body: 'Loud', targetTitle: 'Paper Moons', audience: 'inner_circle' },
  ]);
});

test('a shared song that was left on its way and then failed waits for its writer', async ({
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('Failed to load resource');
  const page = await openAs('noura');
  // The page starts on the timeline and goes to the share card from there, so that there is
  // something to go back to while the song is being sent.
  await goTo(page, '/share?text=Loud&url=https://open.spotify.com/track/papermoons04');
  await onNextSend(page, POSTS, async (route) => {
    // The call is held while the writer leaves the card, and fails only once the timeline is
    // there. The failure thus reaches a page that no longer shows what was being sent.
    await page.goBack();
    await expect(button(page, 'Create a post')).toBeVisible();
    await route.abort();
  });
  await button(page, 'Post now').click();
  await expect(page.getByText("Couldn't reach Zemb")).toBeVisible();
  await compose(page, 'Listening');
  await expect(caption(page)).toHaveValue('Loud');
  expect(await feedOf(page)).toEqual([]);
});

test('a song whose page is reloaded while it is shared is posted once, and its card does not come back', async ({
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('Failed to load resource');
  const page = await openAs('noura', '/share?text=Loud&url=https://open.spotify.com/track/papermoons04');
  // Resolves as soon as the page tries to send. The call itself is never answered or passed on, so
  // the server does not hear of this first try.
  const sending = new Promise<void>((resolve) => {
    void page.route(POSTS, () => resolve());
  });
  await button(page, 'Post now').click();
  await sending;
  // Taken while the song is under way, because opening this same address again is what a reload
  // would do. The one post in the feed then comes from the reopened page.
  const address = page.url();
  await page.goto('about:blank');
  await page.unrouteAll({ behavior: 'ignoreErrors' });
  await page.goto(address);
  await expect(page.getByRole('article')).toContainText('Paper Moons');
  await expect(page).toHaveURL('/');
  expect(await feedOf(page)).toHaveLength(1);
});

test('what depends on the terms of posting waits for them', async ({ openAs, page }) => {
  let answer = () => {};
  // Makes a new gate: the promise holds calls back until `answer`, which now belongs to it, is
  // called. An opened gate stays open, so the second half of the test needs another.
  const toAnswer = () =>
    new Promise<void>((resolve) => {
      answer = resolve;
    });
  let answered = toAnswer();
  // Set up before `openAs` loads the app, so that even the first request for the terms is held.
  // The handler reads `answered` when a call comes in and so meets the current gate.
  await page.route('**/api/mobile/compose', async (call) => {
    await answered;
    await call.continue();
  });
  await openAs('noura', '/share?url=https://open.spotify.com/track/papermoons04');
  await expect(button(page, 'Friends')).toBeVisible();
  await expect(button(page, 'Inner circle')).toBeHidden();
  answer();
  await expect(button(page, 'Inner circle')).toBeVisible();

  answered = toAnswer();
  await page.goto('/composer?kind=photo');
  // Until the terms are known the tile is disabled and speaks of photos. Its name with "or video"
  // comes only with the answer.
  await expect(button(page, 'Add a photo')).toBeDisabled();
  answer();
  await expect(button(page, 'Add a photo or video')).toBeEnabled();
});

test('a shared film, a shared page and the widget open the composer', async ({ openAs }) => {
  const page = await openAs('noura', '/share?url=https://www.themoviedb.org/movie/102-nine-lemons');
  await expect(caption(page)).toHaveAttribute('placeholder', "How's the movie?");
  await shareAndWait(page);
  await expect(page.getByRole('article')).toContainText('Nine Lemons');

  await page.goto('/share?text=Look&url=https://maps.example/dunes');
  // An address that is no known song or film is not turned into a card: it goes into the caption,
  // on a line below the shared words.
  await expect(caption(page)).toHaveValue('Look\nhttps://maps.example/dunes');
  await page.goto('/checkin');
  await expect(page.getByRole('heading', { name: 'Check in' })).toBeVisible();
  // With neither text nor address there is nothing to share, and the app goes to the timeline.
  await page.goto('/share');
  await expect(page).toHaveURL('/');
});
