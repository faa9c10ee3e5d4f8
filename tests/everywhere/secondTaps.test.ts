// People tap twice. The second tap must not press what the first one has put under the finger.
import { wait } from '@/core/time/wait';
import { boxOf, button, comeBack, expect, goTo, type Page, publish, tapTwice, tapUnread, test } from '../app';
import { addPart, caption, compose } from '../sharing/composer';

/** A tap of which the app hears only now. */
const tapHeardLate = (page: Page, x: number, y: number, time: number) =>
  page.evaluate(
    ([x, y, time]) => {
      // Made by hand because a real click carries the time at which it is sent. It has detail 1,
      // like a single click of a mouse, and bubbles so that listeners further up hear it.
      const click = new MouseEvent('click', { detail: 1, clientX: x, clientY: y, bubbles: true });
      // The time of an event cannot be assigned, so a property of its own hides the built-in one.
      // The app then reads the given time, on the same scale as performance.now().
      Object.defineProperty(click, 'timeStamp', { value: time });
      // Goes to whatever lies at the point now, not to what lay there at the given time. Outside
      // the window there is no element, and nothing is sent.
      document.elementFromPoint(x, y)?.dispatchEvent(click);
    },
    [x, y, time],
  );

test('shares a thought, and opens no create menu', async ({ server, openAs }) => {
  await server.people({ username: 'noura' });
  const page = await openAs('noura');
  await compose(page, 'Zemba');
  await caption(page).fill('Twice');
  await tapTwice(button(page, 'Share moment'));
  await expect(page.getByText('Twice', { exact: true })).toBeVisible();
  // The first tap closes the composer, so the second lands on the page behind it; a dialog here
  // would mean that it pressed something there.
  await expect(page.getByRole('dialog')).toHaveCount(0);
});

test('sends a message, and no checkmark after it', async ({ server, openAs }) => {
  await server.people({ username: 'noura' }, { username: 'sami' });
  const chat = await server.conversation({ members: ['noura', 'sami'], lines: [] });
  const page = await openAs('noura', `/chat/${chat}`, { messages: true });
  await page.getByLabel('Message', { exact: true }).fill('Once');
  await tapTwice(button(page, 'Send'));
  await expect(page.getByText('Once', { exact: true })).toBeVisible();
  // Once the message is gone the field is empty, and the place of Send may hold another button.
  // The image would show that the second tap had sent it.
  await expect(page.getByRole('img', { name: 'Yes' })).toHaveCount(0);
});

test('asks before it changes a username, also where the question bears the same words', async ({
  server,
  openAs,
}) => {
  await server.people({ username: 'noura' });
  const page = await openAs('noura', '/settings/account');
  await page.getByLabel('New username', { exact: true }).fill('noura_new');
  const asked = page.getByRole('alertdialog');
  const yes = asked.getByRole('button', { name: 'Change username' });
  // The button on the page and the one in the question have the same name; the first in the
  // document is the page's.
  const change = button(page, 'Change username').first();
  await change.click();
  // The question is opened once just to learn where its answer will stand, and then cancelled.
  const answer = await boxOf(yes);
  await button(page, 'Cancel').click();
  // The page is scrolled until its button stands where the answer will come.
  await page.mouse.move(answer.x, answer.y);
  // Scrolls by the difference: a button at 500 with the answer at 420 gives 80 down, which brings
  // it to 420. Scrolling takes a moment, hence the poll, which allows 10 pixels.
  await page.mouse.wheel(0, (await boxOf(change)).y - answer.y);
  await expect.poll(async () => Math.abs((await boxOf(change)).y - answer.y)).toBeLessThan(10);
  // Clicks a bare point. A click on a locator would look for its button again and wait for it,
  // which a finger does not do.
  const tap = () => page.mouse.click(answer.x + answer.width / 2, answer.y + answer.height / 2);
  await tap();
  await yes.waitFor();
  await page.evaluate('window.tapPause = 300');
  // This tap hits the answer just after the question has come and must not count. The next one, at
  // the same point with the pause removed, does.
  await tap();
  await page.evaluate('delete window.tapPause');
  await expect(asked).toBeVisible();
  await tap();
  await expect(page.getByText('@noura_new', { exact: true })).toBeVisible();
});

