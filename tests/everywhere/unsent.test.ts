// Words and results that could not be sent, and whose writer had left by then.
import type { Request } from '@playwright/test';
import { button, expect, goTo, loseAnswer, onNextSend, type Page, publish, slowDisk, test } from '../app';
import { test as gameTest, startAnew } from '../solo/solo';

/**
 * The places where words are written and sent, each run through the same three tests below. `open`
 * gives the address to go to, and the tests call it once somebody is signed in. The comment stays
 * first, as later tests take `PLACES[0].open` to get a post whose text is "Evening".
 */
const PLACES = [
  {
    kind: 'a comment',
    called: 'Your comment',
    open: async (page: Page) => `/post/${await publish(page, { body: 'Evening' })}`,
    field: (page: Page) => page.getByLabel('Reply', { exact: true }),
    // Matches a comment by anybody, whatever it says. A count of one therefore proves a single
    // arrival only because `open` publishes a new post for each test.
    sent: (page: Page) => page.getByLabel(/^Comment by/),
  },
  {
    kind: 'a message to the support',
    called: 'Your message to Support',
    open: async () => '/support',
    field: (page: Page) => page.getByLabel('Reply to Support'),
    // Anchored at both ends, so a message that reads just "Hello" is not taken for the one that
    // was sent in the end.
    sent: (page: Page) => page.getByText(/^Hello again$/),
  },
];

