// The ways that lead through several features.
import { readFileSync } from 'node:fs';
import type { Route } from '@playwright/test';
import { accountCode } from '@/core/account';
import { BOOFS } from '@/poofs/boof';
import { button, goTo, onNextSend, PASSWORD, publish, signOut, signUp } from '../app';
import { expect, type Page, test } from '../arcade/table';
import { caption, compose, demoPhoto, feedOf, pickFiles, share, shareAndWait } from '../sharing/composer';

/**
 * Devices opened without this are asked for the Message PIN before they can write, which the PIN
 * test relies on by leaving it out.
 */
const DEVICE = { messages: true };

/**
 * The clicks follow one another in the given order, each awaited, so a name may belong to a button
 * that only the click before it brings up. Where several buttons match, the last in the document
 * is taken, since a screen below the open one may hold a button of the same name.
 */
async function press(page: Page, ...names: (string | RegExp)[]) {
  for (const name of names) await button(page, name).last().click();
}

const openTab = (page: Page, name: string) => page.getByRole('tab', { name }).click();
/** Screens that lie under the open one are still in the page. */
const shown = (page: Page, text: string | RegExp) => page.getByText(text).filter({ visible: true });

/**
 * The upload goes through the page's own request client, which shares the cookies of its browser
 * context, so the Poof belongs to whoever is signed in there. It needs no app on the screen.
 */
async function poof(page: Page, caption: string) {
  const file = { name: 'sea.webp', mimeType: 'image/webp', buffer: readFileSync(demoPhoto('sea')) };
  await expect(
    await page.request.post(BOOFS, { multipart: { audience: 'friends', caption, file } }),
  ).toBeOK();
}

test('a newcomer finds a friend, posts, and is led from the inbox to her comment', async ({
  server,
  openAs,
  anotherDevice,
  cast,
}) => {
  await cast('noura');
  const noura = await openAs('noura');
  const sami = await anotherDevice();
  await sami.goto('/');
  await signUp(sami, server, 'sami_new');
  await press(sami, 'Skip tour');

  await goTo(sami, '/profile/noura');
  await press(sami, 'Add friend');
  await expect(button(sami, 'Requested')).toBeVisible();
  await openTab(noura, 'Inbox');
  await press(noura, 'Accept friend request');
  await expect(noura.getByText("You're now friends with")).toBeVisible();

  await press(sami, 'Back');
  await compose(sami, 'Zemba');
  await caption(sami).fill('My first words');
  await shareAndWait(sami);
  await noura.goto('/');
  await noura.getByText('My first words').click();
  await noura.getByRole('textbox', { name: 'Reply' }).fill('Welcome!');
  await press(noura, 'Send');
  await expect(noura.getByLabel('Comment by Noura')).toBeVisible();

  await openTab(sami, 'Inbox');
  await sami.getByRole('link', { name: /commented.*Welcome!/ }).click();
  await expect(sami.getByLabel('Comment by Noura')).toContainText('Welcome!');
});

test('a post sent into a chat is confirmed there, opens, and is gone once it is deleted', async ({
  server,
  openAs,
  cast,
  expectedErrors,
}) => {
  expectedErrors.push('status of 404');
  await cast('noura', 'sami');
  const chat = await server.conversation({ members: ['noura', 'sami'], lines: [{ by: 'sami', body: 'Hi' }] });
  const sami = await openAs('sami', `/chat/${chat}`, DEVICE);
  const id = await publish(sami, { body: 'Worth repeeting' });
  const noura = await openAs('noura', `/post/${id}`, DEVICE);
  // Listening starts before Noura sends anything, because a response that arrives before
  // `waitForResponse` is called would be missed. The promise is awaited only after her last click.
  const confirmed = sami.waitForResponse('**/rezemb-card');
  await press(noura, 'Post actions');
  await expect(button(noura, 'Send to chat')).toBeVisible();
  // The text is changed while Noura's page still holds the old spelling and her menu is already
  // open. The chat must then show "repeating", so the card has to take the post's current words
  // and not those Noura saw.
  const corrected = { data: { body: 'Worth repeating' }, headers: { origin: server.origin } };
  await expect(await sami.request.patch(`/api/mobile/posts/${id}`, corrected)).toBeOK();
  await press(noura, 'Send to chat');
  await noura.getByRole('dialog').getByRole('button', { name: 'Sami' }).click();

  expect((await confirmed).ok()).toBe(true);
  await expect(sami.getByRole('article').getByText('Worth repeating')).toBeVisible();
  await press(sami, 'Open post');
  await expect(sami).toHaveURL(`/post/${id}`);

  await press(sami, 'Post actions', 'Delete');
  await sami.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  // Deleting leads back to the chat from which the post was opened. The reload then drops what the
  // page held in memory, so the notice must come from what is loaded anew.
  await expect(sami).toHaveURL(`/chat/${chat}`);
  await sami.reload();
  await expect(sami.getByText(/^This post was deleted/)).toBeVisible();
  await expect(sami.getByText('Worth repeating')).toBeHidden();
});