test('a question that comes by itself is not answered by a tap meant for the page', async ({
  server,
  openAs,
}) => {
  await server.people({ username: 'noura' }, { username: 'sami' });
  const page = await openAs('noura', '/profile/sami');
  const bell = page.getByRole('switch', { name: 'Notify me when they post' });
  // Arranged before the key that brings the question, so that the tap can fall in the moment when
  // its words appear. It is aimed at Back on the page.
  await tapUnread(page, button(page, 'Back'), 'Turn notification settings on');
  await bell.press('Enter');
  // Finding this button shows that the question was still open, and pressing it that an intended
  // answer is taken.
  await button(page, 'Not now').click();
  await expect(page.getByRole('alertdialog')).toHaveCount(0);
});

for (const [answer, other, words] of [
  ['Accept friend request', 'Decline friend request', 'Declined'],
  ['Decline friend request', 'Accept friend request', "You're now friends with sami."],
])
  test(`"${answer}" counts for one person, also for a finger that goes on tapping`, async ({
    server,
    openAs,
  }) => {
    const people = ['noura', 'sami', 'omar'].map((username) => ({ username }));
    await server.door('people', { strangers: true, people });
    // All but noura ask her for friendship, so two requests are waiting when her inbox opens.
    for (const { username } of people.slice(1))
      await server.callAs(username, 'profiles/noura', { action: 'friend' });
    const page = await openAs('noura', '/inbox');
    const requests = button(page, answer);
    await expect(requests).toHaveCount(2);
    // A trial click presses nothing but waits until the button stands still and can be hit.
    // Measured earlier, the point could belong to a place the list has since left.
    await requests.first().click({ trial: true });
    const { x, y } = await boxOf(requests.first());
    // The same point is used for the later taps. When the first request goes, the other one may
    // move up to just there, ten pixels inside its button.
    await page.mouse.click(x + 10, y + 10);
    await expect(requests).toHaveCount(1);
    // Each comes a second later.
    await page.mouse.click(x + 10, y + 10);
    await page.mouse.click(x + 10, y + 10);
    // The request that is left can still be answered the other way, so the taps before it have
    // changed nothing for this person. In the second round it is sami's: omar, who asked last,
    // stood first and was declined.
    await button(page, other).click();
    await expect(page.getByText(words)).toBeVisible();
  });

for (const [address, name] of [
  ['/inbox', 'Accept friend request'],
  ['/friends', 'Star'],
])
  test(`"${name}" stays under the finger when it fails, and whoever tries again means the same person`, async ({
    server,
    openAs,
    expectedErrors,
  }) => {
    expectedErrors.push('status of 503');
    await server.demo();
    const page = await openAs('layla_n', address, { locale: 'en' });
    const last = button(page, name).last();
    await last.click({ trial: true });
    const { y } = await boxOf(last);
    const error = 'The server is resting.';
    // Reading goes on as usual and only changes are refused, so the list stays filled while the
    // answer fails.
    await page.route(/profiles|friends/, (call) =>
      call.request().method() === 'GET' ? call.fallback() : call.fulfill({ status: 503, json: { error } }),
    );
    await last.click();
    await expect(page.getByText(error)).toBeVisible();
    // The message may shift the row a little, but by less than 15 pixels, so that a second tap at
    // the same place meets the same person.
    expect(Math.abs((await boxOf(last)).y - y)).toBeLessThan(15);
  });

test('a vote that fails leaves the answers of the poll in their place', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('status of 503');
  await server.people({ username: 'noura' });
  const page = await openAs('noura');
  await goTo(page, `/post/${await publish(page, { body: 'Friday?', pollOptions: ['Yes', 'No'] })}`);
  // The name contains the count. Finding the same button again after the failure therefore also
  // shows that the vote is back at 0.
  const no = button(page, 'No · 0');
  await no.click({ trial: true });
  const { y } = await boxOf(no);
  const error = 'The server is resting.';
  await page.route('**/social', (call) =>
    call.request().method() === 'GET' ? call.fallback() : call.fulfill({ status: 503, json: { error } }),
  );
  await no.click();
  await expect(page.getByText(error)).toBeVisible();
  // Compared exactly, so the message must take no room above the answers, not even one pixel.
  expect((await boxOf(no)).y).toBe(y);
});

