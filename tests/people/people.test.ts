/*
 * Lets people meet, befriend, follow and block each other, and change what others see of them. The
 * people are put on the server first, pages are opened in their names, and what one of them does
 * is looked for on the screen of whoever should hear of it, or should not. Acts that need no
 * screen go straight to the server. Where the moment matters, a route holds a request or spoils
 * its answer, and it is set up before the tap that sends the request.
 */
import { DEMO_FRIEND_CODE } from '../../server/profiles/demo';
import {
  boxOf,
  button,
  expect,
  goTo,
  logIn,
  loseAnswer,
  onNextSend,
  type Page,
  publish,
  tapUnread,
  test,
  turnTo,
} from '../app';
import { fingersOn } from '../poofs/poofs';

/**
 * The entries are taken in order, each looked for only after the tap on the one before, so an
 * entry that another one brings up can follow it. The page must show the profile menu already.
 */
async function fromMenu(page: Page, ...entries: string[]) {
  await button(page, 'Profile menu').click();
  for (const entry of entries) await page.getByRole('menuitem', { name: entry }).click();
}

test('strangers become friends, and after a block nothing of the other is left', async ({
  server,
  openAs,
}) => {
  // Without strangers, server.people leaves its people as friends, as the tests below rely on when
  // they look for the button 'Friends'.
  await server.door('people', { strangers: true, people: [{ username: 'noura' }, { username: 'sami' }] });
  const noura = await openAs('noura');
  await publish(noura, { body: 'Dates from the garden' });
  const sami = await openAs('sami', '/profile/noura');
  await publish(sami, { body: 'Wind at last' });
  await button(sami, 'Add friend').click();
  await expect(button(sami, 'Requested')).toBeVisible();
  // The request is only pending, so her posts stay hidden from him. The check above has waited for
  // the profile to take in the tap.
  await expect(sami.getByText('Dates from the garden')).toHaveCount(0);

  await noura.getByRole('tab', { name: 'Inbox' }).click();
  await expect(noura.getByText('visited your profile')).toBeVisible();
  const accept = button(noura, 'Accept friend request');
  // The request is held while the button is looked at, since it is disabled only between the tap
  // and the answer. This has to be in place before the tap, and call.continue lets the request go
  // on to the server.
  await onNextSend(noura, '**/profiles/*', async (call) => {
    await expect(accept).toBeDisabled();
    await call.continue();
  });
  await accept.click();
  await expect(noura.getByText("You're now friends with")).toBeVisible();
  await noura.getByRole('tab', { name: 'Timeline' }).click();
  // His post is older than the friendship and still arrives on her timeline.
  await expect(noura.getByText('Wind at last')).toBeVisible();

  await sami.goto('/inbox');
  await sami.getByText('is now your friend').click();
  await expect(sami.getByText('Dates from the garden')).toBeVisible();
  await fromMenu(sami, 'Block');
  // The entry in the menu only asks, and this button confirms.
  await button(sami, 'Block').click();
  await expect(button(sami, 'Unblock')).toBeVisible();
  await sami.goto('/');
  // His own post is awaited first. Without it, a timeline that is still loading would also have
  // nothing of noura in it, and the next line would prove nothing.
  await expect(sami.getByText('Wind at last')).toBeVisible();
  await expect(sami.getByText(/Dates from the garden|noura/)).toHaveCount(0);

  await noura.getByRole('tab', { name: 'Inbox' }).click();
  // The visit, the request and the new friendship were all from sami, so nothing remains.
  await expect(noura.getByText("You're all caught up.")).toBeVisible();
  await noura.goto('/');
  await expect(noura.getByText('Dates from the garden')).toBeVisible();
  await expect(noura.getByText(/Wind at last|sami/)).toHaveCount(0);
  await noura.goto('/profile/sami');
  await expect(noura.getByText('Profile unavailable')).toBeVisible();
  // Only the one who has blocked can undo it, and the other is not shown who it was.
  await expect(button(noura, 'Unblock')).toHaveCount(0);

  await sami.goto('/friends');
  await button(sami, 'Unblock').click();
  // The next tap in its place is to unblock nobody else.
  await expect(button(sami, 'Unblocked')).toBeDisabled();
  await sami.reload();
  // Unblocking does not bring the friendship back: after the reload his list is empty.
  await expect(sami.getByText('The people you share with will appear here.')).toBeVisible();
  await expect(sami.getByText('Blocked people')).toHaveCount(0);
});

