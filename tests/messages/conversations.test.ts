/*
 * Drives the list of conversations, the Message PIN and the account's devices in browser pages,
 * from unlocking history to swiping, deleting and starting chats. Most tests seed people and
 * conversations on the server and open one page for each device; a page opened with messages set
 * can read at once, one without has to be unlocked or makes its keys. What one device does is then
 * looked for on another, which often notices only when its reader comes back to it. The helpers at
 * the top find a row by its exact name and play the gestures on it.
 */
import { execFile } from 'node:child_process';
import { promisify } from 'node:util';
import { MINUTE } from '../../server/base/clock';
import { boxOf, button, comeBack, expect, goTo, onNextSend, type Page, signOut, test } from '../app';
import { fingersOn } from '../poofs/poofs';

/**
 * The first test enters this PIN without anyone having set it, so it has to be the one that seeded
 * accounts are given.
 */
const PIN = '2468';
const people = ['noura', 'omar', 'maya', 'sami'].map((username) => ({ username }));

/**
 * The name must be the whole text of an element inside the row. A row that merely mentions the
 * name in its last message does not count.
 */
const row = (page: Page, name: string) =>
  page.getByRole('button').filter({ has: page.getByText(name, { exact: true }) });
/**
 * Noura is a member of each conversation made here, as most tests look through her eyes. A larger
 * ago makes the line older, which decides the order of the list.
 */
const from = (by: string, body: string, ago = 0) => ({ members: [by, 'noura'], lines: [{ by, body }], ago });

/** All at once: a finger that a busy machine holds still for half a second would open the row's menu. */
async function swipe(page: Page, name: string, distance: number) {
  // Hovering waits until the row stands still and is in view. The events below are sent by script
  // and would not wait for that.
  await row(page, name).hover();
  await row(page, name).evaluate((target, distance) => {
    const { top } = target.getBoundingClientRect();
    let time = performance.now();
    const tell = (type: string, moved: number) => {
      // A swipe to the right starts at 80, one to the left at 320, so that both stay on the
      // screen: 200 to the right ends at 280, 150 to the left at 170.
      const clientX = (distance > 0 ? 80 : 320) + moved;
      const point = { clientX, clientY: top + 20, buttons: 1, bubbles: true, cancelable: true };
      const event = new MouseEvent(type, point);
      // Of two steps with one time only the first would count.
      time += 1;
      // An event's own time cannot be assigned, so a property on this one event covers it. The
      // time grows by 1 with each step, which makes the swipe a fast one.
      Object.defineProperty(event, 'timeStamp', { value: time });
      target.dispatchEvent(event);
    };
    tell('mousedown', 0);
    for (const share of [0.2, 0.6, 1]) tell('mousemove', share * distance);
    // A browser sends a click after the release, so the swipe does too. The row must not take it
    // for a tap that opens the conversation.
    for (const type of ['mouseup', 'click']) tell(type, distance);
  }, distance);
}

async function choose(page: Page, name: string, entry: string) {
  await row(page, name).click({ button: 'right' });
  await button(page, entry).click();
}

