/*
 * Browser tests that break the way of a post, a draft or a Poof by cutting the connection,
 * reloading, closing the page or signing out, and then check that the work is still there or has
 * been posted exactly once. They mostly go the same way: build something in the composer or
 * camera, lay a route or go offline, share, restore the connection, and compare what the server
 * holds. CUTS and CASES are tables from which the first tests are generated, and some later tests
 * borrow from them. A route stays on the page until it is taken off, so each test has to remove
 * its cut before it expects a post to get through.
 */
import type { Request } from '@playwright/test';
import sharp from 'sharp';
import { BOOFS, type TrayAnswer } from '@/poofs/boof';
import {
  button,
  callsOf,
  expect,
  glimpse,
  keptFiles,
  loseAnswer,
  type Page,
  publish,
  rest,
  signOut,
  slowDisk,
  test,
  turnTo,
} from '../app';
import { holdCreate, openCamera, takePhoto } from '../poofs/poofs';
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
  starFriend,
  twoColours,
} from './composer';

/**
 * The glob has to match the whole address, so requests with a further path segment or a query
 * after posts are not caught by it.
 */
const POSTS = '**/api/mobile/posts';

test.beforeEach(async ({ server, expectedErrors }) => {
  // The browser logs these texts itself when a request is aborted or finds no network, which many
  // tests here bring about on purpose.
  expectedErrors.push('Failed to load resource', 'net::ERR');
  await server.people({ username: 'noura' }, { username: 'sami' });
});

/** When the connection breaks: before anything is sent, between the photos and the post, or before its answer. */
const CUTS = {
  // Cuts every call to the API, so files cannot be uploaded either.
  before: (page: Page) => page.route('**/api/**', (call) => call.abort('internetdisconnected')),
  // Only the request that creates the post fails. Uploads go to other addresses and have arrived
  // by then.
  during: (page: Page) => page.route(POSTS, (call) => call.abort('internetdisconnected')),
  // The request really goes to the server, and only then is the call aborted. The post exists
  // there, while the page sees a failure just as if nothing had arrived.
  after: (page: Page) => page.route(POSTS, (call) => call.fetch().then(() => call.abort())),
};

interface Case {
  name: string;
  /** Begins a post whose caption is still to be written. */
  open(page: Page): Promise<unknown>;
  /** From the failure back to the same post, open again. */
  find(page: Page): Promise<unknown>;
  /** The composer stays open over the failure: what is changed there takes the place of what had arrived. */
  staysOpen?: boolean;
}

const decline = (page: Page) => button(page, 'Not now').click();
/**
 * The first button carries the current audience in its name, so this works only while the post is
 * still set to Friends.
 */
const toInnerCircle = async (page: Page) => {
  await button(page, 'Audience: Friends').click();
  await button(page, 'Inner circle').click();
};