test('whoever has gone on hears of a block that failed, also at their return to the app', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  // The browser logs the 503 that is made up below as an error, and here it is meant to happen.
  expectedErrors.push('status of 503');
  await server.people({ username: 'noura' }, { username: 'sami' });
  const noura = await openAs('noura', '/profile/sami');
  // Does nothing until a block is held. The route then puts the resolver of that very request
  // here, so each round lets go of its own.
  let leave = () => {};
  await noura.route('**/profiles/*', async (call) => {
    // Other requests to profiles pass on untouched, those without a body included, for which the
    // question mark is needed. The block itself never reaches the server, so sami can be blocked
    // afresh in the second round.
    if (call.request().postDataJSON()?.action !== 'block') return call.fallback();
    await new Promise<void>((resolve) => (leave = resolve));
    await call.fulfill({ status: 503, json: { error: 'Zemb rests.' } });
  });
  // In the first round she stays in the app on another screen, in the second the app itself is
  // hidden when the answer comes.
  for (const isAway of [false, true]) {
    const sent = noura.waitForRequest((call) => call.postDataJSON()?.action === 'block');
    await fromMenu(noura, 'Block');
    await button(noura, 'Block').click();
    await sent;
    await goTo(noura, '/');
    // The profile has to be gone before the answer is let go, or she would hear of it where she
    // asked.
    await expect(button(noura, 'Profile menu')).toBeHidden();
    if (isAway) await turnTo(noura, 'hidden');
    // It comes over the search, and stays where a finger was on its way there.
    else await tapUnread(noura, noura.getByRole('search'), "That didn't work.");
    // Listens before leave is called, as the answer may follow at once.
    const answer = noura.waitForResponse((met) => met.status() === 503);
    leave();
    await answer;
    const told = noura.getByText("That didn't work. Zemb rests.");
    if (isAway) {
      // It shows for a few seconds only, and nobody would see it now.
      await noura.waitForTimeout(500);
      await expect(told).toHaveCount(0);
      await turnTo(noura, 'visible');
    }
    // A tap puts the message away, so the next round begins without it.
    await told.click();
    await expect(told).toBeHidden();
    await goTo(noura, '/profile/sami');
  }
});

test('a profile that was left and opened again shows what then became of the friendship', async ({
  server,
  openAs,
}) => {
  await server.people({ username: 'noura' }, { username: 'sami' });
  const noura = await openAs('noura', '/');
  await goTo(noura, '/profile/sami');
  // A gate for the request: the function given to a Promise runs at once, so arrive is the real
  // resolver from here on, and whatever waits for onItsWay goes on when it is called.
  let arrive = () => {};
  const onItsWay = new Promise<void>((resolve) => {
    arrive = resolve;
  });
  // The pattern ends with the name, so addresses that go on after it, such as one ending in
  // /preview, are not held.
  await onNextSend(noura, /profiles\/sami$/, (call) => onItsWay.then(() => call.continue()));
  await button(noura, 'Friends').click();
  await button(noura, 'Remove friend').click();
  await button(noura, 'Back').click();
  await goTo(noura, '/profile/sami');
  // The server has not heard of the change yet, so the profile opened again still says 'Friends'.
  // That the button changes after arrive, with no further tap, is the point of the test.
  await expect(button(noura, 'Friends')).toBeVisible();
  arrive();
  await expect(button(noura, 'Add friend')).toBeVisible();
});