// The laptop is opened without the keys and the phone with them. The laptop goes through two wrong
// PINs and the right one, and the phone is told of the newcomer when its reader comes back.
test('a new browser is locked until it is given the PIN, and the other device is warned', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('/backup/open');
  await server.people(...people);
  const id = await server.conversation({ ...from('omar', 'Meet at the gate'), unread: { noura: 1 } });
  const laptop = await openAs('noura', `/chat/${id}`);
  await expect(laptop.getByText(/This message is locked/)).toBeVisible();
  // As over a phone's keyboard, and with more conversations than the screen is high.
  await laptop.setViewportSize({ width: 390, height: 320 });
  await laptop.getByLabel('Message PIN').fill('1111');
  await button(laptop, 'Unlock history').click();
  // In a low window it is not enough that the answer exists somewhere on the page; it has to be
  // where the reader can see it.
  await expect(laptop.getByText(/9 tries left/)).toBeInViewport();
  await laptop.goto('/messages');
  await expect(row(laptop, 'omar')).toBeAttached();
  await expect(laptop.getByText(/^Enter your Message PIN/)).toBeInViewport();
  const phone = await openAs('noura', '/messages', { messages: true });
  // What could not be read there is still unread.
  await expect(row(phone, 'omar')).toContainText('Meet at the gate1');

  await expect(button(laptop, 'Unlock history')).toBeDisabled();
  await expect(row(laptop, 'omar')).toContainText('Message');
  await laptop.getByLabel('Message PIN').fill('1112');
  await button(laptop, 'Unlock history').click();
  // The page was loaded anew after the first wrong PIN, yet the count goes on from 9 to 8 and does
  // not start over.
  await expect(laptop.getByText(/8 tries left/)).toBeInViewport();
  await laptop.getByLabel('Message PIN').fill(PIN);
  await laptop.getByLabel('Message PIN').press('Enter');
  await expect(row(laptop, 'omar')).toContainText('Meet at the gate');
  await expect(laptop.getByText(/tries left/)).toBeHidden();
  // Having been unlocked once, the device must stay so after a reload, without being asked for the
  // PIN again.
  await laptop.reload();
  await expect(row(laptop, 'omar')).toContainText('Meet at the gate');

  await comeBack(phone);
  await expect(phone.getByText('A new device can read your messages')).toBeVisible();
});

test('what comes into a chat that is open on a deserted computer is unread until its reader is back', async ({
  server,
  openAs,
}) => {
  await server.people(...people);
  const id = await server.conversation(from('omar', 'Ready?'));
  const [computer, omar] = [
    await openAs('noura', `/chat/${id}`, { messages: true }),
    await openAs('omar', `/chat/${id}`, { messages: true }),
  ];
  // Asks the server with the computer's own session, so the count does not depend on what the page
  // shows. There is only one conversation, hence the first.
  const unread = async () => {
    const { threads } = await (await computer.request.get('/api/mobile/messages')).json();
    return threads[0].unreadCount;
  };
  await expect(computer.getByText('Ready?')).toBeVisible();
  // The first message has to be counted as read before the clock moves, or the 1 further down
  // could stem from it.
  await expect.poll(unread).toBe(0);
  // Three minutes pass at once without any input on this page. That is enough for its reader to
  // count as away, although the chat is still open.
  await computer.clock.setSystemTime(Date.now() + 3 * MINUTE);
  await omar.getByRole('textbox', { name: 'Message' }).fill('I am at your door');
  await button(omar, 'Send').click();
  await expect(computer.getByText('I am at your door')).toBeVisible();
  expect(await unread()).toBe(1);
  // A mere movement of the mouse tells that the reader is back; no tap is needed.
  await computer.mouse.move(200, 300);
  await expect.poll(unread).toBe(0);
});