test('a device that needs the Message PIN is led to it from wherever a message begins', async ({
  server,
  openAs,
  cast,
}) => {
  await cast('noura', 'sami');
  const chat = await server.conversation({ members: ['noura', 'sami'], lines: [{ by: 'sami', body: 'Hi' }] });
  const noura = await openAs('noura');
  await openTab(noura, 'Vozez Izir');
  await noura.getByRole('tab', { name: 'Next', exact: true }).first().click();
  // The question for the PIN is turned down once and the invitation tried again, so a refusal must
  // not keep the question from coming back. Only the second time does Noura go on to the PIN.
  await press(noura, 'Watch tonight invite', 'Invite', 'Not now', 'Invite', 'Enter PIN');
  await expect(noura).toHaveURL('/settings/message-pin');
  await noura.goto('/profile/sami');
  await press(noura, 'Message', 'Enter PIN');
  await noura.getByLabel('Message PIN', { exact: true }).fill('2468');
  await press(noura, 'Unlock history');
  await expect(button(noura, 'Change PIN')).toBeVisible();
  await noura.goBack();
  await press(noura, 'Message');
  await expect(noura).toHaveURL(`/chat/${chat}`);
});

test('an invitation in a chat leads to the table, and the result to the timeline', async ({
  server,
  cast,
  onlineTable,
  openArcade,
}) => {
  await cast('noura', 'sami');
  const chat = await server.conversation({ members: ['noura', 'sami'], lines: [{ by: 'sami', body: 'Hi' }] });
  const table = await onlineTable({ game: 'tictactoe', players: ['noura'], lobby: true });
  const sami = await openArcade('sami', `/chat/${chat}`, DEVICE);
  const noura = await table.open('noura', DEVICE);
  await press(noura, 'Invite in chat');
  await noura.getByRole('checkbox', { name: /@sami/ }).click();
  await press(noura, 'Invite selected (1)');

  await press(sami, /^Zemb Arcade Tic-Tac-Toe/, 'Join table');
  await expect(noura.getByText('2 of 2 seated')).toBeVisible();
  await noura.keyboard.press('Escape');
  await press(noura, 'Start');
  // `entries()` pairs each square with its turn, counted from 0: even turns are Noura's (1, 2, 3),
  // odd ones Sami's (4, 5). She completes her row with the fifth move, before he has a third.
  for (const [turn, square] of [1, 4, 2, 5, 3].entries())
    await press(turn % 2 ? sami : noura, `Square ${square}`);
  await press(sami, 'Back');
  await expect(button(sami, 'Zemb Arcade Tic-Tac-Toe, Finished')).toBeVisible();
  await press(noura, 'Post to Timeline', 'Continue');
  await caption(noura).fill('Three in a row');
  await shareAndWait(noura);

  await sami.goto('/');
  await expect(button(sami, 'View photo')).toBeVisible();
  expect(await feedOf(sami)).toContainEqual(
    expect.objectContaining({ kind: 'photo', body: 'Three in a row' }),
  );
});

