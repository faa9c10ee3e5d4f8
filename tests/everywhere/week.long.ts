// Three friends and their first week, from an empty server on. What one of them sends is with the others, and still there at its end.
import { DAY, HOUR } from '../../server/base/clock';
import { comeBack, PASSWORD, signUp } from '../app';
import { expect, type Page, test } from '../arcade/table';
import { openCamera } from '../poofs/poofs';
import type { Server } from '../server';
import { demoPhoto } from '../sharing/composer';
import { shownAs } from '../texts';

/**
 * Used twice: every friend sets it on Tuesday, and it unlocks the history on the new phone at the
 * end.
 */
const PIN = '2468';
/**
 * A string goes through `shownAs`, so the English name also serves on the page that is set to
 * Arabic. A pattern is taken as it is and must itself fit the language of its page. Of several
 * visible matches the last is taken, which belongs to the screen opened on top.
 */
const button = (page: Page, name: string | RegExp) =>
  page
    .getByRole('button', { name: typeof name === 'string' ? shownAs(name) : name })
    .filter({ visible: true })
    .last();
/**
 * Takes no first or last: two visible fields of one name make the action fail instead of filling
 * the wrong one.
 */
const field = (page: Page, name: string) =>
  page.getByRole('textbox', { name: shownAs(name) }).filter({ visible: true });
/** Screens that lie under the open one are still in the page. */
const article = (page: Page, text: string) =>
  page.getByRole('article').filter({ hasText: text, visible: true }).first();

/**
 * Strictly one after the other, since a later button often appears only through the click before
 * it. Each click waits for its button.
 */
async function press(page: Page, ...names: (string | RegExp)[]) {
  for (const name of names) await button(page, name).click();
}

async function openTab(page: Page, ...names: string[]) {
  for (const name of names)
    await page
      .getByRole('tab', { name: shownAs(name) })
      .filter({ visible: true })
      .last()
      .click();
}

/** From the timeline, by the way that everybody takes. */
async function openSettings(page: Page) {
  await openTab(page, 'Timeline');
  await press(page, 'My profile', 'Settings');
}

/**
 * The count has to match the screens opened since the last tab. One too many waits for a Back
 * button until the action times out.
 */
async function goBack(page: Page, screens: number) {
  for (let left = screens; left > 0; left--) await press(page, 'Back');
}

/** Signs up, and waits for the keys that let others write to them. */
async function join(page: Page, server: Server, username: string, ...choices: string[]) {
  await page.goto(server.origin);
  await signUp(page, server, username);
  await press(page, 'Skip tour');
  await page.waitForFunction(() =>
    Object.keys(localStorage).some((key) => key.startsWith('zemb.messages.setup')),
  );
  await openSettings(page);
  await press(page, 'Appearance and language');
  // The choices are tabs of this screen, for a language or an appearance. The three steps back
  // then leave it, the settings and the profile, and end on the timeline.
  await openTab(page, ...choices);
  await goBack(page, 3);
}

/**
 * Both must have signed up before. It only sends the request, and waits until that shows before
 * the search is closed; the other one accepts it in the inbox.
 */
async function befriend(page: Page, username: string) {
  await page.getByRole('search').click();
  await field(page, 'Search timeline').fill(username);
  await page.keyboard.press('Enter');
  await press(page, username, 'Add friend');
  await expect(button(page, 'Requested')).toBeVisible();
  await press(page, 'Close', 'Clear search');
}

/**
 * Leaves the composer open, so that a place, a photo or a voice note can be added before `share`.
 */
async function compose(page: Page, tile: string, text: string) {
  await press(page, 'Create a post', tile);
  await field(page, 'Caption').fill(text);
}

async function share(page: Page) {
  await press(page, 'Share moment');
  // The composer closes once the post is accepted, so the next step does not start on top of it.
  await expect(field(page, 'Caption')).toBeHidden();
}