test('a PIN set on a new phone asks for the old history, which then follows', async ({ server, openAs }) => {
  await server.people(...people);
  const omar = await openAs('omar', '/messages');
  // A first visit makes the keys. The offer of a PIN shows that Omar's visit got that far before
  // Noura writes to him.
  await button(omar, 'Set PIN').waitFor();
  const old = await openAs('noura', '/messages');
  await button(old, 'New chat').click();
  await button(old, 'omar').click();
  await button(old, 'Open conversation').click();
  await old.getByRole('textbox', { name: 'Message', exact: true }).fill('Before the new phone');
  const sent = old.waitForResponse('**/api/mobile/messages/*/messages');
  await button(old, 'Send').click();
  // The message has to be on the server before the second device comes, as it is the older history
  // that this device will lack.
  expect((await sent).ok()).toBe(true);

  const phone = await openAs('noura', '/settings/message-pin');
  for (const label of ['Message PIN', 'Repeat Message PIN'])
    await phone.getByRole('textbox', { name: label, exact: true }).fill(PIN);
  await phone.getByRole('switch').click();
  await button(phone, 'Set permanent Message PIN').click();
  await expect(phone.getByText(/older messages are only on your other device/)).toBeVisible();

  // Fits both devices, which differ only in what they are asked. The field must be gone before the
  // row is read, so that the text comes from the unlocked list.
  const enterPin = async (page: Page, asked: RegExp) => {
    await expect(page.getByText(asked)).toBeVisible();
    await page.getByLabel('Message PIN').fill(PIN);
    await button(page, 'Unlock history').click();
    await expect(page.getByLabel('Message PIN')).toBeHidden();
    await expect(row(page, 'omar')).toContainText('Before the new phone');
  };
  // Each learns of the other's deed by coming back to its list.
  await goTo(old, '/messages');
  // The old phone goes first: its PIN adds the older messages to the backup. Only then is there
  // something for the new phone to open with the same PIN.
  await enterPin(old, /Your backup lacks older messages/);
  await goTo(phone, '/messages');
  await enterPin(phone, /to open your saved history/);
});

test('whose PIN is forgotten gets in by an email code, and the old phone takes it for a stranger or goes on', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('/backup/open');
  await server.people(...people);
  await server.conversation(from('omar', 'Meet at the gate'));
  const old = await openAs('noura', '/messages', { messages: true });
  const phone = await openAs('noura', '/messages');
  // Ten tries from 1111 to 1120, none of which is the PIN. Each answer is awaited, so that no try
  // overtakes another, and the server's clock then moves on by 15 minutes.
  for (let tries = 1; tries <= 10; tries++) {
    await phone.getByLabel('Message PIN').fill(`${1110 + tries}`);
    const answer = phone.waitForResponse('**/backup/open');
    await button(phone, 'Unlock history').click();
    await answer;
    await server.door('clock', { advanceMs: 15 * 60_000 });
  }
  // The s flag lets the dots run across line breaks, as the notice may be spread over several
  // lines.
  await expect(phone.getByText(/the tenth wrong PIN.*log in with an email code/s)).toBeVisible();
  await expect(phone.getByLabel('Message PIN')).toBeHidden();

  // Signs the phone out and in again by a mailed code. The offer to set a PIN at the end shows
  // that the phone has started with new keys and is not asked for the old PIN.
  const enterByCode = async () => {
    await phone.goto('/settings');
    await signOut(phone);
    await button(phone, 'Log in').click();
    await button(phone, 'Log in with an email code').click();
    await phone.getByLabel('Email address').fill('noura@demo.example');
    await button(phone, 'Send code').click();
    const code = phone.getByLabel('Verification code');
    await code.waitFor();
    await code.fill(await server.mailed('noura@demo.example'));
    await button(phone, 'Verify').click();
    await expect(phone).toHaveURL('/');
    await goTo(phone, '/messages');
    await button(phone, 'Set PIN').waitFor();
  };
  // First outcome: the old phone takes the newcomer for a stranger and removes it, after which the
  // phone has to enter by a code once more.
  await enterByCode();
  await old.reload();
  await expect(old.getByText('Your message keys were replaced')).toBeVisible();
  await button(old, 'Review').click();
  await button(old, 'Remove').click();
  // The first Remove only opens the question. This one is looked for inside the dialog, as the
  // button behind it has the same name.
  await old.getByRole('alertdialog').getByRole('button', { name: 'Remove' }).click();
  await expect(button(old, 'Remove')).toHaveCount(0);

  // Second outcome: this time the old phone goes on and sets a PIN. It still has the history, so
  // the phone can open that with the new PIN.
  await enterByCode();
  await goTo(old, '/messages');
  await button(old, 'Set PIN').click();
  for (const label of ['Message PIN', 'Repeat Message PIN'])
    await old.getByRole('textbox', { name: label, exact: true }).fill(PIN);
  await old.getByRole('switch').click();
  await button(old, 'Set permanent Message PIN').click();
  await expect(button(old, 'Change PIN')).toBeVisible();
  await comeBack(phone);
  await phone.getByLabel('Message PIN').fill(PIN);
  await button(phone, 'Unlock history').click();
  await expect(row(phone, 'omar')).toContainText('Meet at the gate');
});