test('a status and a new portrait reach a friend, from whose card the profile opens', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('net::ERR');
  await server.people({ username: 'noura' }, { username: 'sami' });
  const noura = await openAs('noura', '/profile/me');
  await button(noura, 'Profile photo options').click();
  await noura.getByRole('menuitem', { name: 'Set status' }).click();
  await button(noura, 'heart').click();
  await noura.getByLabel('Short note').fill('Reading');
  await button(noura, 'Save status').click();
  await expect(button(noura, 'Set status')).toHaveText('Reading');

  await button(noura, 'Profile photo options').click();
  // The wait for the file chooser must exist before the tap that opens it, and is awaited only
  // afterwards.
  const choosing = noura.waitForEvent('filechooser');
  await noura.getByRole('menuitem', { name: 'Change profile photo' }).click();
  await (await choosing).setFiles('server/demo/pictures/posts/cat.webp');
  // An answer from the settings gets lost on the way, and the portrait still has to reach her
  // friend in the end.
  await loseAnswer(noura, '**/api/mobile/settings');
  // It only arrives once she is back on her timeline.
  const back = noura.waitForResponse('**/api/mobile/feed?*');
  // The upload is held until the feed has answered, so the sheet and the profile are both left
  // while the picture is still on its way. It applies once, and a repeated upload would pass
  // freely.
  await noura.route('**/api/upload', (call) => back.then(() => call.continue()), { times: 1 });
  await button(noura, 'Use photo').click();
  await noura.keyboard.press('Escape');
  await button(noura, 'Back').click();
  // She has published nothing in this test, yet one article has to show, and no second one in
  // spite of the lost answer.
  await expect(noura.getByRole('article')).toHaveCount(1);

  const sami = await openAs('sami', '/friends');
  await button(sami, 'Star').click();
  await expect(button(sami, 'Unstar')).toBeVisible();
  await button(sami, 'noura').click();
  await expect(sami.getByText('Reading')).toBeVisible();
  await button(sami, 'View avatar').click();
  // An image that is missing or broken has a natural width of 0, though its element may well be
  // visible. This proves that the new portrait was loaded.
  await expect(button(sami, 'Close avatar preview').locator('img')).not.toHaveJSProperty('naturalWidth', 0);
  await button(sami, 'Close').click();
  // Without HTTPS a browser has no clipboard to write to.
  const copied = sami.evaluate(() => {
    // With the clipboard gone the app has to copy by way of a selection, which fires the copy
    // event. The listener answers with the text selected at that moment, so this promise stays
    // open until the tap on 'Copy username' and is awaited only after it.
    Object.defineProperty(navigator, 'clipboard', { value: undefined });
    return new Promise((tell) => addEventListener('copy', () => tell(String(getSelection()))));
  });
  await button(sami, 'More').click();
  await button(sami, 'Copy username').click();
  expect(await copied).toBe('noura');
  await button(sami, 'Visit').click();
  await expect(sami.getByText('In Inner Circles')).toBeVisible();
  await button(sami, 'Back').click();
  // The profile was opened from the card, and Back leads to the list beneath and not to the card
  // again.
  await expect(sami).toHaveURL('/friends');
});

test('a status that was begun outlives its sheet until it is saved, and is not for the next account', async ({
  server,
  openAs,
}) => {
  await server.people({ username: 'noura' }, { username: 'sami' });
  const page = await openAs('noura', '/profile/me');
  const note = page.getByLabel('Short note');
  const openSheet = async () => {
    await button(page, 'Profile photo options').click();
    await page.getByRole('menuitem', { name: 'Set status' }).click();
  };
  await openSheet();
  await note.fill('Half a thought');
  // A point in the corner of the page, outside the sheet: a tap there closes it without saving.
  await page.mouse.click(20, 20);
  await expect(note).toBeHidden();
  await openSheet();
  await expect(note).toHaveValue('Half a thought');
  // As the tour has told a newcomer.
  const title = page.getByRole('heading', { name: 'Your status' });
  // While the sheet rises, a finger would miss it.
  await title.click({ trial: true });
  // The trial has waited for the heading to stand still without tapping it, so the place measured
  // now is where the finger will find it.
  const { x, y } = await boxOf(title);
  // Straight down by 200 pixels from the heading, which pulls the sheet shut. This is the second
  // way to close it without saving.
  await (await fingersOn(page)).drag([x, y], [x, y + 200]);
  await expect(note).toBeHidden();
  await openSheet();
  await note.fill('Reading');
  await button(page, 'Save status').click();
  await expect(button(page, 'Set status')).toHaveText('Reading');
  await openSheet();
  // After a save the sheet opens with what was saved, and the words begun earlier do not come
  // back.
  await expect(note).toHaveValue('Reading');
  // Left unsaved on purpose: this draft lies in the same browser when the next account signs in.
  await note.fill('For nobody else');
  await page.keyboard.press('Escape');

  await goTo(page, '/settings');
  await button(page, 'Sign out').click();
  // The question that the first tap opens has a button of the same name, and the later of the two
  // is the one that confirms.
  await button(page, 'Sign out').last().click();
  await logIn(page, 'sami');
  await expect(page).toHaveURL('/');
  await goTo(page, '/profile/me');
  await openSheet();
  // Neither the draft nor the saved status of noura may show for sami.
  await expect(note).toHaveValue('');
});