for (const { kind, called, open, field, sent } of PLACES) {
  test(`${kind} that failed is named to whoever signs out, is there again, and arrives once`, async ({
    server,
    openAs,
    expectedErrors,
  }) => {
    expectedErrors.push('ERR_INTERNET_DISCONNECTED');
    await server.people({ username: 'noura' });
    const page = await openAs('noura');
    const address = await open(page);
    await page.goto(address);
    await field(page).fill('Hello');
    await page.context().setOffline(true);
    await button(page, 'Send').click();
    await expect(page.getByText(/^Couldn't reach Zemb/)).toBeVisible();
    // The connection has to be back before the next `page.goto`, which loads the whole page anew
    // and so needs the server. The words must outlast this load as well.
    await page.context().setOffline(false);
    await page.goto('/settings');
    await button(page, 'Sign out').click();
    await expect(page.getByRole('alertdialog')).toContainText(called);
    // Cancelling keeps noura signed in, so the same writer can look for the words afterwards.
    await button(page, 'Cancel').click();
    await page.goto(address);
    await expect(field(page)).toHaveValue('Hello');
    await field(page).fill('Hello again');
    await button(page, 'Send').click();
    await expect(sent(page)).toHaveCount(1);
    await expect(field(page)).toHaveValue('');
    // What the page showed right after sending could be its own copy. After a reload the one
    // comment or message has to come from what was kept, and the field must not bring back the
    // draft.
    await page.reload();
    await expect(sent(page)).toHaveCount(1);
    await expect(field(page)).toHaveValue('');
  });

  test(`${kind} half written outlives Back and a reload, and nothing of it stays once it is sent`, async ({
    server,
    openAs,
  }) => {
    await server.people({ username: 'noura' });
    const page = await openAs('noura');
    const address = await open(page);
    await goTo(page, address);
    await field(page).pressSequentially('Hello');
    await goTo(page, '/');
    // Waits until the screen has been left. Otherwise the way back could begin too early, and the
    // field would still hold its text without any draft.
    await expect(field(page)).toBeHidden();
    await goTo(page, address);
    await expect(field(page)).toHaveValue('Hello');
    // Puts the caret behind "Hello", since `pressSequentially` types wherever the caret stands.
    // The reload follows the last key at once, so the end of the text is what could get lost.
    await field(page).press('End');
    await slowDisk(page);
    await field(page).pressSequentially(' again');
    await page.reload();
    await expect(field(page)).toHaveValue('Hello again');
    await button(page, 'Send').click();
    await expect(sent(page)).toHaveCount(1);
    // A draft that was begun after sending and then emptied must leave nothing behind either: the
    // reload may show neither "No" nor "Hello again" in the field.
    await field(page).fill('No');
    await field(page).fill('');
    await page.reload();
    await expect(sent(page)).toHaveCount(1);
    await expect(field(page)).toHaveValue('');
  });

  test(`${kind} that is still on its way when its writer comes back shows once it has arrived`, async ({
    server,
    openAs,
  }) => {
    await server.people({ username: 'noura' });
    const page = await openAs('noura');
    const address = await open(page);
    await goTo(page, address);
    let arrive = () => {};
    // A promise runs its function at once, so `arrive` is already the real `resolve` when the next
    // line goes on. The empty function before it only gives the variable a value to start with.
    const cameBack = new Promise<void>((resolve) => (arrive = resolve));
    await field(page).fill('Hello again');
    await onNextSend(page, /\/(comments|support\/[^/]+)$/, (call) => cameBack.then(() => call.continue()));
    await button(page, 'Send').click();
    await goTo(page, '/');
    await expect(field(page)).toBeHidden();
    // Listening starts before the navigation, or the answer could pass unseen. It is awaited
    // before `arrive`, so something has been read while the words were still held back, and they
    // have to show up without another visit.
    const read = page.waitForResponse((answer) => answer.request().method() === 'GET');
    await goTo(page, address);
    await expect(field(page)).toHaveValue('');
    await expect(field(page)).toHaveAttribute('placeholder', 'Sending…');
    await read;
    arrive();
    await expect(sent(page)).toHaveCount(1);
  });
}

test('the changed text of a post outlives Back and a reload, and a comment beside it too', async ({
  server,
  openAs,
}) => {
  await server.people({ username: 'noura' });
  const page = await openAs('noura');
  const post = await PLACES[0].open(page);
  const comment = page.getByLabel('Reply', { exact: true });
  const words = page.getByLabel('Edit moment', { exact: true });
  await page.goto(post);
  await comment.fill('By the sea');
  await goTo(page, `${post}?edit=1`);
  await expect(words).toHaveValue('Evening');
  await words.fill('Evening and night');
  await page.reload();
  await expect(words).toHaveValue('Evening and night');
  await goTo(page, '/');
  await goTo(page, post);
  // The address has no `?edit=1` this time: the kept change alone has to open the field for
  // editing again.
  await expect(words).toHaveValue('Evening and night');
  await button(page, 'Save').click();
  await expect(page.getByText('Evening and night')).toBeVisible();
  await expect(comment).toHaveValue('By the sea');
  await page.reload();
  await expect(comment).toHaveValue('By the sea');
});

test('a changed text whose answer was lost is seen to have arrived', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('ERR_FAILED');
  await server.people({ username: 'noura' });
  const page = await openAs('noura');
  const post = await PLACES[0].open(page);
  await page.goto(`${post}?edit=1`);
  const words = page.getByLabel('Edit moment', { exact: true });
  await words.fill('Night');
  await loseAnswer(page, '**/api/mobile/posts/*');
  await button(page, 'Save').click();
  await expect(words).toBeHidden();
  // Looked for before the error text, since `toBeHidden` would also pass on a page that has not
  // yet shown anything.
  await expect(page.getByText('Night')).toBeVisible();
  await expect(page.getByText("Couldn't reach Zemb")).toBeHidden();
});

test('a report that could not be sent is there again, and arrives once', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('ERR_FAILED');
  await server.people({ username: 'noura' });
  const page = await openAs('noura', '/settings/report');
  const words = page.getByLabel('What went wrong?');
  // Waits for the failure to be shown before it reloads, so that the attempt is over and the words
  // can only come from what the browser kept.
  const sendInVain = async () => {
    await button(page, 'Send report').click();
    await expect(page.getByRole('status').getByText("Couldn't reach Zemb")).toBeVisible();
    await page.reload();
  };
  await words.fill('It hangs');
  await onNextSend(page, '**/api/mobile/settings', (call) => call.abort());
  await sendInVain();
  await expect(words).toHaveValue('It hangs');
  await words.fill('It hangs at noon');
  // The first attempt was aborted on its way; in this one the answer gets lost. The third attempt
  // then sends the same words again, and they may still appear only once.
  await loseAnswer(page, '**/api/mobile/settings');
  await sendInVain();
  await expect(words).toHaveValue('It hangs at noon');
  await button(page, 'Send report').click();
  await expect(page.getByText('Saved.')).toBeVisible();
  await page.goto('/support');
  // A list given to `toHaveText` also fixes the number of matches: a second copy, or the earlier
  // "It hangs", would fail here.
  await expect(page.getByText(/^It hangs/)).toHaveText(['It hangs at noon']);
});

test('a page that ends right after "Send" loses neither words nor photos', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('ERR_INTERNET_DISCONNECTED');
  await server.people({ username: 'noura' }, { username: 'omar' });
  const chat = `/chat/${await server.conversation({ members: ['noura', 'omar'], lines: [] })}`;
  let page = await openAs('noura', '/', { messages: true });
  const post = await PLACES[0].open(page);
  const context = page.context();
  for (const { address, field, photo } of [
    { address: chat, field: 'Message', photo: 'Remove photo' },
    { address: post, field: 'Reply', photo: 'Remove comment photo' },
  ]) {
    await page.goto(address);
    const words = page.getByRole('textbox', { name: field, exact: true });
    const choosing = page.waitForEvent('filechooser');
    // Notes when a file of the type `application/octet-stream` gets an object URL, which the chat
    // waits for below. It is set after `goto`, as loading a page would undo it.
    await page.evaluate(() => {
      const { createObjectURL } = URL;
      URL.createObjectURL = (file: Blob) => {
        if (file.type === 'application/octet-stream') Object.assign(window, { isSealed: true });
        return createObjectURL(file);
      };
    });
    if (address === chat) {
      await button(page, 'Attach').click();
      await page.getByRole('menuitem', { name: 'Photo', exact: true }).click();
    } else await button(page, 'Add comment photo').click();
    await (await choosing).setFiles('server/demo/pictures/posts/sea.webp');
    await expect(button(page, photo)).toBeVisible();
    await words.fill('Look');
    // Smaller and sealed it is within the second that a person takes to get to "Send".
    if (address === chat) await page.waitForFunction('window.isSealed');
    await context.setOffline(true);
    // Unlike `click`, `dispatchEvent` does not wait for the button to be ready or to stand still,
    // so the page closes as soon as possible after it.
    await button(page, 'Send').dispatchEvent('click');
    await page.close();
    await context.setOffline(false);
    // A new page in the same context shares its storage and cookies, so it finds what the closed
    // one had kept.
    page = await context.newPage();
    await page.goto(address);
    // The browser itself may still have sent the comment.
    await expect(button(page, photo).or(button(page, 'Open comment photo'))).toBeVisible();
    const written = page.getByRole('textbox', { name: field, exact: true });
    // The text of the body leaves out what stands in a text field, so both are joined: "Look" may
    // be waiting in the field or already be sent.
    await expect
      .poll(async () => (await written.inputValue()) + (await page.locator('body').innerText()))
      .toContain('Look');
  }
});