test('tabs that open messages together after one sign-in are one device', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  // Only the first of them begins the account's keys.
  expectedErrors.push('409');
  await server.people(...people);
  const page = await openAs('noura', '/settings');
  // Pages of one context share cookies and storage, as the tabs of one browser do. Pages opened by
  // openAs for two devices would not show this case.
  const tabs = [page, ...(await Promise.all([1, 2, 3].map(() => page.context().newPage())))];
  await Promise.all(tabs.map((tab) => tab.goto('/settings')));
  // The tabs are loaded beforehand and then go to the messages together, so that they reach the
  // making of keys at nearly the same time.
  await Promise.all(tabs.map((tab) => goTo(tab, '/messages')));
  for (const tab of tabs) await button(tab, 'Set PIN').waitFor();
  await goTo(page, '/settings/message-pin');
  await expect(page.getByText('This device', { exact: true })).toBeVisible();
  // One entry means that the four tabs agreed on one set of keys. Had each made its own, there
  // would be more.
  await expect(page.getByText(/^Added/)).toHaveCount(1);
});

test('a device that is removed while its chat is open asks there for the PIN, and goes on', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  // The server refuses what is sealed under the old keys.
  expectedErrors.push('409');
  await server.people(...people);
  const chat = `/chat/${await server.conversation(from('omar', 'Meet at the gate'))}`;
  const tablet = await openAs('noura', chat, { messages: true });
  await expect(tablet.getByRole('article')).toContainText('Meet at the gate');
  const phone = await openAs('noura', '/settings/message-pin', { messages: true });
  await button(phone, 'Remove').click();
  await phone.getByRole('alertdialog').getByRole('button', { name: 'Remove' }).click();
  // Nothing is left to remove, so the tablet is out before it tries to send.
  await expect(button(phone, 'Remove')).toHaveCount(0);

  await tablet.getByRole('textbox', { name: 'Message', exact: true }).fill('On my way');
  await button(tablet, 'Send').click();
  await tablet.getByLabel('Message PIN').fill(PIN);
  await button(tablet, 'Unlock history').click();
  await expect(tablet.getByLabel('Message PIN')).toBeHidden();
  // The first Send was refused, but the words stayed in the field. Unlocking does not send them;
  // this tap does, and they must arrive once.
  await button(tablet, 'Send').click();
  await expect(tablet.getByRole('article').filter({ hasText: 'On my way' })).toHaveCount(1);
});