test('a group for an invitation is one group with one message, however often that fails', async ({
  server,
  cast,
  onlineTable,
  expectedErrors,
}) => {
  expectedErrors.push('net::ERR');
  await cast('noura', 'sami', 'reem');
  for (const friend of ['sami', 'reem'])
    await server.conversation({ members: ['noura', friend], lines: [{ by: friend, body: 'Hi' }] });
  const table = await onlineTable({ game: 'dominoes', players: ['noura'], lobby: true });
  const noura = await table.open('noura', DEVICE);
  await press(noura, 'Invite in chat');
  for (const name of [/@sami/, /@reem/]) await noura.getByRole('checkbox', { name }).click();
  const sends = '**/api/mobile/messages/*/messages';
  // It never leaves, then only its answer is lost.
  for (const cut of [(call: Route) => call.abort(), (call: Route) => call.fetch().then(() => call.abort())]) {
    // Both cuts look the same to the page, a failed call, but after the second the server already
    // has the message. Pressing the button again must therefore find the group made earlier and
    // must not add the message a second time.
    await onNextSend(noura, sends, cut);
    await press(noura, 'New group and invite (2)');
    await expect(noura.getByRole('dialog').getByText(/Couldn't reach Zemb/)).toBeVisible();
    await noura.unroute(sends);
  }
  await press(noura, 'New group and invite (2)');
  await expect(noura.getByText('Sent 1 invite.')).toBeVisible();
  const { threads } = await (await noura.request.get('/api/mobile/messages')).json();
  const groups = threads.filter(({ isGroup }: { isGroup: boolean }) => isGroup);
  expect(groups).toHaveLength(1);
  await noura.goto(`/chat/${groups[0].id}`);
  // One article after three presses shows that the message whose answer was lost and the last try
  // count as one. The empty text field shows that no failed try left its words behind as a draft.
  await expect(noura.getByRole('article')).toHaveCount(1);
  await expect(noura.getByRole('textbox', { name: 'Message', exact: true })).toHaveValue('');
});

test('who is blocked is gone from timeline, comments, inbox, Poofs and tables, and the chat is closed', async ({
  server,
  cast,
  onlineTable,
  openArcade,
}) => {
  await cast('noura', 'sami', 'reem');
  const lines = [{ by: 'sami', body: 'Hello' }];
  const chat = `/chat/${await server.conversation({ members: ['noura', 'sami'], lines })}`;
  await onlineTable({ game: 'dominoes', players: ['sami'], lobby: true });
  const sami = await openArcade('sami', chat, DEVICE);
  const noura = await openArcade('noura', 'about:blank', DEVICE);
  await publish(sami, { body: 'Wind at last' });
  await poof(sami, 'Look');
  const id = await publish(noura, { body: 'Dates from the garden' });
  await server.callAs('sami', `posts/${id}/comments`, { body: 'Too sweet' });
  await server.callAs('reem', `posts/${id}/comments`, { body: 'Keep me some' });

  // The app runs on through the block, so whatever it has seen of him is still in its memory.
  await noura.goto('/');
  // A locator looks anew each time it is used, so this one serves for both checks: attached before
  // the block, and none left in the page after it.
  const ring = button(noura, /^Sami/).locator('linearGradient');
  // The list is walked twice, before and after the block. The first walk proves that `his` can be
  // found at each place and brings it into the app's memory; the second expects it gone while
  // `stays` remains. `back` marks the screens that are opened on top and must be left before the
  // next is opened.
  const places = [
    { open: () => openTab(noura, 'Inbox'), his: 'Too sweet', stays: 'Keep me some' },
    { open: () => openTab(noura, 'Timeline'), his: 'Wind at last', stays: 'Dates from the garden' },
    { open: () => goTo(noura, `/post/${id}`), his: 'Too sweet', stays: 'Keep me some', back: true },
    { open: () => goTo(noura, '/arcade'), his: /Sami · \d seats? left/, stays: 'New table', back: true },
  ];
  await expect(ring.first()).toBeAttached();
  for (const { open, his, back } of places) {
    await open();
    await expect(shown(noura, his).first()).toBeVisible();
    if (back) await press(noura, 'Back');
  }

  await goTo(noura, '/profile/sami');
  await press(noura, 'Profile menu');
  await noura.getByRole('menuitem', { name: 'Block' }).click();
  await press(noura, 'Block');
  await expect(button(noura, 'Unblock')).toBeVisible();
  await press(noura, 'Back');

  for (const { open, his, stays, back } of places) {
    await open();
    // Waiting for what stays comes first: an unfinished screen shows nothing of Sami either, and
    // the counts of 0 below would pass too early.
    await expect(shown(noura, stays).first()).toBeVisible();
    await expect(shown(noura, his)).toHaveCount(0);
    await expect(shown(noura, /Sami/)).toHaveCount(0);
    if (back) await press(noura, 'Back');
  }
  await expect(ring).toHaveCount(0);
  expect((await (await noura.request.get(BOOFS)).json()).authors).toEqual([]);
  await goTo(noura, chat);
  // Sami's page has been given no step since the block, so it must learn of it by itself; hence
  // the longer wait.
  for (const page of [noura, sami]) {
    await expect(page.getByText('This conversation is blocked.')).toBeVisible({ timeout: 30_000 });
    await expect(page.getByRole('textbox', { name: 'Message', exact: true })).toHaveCount(0);
  }
});

/** A phone stays one of its person's devices: it keeps what it knows of message keys, and which settings it has synced. */
const KEPT_FOR_A_RETURN = /^zemb\.(messages\.(keyring|known|guarded|devices|setup)|settings-sync)\./;

/** All that the browser keeps for the app, by name; files with their contents. */
const keptOn = (page: Page) =>
  page.evaluate(async () => {
    const answerOf = <T>(asked: IDBRequest<T>) =>
      new Promise<T>((resolve) => asked.addEventListener('success', () => resolve(asked.result)));
    const kept: Record<string, string> = { ...localStorage, ...sessionStorage };
    for (const { name } of await indexedDB.databases()) {
      const database = await answerOf(indexedDB.open(name!));
      for (const store of database.objectStoreNames) {
        const rows = database.transaction(store).objectStore(store);
        // Both requests are made before either is awaited, within one transaction, so no write can
        // come between them. Both answer in key order, which lets the index of a value find its
        // key.
        const [keys, values] = await Promise.all([answerOf(rows.getAllKeys()), answerOf(rows.getAll())]);
        for (const [index, value] of values.entries())
          kept[String(keys[index])] = value instanceof Blob ? await value.text() : JSON.stringify(value);
      }
      // A connection left open would hold up a later deletion of the database by the app.
      database.close();
    }
    for (const name of await caches.keys()) {
      for (const { url } of await (await caches.open(name)).keys()) kept[url] = '';
    }
    return kept;
  });

test('after a sign-out the next person finds nothing of the first', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('status of 503');
  const { noura: id } = await server.people(
    { username: 'noura', displayName: 'Noura' },
    { username: 'fatima', displayName: 'Fatima' },
  );
  await server.people({ username: 'sami', displayName: 'Sami' });
  const lines = [{ by: 'fatima', body: 'Private greeting' }];
  const chat = await server.conversation({ members: ['noura', 'fatima'], lines });
  const page = await openAs('noura', 'about:blank', DEVICE);
  const postId = await publish(page, { body: 'Private thought' });
  await poof(page, 'Private moment');
  await server.callAs('fatima', `posts/${postId}/comments`, { body: 'Private comment' });

  await page.goto('/');
  await compose(page, 'Photo');
  await pickFiles(page, demoPhoto('balcony'));
  await expect(button(page, 'Photo options, 1 photos')).toBeVisible();
  await caption(page).fill('Private draft');
  // The server never sees this post: the route answers in its place with 503, so photo and caption
  // remain unsent, like the reply and the message that are typed below and left in their fields.
  await page.route('**/api/mobile/posts', (route) => route.fulfill({ json: {}, status: 503 }));
  await share(page);
  await press(page, 'OK');
  await openTab(page, 'Inbox');
  await page.getByRole('link', { name: /Private comment/ }).click();
  await page.getByRole('textbox', { name: 'Reply' }).fill('Private answer');
  await goTo(page, `/chat/${chat}`);
  await expect(shown(page, 'Private greeting')).toBeVisible();
  await page.getByRole('textbox', { name: 'Message', exact: true }).fill('Private reply');
  await goTo(page, '/profile/me');
  await press(page, 'Settings');
  // Names long enough not to turn up among random letters.
  const hers = /Private (greeting|thought|moment|comment|draft|answer|reply)|noura|fatima/i;
  const ids = [id, accountCode(id)];
  // An entry counts when its name or its value gives her away, but only its name is returned. An
  // entry `x` whose value contains "Private draft" yields `['x']`, while `zemb.messages.known.x`
  // would be dropped at the end, as the device may keep it.
  const traces = async () =>
    Object.entries(await keptOn(page))
      .filter(([name, value]) => hers.test(name + value) || ids.some((id) => (name + value).includes(id)))
      .map(([name]) => name)
      .filter((name) => !KEPT_FOR_A_RETURN.test(name));
  // If nothing were found before the sign-out, an empty list after it would prove nothing.
  expect(await traces()).not.toEqual([]);

  await signOut(page);
  await press(page, 'Log in');
  // From here on nothing of hers may show, not even for one frame.
  await page.evaluate((hers) => {
    // The set and its observer live in this window only, so every step from here to the reading of
    // `glimpses` has to stay within the running app; a page load would end the watch.
    const glimpses = new Set<string>();
    Object.assign(window, { glimpses });
    // An observer is called after a batch of changes but before the browser paints, so it meets
    // whatever text a frame would show. It reads the markup of the whole body, attributes and
    // hidden screens included.
    new MutationObserver(() => {
      const [found] = hers.exec(document.body.innerHTML) ?? [];
      if (found) glimpses.add(`${found} at ${location.pathname}`);
    }).observe(document.body, { subtree: true, childList: true, characterData: true });
  }, hers);
  await page.getByLabel('Username or email').fill('sami');
  await page.getByLabel('Password', { exact: true }).fill(PASSWORD);
  await press(page, 'Log in');
  await compose(page, 'Photo');
  await expect(caption(page)).toHaveValue('');
  await expect(button(page, 'Add a photo or video')).toBeVisible();
  await page.keyboard.press('Escape');
  await openTab(page, 'Inbox');
  await expect(page.getByText("You're all caught up.")).toBeVisible();
  await openTab(page, 'Messages');
  await press(page, 'Later');
  await goTo(page, '/profile/me');
  await press(page, 'Settings');
  await expect(button(page, 'Sign out')).toBeVisible();
  expect(await page.evaluate('[...glimpses]')).toEqual([]);
  // Clearing may still be going on when the screens are ready, so the search is repeated until
  // nothing is left.
  await expect.poll(traces).toEqual([]);
});