test('a card is written and designed on one’s own profile, and is there again after a reload', async ({
  server,
  openAs,
}) => {
  await server.people({ username: 'noura' });
  const page = await openAs('noura', '/profile/me');
  await fromMenu(page, 'Card creator');
  await button(page, 'New card').click();
  await page.getByLabel('Card name').fill('Eid');
  await page.getByLabel('Card words').fill('Many happy returns');
  await button(page, 'Design card').click();
  await button(page, 'Paper color #17503A').click();
  await page.getByLabel('Add text layer').fill('From all of us');
  // Leaves the design without saving it. Opened again, it must still hold the text layer.
  await page.keyboard.press('Escape');
  await button(page, 'Design card').click();
  await expect(page.getByTestId('share-card')).toContainText('From all of us');
  await button(page, 'Save design').click();
  // The save is through once the card itself is back. A reload before that could come too early.
  await expect(button(page, 'Back to cards')).toBeVisible();

  // Drops everything that lived only in the page's memory.
  await page.reload();
  await fromMenu(page, 'Card creator');
  await button(page, 'Eid').click();
  await button(page, 'Design card').click();
  await expect(page.getByTestId('share-card')).toContainText('Many happy returns');
  // The browser gives colors in decimal: 17, 50 and 3A of the paper chosen above are 23, 80 and
  // 58.
  await expect(page.getByTestId('share-card')).toHaveCSS('background-color', 'rgb(23, 80, 58)');
  // Another color, this time closed without 'Save design'. The end of this test looks for it.
  await button(page, 'Paper color #1B2142').click();
  await button(page, 'Close').click();

  // Words without a name stay too, however their writer leaves.
  await button(page, 'Back to cards').click();
  await button(page, 'New card').click();
  await page.getByLabel('Card words').fill('Half a thought');
  await page.keyboard.press('Escape');
  await expect(page.getByLabel('Card words')).toBeHidden();
  await fromMenu(page, 'Card creator');
  // Having no name, the card is listed under its own words.
  await expect(button(page, 'Half a thought')).toBeVisible();

  // So does a design that was left without being saved by itself.
  await page.reload();
  await fromMenu(page, 'Card creator');
  await button(page, 'Eid').click();
  await button(page, 'Design card').click();
  // The unsaved color from before: 1B, 21 and 42 are 27, 33 and 66.
  await expect(page.getByTestId('share-card')).toHaveCSS('background-color', 'rgb(27, 33, 66)');
});