test('swipes ping, pin, report and delete', async ({ server, openAs }) => {
  await server.people(...people);
  await server.conversation(from('omar', 'Coming?', 10));
  await server.conversation(from('maya', 'Hello', 5));
  await server.conversation(from('sami', 'Buy my watches'));
  const noura = await openAs('noura', '/messages', { messages: true });
  await expect(row(noura, 'omar')).toContainText('Coming?');

  // To the right the distance decides: 200 sends a ping, while the 110 used for Maya below pins
  // the row.
  await swipe(noura, 'omar', 200);
  await expect(row(noura, 'omar')).toContainText('You: ✓');
  const omar = await openAs('omar', '/messages', { messages: true });
  // The 1 is the count of unread messages, which follows the text directly.
  await expect(row(omar, 'noura')).toContainText('✓1');

  await swipe(noura, 'maya', 110);
  const top = async (name: string) => (await boxOf(row(noura, name))).y;
  // Omar's row has the newest message since the ping, so by time alone it would stand above
  // Maya's. Only the pin can have put her on top.
  await expect.poll(async () => (await top('maya')) < (await top('omar'))).toBe(true);

  await swipe(noura, 'sami', -150);
  // While a row is open, a tap on another one merely closes it. It must not open Omar's chat,
  // which the address confirms.
  await row(noura, 'omar').click();
  await expect(button(noura, 'Report conversation')).toBeHidden();
  await expect(noura).toHaveURL('/messages');

  await swipe(noura, 'sami', -150);
  await button(noura, 'Report conversation').click();
  await noura.getByRole('radio', { name: 'Report & block' }).click();
  await button(noura, 'Submit report').click();
  await expect(noura.getByRole('dialog')).toBeHidden();
  const { y, height } = await boxOf(row(noura, 'sami'));
  // From here on real touches are used, which the browser itself turns into scrolling or clicks;
  // the events made in swipe pass that by.
  await (await fingersOn(noura)).drag([300, y + height / 2], [100, y + height / 2]);
  // A browser would take the first tap after a quick swipe for the end of its fling.
  await button(noura, 'Delete conversation').tap();
  await expect(row(noura, 'sami')).toBeHidden();
  await button(noura, 'New chat').click();
  await expect(button(noura, 'maya')).toBeVisible();
  // Blocked along with the report, Sami can no longer be picked for a new chat, while Maya still
  // can.
  await expect(button(noura, 'sami')).toBeHidden();
  const heading = noura.getByRole('heading', { name: 'New chat' });
  // The trial click does not tap but waits until the heading stands still. Measured while the
  // sheet was sliding in, its place would be wrong for the drag.
  await heading.click({ trial: true });
  const title = await boxOf(heading);
  await (await fingersOn(noura)).drag([title.x + 20, title.y + 10], [title.x + 20, title.y + 250]);
  await button(noura, 'New chat').tap();
  await expect(button(noura, 'maya'), 'again after a flick at its title').toBeVisible();

  // Takes the height measured on Noura's list for Omar's row as well, to hit about the middle of
  // it.
  const line = (await boxOf(row(omar, 'noura'))).y + height / 2;
  const fingers = await fingersOn(omar);
  await fingers.press([180, line], [210, line]);
  // The fingers go from 30 pixels apart to 210, at 90 and 300. Swiping on a row must leave this
  // gesture to the browser.
  for (const apart of [30, 60, 90]) await fingers.move([180 - apart, line], [210 + apart, line]);
  await fingers.lift();
  await expect.poll(() => omar.evaluate(() => visualViewport!.scale), 'two fingers zoom').toBeGreaterThan(1);
});

test('deleting several goes on where it failed; requests stand in a folder', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('503');
  const ids = await server.people(...people);
  // Without a friendship, what Sami writes is a request and not an ordinary conversation.
  await server.door('part', { one: ids.noura, other: ids.sami });
  await server.conversation(from('omar', 'One'));
  const failing = await server.conversation(from('maya', 'Two'));
  await server.conversation(from('sami', 'You don’t know me'));
  const page = await openAs('noura', '/messages', { messages: true });
  // Only the next request for Maya's conversation gets this answer. The second Delete reaches the
  // server and succeeds.
  await onNextSend(page, `**/messages/${failing}`, (call) =>
    call.fulfill({ status: 503, json: { error: 'Not now.' } }),
  );

  await choose(page, 'omar', 'Select');
  await row(page, 'maya').click();
  await button(page, 'Delete').click();
  await expect(page.getByText('Not now.')).toBeVisible();
  // Omar's conversation is gone and has left the selection, Maya's is still ticked. Deleting again
  // therefore takes up just what failed.
  await expect(page.getByText('1 selected')).toBeVisible();
  await expect(row(page, 'omar')).toBeHidden();
  await button(page, 'Delete').click();
  // One pattern for several things that must be gone. The notice of an empty list is among them,
  // since the folder with Sami's request still stands there.
  await expect(page.getByText(/selected|Not now|Two|No conversations/)).toHaveCount(0);

  await row(page, 'Requests').click();
  await expect(row(page, 'sami')).toContainText('You don’t know me');
  await choose(page, 'sami', 'Select');
  // This closes the folder while a row in it is ticked. What can no longer be seen must not stay
  // selected, hence 0.
  await row(page, 'Requests').click();
  await expect(page.getByText('0 selected')).toBeVisible();
  await button(page, 'Cancel').click();
  await row(page, 'Requests').click();
  await choose(page, 'sami', 'Delete conversation');
  await expect(page.getByText('No conversations yet.')).toBeVisible();
});