gameTest('a result without a connection counts at the next start', async ({ page, play, expectedErrors }) => {
  expectedErrors.push('ERR_INTERNET_DISCONNECTED', 'ERR_FAILED');
  await play('game2048', 0.01);
  await page.context().setOffline(true);
  await page.keyboard.press('ArrowLeft');
  await expect(page.getByTestId('solo-score')).toHaveText('8');
  await startAnew(page);
  await expect(page.getByTestId('solo-score')).toHaveText('0');
  // The connection comes back, but this one address still fails. So the result of 8 remains unsent
  // and the dialog has something to name.
  await page.route('**/arcade/leaderboard', (call) => call.abort());
  await page.context().setOffline(false);
  await page.goto('/settings');
  await button(page, 'Sign out').click();
  await expect(page.getByRole('alertdialog')).toContainText('Your result in 2048');
  await expect(page.getByRole('alertdialog')).not.toContainText('more');
  await button(page, 'Cancel').click();
  await page.unrouteAll({ behavior: 'ignoreErrors' });
  await page.goto('/');
  await expect
    .poll(async () => {
      // Asks the server itself, with the cookies of the page, so the 8 cannot be a number that
      // only the app remembers.
      const ranking = await page.request.get('/api/mobile/arcade/leaderboard?game=game2048');
      return (await ranking.json()).myBest;
    })
    .toBe(8);
});

gameTest('a reload asks before it ends a game, whose result counts', async ({ page, play }) => {
  await play('solitaire', 0.15);
  await button(page, 'A D').click();
  await expect(page.getByTestId('solo-score')).toHaveText('15');
  // Turning the stock over costs them again, and the game is still worth a question.
  for (let turn = 0; turn < 25; turn += 1) await button(page, 'Stock').click();
  await expect(page.getByTestId('solo-score')).toHaveText('0');
  const asked = page.waitForEvent('dialog');
  // The timer lets `evaluate` return before the reload starts. Otherwise it could hang on the
  // question that the next line has to answer.
  await page.evaluate('setTimeout(() => location.reload()), 0');
  await (await asked).dismiss();
  await expect(page.getByTestId('solo-score')).toHaveText('0');
  const counted = page.waitForRequest(
    (call) => call.method() === 'POST' && call.url().endsWith('/arcade/leaderboard'),
  );
  await page.reload();
  await page.goto('/');
  // The board showed 0 in the end, yet 15 is posted: the highest score of the game counts, not the
  // last.
  expect((await counted).postDataJSON()).toMatchObject({ score: 15 });
});

gameTest(
  'a game that is put away is posted at once, and not again when the system has ended it',
  async ({ page, play, context }) => {
    await play('game2048', 0.01);
    await page.keyboard.press('ArrowLeft');
    await expect(page.getByTestId('solo-score')).toHaveText('8');
    // Gathered from the whole context, so a second post by the page opened later would be noticed
    // too.
    const results: Request[] = [];
    context.on('request', (call) => {
      if (call.method() === 'POST' && call.url().endsWith('/arcade/leaderboard')) results.push(call);
    });
    await page.evaluate(() => {
      // A property on `document` itself hides the one it inherits, so whoever handles the event
      // reads "hidden" although the page stays in front.
      Object.defineProperty(document, 'visibilityState', { value: 'hidden', configurable: true });
      document.dispatchEvent(new Event('visibilitychange'));
    });
    await expect.poll(() => results.map((call) => call.postDataJSON())).toMatchObject([{ score: 8 }]);
    // Lets the answer to the post come in before the page ends; without it the app could not know
    // that the result had arrived.
    await page.waitForLoadState('networkidle');
    await page.close();
    const later = await context.newPage();
    await later.goto('/');
    await later.waitForLoadState('networkidle');
    expect(results).toHaveLength(1);
  },
);