const CASES: Case[] = [
  {
    name: 'a thought',
    open: (page) => compose(page, 'Zemba'),
    // Once declined, the post does not come back with the composer. It has to be fetched from the
    // saved drafts.
    async find(page) {
      await decline(page);
      await compose(page, 'Zemba');
      await fromMenu(page, 'Saved drafts');
      await button(page, 'Use draft').click();
    },
  },
  {
    name: 'a photo',
    async open(page) {
      await compose(page, 'Photo');
      await pickFiles(page, demoPhoto('cat'));
    },
    // Unlike the thought, the photo post is there again as soon as its composer opens, with no
    // draft to choose.
    async find(page) {
      await button(page, 'OK').click();
      await compose(page, 'Photo');
    },
  },
  {
    name: 'a check-in with a photo',
    // Waits at the end until the photo is counted in, so that the test does not go on to share the
    // check-in without it.
    async open(page) {
      await compose(page, 'Check in');
      await button(page, 'Home').click();
      await pickFiles(page, demoPhoto('balcony'));
      await expect(button(page, 'Photo options, 1 photos')).toBeVisible();
    },
    find: decline,
    staysOpen: true,
  },
  {
    name: 'the first part of a chain',
    // Goes back to the first part at the end, so the caption the test fills in replaces "First"
    // while "Second" stays as it is.
    async open(page) {
      await compose(page, 'Zemba');
      await caption(page).fill('First');
      await addPart(page, 'Text post');
      await caption(page).fill('Second');
      await page.getByRole('dialog').getByRole('button', { name: 'First' }).click();
    },
    // There is nothing to tap here: the message shows that the sending has failed, and the chain
    // is still open beneath it.
    find: (page) => expect(page.getByText(/A thread can't wait/)).toBeVisible(),
    staysOpen: true,
  },
];

// One test for each kind of post, and in it one post for each cut. All three land in the same
// feed, so a duplicate from an earlier round would still show at the end.
for (const { name, open, find, staysOpen } of CASES) {
  test(`${name} whose sending failed is shared again as it was changed`, async ({ openAs }) => {
    const page = await openAs('noura');
    await starFriend(page);
    for (const [when, cut] of Object.entries(CUTS)) {
      await open(page);
      await caption(page).fill(`Cut ${when}`);
      await cut(page);
      await share(page);
      // The cut is still in force here, so the way back to the post has to work without the calls
      // it blocks.
      await find(page);
      // A handler may still be busy with a call when its route is removed. Ignoring its errors
      // keeps them from failing the test.
      await page.unrouteAll({ behavior: 'ignoreErrors' });
      await expect(caption(page)).toHaveValue(`Cut ${when}`);
      await caption(page).fill(`Mended ${when}`);
      await toInnerCircle(page);
      // The server already holds "Cut after", and the composer was closed in between, so Share
      // asks what to do with the earlier post. Where the composer stayed open, or where nothing
      // had arrived, it shares without that question.
      if (when === 'after' && !staysOpen) {
        await share(page);
        await button(page, 'Change it').click();
        await expect(page.getByText('Change it')).toBeHidden();
        // Polls because the newest entry reads "Cut after" until the change has reached the
        // server.
        await expect.poll(async () => (await feedOf(page))[0].body).toBe(`Mended ${when}`);
      } else await shareAndWait(page);
    }
    const posts = (await feedOf(page)).map(({ body, audience }) => [body, audience]);
    // Newest first, so the order of CUTS is reversed. Exactly three entries means that no "Cut …"
    // version was left standing beside its mended one.
    expect(posts).toEqual([
      ['Mended after', 'inner_circle'],
      ['Mended during', 'inner_circle'],
      ['Mended before', 'inner_circle'],
    ]);
  });
}

for (const way of ['Post now', 'Edit in composer']) {
  test(`a shared song that had arrived follows its new circle and words: ${way}`, async ({ openAs }) => {
    const page = await openAs('noura', '/share?text=Lood&url=https://open.spotify.com/track/papermoons04');
    // The song arrives as "Lood", but the page does not learn of it. Whatever is sent next has to
    // change that post, not add a second.
    await CUTS.after(page);
    await button(page, 'Post now').click();
    await expect(page.getByText("Couldn't reach Zemb").first()).toBeVisible();
    await page.unrouteAll();
    await caption(page).fill('Loud');
    await button(page, 'Inner circle').click();
    // Either the same sheet sends again, or the post moves into the composer and is shared from
    // there. Both have to remember that an earlier version may have arrived.
    await button(page, way).click();
    if (way === 'Edit in composer') await shareAndWait(page);
    await expect(page).toHaveURL('/');
    // Matching against an array also checks its length, so a leftover "Lood" would fail here.
    expect(await feedOf(page)).toMatchObject([{ body: 'Loud', audience: 'inner_circle' }]);
  });
}

test('photo posts written in two tabs are two posts', async ({ openAs, context }) => {
  const page = await openAs('noura');
  // A second page in the same context shares storage and sign-in with the first, as two tabs of
  // one browser do.
  const other = await context.newPage();
  await other.goto('/');
  // Both drafts are written before either is shared. The photo is the same in both, so only the
  // words tell them apart, and neither may overwrite the other.
  for (const [tab, words] of [
    [page, 'One'],
    [other, 'Two'],
  ] as const) {
    await compose(tab, 'Photo');
    await pickFiles(tab, demoPhoto('sea'));
    await caption(tab).fill(words);
  }
  for (const tab of [page, other]) await shareAndWait(tab);
  expect((await feedOf(page)).map(({ body }) => body).sort()).toEqual(['One', 'Two']);
});

test('a thought outlives a reload, and stands over the timeline again', async ({ openAs }) => {
  const page = await openAs('noura');
  await compose(page, 'Zemba');
  // The composer has found the place where it keeps the thought.
  await page.waitForFunction(async () => (await navigator.locks.query()).held?.length);
  await slowDisk(page);
  await caption(page).fill('Half');
  // The first words have to be on the disk before the quick reloads start, so there is an older
  // version which the later ones must replace.
  await expect.poll(() => isKept(page, 'thought-draft')).toBe(true);
  // Each is written over the one before in the moment in which the page closes, however busy the disk still is.
  for (const words of ['Half a thou', 'Half a thought']) {
    // No wait between typing and reloading: the words have to be saved while the page is going
    // away.
    await caption(page).fill(words);
    await page.reload();
    // Nobody opens the composer here. It has to come back by itself with the last words in it.
    await expect(caption(page)).toHaveValue(words);
  }
  // The timeline's button lies under the open composer, hidden from the accessibility tree, so it
  // is looked up with hidden elements and only has to be attached.
  await expect(page.getByRole('button', { name: 'Create a post', includeHidden: true })).toBeAttached();
  await caption(page).fill('A whole thought');
  await shareAndWait(page);
  await expect(page.getByRole('article')).toContainText('A whole thought');
  // Sharing has to clear the kept draft as well, or the next thought would begin with the old
  // words.
  await compose(page, 'Zemba');
  await expect(caption(page)).toHaveValue('');
});

test('a thought that came through under a reload is not offered again', async ({ openAs }) => {
  const page = await openAs('noura');
  await compose(page, 'Zemba');
  await caption(page).fill('Came through');
  // The handler sends the call on but never answers the page. The server has the post while the
  // page is still waiting, and the promise settles once the server has replied.
  const arrived = new Promise((resolve) => {
    void page.route(POSTS, (call) => call.fetch().then(resolve));
  });
  await share(page);
  await arrived;
  // The next start must not meet what holds this one back.
  await page.goto('about:blank');
  await page.unrouteAll({ behavior: 'ignoreErrors' });
  // Listens before the page loads, since the new start sends the kept post again early on. The
  // server has to recognise it as the one it already has.
  const again = page.waitForResponse(POSTS);
  await page.goto('/');
  // The locator has to match a single article, so a second copy in the timeline would fail here
  // too.
  await expect(page.getByRole('article')).toContainText('Came through');
  // Only when the repeat has been answered can the app know that the thought is through and need
  // not be offered.
  await again;
  await compose(page, 'Zemba');
  await expect(caption(page)).toHaveValue('');
  await caption(page).fill('Something else');
  await shareAndWait(page);
  expect(await feedOf(page)).toMatchObject([{ body: 'Something else' }, { body: 'Came through' }]);
});

for (const { name, open } of CASES.slice(0, 2)) {
  test(`${name} goes out at the next start if the app was closed over its sending`, async ({ openAs }) => {
    const page = await openAs('noura');
    await open(page);
    await caption(page).fill('Shared in a hurry');
    // It never leaves.
    const sending = new Promise<void>((resolve) => {
      // The call is neither continued nor aborted, so it hangs, and the page hears neither success
      // nor failure before it is closed.
      void page.route(POSTS, () => resolve());
    });
    await share(page);
    await sending;
    // The next start must not meet what holds this one back.
    const address = page.url();
    // Leaves the page before the route is removed, so that nothing the old page still sends can
    // slip past and the post has to come from the next start.
    await page.goto('about:blank');
    await page.unrouteAll({ behavior: 'ignoreErrors' });
    await page.goto(address);
    await expect(page.getByRole('article')).toContainText('Shared in a hurry');
    await open(page);
    await expect(caption(page)).toHaveValue('');
    // A single entry: the start sent the post once, and opening the composer again did not bring
    // it back.
    expect(await feedOf(page)).toHaveLength(1);
  });
}

test('a post that failed behind another app goes out at the next start if its writer never heard of it', async ({
  openAs,
}) => {
  const page = await openAs('noura');
  await compose(page, 'Zemba');
  await caption(page).fill('Shared on the stairs');
  // The page is hidden before the call fails, so the failure falls into a time when its writer
  // cannot see any message.
  await page.route(POSTS, (call) => turnTo(page, 'hidden').then(() => call.abort('internetdisconnected')));
  // Set up before sharing, because the failure could otherwise pass before anyone listens for it.
  const failed = page.waitForEvent('requestfailed');
  await share(page);
  await failed;
  // Time to give up, which nothing shows meanwhile.
  await page.waitForTimeout(5000);
  await page.goto('about:blank');
  await page.unrouteAll({ behavior: 'ignoreErrors' });
  await page.goto('/');
  await expect(page.getByRole('article')).toContainText('Shared on the stairs');
});

test('the first composer opens without a connection, and its post goes out once there is one', async ({
  openAs,
  context,
}) => {
  // Starts on an empty page so that the listeners below are in place before the app makes its
  // first request.
  const page = await openAs('noura', 'about:blank');
  const terms = page.waitForResponse('**/api/mobile/compose');
  const scripts: Request[] = [];
  page.on('request', (request) => request.resourceType() === 'script' && scripts.push(request));
  // Finds the composer's script by a label it contains, as the file name says nothing reliable
  // about its content.
  const ofComposer = page.waitForResponse(
    async (answer) => answer.url().endsWith('.js') && (await answer.text()).includes('Share moment'),
  );
  await page.goto('/');
  // A response is reported when its headers arrive. Waiting for it to finish makes sure the body
  // is there too.
  await (await terms).finished();
  await rest(page);
  await button(page, 'Create a post').click();
  await ofComposer;
  // Going offline in the middle of a download would break the script, so each one seen so far is
  // waited for. A request that failed has no response and is skipped.
  for (const script of scripts) await (await script.response())?.finished();
  await context.setOffline(true);
  // The composer opens for the first time only now, so it can use nothing but what was loaded
  // beforehand.
  await button(page, 'Zemba').click();
  await caption(page).fill('From the tunnel');
  await share(page);
  await button(page, 'Post when online').click();
  await expect(page.getByText('Waiting to post')).toBeVisible();
  await context.setOffline(false);
  await expect(page.getByRole('article')).toContainText('From the tunnel', { timeout: 30_000 });
});

test('a post that is shared on under a reload is shared once', async ({ openAs }) => {
  const page = await openAs('noura');
  await publish(page, { body: 'Mine' });
  await page.reload();
  // Keys of the shares already caught. A repeat carries the same key, which tells the first share,
  // going out again, from the second.
  const met = new Set<string>();
  for (const isHeard of [false, true]) {
    const sent = new Promise<void>((resolve) => {
      void page.route(POSTS, (call) => {
        const { idempotencyKey } = call.request().postDataJSON();
        // The first one may still be going out again by itself.
        if (met.has(idempotencyKey)) return call.continue();
        met.add(idempotencyKey);
        // In the first round the server never gets the share, in the second it does, but the page
        // is told of neither.
        return isHeard ? call.fetch().then(() => resolve()) : resolve();
      });
    });
    // The last one belongs to the oldest post, so both rounds share "Mine" itself and not the
    // share made before.
    await page
      .getByLabel(/^React or reply/)
      .last()
      .click();
    await button(page, 'Share to timeline').click();
    await sent;
    await page.unrouteAll({ behavior: 'ignoreErrors' });
    await page.goto('/');
    // The original and one share make 2 after the first round, and one more makes 3 after the
    // second. A share sent twice would give one too many.
    await expect(page.getByRole('article')).toHaveCount(isHeard ? 3 : 2);
  }
  expect((await feedOf(page)).map(({ title }) => title)).toEqual(['rezemb', 'rezemb', undefined]);
});

test('photos are saved and shared as their editors showed them, without a tap on Done', async ({
  openAs,
}) => {
  const page = await openAs('noura');
  await compose(page, 'Photo');
  await pickFiles(page, await twoColours(), await twoColours());
  await button(page, 'Edit photo').first().click();
  await button(page, 'Square').click();
  await button(page, 'Edit photo').last().click();
  await button(page, '4:5').click();
  // Leaves the second editor without Done. Its 4:5 cut has to be in the saved draft all the same.
  await page.keyboard.press('Escape');
  await button(page, 'Save draft').click();
  await expect(page).toHaveURL('/');
  await compose(page, 'Photo');
  await button(page, 'Edit photo').last().click();
  // The turn is made on the reopened draft, and the post is shared while this editor is still
  // open.
  await button(page, 'Rotate').click();
  await shareAndWait(page);
  const [{ imageUrl, extraImageUrls }] = await feedOf(page);
  // Measures the published picture in the browser, as width divided by height. The address is
  // passed in because the inner function runs in the page and cannot see the test's variables.
  const shapeOf = (address: string) =>
    page.evaluate(async (address) => {
      const picture = await createImageBitmap(await (await fetch(address)).blob());
      return picture.width / picture.height;
    }, address);
  // The first was cut square, so 1. The second was cut to 4:5, which is 0.8, and then turned,
  // which gives 5 / 4 = 1.25. A result of 0.8 would mean that the turn was lost.
  expect([await shapeOf(imageUrl!), await shapeOf(extraImageUrls![0])]).toEqual([1, 1.25]);
});

test('Share asks before it leaves photos behind', async ({ openAs }) => {
  const page = await openAs('noura');
  await compose(page, 'Photo');
  await pickFiles(page, demoPhoto('sea'));
  await button(page, 'Add a sticker').click();
  await button(page, 'Hooray').click();
  await share(page);
  await expect(page.getByRole('alertdialog')).toContainText('Photos');
  // Keeps both the photo and the sticker. With the sticker taken off, nothing would be left
  // behind, so the next share goes through without a question.
  await button(page, 'Keep writing').click();
  await button(page, 'Remove sticker').click();
  await shareAndWait(page);
  expect(await feedOf(page)).toMatchObject([{ kind: 'photo' }]);
});

test('a sign-out sends what was done with Poofs first, and names what it cannot send', async ({
  server,
  openAs,
}) => {
  await server.demo();
  const page = await openAs('omar_dunes');
  const avatar = page.getByRole('article').getByRole('button', { name: 'Maya', exact: true }).first();
  await expect(avatar).toHaveAccessibleDescription('New Poof');
  await avatar.click();
  await expect(page.getByRole('progressbar')).toBeAttached();
  // Only the report is cut off, so it is the one thing left to send when signing out.
  await page.route('**/report', (call) => call.abort('internetdisconnected'));
  await button(page, 'Report').click();
  await button(page, 'Harassment').click();
  await expect(button(page, 'Close')).toBeHidden();
  await page.goto('/settings');
  await button(page, 'Sign out').click();
  await expect(page.getByRole('alertdialog')).toContainText('Your report of a Poof');
  await button(page, 'Cancel').click();
  // It may also go by itself as soon as it can.
  const reported = page.waitForResponse('**/report');
  await page.unroute('**/report');
  await button(page, 'Sign out').click();
  expect((await reported).ok()).toBe(true);
  // The first question waits for it no longer than three seconds, which a busy machine may need.
  await button(page, 'Cancel').click();
  await button(page, 'Sign out').click();
  await expect(page.getByRole('alertdialog')).not.toContainText('deleted');
});

test('a sign-out names the posts that still wait', async ({ openAs }) => {
  const page = await openAs('noura');
  // Only new posts are blocked, so settings and the sign-out can still reach the server.
  await CUTS.during(page);
  await compose(page, 'Zemba');
  await caption(page).fill('Not out yet');
  await share(page);
  await button(page, 'Post when online').click();
  await expect(page.getByText('Waiting to post · 1')).toBeVisible();
  await page.goto('/settings');
  await button(page, 'Sign out').click();
  await expect(page.getByRole('alertdialog')).toContainText('Not out yet');
  await button(page, 'Cancel').click();
  await page.unrouteAll({ behavior: 'ignoreErrors' });
  // The fresh start sends the waiting post, now that nothing stops it.
  await page.reload();
  await expect.poll(async () => (await feedOf(page)).length).toBe(1);
  await expect(page.getByText('Waiting to post')).toBeHidden();
  await signOut(page);
  await expect(button(page, 'Log in')).toBeVisible();
});

/**
 * Asks the server directly. Requests made this way share the page's sign-in but do not pass
 * through its routes, so the captions can be read even while the page's own calls are cut.
 */
const poofsOf = async (page: Page) => {
  const { authors }: TrayAnswer = await (await page.request.get(BOOFS)).json();
  return authors.flatMap(({ boofs }) => boofs.map((boof) => boof.caption));
};

test('a Poof whose answer was lost is posted once, as it was sent last', async ({ openAs }) => {
  const page = await openAs('noura');
  await openCamera(page);
  await takePhoto(page);
  await caption(page).fill('Arrived unheard');
  await loseAnswer(page, `**${BOOFS}`);
  await button(page, /Poof it/).click();
  await expect(page.getByText(/Couldn't reach Zemb/)).toBeVisible();
  // The first sending did arrive, so the second has to replace its caption. Two entries, or
  // "Arrived unheard", would mean that it was taken for a new Poof.
  await caption(page).fill('Heard');
  await button(page, /Poof it/).click();
  await expect(caption(page)).toBeHidden();
  expect(await poofsOf(page)).toEqual(['Heard']);
});

test('after a lost answer a Poof that is discarded goes again, and one that stands is not offered anew', async ({
  openAs,
  context,
}) => {
  const page = await openAs('noura');
  await openCamera(page);
  // Leaves a Poof on the server that the page believes has failed. The count of one also shows
  // that the round before left nothing behind.
  const sendUnheard = async () => {
    await loseAnswer(page, `**${BOOFS}`);
    await takePhoto(page);
    await button(page, /Poof it/).click();
    await expect(page.getByText(/Couldn't reach Zemb/)).toBeVisible();
    expect(await poofsOf(page)).toHaveLength(1);
  };
  const discard = async () => {
    await button(page, 'Discard photo').click();
    // The button in the question has the same name as the one that opened it, so it is looked up
    // inside the dialog.
    await button(page.getByRole('alertdialog'), 'Discard photo').click();
  };
  await sendUnheard();
  await discard();
  await expect.poll(() => poofsOf(page)).toEqual([]);

  await sendUnheard();
  // This time the discard happens offline: the camera is free again at once, but the Poof can only
  // be taken back when the connection returns.
  await context.setOffline(true);
  await discard();
  await expect(button(page, 'Take photo')).toBeVisible();
  await context.setOffline(false);
  await expect.poll(() => poofsOf(page)).toEqual([]);

  await sendUnheard();
  await page.reload();
  // Waits for the server's word on what had arrived. Without it, the missing offer could just mean
  // that the app had not asked yet.
  const asked = page.waitForResponse('**/api/mobile/sent?*');
  await holdCreate(page, button(page, 'Take photo'));
  await asked;
  await takePhoto(page);
  expect(await poofsOf(page)).toHaveLength(1);
});

test('a Poof that did not get out is offered when the camera opens again', async ({ openAs, context }) => {
  const page = await openAs('noura');
  await openCamera(page);
  const callsEnd = callsOf(page);
  await takePhoto(page);
  await caption(page).fill('Left over');
  await callsEnd();
  await context.setOffline(true);
  await button(page, /Poof it/).click();
  await expect(page.getByText(/Couldn't reach Zemb/)).toBeVisible();
  await context.setOffline(false);
  // Going back from the question is no answer to it.
  const send = () => glimpse(page, 'Poof sent', () => button(page, 'Send').click());
  // Two rounds: Escape closes the question without settling it, so after another reload it has to
  // come up again, and only then is it answered with Send.
  for (const answer of [() => page.keyboard.press('Escape'), send]) {
    await page.reload();
    await holdCreate(page, page.getByRole('alertdialog'));
    await answer();
  }
  expect(await poofsOf(page)).toEqual(['Left over']);
});

/** Whether a draft lies on the disk. Its record is written after its files. */
const isKept = async (page: Page, draft: string) =>
  (await keptFiles(page)).some((file) => file.endsWith(`${draft}/draft.json`));

/** Each with something that its way to a smaller size waits for, and which never comes. */
const CHOSEN = [
  {
    kind: 'photo',
    // Runs inside the page and replaces the browser's function there. A reload brings the real one
    // back, which is why the work can finish afterwards.
    stall: () => {
      window.createImageBitmap = () => new Promise(() => {});
    },
    async file() {
      // Drawn on the spot, with dimensions large enough that there is something to make smaller.
      const picture = { width: 4000, height: 3000, channels: 3 as const, background: 'teal' };
      const buffer = await sharp({ create: picture }).jpeg().toBuffer();
      return { name: 'sea.jpg', mimeType: 'image/jpeg', buffer };
    },
    options: 'Photo options, 1 photos',
  },
  {
    kind: 'video',
    stall: () => {
      VideoEncoder.isConfigSupported = () => new Promise(() => {});
    },
    file: async () => 'server/demo/pictures/clips/voyage.mp4',
    options: 'Video options',
  },
];

for (const { kind, stall, file, options } of CHOSEN) {
  test(`a ${kind} that was still being made smaller is there after a reload, and gets ready then`, async ({
    openAs,
  }) => {
    const page = await openAs('noura');
    await compose(page, 'Photo');
    // Has to come before the file is picked, or the work could be done before it is stalled.
    await page.evaluate(stall);
    await pickFiles(page, await file());
    await expect(button(page, options)).toBeVisible();
    await expect(button(page, 'Share moment')).toBeDisabled();
    // The record is written last, so once it is there the chosen file is on the disk too and the
    // reload can come.
    await expect.poll(() => isKept(page, 'photo-draft')).toBe(true);

    await page.reload();
    await expect(button(page, options)).toBeVisible();
    // Nothing is picked again: the kept file has to be made ready by the new page before it can be
    // shared.
    await shareAndWait(page);
    expect(await feedOf(page)).toMatchObject([{ kind }]);
  });
}

test('a recording asks before a reload, and is there after it although it was not yet taken over', async ({
  openAs,
}) => {
  const page = await openAs('noura');
  await page.context().grantPermissions(['microphone']);
  await compose(page, 'Zemba');
  await fromMenu(page, 'Voice note');
  await button(page, 'Record').click();
  // Waits until the counter has left zero, so that there is something recorded to keep.
  await page.getByText(/Recording · [1-9]/).waitFor();
  const asked = page.waitForEvent('dialog');
  // Puts the reload off until the call has returned. Otherwise the question it raises could hold
  // up the call itself.
  await page.evaluate(() => void setTimeout(() => location.reload()));
  // Dismissing means staying on the page, so the recording goes on.
  await (await asked).dismiss();
  await button(page, 'Stop recording').click();
  // The button is only waited for, not tapped: the recording has to be kept without being taken
  // over.
  await button(page, 'Use recording').waitFor();
  await expect.poll(() => isKept(page, 'thought-draft')).toBe(true);

  await page.reload();
  await expect(page.getByText('This recording is in your post.')).toBeVisible();
  await button(page, 'Record again').click();
  await page.getByText(/Recording · [1-9]/).waitFor();
  // It would post the earlier one.
  await expect(button(page, 'Share moment')).toBeDisabled();
  await button(page, 'Stop recording').click();
  // The new recording is not taken over by a tap either. Sharing has to include it by itself.
  await shareAndWait(page);
  expect(await feedOf(page)).toMatchObject([{ kind: 'voice_note' }]);
});

test('nothing is recorded that could not be finished without a connection', async ({ openAs }) => {
  const page = await openAs('noura');
  await page.context().grantPermissions(['microphone']);
  await compose(page, 'Zemba');
  await page.context().setOffline(true);
  await fromMenu(page, 'Voice note');
  await button(page, 'Record').click();
  // Without a connection, Record answers with a message and does not begin, so nobody speaks into
  // a note that could not be finished.
  await expect(page.getByText("Couldn't reach Zemb")).toBeVisible();
  await page.context().setOffline(false);
  await button(page, 'Record').click();
  await page.getByText(/Recording · [1-9]/).waitFor();
  // Once a recording runs, whatever is needed to finish it has to be there already, so losing the
  // connection must not keep it from being stopped and offered for use.
  await page.context().setOffline(true);
  await button(page, 'Stop recording').click();
  await expect(button(page, 'Use recording')).toBeVisible();
});