test('what could not be sent goes with its conversation, and can be thrown away once the other has gone', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('ERR_FAILED', 'status of 404');
  await server.people(...people);
  for (const friend of ['omar', 'maya', 'sami']) await server.conversation(from(friend, 'Hello'));
  const page = await openAs('noura', '/messages', { messages: true });
  // Two conversations are left with unsent words: Omar's is deleted by Noura, Maya's outlives the
  // account of its other member.
  for (const friend of ['omar', 'maya']) {
    await row(page, friend).click();
    await onNextSend(page, '**/messages/*/messages', (call) => call.abort());
    await page.getByRole('textbox', { name: 'Message', exact: true }).fill(`Dear ${friend}`);
    await button(page, 'Send').click();
    await expect(page.getByText("Couldn't reach Zemb").first()).toBeVisible();
    await button(page, 'Back').click();
    await expect(row(page, friend)).toContainText(`Not sent: Dear ${friend}`);
  }

  await choose(page, 'omar', 'Delete conversation');
  await expect(row(page, 'omar')).toBeHidden();
  // The unsent words must go too, or they would turn up in the list without a conversation to
  // belong to.
  await expect(page.getByText('Dear omar')).toHaveCount(0);

  // The tool runs as a process of its own. DATA_DIR points it at the data of this test's server,
  // so that the running server sees the accounts go.
  const env = { ...process.env, DATA_DIR: server.data };
  // The call rejects if the tool ends with an error, so a deletion that did not work stops the
  // test here.
  for (const friend of ['maya', 'sami'])
    await promisify(execFile)('node', ['--import', 'tsx', 'tools/deleteAccount.ts', friend], { env });
  // Sami's account is gone but his row is still in the list. Deleting it has to clear the row all
  // the same.
  await choose(page, 'sami', 'Delete conversation');
  await expect(row(page, 'sami')).toBeHidden();
  // The name now stands in the notice itself, and it still leads to the words, which can only be
  // thrown away.
  await page.getByText('Not sent to maya').click();
  await expect(page.getByText('This conversation is no longer available.')).toBeVisible();
  await button(page, 'Delete').click();
  await button(page, 'Back').click();
  await expect(page.getByText('No conversations yet.')).toBeVisible();
  await expect(page.getByText('Not sent to maya')).toHaveCount(0);
});