test('older posts come without a gap after a new one has pushed the first page on, and as they are by then', async ({
  server,
  openAs,
}) => {
  await server.people({ username: 'noura' });
  const page = await openAs('noura');
  const ids: string[] = [];
  // One after the other, so the order is certain: ids[0] is 'Note 1.', the oldest, and ids[1] is
  // 'Note 2.'. Sent together, the notes could land in any order.
  for (let number = 1; number <= 24; number++) ids.push(await publish(page, { body: `Note ${number}.` }));
  // A window this tall has room for the whole list, so the articles can be counted without
  // scrolling.
  await page.setViewportSize({ width: 390, height: 4000 });
  await page.goto('/profile/me');
  await expect(page.getByRole('article')).toHaveCount(24);
  // From here the list on the screen is out of date in three ways: a new post has moved the others
  // down by one, the second oldest has other words, and the oldest is gone.
  await publish(page, { body: 'Note 25.' });
  await page.request.patch(`/api/mobile/posts/${ids[1]}`, { data: { body: 'The second note.' } });
  await page.request.delete(`/api/mobile/posts/${ids[0]}`);
  await fromMenu(page, 'Stats');
  await expect(page.getByText('#1 · 120 points')).toBeVisible();
  await button(page, 'Back').click();
  await expect(page.getByText('The second note.')).toBeVisible();
  // 24 and one new make 25, less the deleted one 24. A post lost where two pages meet would give
  // fewer, and one that came twice would give more.
  await expect(page.getByRole('article')).toHaveCount(24);
});

test('whoever is blocked is gone from the earlier notifications too', async ({ server, openAs }) => {
  await server.people({ username: 'noura' }, { username: 'badr' }, { username: 'sara' });
  const noura = await openAs('noura', '/inbox');
  const postId = await publish(noura, { body: 'Tea?' });
  const say = (who: string, body: string) => server.callAs(who, `posts/${postId}/comments`, { body });
  // Awaited by itself, so that it is older than all the cups.
  await say('sara', 'Mint, please');
  // Thirty at once are enough to push sara's comment off the first page, so it shows only after
  // the earlier ones are loaded.
  await Promise.all(Array.from({ length: 30 }, (_, cup) => say('badr', `Cup ${cup}`)));
  await button(noura, 'Load earlier notifications').click();
  const words = noura.getByText('Mint, please');
  await expect(words).toBeVisible();
  // Sent past the screen, which is neither tapped nor reloaded: the entry has to leave a page of
  // the list that was already loaded.
  await noura.request.post('/api/mobile/profiles/sara', { data: { action: 'block' } });
  await expect(words).toHaveCount(0);
  // Only those in sight are drawn, and which came first is chance.
  await expect(noura.getByText(/^Cup /).last()).toBeVisible();
});