test('accepts nobody whose request has only just come under the finger', async ({ server, openAs }) => {
  const people = ['noura', 'sami', 'omar'].map((username) => ({ username }));
  await server.door('people', { strangers: true, people });
  await server.callAs('sami', 'profiles/noura', { action: 'friend' });
  const page = await openAs('noura', '/inbox');
  const accept = button(page, 'Accept friend request');
  // Aimed at the button of sami's request and arranged before omar asks, so that it falls when the
  // name of omar appears.
  await tapUnread(page, accept, 'omar');
  await server.callAs('omar', 'profiles/noura', { action: 'friend' });
  await expect(accept).toHaveCount(2);
  // Any answer would have arrived by then.
  await expect(accept.last()).toBeEnabled();
  // Still two: the early tap accepted neither the old request nor the new one. The deliberate
  // click that follows then takes exactly one.
  await expect(accept).toHaveCount(2);
  await accept.first().click();
  await expect(accept).toHaveCount(1);
});

test('goes back through as many screens as there are quick taps', async ({ server, openAs }) => {
  await server.people({ username: 'noura' }, { username: 'sami' });
  const page = await openAs('noura');
  await goTo(page, '/profile/sami');
  await button(page, /Followers$/).click();
  await expect(page).toHaveURL(/followers$/);
  await button(page, 'Back').click();
  await expect(page).toHaveURL(/profile\/[^/]+$/);
  // Under the same setting with which a tap on a fresh question was ignored, a second Back has to
  // count at once: going back is what both taps mean.
  await page.evaluate('window.tapPause = 300');
  await button(page, 'Back').click();
  await expect(page).toHaveURL('/');
});

test('asks for a friendship on a slow line, and does not take that back', async ({ server, openAs }) => {
  await server.door('people', { strangers: true, people: [{ username: 'noura' }, { username: 'sami' }] });
  const page = await openAs('noura', '/profile/sami');
  const add = button(page, 'Add friend');
  // The button turns from Add friend to Requested in the same place, where a second tap would
  // withdraw the request. The tap is timed for that change.
  await tapUnread(page, add, 'Requested');
  // By key, as the tap before it was long ago.
  await add.press('Enter');
  await expect(button(page, 'Requested')).toBeEnabled();
});

test('follows somebody who has only just been asked for a friendship', async ({ server, openAs }) => {
  await server.door('people', { strangers: true, people: [{ username: 'noura' }, { username: 'sami' }] });
  const page = await openAs('noura', '/profile/sami');
  const add = button(page, 'Add friend');
  // The counterpart to the test before: the tap comes at the same moment but on another button,
  // one that the change has not replaced, so it must count.
  await tapUnread(page, button(page, 'Follow'), 'Requested');
  await add.press('Enter');
  await expect(button(page, 'Following')).toBeVisible();
});

test('takes one part out of a thread once its writer agrees, and not the next', async ({
  server,
  openAs,
}) => {
  await server.people({ username: 'noura' });
  const page = await openAs('noura');
  await compose(page, 'Zemba');
  await button(page, 'Expand editor').click();
  for (const words of ['One', 'Two', 'Three', 'Four']) {
    await caption(page).fill(words);
    await addPart(page, 'Text post');
    // The field is empty once the new part is open. Filling it earlier could overwrite the part
    // just written.
    await expect(caption(page)).toHaveValue('');
  }
  const remove = button(page, 'Remove from thread');
  await remove.first().click();
  // Cancelled once first: a refusal must leave the thread whole, and the same button must ask
  // again afterwards.
  await button(page, 'Cancel').click();
  await remove.first().click();
  // The second tap lands where the question has just closed, which may be over the parts of the
  // thread. Had it removed another one, a single button would be left below.
  await tapTwice(button(page, 'Delete'));
  await expect(remove).toHaveCount(2);
  await button(page, 'Three').click();
  await expect(caption(page)).toHaveValue('Three');
});