test('a first visit makes keys and offers a PIN; a new chat forgets whom the last one picked', async ({
  server,
  openAs,
}) => {
  // With these eight there are eleven to pick from, more than the sheet shows at once.
  const more = [1, 2, 3, 4, 5, 6, 7, 8].map((number) => ({ username: `friend_${number}` }));
  const ids = await server.people(...people, ...more);
  await server.conversation({ members: ['omar', 'maya'], lines: [] });
  const page = await openAs('noura', '/messages');
  // The answer has to outlast the reload below; further down the offer is checked to be still
  // hidden.
  await button(page, 'Later').click();
  await page.reload();

  await button(page, 'New chat').click();
  // Half of a friend tells that others follow.
  await expect(button(page, 'friend_8')).toBeInViewport({ ratio: 0.3 });
  // The two ratios together ask for a row that is cut off: at least 0.3 of it is visible, but less
  // than 0.7.
  await expect(button(page, 'friend_8')).not.toBeInViewport({ ratio: 0.7 });
  await button(page, 'omar').click();
  await button(page, 'maya').click();
  // The button depends on the number picked: two make a group, one opens a conversation, and with
  // none it is disabled.
  await button(page, 'Create group').click();
  await expect(page).toHaveURL(/chat\//);
  await button(page, 'Back').click();
  // The order of the two names is left open, as nothing here settles it.
  await expect(page.getByText(/^(omar, maya|maya, omar)$/).last()).toBeVisible();
  await expect(button(page, 'Set PIN')).toBeHidden();

  await button(page, 'New chat').click();
  // A disabled button shows that the picks of the group just made are forgotten.
  await expect(button(page, 'Open conversation')).toBeDisabled();
  // Nor does it bring along whoever was ticked in a sheet that was closed.
  await button(page, 'maya').click();
  await page.keyboard.press('Escape');
  await expect(page.getByRole('dialog')).toBeHidden();
  await button(page, 'New chat').click();
  await expect(button(page, 'Open conversation')).toBeDisabled();

  // One of the two picked ends the friendship while the sheet is open.
  await button(page, 'omar').click();
  await button(page, 'maya').click();
  await expect(button(page, 'Create group')).toBeEnabled();
  await server.door('part', { one: ids.noura, other: ids.maya });
  // Coming back makes the page ask for the friends again, while the sheet and the other pick stay
  // as they are.
  await comeBack(page);
  await expect(button(page, 'maya')).toBeHidden();
  // Maya has left the picks together with the list. Omar alone remains, so the button opens a
  // conversation and no longer creates a group.
  await button(page, 'Open conversation').click();
  await expect(page.getByRole('heading', { name: 'omar', exact: true })).toBeVisible();
});

test('a finger that swipes sideways stays on the page, and a held one opens a row’s menu', async ({
  server,
  openAs,
}) => {
  await server.people(...people);
  await server.conversation(from('omar', 'Coming?'));
  const page = await openAs('noura', '/messages', { messages: true });
  await expect(row(page, 'omar')).toContainText('Coming?');
  const fingers = await fingersOn(page);

  await fingers.press([40, 600]);
  // One finger goes from 40 to 320 in steps of 20, at a height of 600, away from the list's only
  // row. The browser or the page could take this for going back.
  for (let x = 60; x <= 320; x += 20) await fingers.move([x, 600]);
  await fingers.lift();

  // The trial click changes nothing. It proves that the list is still there after the swipe, and
  // waits until the row stands still to be measured.
  await row(page, 'omar').click({ trial: true });
  const { y, height } = await boxOf(row(page, 'omar'));
  await fingers.press([200, y + height / 2]);
  // The menu has to open while the finger is still down. Lifting it afterwards must neither close
  // the menu nor choose from it.
  await expect(button(page, 'Select')).toBeVisible();
  await fingers.lift();
  await button(page, 'Select').click();
  await expect(page.getByText('1 selected')).toBeVisible();
});

test('words that were corrected and still not sent stand in the list of another tab, too', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('ERR_FAILED');
  await server.people(...people);
  const chat = await openAs('noura', `/chat/${await server.conversation(from('omar', 'When?'))}`, {
    messages: true,
  });
  // The second tab shares the storage of the first but is not reloaded later, so it has to notice
  // each failure by itself.
  const list = await chat.context().newPage();
  await list.goto('/messages');
  // This stays in place for both sends and for the chat's tab only. The list's tab keeps its
  // connection.
  await chat.route('**/api/mobile/messages/*/messages', (call) => call.abort());
  const field = chat.getByRole('textbox', { name: 'Message', exact: true });
  for (const words of ['At six', 'At seven']) {
    await field.fill(words);
    await button(chat, 'Send').click();
    // In the second round the corrected words must take the place of the first ones, not merely be
    // kept in the field.
    await expect(row(list, 'omar')).toContainText(`Not sent: ${words}`);
    await expect(field).toHaveValue(words);
  }
});