test.describe('when the server says no', () => {
  // These refusals are brought about on purpose in the tests of this group.
  test.use({ expectedErrors: ['status of 422', 'status of 400', 'status of 404', 'ERR_FAILED'] });

  test('a public figure is asked with their code', async ({ server, openAs }) => {
    await server.demo();
    const page = await openAs('sami_waves', '/profile-card/reem_sings');
    await button(page, 'Add friend').click();
    // The tap on the card asks for nothing yet. It leads to the profile, and the same button there
    // opens the question for the code.
    await expect(page).toHaveURL(/\/profile\//);
    await button(page, 'Add friend').click();
    await expect(button(page, 'Send')).toBeDisabled();
    await page.getByPlaceholder('ZEMB-XXXX-XXXX').fill('ZEMB-WRNG-CODE');
    await button(page, 'Send').click();
    await expect(page.getByRole('dialog').getByText('That friend code is not right.')).toBeVisible();
    await button(page, 'Cancel').click();
    // The refusal goes away with the dialog and is not left on the profile.
    await expect(page.getByText('That friend code is not right.')).toBeHidden();
    await button(page, 'Add friend').click();
    // The code has a space on either side, as one that was pasted may have, and must be taken all
    // the same.
    await page.getByPlaceholder('ZEMB-XXXX-XXXX').fill(` ${DEMO_FRIEND_CODE} `);
    await button(page, 'Send').click();
    await expect(button(page, 'Requested')).toBeVisible();
  });

  test('a withdrawn request leaves the inbox when it is accepted too late', async ({ server, openAs }) => {
    await server.demo();
    const noura = await openAs('noura_k', '/inbox', { locale: 'en' });
    await expect(button(noura, 'Accept friend request')).toBeVisible();
    // From now on the inbox cannot be fetched again, so the withdrawn request stays on the screen
    // to be tapped. This has to come before the request is cancelled.
    await noura.route('**/api/mobile/notifications', (route) => route.abort());
    await server.callAs('faisal_m', 'profiles/noura_k', { action: 'cancel' });
    await button(noura, 'Accept friend request').click();
    await expect(noura.getByText('This friend request is no longer there.')).toBeVisible();
    // With no new list to be had, the entry must go because of the refused answer alone.
    await expect(noura.getByText('wants to be friends')).toHaveCount(0);
  });

  test('whoever has just been blocked is left no buttons that can only fail', async ({ server, openAs }) => {
    await server.people({ username: 'noura' }, { username: 'badr' });
    // The two begin as friends, and this leaves noura with a button to follow.
    await server.callAs('badr', 'profiles/noura', { action: 'unfriend' });
    const noura = await openAs('noura', '/');
    for (const address of ['/profile-card/badr', '/profile/badr']) {
      await goTo(noura, address);
      await expect(button(noura, 'Follow')).toBeVisible();
      // Only after the button is in sight, so that her screen knows nothing of the block when she
      // taps.
      await server.callAs('badr', 'profiles/noura', { action: 'block' });
      await button(noura, 'Follow').click();
      await expect(button(noura, 'Follow')).toBeHidden();
      // Makes the second round, on the full profile, start as the first did on the card.
      await server.callAs('badr', 'profiles/noura', { action: 'unblock' });
      await noura.goBack();
    }
  });

  test('a follow that went through is no failure when the card cannot be read again', async ({
    server,
    openAs,
  }) => {
    await server.demo();
    const page = await openAs('sami_waves', '/profile-card/reem_sings');
    await expect(button(page, 'Follow')).toBeVisible();
    // Set only once the card has loaded, and for a single request: the next reading of the card
    // fails, while the follow itself goes through to the server.
    await page.route('**/preview', (route) => route.fulfill({ status: 404, json: { error: 'Gone.' } }), {
      times: 1,
    });
    await button(page, 'Follow').click();
    await expect(page.getByText('HTTP 404 · Gone.')).toBeVisible();
    await button(page, 'Try again').click();
    // She has tapped 'Follow' only once. Reading the card again is enough to show that it went
    // through.
    await expect(button(page, 'Following')).toBeVisible();
  });
});

test.describe('with notifications allowed', () => {
  test.use({ permissions: ['notifications'] });

  test('one arrives through the channel and opens its post; what was missed comes once', async ({
    server,
    openAs,
    page,
  }) => {
    await server.people(...['noura', 'sami', 'omar', 'dalia', 'rana'].map((username) => ({ username })));
    // The system's shade is out of a test's reach.
    await page.addInitScript(() => {
      const shade: Notification[] = [];
      // Each new notification is a real one that is also kept in the list. All else asked of the
      // class, such as the permission, still comes from the browser's own.
      window.Notification = new Proxy(Notification, {
        construct(Real, [title, options]) {
          const notification = new Real(title, options);
          // Closing only takes it out of the list, which here counts as what is on display.
          notification.close = () => shade.splice(shade.indexOf(notification), 1);
          // The method push returns the new length, so the one just added lies at that length less
          // one: in an empty list push gives 1, and shade[0] is returned.
          return shade[shade.push(notification) - 1];
        },
      });
      Object.assign(window, { shade });
    });
    const shown = () => page.evaluate('shade.map(({ title, body }) => title + " " + body)');
    // This is the test's own page, the one that has the init script and that shown reads from.
    const noura = await openAs('noura', '/settings/notifications');
    await button(noura, 'Enable notifications').click();
    await expect(noura.getByText('Inbox notifications are enabled.')).toBeVisible();
    const postId = await publish(noura, { body: 'Dates from the garden' });

    await server.callAs('sami', `posts/${postId}/reactions`, { reaction: 'heart' });
    await expect.poll(shown).toEqual(['sami loved your thought']);
    // A click event on the notification itself does what a tap in the system's shade would do.
    await noura.evaluate('shade[0].dispatchEvent(new Event("click"))');
    await expect(noura).toHaveURL(`/post/${postId}`);

    // What is said there she sees as it comes.
    await expect(noura.getByRole('button', { name: 'Post actions' })).toBeVisible();
    await server.callAs('dalia', `posts/${postId}/comments`, { body: 'Keep some for me' });
    await server.callAs('rana', 'profiles/noura', { action: 'follow' });
    // Rana came after dalia and is alone in the list, so the comment on the open post was left out
    // and is not merely late.
    await expect.poll(shown).toEqual(['rana followed you']);
    await expect(noura.getByText('Keep some for me')).toBeVisible();

    // The app is closed while omar follows her. The next load begins with an empty list, so only
    // what was missed may appear there, and nothing that she was told before.
    await noura.goto('about:blank');
    await server.callAs('omar', 'profiles/noura', { action: 'follow' });
    await noura.goto('/');
    await expect.poll(shown).toEqual(['omar followed you']);
  });
});

test('a portrait that could not be loaded gives way to initials until the connection is back', async ({
  server,
  openAs,
  page,
  expectedErrors,
}) => {
  expectedErrors.push('Failed to load resource');
  await server.demo();
  // A flag is one sign to the eye but two code points, and the initials below must not cut it in
  // half.
  await server.callAs('maya_rose', 'settings', { action: 'profile', input: { displayName: '🇸🇦 Maya' } });
  const pictures = /\/(uploads|glyphs)\//;
  await page.route(pictures, (call) => call.abort());
  await openAs('layla_n', '/', { locale: 'en' });
  const portrait = button(page, "🇸🇦 Maya's profile").first().getByRole('img');
  await expect(portrait).toHaveText('🇸🇦M');
  // The pictures could be had again from here on, but nothing has told the page so.
  await page.unroute(pictures);
  const mark = page.waitForResponse('**/glyphs/badgePhoto*');
  // Going offline and back makes the browser report a restored connection, which is the sign to
  // try again.
  await page.context().setOffline(true);
  await page.context().setOffline(false);
  // Polled, as the picture replaces the initials only when it has arrived. Until then the width is
  // missing or 0.
  await expect
    .poll(() => portrait.evaluate((image: HTMLImageElement) => image.naturalWidth))
    .toBeGreaterThan(0);
  // The glyph had failed along with the portrait and has to be fetched again too.
  expect((await mark).ok()).toBe(true);
});

test('the card of a person shows that it loads, and Escape closes it', async ({ server, openAs, page }) => {
  await server.people({ username: 'noura' }, { username: 'sami' });
  // A handler that does nothing leaves the request without any answer, so the card goes on loading
  // for the whole test.
  await page.route('**/preview', () => {});
  await openAs('noura', '/profile-card/sami');
  const bar = page.getByRole('progressbar', { name: 'Loading profile' });
  const groundOf = (element: Element) => getComputedStyle(element).backgroundColor;
  // The bar has to stand out, so its ground must not be plain white.
  expect(await bar.evaluate(groundOf)).not.toBe('rgb(255, 255, 255)');
  await page.keyboard.press('Escape');
  await expect(page).toHaveURL('/');
  await expect(bar).toHaveCount(0);
});

test('a chat that is found late does not open over another screen', async ({ server, openAs }) => {
  await server.people({ username: 'noura' }, { username: 'sami' });
  const noura = await openAs('noura', '/profile/sami', { messages: true });
  const message = button(noura, 'Message');
  const found = noura.waitForResponse('**/messages/direct');
  // She leaves for the settings while the request is held, and only then may it go on. The chat is
  // thus certain to be found after the profile is gone.
  await onNextSend(noura, '**/messages/direct', async (call) => {
    await goTo(noura, '/settings');
    await expect(message).toBeHidden();
    await call.continue();
  });
  await message.click();
  // Waits for the body of the answer as well, so the half second below is counted from when the
  // page has all of it.
  await (await found).finished();
  // Time for what should not happen.
  await noura.waitForTimeout(500);
  await expect(noura).toHaveURL('/settings');

  await noura.goBack();
  // The same button works again, so the chat that was not opened has left nothing behind that
  // blocks it.
  await message.click();
  await expect(noura).toHaveURL(/\/chat\//);
});