/**
 * Starts from any screen that shows the tabs and ends on the list of messages. The changed button
 * is awaited before going back, so the PIN is set when this returns.
 */
async function setPin(page: Page) {
  await openTab(page, 'Inbox', 'Messages');
  await press(page, 'Set PIN');
  for (const label of ['Message PIN', 'Repeat Message PIN']) await field(page, label).fill(PIN);
  await page.getByRole('switch').click();
  await press(page, 'Set permanent Message PIN');
  await expect(button(page, 'Change PIN')).toBeVisible();
  await goBack(page, 1);
}

/**
 * Does not wait for the message to arrive. One caller needs just that, as its message fails to go
 * out.
 */
async function write(page: Page, text: string) {
  await field(page, 'Message').fill(text);
  await press(page, 'Send');
}

/**
 * A table for two needs no choice of size; with two guests the button "3" is pressed. The guests
 * sit down one by one in the order given, and only then does the host start. Returns the last part
 * of the host's address, which is the table's id.
 */
async function openTable(host: Page, hostName: string, game: string, ...guests: Page[]) {
  await press(host, 'New table', game);
  if (guests.length > 1) await press(host, String(guests.length + 1));
  await press(host, 'Create table', "Got it, let's play");
  for (const guest of guests)
    await press(guest, new RegExp(`${hostName}.* · `), "Got it, let's play", 'Join table');
  await press(host, 'Start');
  return host.url().split('/').at(-1);
}

test.use({ actionTimeout: 15_000 });