test('an entry that comes late to a menu moves no other one under the finger', async ({ server, openAs }) => {
  await server.people({ username: 'noura' }, { username: 'sami' });
  const id = await publish(await openAs('sami'), { body: 'Friday?' });
  const page = await openAs('noura');
  let answer = () => {};
  // Takes the resolve function out of the promise so that the test decides when the answer comes.
  // The promise runs its function at once, so answer is already the real one when it is called
  // below.
  const opened = new Promise<void>((resolve) => (answer = resolve));
  await page.route('**/rezemb', (call) => opened.then(() => call.fallback()));
  await goTo(page, `/post/${id}`);
  await button(page, 'Post actions').click();
  const share = button(page, 'Share');
  await share.click({ trial: true });
  const { x, y } = await boxOf(share);
  // Taken before the held answer is let go, so it lies before the movement that the late entry
  // causes.
  const time = await page.evaluate(() => performance.now());
  answer();
  await expect(button(page, 'Send to chat')).toBeVisible();
  // Waits until the entry has come to where Share stood. Only then does the old point meet a
  // different button.
  await expect.poll(async () => (await boxOf(button(page, 'Share to timeline'))).y).toBeLessThan(y + 10);
  // The app has heard of the movement by then, but hears only now of a tap that came just before it.
  await wait(200);
  await tapHeardLate(page, x + 20, y + 20, time);
  // It would have told all friends of the post at once, and closed the menu.
  await button(page, 'Share to timeline').click({ trial: true });
});

test('a notice that moves the page keeps nobody from sharing at the first tap', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('ERR_FAILED');
  await server.people({ username: 'noura' });
  const page = await openAs('noura');
  await compose(page, 'Zemba');
  await button(page, 'Expand editor').click();
  const collapse = button(page, 'Collapse editor');
  const { y: top } = await boxOf(collapse);
  // The place of the button before any notice. The tap is sent there later, after the page has
  // moved.
  const { x, y } = await boxOf(button(page, 'Share moment'));
  await caption(page).fill('Friday');
  // By then the terms of posting are there.
  await expect(button(page, 'Share moment')).toBeEnabled();
  // Cut off only once posting is enabled, as the button would otherwise wait for an answer that
  // cannot come.
  await page.route('**/api/**', (call) => call.abort());
  await comeBack(page);
  const time = await page.evaluate(() => performance.now());
  // The lower edge of the notice pushes the editor down; its collapse button, measured before,
  // shows when that has happened.
  await expect.poll(async () => (await boxOf(collapse)).y).toBeGreaterThan(top);
  await tapHeardLate(page, x + 20, y + 20, time);
  // The closed editor shows that the tap counted. In the menu above a tap from before the movement
  // is dropped, but here it must not be lost.
  await expect(caption(page)).toBeHidden();
});

test('a recording is not replaced by the tap that was to stop it', async ({ server, openAs }) => {
  await server.people({ username: 'noura' }, { username: 'sami' });
  const chat = await server.conversation({ members: ['noura', 'sami'], lines: [] });
  const page = await openAs('noura', `/chat/${chat}`, { messages: true });
  await button(page, 'Attach').click();
  await page.getByRole('menuitem', { name: 'Voice' }).click();
  await button(page, 'Record').click();
  // A second has been recorded by now, so there is something to keep when it stops.
  await expect(page.getByText('Recording · 1s')).toBeVisible();
  const stop = button(page, 'Stop recording');
  // Timed for the moment when Record again appears, which would begin anew and replace the
  // recording. The stop itself is given by key.
  await tapUnread(page, stop, 'Record again');
  await stop.press('Enter');
  await expect(button(page, 'Use recording')).toBeVisible();
  // Leaves time for a wrongly taken tap to show its effect; without the pause the button could be
  // found before it goes away.
  await wait(500);
  await button(page, 'Use recording').click({ trial: true });
});