test('three friends have a week, and nothing of it is lost', async ({
  server,
  page: dalia,
  anotherDevice,
  expectedErrors,
}) => {
  // A slow machine takes long for the whole of it; each single wait has its own limit.
  test.setTimeout(900_000);
  // The browser logs this whenever a page asks for something while its context is offline, as
  // omar's is on Thursday and Saturday.
  expectedErrors.push('ERR_INTERNET_DISCONNECTED');
  const [omar, huda] = [await anotherDevice(), await anotherDevice()];
  const friends = [dalia, omar, huda];
  await omar.setViewportSize({ width: 360, height: 640 });
  // Runs the deed on all three pages at once, and is done when the slowest is.
  const onAll = (deed: (page: Page) => Promise<unknown>) => Promise.all(friends.map(deed));

  /** Until they take up their phones again. */
  async function pass(time: number) {
    // The server's clock moves first, and its answer is set on every page, so that no phone
    // disagrees with the server about the time. Only then do the pages come back and look for
    // news.
    const { now } = await server.door<{ now: string }>('clock', { advanceMs: time });
    await onAll((page) => page.clock.setSystemTime(now));
    await onAll(comeBack);
  }
  const evening = new Date();
  evening.setUTCHours(17, 0, 0, 0);
  // Goes to 17:00 UTC of the next day, which is ahead at any hour: 31.5 hours from 09:30, 21 hours
  // from 20:00. The later two and three hours then end at about 22:00, so no step slips over
  // midnight in UTC. The weekdays in the step names are only names.
  await pass(evening.getTime() + DAY - Date.now());

  await test.step('Sunday: they sign up and find each other', async () => {
    // The three differ on purpose: one sets English, one the dark look on a small screen, one
    // Arabic. From here on the texts on huda's page are Arabic.
    await Promise.all([
      join(dalia, server, 'dalia', 'English'),
      join(omar, server, 'omar', 'Dark'),
      join(huda, server, 'huda', 'العربية'),
    ]);
    // Three requests join every pair. One waits for huda and two for omar, which is why he presses
    // the same button twice.
    await befriend(dalia, 'huda');
    await befriend(dalia, 'omar');
    await befriend(huda, 'omar');
    await openTab(huda, 'Inbox');
    await press(huda, 'Accept friend request');
    await openTab(omar, 'Inbox');
    await press(omar, 'Accept friend request', 'Accept friend request');
    await onAll((page) => openTab(page, 'Timeline'));
  });

  // Read again on later days: the first shows on Wednesday that a reloaded timeline has arrived,
  // and all four must be on the new phone.
  const posts = ['Tea on Friday?', 'With a view', 'The sea this morning', 'اسمعوا هذا'];
  await pass(DAY);
  await test.step('Monday: they post', async () => {
    await compose(dalia, 'Zemba', 'Tea on Friday?');
    await share(dalia);
    await compose(dalia, 'Check in', 'With a view');
    await dalia.getByLabel('Search places').fill('The old pier');
    await press(dalia, 'Use "The old pier"');
    await share(dalia);

    await compose(omar, 'Photo', 'The sea this morning');
    await press(omar, /^Add a photo/);
    // The wait is set up before the press that opens the chooser, or its event could be missed.
    const choosing = omar.waitForEvent('filechooser');
    await press(omar, /^Choose (photos|from)/);
    await (await choosing).setFiles(demoPhoto('sea'));
    await share(omar);

    await compose(huda, 'Zemba', 'اسمعوا هذا');
    await press(huda, 'More composer tools');
    await huda.getByRole('menuitem', { name: shownAs('Voice note') }).click();
    await press(huda, 'Record');
    // Waits for a digit other than zero after the dot, so that the recording is not stopped while
    // it is still empty.
    await expect(huda.getByText(/ · [1-9]/)).toBeVisible();
    await press(huda, 'Stop recording', 'Use recording');
    await share(huda);

    await pass(2 * HOUR);
    // Twelve checks: each of the four posts on each of the three pages, its author's included.
    for (const page of friends) for (const post of posts) await expect(article(page, post)).toBeVisible();
  });

  await test.step('and answer', async () => {
    await huda.getByText('Tea on Friday?').click();
    await field(huda, 'Reply').fill('أكيد، أجيب الكيك');
    await press(huda, 'Send');
    await omar.getByText('Tea on Friday?').click();
    await expect(omar.getByText('أكيد، أجيب الكيك').filter({ visible: true })).toBeVisible();
    // The reply and the heart come from two different friends, and dalia must find both in her
    // inbox.
    await press(omar, /^React or reply/, 'React heart');
    await openTab(dalia, 'Inbox');
    await expect(dalia.getByText('أكيد، أجيب الكيك').filter({ visible: true })).toBeVisible();
    await expect(dalia.getByText('loved your thought')).toBeVisible();
    // Only these two have opened the post. Dalia has merely changed tabs and has no screen to
    // leave.
    await goBack(huda, 1);
    await goBack(omar, 1);
  });

  // Grows on Saturday by a fourth message, so the new phone is checked against all that was sent
  // until then.
  const messages = ['Friday at six?', 'At seven, please', 'سبعة ممتاز'];
  await pass(DAY);
  await test.step('Tuesday: they set a PIN and chat', async () => {
    // All three have their PIN before the group is made.
    await onAll(setPin);
    await press(dalia, 'New chat', 'omar', 'huda', 'Create group');
    await write(dalia, messages[0]);
    for (const [page, answer] of [
      [omar, messages[1]],
      [huda, messages[2]],
    ] as const) {
      await page.getByText(messages[0]).click();
      await write(page, answer);
    }
    for (const page of friends)
      for (const message of messages) await expect(article(page, message)).toBeVisible();
    await onAll((page) => goBack(page, 1));
    await onAll((page) => openTab(page, 'Timeline'));
  });

  await pass(DAY);
  await test.step('Wednesday: a Poof is seen and answered, and has vanished a day later', async () => {
    await openCamera(omar);
    await expect(button(omar, 'Take photo')).toBeEnabled();
    await press(omar, 'Take photo');
    await field(omar, 'Caption').fill('Look where I am');
    await press(omar, /^Poof it/);
    await expect(field(omar, 'Caption')).toBeHidden();
    // The button with the author's name in an article of the timeline. Its accessible description
    // tells whether a Poof of his is still unseen.
    const ring = (page: Page) => page.getByRole('article').getByRole('button', { name: 'omar' }).first();
    for (const page of [dalia, huda]) {
      // The Poof was sent after these pages last looked for news.
      await comeBack(page);
      await expect(ring(page)).toHaveAccessibleDescription(shownAs('New Poof'));
      await ring(page).click();
      await expect(page.getByText('Look where I am')).toBeVisible();
    }
    // Dalia still has the Poof open from the loop above, so she can answer it there.
    await press(dalia, 'Reply');
    await dalia.getByPlaceholder('Reply before 24h ends…').fill('Lucky you');
    await press(dalia, 'Send reply');
    await openTab(omar, 'Inbox', 'Notifications');
    await expect(omar.getByText('replied to your Poof')).toBeVisible();
    await pass(DAY);
    for (const page of [dalia, huda]) {
      await page.reload();
      // Awaited first: on a page that is still loading, the check after it would pass for want of
      // any content.
      await expect(article(page, posts[0])).toBeVisible();
      await expect(ring(page)).not.toHaveAccessibleDescription(shownAs('New Poof'));
    }
  });

  await test.step('Thursday: they play three tables to the end', async () => {
    // Every player must have seen the result before the first one leaves the table.
    const results = async (...pages: Page[]) => {
      for (const page of pages) await expect(page.getByTestId('result-card')).toBeVisible();
      for (const page of pages) await goBack(page, 1);
    };
    await onAll(openSettings);
    await onAll((page) => press(page, 'Zemb Arcade', 'Skip'));
    await openTable(dalia, 'dalia', 'Tic-Tac-Toe', omar);
    // Even turns are dalia's and odd ones omar's. She takes squares 1, 2 and 3, the top row, while
    // he has 4 and 5, so her third move ends the game.
    for (const [turn, square] of [1, 4, 2, 5, 3].entries())
      await press(turn % 2 ? omar : dalia, `Square ${square}`);
    await results(dalia, omar);

    await openTable(huda, 'huda', 'Connect 4', omar);
    // Huda drops into column 1 on turns 0, 2, 4 and 6, and has four on top of each other before
    // omar's fourth turn. He fills column 2.
    for (const turn of [0, 1, 2, 3, 4, 5, 6]) {
      // Omar is cut off just while huda makes her second move and is back before his own, so he
      // can go on only if he catches up with what he missed.
      await omar.context().setOffline(turn === 2);
      await press(turn % 2 ? omar : huda, new RegExp(`^(Column|العمود) ${(turn % 2) + 1}$`));
    }
    await results(huda, omar);

    const id = await openTable(omar, 'omar', 'Zemb One', dalia, huda);
    // The hands are dealt by the test, as shuffled ones could not be played by a script. Seat 0 is
    // the host. Red 1, 2, 3 and 4 go round the table once and back to omar, whose second card is
    // his last, so he wins on the fourth move.
    const red = (value: number) => ({ id: `r${value}`, color: 'red', value: String(value) });
    const hands = { 0: [red(1), red(4)], 1: [red(2), red(5)], 2: [red(3), red(6)] };
    await server.door(`table/${id}`, { state: { hands, activeColor: 'red', turnSeat: 0 } });
    // The pattern holds both word orders, colour first in English and number first in Arabic, as
    // huda plays here too.
    for (const [turn, page] of [omar, dalia, huda, omar].entries())
      await press(page, new RegExp(`^(red ${turn + 1}|${turn + 1} أحمر)$`));
    await results(omar, dalia, huda);
    // Leaves the arcade, the settings and the profile, the way that `openSettings` and the arcade
    // button came.
    await onAll((page) => goBack(page, 3));
  });

  await pass(DAY);
  await test.step('Friday: a film is noted, and seen in the evening', async () => {
    await openTab(dalia, 'Vozez Izir');
    await press(dalia, 'Search');
    await dalia.getByLabel('Search titles').fill('lemons');
    await dalia.getByRole('link', { name: /Nine Lemons/ }).click();
    await press(dalia, 'Track');
    await dalia.getByRole('menuitem', { name: 'Watchlist' }).click();
    await expect(button(dalia, 'Watchlist')).toBeVisible();
    // The film's screen stays open over these hours, and its status must still be there to be
    // changed.
    await pass(3 * HOUR);
    await press(dalia, 'Watchlist');
    await dalia.getByRole('menuitem', { name: 'Watched' }).click();
    await expect(button(dalia, 'Watched')).toBeVisible();
    await goBack(dalia, 2);
    await openTab(dalia, 'Timeline');
  });

  await pass(DAY);
  await test.step('Saturday: one loses the connection, and posts and writes all the same', async () => {
    // A post and a message behave differently without a connection. The post is queued and goes
    // out by itself, while the message stays in its field with an error and has to be sent again
    // by hand.
    await omar.context().setOffline(true);
    await compose(omar, 'Zemba', 'From the middle of nowhere');
    await press(omar, 'Share moment', 'Post when online');
    await expect(omar.getByText('Waiting to post')).toBeVisible();
    await openTab(omar, 'Inbox', 'Messages');
    // The chat is opened by its latest message.
    await omar.getByText(messages[2]).click();
    await write(omar, 'No signal up here');
    await expect(omar.getByText("Couldn't reach Zemb").last()).toBeVisible();
    await expect(field(omar, 'Message')).toHaveValue('No signal up here');
    await omar.context().setOffline(false);
    await press(omar, 'Send');
    await expect(article(omar, 'No signal up here')).toBeVisible();
    messages.push('No signal up here');
    await goBack(omar, 1);
    await openTab(omar, 'Timeline');
    // Nobody presses anything for this. The queue goes out in its own time after the connection
    // returns, hence the longer limit.
    await expect(article(omar, 'From the middle of nowhere')).toBeVisible({ timeout: 30_000 });
  });

  await pass(DAY);
  await test.step('Sunday: a new phone has all of the week', async () => {
    const phone = await anotherDevice();
    // This phone is not among the friends, so `pass` has never set its clock. Advancing by 0 reads
    // the server's time without moving it, and it is set before the first load.
    await phone.clock.setSystemTime((await server.door<{ now: string }>('clock', { advanceMs: 0 })).now);
    await phone.goto(server.origin);
    await press(phone, 'Log in');
    await phone.getByLabel('Username or email').fill('dalia');
    await phone.getByLabel('Password', { exact: true }).fill(PASSWORD);
    await press(phone, 'Log in', 'Skip tour');
    // Tall enough to hold the week's posts at once, so the oldest need no scrolling.
    await phone.setViewportSize({ width: 390, height: 2500 });
    for (const post of [...posts, 'From the middle of nowhere'])
      await expect(article(phone, post)).toBeVisible();
    await openTab(phone, 'Inbox', 'Messages');
    // The password alone does not bring the old messages: the history opens with the PIN that
    // dalia set on her first device.
    await phone.getByLabel('Message PIN').fill(PIN);
    await press(phone, 'Unlock history');
    await phone.getByText(messages[3]).click();
    for (const message of messages) await expect(article(phone, message)).toBeVisible();
    await goBack(phone, 1);
    await openTab(phone, 'Vozez Izir');
    await press(phone, 'Lists');
    await phone.getByRole('menuitem', { name: 'Watched' }).click();
    await openTab(phone, 'Movies');
    await expect(phone.getByRole('link', { name: 'Nine Lemons' })).toBeVisible();
  });

  await test.step('and they sign out', async () => {
    // The new phone is not in this list and stays signed in.
    for (const page of friends) {
      await openSettings(page);
      await press(page, 'Sign out');
      // The dialog's button has the same name as the one that opened it, so it is sought inside
      // the dialog.
      await page
        .getByRole('alertdialog')
        .getByRole('button', { name: shownAs('Sign out') })
        .click();
      await expect(button(page, 'Sign up')).toBeVisible();
    }
  });
});
