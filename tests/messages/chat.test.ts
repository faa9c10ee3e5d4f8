import { readFileSync } from 'node:fs';
import type { Locator } from '@playwright/test';
import { DAY } from '@/core/time/dates';
import { THREAD_POLL_MS } from '@/messages/state/records';
import type { Table } from '../../server/arcade/table';
import type { Line } from '../../server/messages/demo/script';
import {
  button,
  expect,
  glimpse,
  goTo,
  keptFiles,
  loseAnswer,
  onNextSend,
  type Page,
  slowDisk,
  tapTwice,
  tapUnread,
  test,
  turnTo,
} from '../app';
import type { Server } from '../server';

const PHOTO = 'server/demo/pictures/posts/sea.webp';
const DUNES = 'server/demo/pictures/posts/dunes.webp';
const SENDS = '**/api/mobile/messages/*/messages';
const DEVICE = { messages: true };
const people = ['noura', 'omar', 'maya'].map((username) => ({ username }));

const field = (page: Page) => page.getByRole('textbox', { name: 'Message', exact: true });
/** The list keeps its rows in no order in the page. */
const row = (page: Page, text: string | RegExp) => page.getByRole('article').filter({ hasText: text });

async function write(page: Page, text: string) {
  await field(page).fill(text);
  await button(page, 'Send').click();
}

async function attach(page: Page, entry: string) {
  await button(page, 'Attach').click();
  await page.getByRole('menuitem', { name: entry, exact: true }).click();
}

async function attachPhotos(page: Page, ...photos: string[]) {
  const choosing = page.waitForEvent('filechooser');
  await attach(page, 'Photo');
  await (await choosing).setFiles(photos);
  await expect(button(page, 'Remove photo')).toHaveCount(photos.length);
}

async function choose(page: Page, text: string, entry: string) {
  await page.getByRole('article').getByText(text, { exact: true }).first().click({ button: 'right' });
  await button(page.getByRole('dialog'), entry).click();
}

async function fromMenu(page: Page, entry: string) {
  await button(page, 'More').click();
  await button(page, entry).click();
}

async function chatOf(server: Server, members: string[], lines: Line[] = []) {
  return `/chat/${await server.conversation({ members, lines })}`;
}

interface Kind {
  name: string;
  send(page: Page, as: string): Promise<unknown>;
  /** Finds every message of the kind. */
  shown(page: Page): Locator;
  /** How many of these the kinds before have sent. */
  before?: number;
}

const kindsAt = (tableId: string): Kind[] => [
  {
    name: 'text with a link',
    send: (page, as) => write(page, `سرّ بيننا، ${as}: zemb://friends.`),
    shown: (page) => page.getByRole('link', { name: 'zemb://friends', exact: true }),
  },
  {
    name: 'checkmark',
    send: (page) => button(page, 'Send checkmark').click(),
    shown: (page) => page.getByRole('img', { name: 'Yes' }),
  },
  {
    name: 'photo with a caption',
    async send(page) {
      await attachPhotos(page, PHOTO);
      await write(page, 'Flat as glass');
    },
    shown: (page) => row(page, 'Flat as glass'),
  },
  {
    name: 'pasted photo',
    async send(page) {
      await field(page).evaluate(
        (input, bytes) => {
          const clipboardData = new DataTransfer();
          clipboardData.items.add(new File([new Uint8Array(bytes)], 'sea.webp', { type: 'image/webp' }));
          // One that the browser cannot open goes to nobody: it may tell where it was taken.
          clipboardData.items.add(new File(['24.7 N'], 'sea.heic', { type: 'image/heic' }));
          input.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true }));
        },
        [...readFileSync(PHOTO)],
      );
      await button(page, 'Send').click();
    },
    shown: (page) => button(page, 'View photo').locator('img'),
    before: 2,
  },
  {
    name: 'sticker',
    async send(page) {
      await attach(page, 'Stickers');
      await button(page, 'Hooray').first().click();
    },
    shown: (page) => button(page, 'Open sticker'),
  },
  {
    name: 'voice',
    async send(page) {
      await attach(page, 'Voice');
      await button(page, 'Record').click();
      await page.getByText(/Recording · [1-9]/).waitFor();
      // A tap beside the sheet does not cost the recording.
      await page.keyboard.press('Escape');
      await button(page, 'Cancel').click();
      await button(page, 'Stop recording').click();
      await button(page, 'Use recording').click();
    },
    shown: (page) => button(page, 'Play voice message'),
  },
  {
    name: 'song',
    async send(page) {
      await attach(page, 'Music');
      await page.getByLabel('Song or artist').fill('neon rain');
      await button(page, 'Search').click();
      await button(page, 'Neon Rain · Velvet Circuit').click();
    },
    shown: (page) => row(page, 'Velvet CircuitTap to play preview'),
  },
  {
    name: 'place',
    async send(page) {
      // Not before: an app that starts with it asks about the city.
      await page.context().grantPermissions(['geolocation']);
      await attach(page, 'Place');
    },
    shown: (page) => button(page, 'Location'),
  },
  {
    name: 'live location',
    async send(page) {
      await attach(page, 'Live location');
      await button(page, '15 minutes').click();
    },
    shown: (page) => button(page, 'View live location'),
  },
  {
    name: 'end of a live location',
    send: (page) => button(page, 'Stop sharing live location').click(),
    shown: (page) => button(page, 'Live location ended'),
  },
  {
    name: 'invitation',
    send: (page) => write(page, `Join my table! zemb://arcade/room/${tableId}`),
    shown: (page) => button(page, /^Zemb Arcade Zemb Dice, /),
  },
  {
    name: 'screenshot',
    send: (page) => page.keyboard.press('PrintScreen'),
    shown: (page) => page.getByText(/took a screenshot/),
  },
];

test('every kind of message goes there and back, and the server can read none', async ({
  server,
  openAs,
}) => {
  await server.startAnew();
  await server.people(...people);
  const table = await server.door<Table>('table', { game: 'ludo', players: ['noura', 'omar'] });
  const chat = await chatOf(server, ['noura', 'omar']);
  const pages = { noura: await openAs('noura', chat, DEVICE), omar: await openAs('omar', chat, DEVICE) };
  const { noura, omar } = pages;
  for (const page of [noura, omar]) {
    // High enough for all rows to be drawn.
    await page.setViewportSize({ width: 390, height: 4500 });
    await page.context().grantPermissions(['microphone']);
    await page.context().setGeolocation({ latitude: 21.600312, longitude: 39.107512 });
  }

  for (const { name, send, shown, before = 0 } of kindsAt(table.id)) {
    await test.step(name, async () => {
      let count = before;
      for (const [sender, page] of Object.entries(pages)) {
        await send(page, sender);
        count += 1;
        await expect(shown(noura)).toHaveCount(count);
        await expect(shown(omar)).toHaveCount(count);
      }
    });
  }
  await expect(button(omar, 'View photo')).toHaveCount(4);
  await glimpse(omar, 'Pause', () => button(omar, 'Play voice message').first().click());
  await glimpse(omar, 'Playing 30s preview', () => button(omar, 'Play preview of Neon Rain').last().click());

  const picture = await button(omar, 'View photo')
    .locator('img')
    .first()
    .evaluate(async ({ src }: HTMLImageElement) => [
      ...new Uint8Array(await (await fetch(src)).arrayBuffer()),
    ]);
  const kept = server.kept();
  expect(kept.includes('noura')).toBe(true);
  const secrets = [
    'سرّ بيننا',
    'Flat as glass',
    'Join my table',
    'Velvet Circuit',
    '21.600312',
    'com.zemb',
    'WEBPVP8',
  ];
  expect(secrets.filter((secret) => kept.includes(secret))).toEqual([]);
  expect(kept.includes(Buffer.from(picture.slice(500, 532)))).toBe(false);
});

test('a group replies, reacts, edits, pins, forwards, unsends and is renamed', async ({ server, openAs }) => {
  await server.people(...people);
  const group = await chatOf(server, ['noura', 'omar', 'maya'], [{ by: 'noura', body: 'Camp on Friday?' }]);
  const aside = await chatOf(server, ['maya', 'noura'], [{ by: 'maya', body: 'Hello' }]);
  const noura = await openAs('noura', group, DEVICE);
  const omar = await openAs('omar', group, DEVICE);
  const maya = await openAs('maya', group, DEVICE);

  await choose(omar, 'Camp on Friday?', '👍 Like');
  await expect(row(maya, 'Camp on Friday?')).toContainText('👍');
  await choose(omar, 'Camp on Friday?', 'Reply');
  await expect(omar.getByText('Replying to noura')).toBeVisible();
  await write(omar, 'At two');
  await expect(button(row(maya, 'At two'), 'Replying to Camp on Friday?')).toBeVisible();
  await expect(row(maya, 'At two')).toContainText('omar');

  await choose(omar, 'At two', 'Edit');
  await expect(field(omar)).toHaveValue('At two');
  await write(omar, 'At three');
  await expect(row(noura, 'At three')).toContainText(/Camp on Friday\?.*edited/);
  await choose(maya, 'At three', 'Pin');
  await expect(button(noura, 'Pinned message: At three')).toBeVisible();

  await choose(noura, 'At three', 'Forward');
  await glimpse(noura, 'Forwarded', () => button(noura, /^maya/).click());

  await choose(omar, 'At three', 'Unsend');
  await expect(row(noura, 'Message unsent')).not.toContainText('edited');
  await expect(noura.getByText('At three')).toHaveCount(0);

  await goTo(noura, '/messages');
  await expect(noura.getByText('omar, maya', { exact: true })).toBeVisible();
  await fromMenu(maya, 'Rename group');
  await maya.getByLabel('Group name').fill(' Dunes ');
  await button(maya, 'Save').click();
  await expect(omar.getByRole('heading', { name: 'Dunes' })).toBeVisible();
  await expect(noura.getByText('Dunes', { exact: true })).toBeVisible();

  await maya.goto(aside);
  await expect(row(maya, 'At three')).toContainText('Forwarded');
  await fromMenu(maya, 'Hide conversation');
  await button(maya, 'Hide').click();
  await expect(maya).toHaveURL('/');
});

test.describe('at a computer', () => {
  test.use({ hasTouch: false });

  test('an evening of two: old words changed, answers from the keyboard, and photos on a slow line', async ({
    server,
    openAs,
  }) => {
    await server.people(...people);
    // Within the time for edits, and more than a page ago.
    const lines = Array.from({ length: 70 }, (_, place) => ({
      by: 'noura',
      body: `Line ${place}.`,
      after: 0.1,
    }));
    const chat = await chatOf(server, ['noura', 'omar'], lines);
    const noura = await openAs('noura', chat, DEVICE);
    const omar = await openAs('omar', chat, { ...DEVICE, locale: 'ar', dark: true });
    // High enough for the whole history.
    for (const page of [noura, omar]) await page.setViewportSize({ width: 390, height: 6500 });
    await expect(row(omar, 'Line 1.')).toBeVisible();

    await choose(noura, 'Line 1.', 'Edit');
    await expect(field(noura)).toBeFocused();
    await noura.keyboard.press('ControlOrMeta+a');
    await noura.keyboard.type('The gate is open');
    await noura.keyboard.press('Enter');
    await choose(noura, 'Line 2.', 'Unsend');
    await expect(row(omar, /The gate is open.*edited/)).toBeVisible();
    await expect(row(omar, 'تم سحب الرسالة')).toHaveCount(1);

    for (const _again of [1, 2]) {
      await field(omar).blur();
      await choose(omar, 'The gate is open', 'رد');
      await expect(field(omar)).toBeFocused();
    }
    await omar.keyboard.type('Coming');
    await omar.keyboard.press('Shift+Enter');
    await omar.keyboard.type('zemb://friends');
    await omar.keyboard.press('Enter');
    await expect(field(omar)).toHaveValue('');
    // An empty field would send a checkmark.
    await omar.keyboard.press('Enter');
    await expect(row(noura, /Coming\s+zemb/)).toBeVisible();
    await choose(noura, 'Line 69.', '❤️ Love');

    for (const page of [noura, omar]) await page.setViewportSize({ width: 390, height: 844 });
    const line = await noura.context().newCDPSession(noura);
    const slow = { offline: false, latency: 100, downloadThroughput: 60_000, uploadThroughput: 6000 };
    await line.send('Network.emulateNetworkConditions', slow);
    await attachPhotos(noura, PHOTO, DUNES);
    await button(noura, 'Send').click();
    const progress = noura.getByRole('progressbar', { name: 'Sending photo' });
    await expect(progress).toHaveCount(2);
    await expect(progress.first()).toHaveAttribute('aria-valuenow', /^[1-9]/);
    await expect(button(omar, 'عرض الصورة')).toHaveCount(2);
    await expect(progress).toHaveCount(0);

    await noura.getByRole('link', { name: 'zemb://friends' }).focus();
    await noura.keyboard.press('Enter');
    await expect(noura).toHaveURL('/friends');
  });
});

test('nothing is forwarded to a stranger who has taken the name of a friend', async ({ server, openAs }) => {
  const ids = await server.people(...people, { username: 'not_maya', displayName: 'maya' });
  await server.door('part', { one: ids.noura, other: ids.not_maya });
  await chatOf(server, ['maya', 'noura'], [{ by: 'maya', body: 'Hello' }]);
  await chatOf(server, ['not_maya', 'noura'], [{ by: 'not_maya', body: 'Hello' }]);
  const chat = await chatOf(server, ['omar', 'noura'], [{ by: 'omar', body: 'The door code' }]);
  const noura = await openAs('noura', chat, DEVICE);
  await choose(noura, 'The door code', 'Forward');
  await expect(noura.getByRole('dialog').getByRole('button', { name: /^maya/ })).toHaveText(/@maya/);
});

test('nothing is forwarded to a chat that has just come under the finger', async ({ server, openAs }) => {
  await server.people(...people, { username: 'lina' });
  for (const friend of ['maya', 'lina'])
    await chatOf(server, [friend, 'noura'], [{ by: friend, body: 'Hello' }]);
  const chat = await chatOf(server, ['omar', 'noura'], [{ by: 'omar', body: 'The door code' }]);
  const page = await openAs('noura', chat, DEVICE);
  await choose(page, 'The door code', 'Forward');
  const chats = page.getByRole('dialog').getByRole('button', { name: /@/ });
  await expect(chats).toHaveText([/@lina/, /@maya/]);
  await button(page, 'Close').click();
  let write = () => {};
  const written = new Promise<void>((resolve) => {
    write = resolve;
  });
  await page.route('**/api/mobile/messages', async (call) => {
    await written;
    const { threads, ...rest } = await (await call.fetch()).json();
    await call.fulfill({ json: { ...rest, threads: threads.reverse() } });
  });
  await choose(page, 'The door code', 'Forward');
  await tapUnread(page, chats.last(), '@mayalina');
  write();
  await expect(chats).toHaveText([/@maya/, /@lina/]);
  await glimpse(page, 'Forwarded', () => chats.first().click());
});

test('a request is not marked read, nor a screenshot told, until it is accepted', async ({
  server,
  openAs,
}) => {
  const ids = await server.people(...people);
  for (const other of [ids.omar, ids.maya]) await server.door('part', { one: ids.noura, other });
  const chat = await chatOf(server, ['omar', 'noura'], [{ by: 'omar', body: 'We met at the fair' }]);
  const noura = await openAs('noura', chat, DEVICE);
  await expect(noura.getByText(/omar isn't your friend/)).toBeVisible();
  await noura.keyboard.press('PrintScreen');
  const omar = await openAs('omar', chat, DEVICE);
  await expect(omar.getByRole('img', { name: 'Not read yet' })).toBeVisible();

  await button(noura, 'Accept').click();
  await expect(button(noura, 'Accept')).toBeHidden();
  await expect(omar.getByRole('img', { name: 'Read', exact: true })).toBeVisible();
  await expect(omar.getByText(/screenshot/)).toBeHidden();

  const unwanted = await chatOf(server, ['maya', 'noura'], [{ by: 'maya', body: 'Buy my watches' }]);
  await omar.close();
  const maya = await openAs('maya', unwanted, DEVICE);
  await field(maya).fill('Only today');
  await noura.goto(unwanted);
  // Her screen hears of it from the server before its own call is answered.
  await noura.route(`**/api${unwanted.replace('/chat/', '/mobile/messages/')}`, async (call) => {
    if (call.request().method() !== 'DELETE') return call.fallback();
    const response = await call.fetch();
    // By then the chat has asked by itself, if the news got lost.
    await expect(button(noura, 'Block')).toBeHidden({ timeout: 3 * THREAD_POLL_MS });
    await call.fulfill({ response });
  });
  await button(noura, 'Block').click();
  await expect(noura).toHaveURL('/');
  await expect(maya.getByText('This conversation is blocked.')).toBeVisible();
  await expect(field(maya)).toBeHidden();
  await expect(maya.getByText('Only today')).toBeVisible();
});

test('a friend on a new phone without a PIN is written to at the first try, and the writer is told', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  // The server refuses what was sealed under the old keys, and the engine seals it again.
  expectedErrors.push('409');
  await server.people(...people);
  const firstVisit = async (username: string) => {
    const page = await openAs(username, '/messages');
    await button(page, 'Set PIN').waitFor();
    return page;
  };
  await firstVisit('omar');
  const noura = await firstVisit('noura');
  await button(noura, 'New chat').click();
  await button(noura, 'omar').click();
  await button(noura, 'Open conversation').click();
  await Promise.all([noura.waitForResponse(SENDS), write(noura, 'Old phone?')]);

  const omar = await firstVisit('omar');
  await write(noura, 'New phone?');
  await expect(noura.getByRole('alert')).toContainText('omar has new message keys');
  await omar.goto(noura.url());
  await expect(row(omar, 'New phone?')).toBeVisible();
  await expect(row(omar, /locked. It may open on the device that you used before/)).toHaveCount(1);
});

test('an invitation to a film opens it inside the app', async ({ server, openAs }) => {
  await server.people(...people);
  const link = `${server.origin}/movie/160`;
  const chat = await chatOf(server, ['omar', 'noura'], [{ by: 'omar', body: `Tonight? ${link}` }]);
  const noura = await openAs('noura', chat, DEVICE);
  await noura.getByRole('link', { name: link }).click();
  await expect(noura).toHaveURL('/title/movie/160');
});

const FILES = '**/api/mobile/messages/*/files';
const tapAgain = (page: Page, summary: string) => button(page, `Not sent. Tap to try again: ${summary}`);

/** Holds the next send back; the answer cuts it off, or lets it go on. */
async function holdNext(page: Page, address: string) {
  let cut = () => {};
  let goOn = () => {};
  let begun = () => {};
  const running = new Promise<void>((resolve) => {
    begun = resolve;
  });
  await onNextSend(page, address, (call) => {
    begun();
    return new Promise((resolve) => {
      cut = () => void call.abort().then(resolve, resolve);
      goOn = () => void call.continue().then(resolve, resolve);
    });
  });
  return { running, cut: () => cut(), goOn: () => goOn() };
}

test('a text outlives every cut of the connection, and makes one message', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('ERR_FAILED');
  await server.people(...people);
  const chat = await chatOf(server, ['omar', 'noura'], [{ by: 'omar', body: 'Hello' }]);
  const noura = await openAs('noura', '/messages', DEVICE);
  const omar = await openAs('omar', chat, DEVICE);
  await noura.getByText('omar', { exact: true }).click();
  const comesBack = async (text: string) => {
    await expect(field(noura)).toHaveValue(text);
    await button(noura, 'Send').click();
  };

  const cases: Record<string, (text: string) => Promise<void>> = {
    async 'cut before it arrives'(text) {
      await onNextSend(noura, SENDS, (call) => call.abort());
      await write(noura, text);
      await expect(noura.getByText(/Couldn't reach Zemb/)).toBeVisible();
      await expect(row(noura, text)).toHaveCount(0);
      await comesBack(text);
      await expect(noura.getByText(/Couldn't reach Zemb/)).toBeHidden();
    },
    async 'tried again from the notice'(text) {
      await onNextSend(noura, SENDS, (call) => call.abort());
      await write(noura, text);
      await expect(field(noura)).toHaveValue(text);
      await button(noura, 'Try again').click();
    },
    async 'only the answer is lost'(text) {
      await loseAnswer(noura, SENDS);
      await write(noura, text);
      // The next page shows it, so that the field is free for the same words.
      await expect(row(noura, text)).toHaveCount(1);
      await expect(field(noura)).toHaveValue('');
    },
    async 'reloaded after it failed'(text) {
      await onNextSend(noura, SENDS, (call) => call.abort());
      await write(noura, text);
      await expect(field(noura)).toHaveValue(text);
      await noura.reload();
      await comesBack(text);
    },
    async 'reloaded on the way'(text) {
      const { running } = await holdNext(noura, SENDS);
      await write(noura, text);
      await running;
      await noura.reload();
      await comesBack(text);
    },
    async 'the next message is being typed'(text) {
      const { running, cut } = await holdNext(noura, SENDS);
      await write(noura, text);
      await running;
      await field(noura).fill('Next');
      cut();
      await tapAgain(noura, text).click();
      await expect(field(noura)).toHaveValue('Next');
      await field(noura).fill('');
    },
    async 'the chat is left'(text) {
      const { running, cut } = await holdNext(noura, SENDS);
      await write(noura, text);
      await running;
      await goTo(noura, '/messages');
      cut();
      await noura.getByText(`Not sent: ${text}`).click();
      await comesBack(text);
    },
  };
  for (const [name, happen] of Object.entries(cases)) {
    await test.step(name, async () => {
      await happen(name);
      for (const page of [omar, noura]) await expect(row(page, name)).toHaveCount(1);
      await expect(field(noura)).toHaveValue('');
    });
  }

  await write(noura, 'only the answer is lost');
  await expect(row(omar, 'only the answer is lost')).toHaveCount(2);
});

test('words that did not get out come back where they were sent, not in the same chat below it', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('ERR_INTERNET_DISCONNECTED');
  await server.people(...people);
  const chat = await chatOf(server, ['omar', 'noura'], [{ by: 'omar', body: 'Hello' }]);
  const noura = await openAs('noura', chat, DEVICE);
  await row(noura, 'Hello').waitFor();
  await fromMenu(noura, 'Visit omar');
  await button(noura, 'Message').click();
  await expect(noura).toHaveURL(chat);
  await row(noura, 'Hello').waitFor();
  await onNextSend(noura, SENDS, (call) => call.abort('internetdisconnected'));
  await write(noura, 'I take that back');
  await expect(field(noura)).toHaveValue('I take that back');
  await field(noura).fill('');

  await noura.goBack();
  await expect(noura).toHaveURL('/profile/omar');
  await noura.goBack();
  await expect(noura).toHaveURL(chat);
  await expect(button(noura, 'Send checkmark')).toBeVisible();
  await expect(field(noura)).toHaveValue('');
});

test('a reaction whose answer was lost is there, and nobody is told to try again', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('ERR_FAILED');
  await server.people(...people);
  const chat = await chatOf(server, ['omar', 'noura'], [{ by: 'omar', body: 'Bring the tent' }]);
  const noura = await openAs('noura', chat, DEVICE);
  await loseAnswer(noura, SENDS);
  await choose(noura, 'Bring the tent', '❤️ Love');
  await expect(row(noura, 'Bring the tent')).toContainText('❤️');
  await expect(noura.getByText(/Couldn't reach Zemb/)).toBeHidden();
});

test('a chat that was open before is there without a connection, and goes on once it is back', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('ERR_FAILED');
  await server.people(...people);
  const chat = await chatOf(server, ['omar', 'noura'], [{ by: 'omar', body: 'Bring the tent' }]);
  const noura = await openAs('noura', '/messages', DEVICE);
  await noura.getByText('omar', { exact: true }).click();
  await expect(row(noura, 'Bring the tent')).toBeVisible();
  await noura.route('**/api/**', (call) => call.abort());
  await noura.goto('/messages');
  await noura.getByText('Bring the tent').click();
  await expect(row(noura, 'Bring the tent')).toBeVisible();
  await expect(noura.getByText('Today', { exact: true })).toBeVisible();
  await turnTo(noura, 'hidden');
  await noura.clock.setSystemTime(Date.now() + DAY);
  await turnTo(noura, 'visible');
  await expect(noura.getByText('Yesterday', { exact: true })).toBeVisible();
  await noura.clock.setSystemTime(Date.now());

  const omar = await openAs('omar', chat, DEVICE);
  await write(omar, 'And the lamp');
  await noura.unroute('**/api/**');
  await expect(row(noura, 'And the lamp')).toBeVisible();
  await expect(row(noura, 'Bring the tent')).toHaveCount(1);
});

test('what was unsent or hidden on another device cannot be read here without a connection either', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('ERR_FAILED');
  await server.people(...people);
  const lines = ['A slip of the pen', 'Hello'].map((body) => ({ by: 'omar', body }));
  const spoken = await chatOf(server, ['omar', 'noura'], lines);
  const hidden = await chatOf(server, ['maya', 'noura'], [{ by: 'maya', body: 'Between us' }]);
  const noura = await openAs('noura', hidden, DEVICE);
  await expect(row(noura, 'Between us')).toBeVisible();
  await goTo(noura, spoken);
  await expect(row(noura, 'A slip of the pen')).toBeVisible();

  // This device is away while it happens, and meets the server only at its start.
  await noura.goto('about:blank');
  const omar = await openAs('omar', spoken, DEVICE);
  await choose(omar, 'A slip of the pen', 'Unsend');
  await expect(row(omar, 'A slip of the pen')).toHaveCount(0);
  await noura.request.delete(hidden.replace('/chat', '/api/mobile/messages'));
  const changes = noura.waitForResponse(/changes\?since/);
  await noura.goto('/');
  await changes;
  const kept = () => Object.keys(localStorage).filter((key) => /cache\/_api_mobile_messages_/.test(key));
  await expect
    .poll(async () => (await noura.evaluate(kept)).join())
    .not.toContain(hidden.slice('/chat/'.length));

  await noura.route('**/api/**', (call) => call.abort());
  await goTo(noura, spoken);
  await expect(row(noura, 'Hello')).toBeVisible();
  await expect(row(noura, 'A slip of the pen')).toHaveCount(0);
  await goTo(noura, hidden);
  await expect(noura.getByText("Couldn't reach Zemb").first()).toBeVisible();
  await expect(row(noura, 'Between us')).toHaveCount(0);
});

test('what is passed on without a connection waits in the conversation it was meant for', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('ERR_FAILED');
  await server.people(...people);
  const lines = ['Look at this', 'And at this'].map((body) => ({ by: 'omar', body }));
  const source = await chatOf(server, ['omar', 'noura'], lines);
  const target = await chatOf(server, ['maya', 'noura'], [{ by: 'maya', body: 'Hello' }]);
  const noura = await openAs('noura', source, DEVICE);
  async function passOn(text = 'Look at this') {
    await choose(noura, text, 'Forward');
    await button(noura, /^maya/).click();
  }
  // It arrived, and whoever does not hear of that passes it on once more.
  await loseAnswer(noura, SENDS);
  await passOn();
  await expect(noura.getByText(/Couldn't reach Zemb/)).toBeVisible();
  await glimpse(noura, 'Forwarded', passOn);

  for (const { body } of lines) {
    await onNextSend(noura, SENDS, (call) => call.abort());
    await passOn(body);
    await expect(noura.getByText(/Couldn't reach Zemb/)).toBeVisible();
  }
  await noura.goto('/messages');
  await noura.getByText('Not sent: And at this').click();
  // The one above comes down under the finger.
  await tapTwice(button(noura, 'Delete').nth(1));
  await tapAgain(noura, 'Look at this').click();
  const maya = await openAs('maya', target, DEVICE);
  await expect(row(maya, /Look at this.*Forwarded|Forwarded.*Look at this/)).toHaveCount(2);
  await expect(tapAgain(noura, 'Look at this')).toHaveCount(0);
});

test('an edit of a message that another device has unsent gives its words back', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('409');
  await server.people(...people);
  const address = await chatOf(server, ['noura', 'omar'], [{ by: 'noura', body: 'At six' }]);
  const noura = await openAs('noura', address, DEVICE);
  await choose(noura, 'At six', 'Edit');
  await field(noura).fill('At seven, by the sea');
  const path = address.replace('/chat/', '/api/mobile/messages/');
  const { thread } = await (await noura.request.get(path)).json();
  const data = { action: 'unsend', messageId: thread.messages[0].id };
  await expect(await noura.request.post(path, { data })).toBeOK();
  await button(noura, 'Send').click();
  await expect(noura.getByText('This message can no longer be edited.')).toHaveCount(1);
  await expect(field(noura)).toHaveValue('At seven, by the sea');
  await button(noura, 'Send').click();
  await expect(row(noura, 'At seven, by the sea')).toHaveCount(1);
  await expect(row(noura, 'unsent')).toHaveCount(1);
});

test('photos and a recording that fail behind a closed chat wait there, and a photo taken out is not sent', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('ERR_FAILED');
  await server.people(...people);
  const chat = await chatOf(server, ['omar', 'noura'], [{ by: 'omar', body: 'Hello' }]);
  const noura = await openAs('noura', '/messages', DEVICE);
  await noura.context().grantPermissions(['microphone']);
  const omar = await openAs('omar', chat, DEVICE);
  const leaveAndFail = async ({ running, cut }: Awaited<ReturnType<typeof holdNext>>, summary: string) => {
    await running;
    await goTo(noura, '/messages');
    cut();
    await noura.getByText(`Not sent: ${summary}`).click();
  };
  await noura.getByText('omar', { exact: true }).click();

  await attachPhotos(noura, PHOTO, DUNES, PHOTO);
  const upload = await holdNext(noura, FILES);
  await button(noura, 'Send').click();
  await upload.running;
  await button(noura, 'Remove photo').nth(1).click();
  await leaveAndFail(upload, 'Photo');
  await expect(button(noura, 'Remove photo')).toHaveCount(2);
  await noura.reload();
  await expect(button(noura, 'Remove photo')).toHaveCount(2);
  await button(noura, 'Send').click();
  await expect(button(omar, 'View photo')).toHaveCount(2);
  await expect(button(noura, 'Remove photo')).toHaveCount(0);

  const recording = await holdNext(noura, FILES);
  await attach(noura, 'Voice');
  await button(noura, 'Record').click();
  await noura.getByText(/Recording · [1-9]/).waitFor();
  await button(noura, 'Stop recording').click();
  await button(noura, 'Use recording').click();
  await recording.running;
  await write(noura, 'Listen to this');
  // The next words can be typed at once, too.
  await expect(field(noura)).toBeFocused();
  await expect(row(noura, /Voice message|Listen to this/)).toHaveCount(2);
  await leaveAndFail(recording, 'Voice message');
  await expect(row(omar, 'Listen to this')).toBeVisible();
  await tapAgain(noura, 'Voice message').click();
  await expect(button(omar, 'Play voice message')).toHaveCount(1);
  await expect(tapAgain(noura, 'Voice message')).toHaveCount(0);
});

test('a photo that is stuck on a dead line can be taken out, and words behind it back; the others then go out', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('status of 404');
  await server.people(...people);
  const chat = await chatOf(server, ['omar', 'noura'], [{ by: 'omar', body: 'Hello' }]);
  const noura = await openAs('noura', chat, DEVICE);
  const omar = await openAs('omar', chat, DEVICE);
  await noura.route(FILES, () => {});
  await attachPhotos(noura, PHOTO);
  await write(noura, 'Look at this');
  await write(noura, 'On my way');
  await expect(noura.getByRole('img', { name: 'Sending…' })).toHaveCount(2);
  await choose(noura, 'Look at this', 'Unsend');
  await expect(row(noura, 'Look at this')).toHaveCount(0);
  await button(noura, 'Remove photo').click();
  await expect(row(omar, 'On my way')).toBeVisible();
  await expect(noura.getByRole('img', { name: 'Sending…' })).toHaveCount(0);
  await expect(row(omar, 'Look at this')).toHaveCount(0);

  // Already on its way, it comes after it was taken back.
  const send = await holdNext(noura, SENDS);
  await write(noura, 'Never mind');
  await send.running;
  await choose(noura, 'Never mind', 'Unsend');
  await expect(row(noura, 'Never mind')).toHaveCount(0);
  send.goOn();
  await write(noura, 'See you');
  await expect(row(omar, 'See you')).toBeVisible();
  await expect(row(omar, 'Never mind')).toHaveCount(0);
});

test('the words of a chat are there while its photos still come on a slow line', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('status of 404');
  await server.people(...people);
  const chat = await chatOf(server, ['omar', 'noura'], [{ by: 'omar', body: 'Hello' }]);
  const noura = await openAs('noura', chat, DEVICE);
  await attachPhotos(noura, PHOTO);
  await button(noura, 'Send').click();

  const omar = await openAs('omar', '/messages', DEVICE);
  let come = () => {};
  const slow = new Promise<void>((resolve) => {
    come = resolve;
  });
  // Before the line is good, a café's network and a gateway answer in the server's place.
  const pages = [200, 404];
  await omar.route('**/uploads/*.bin*', async (route) => {
    const status = pages.shift();
    if (status) return route.fulfill({ status, contentType: 'text/html', body: '<p>Our café</p>' });
    await slow;
    await route.continue();
  });
  await goTo(omar, chat);
  await row(omar, 'Hello').waitFor();
  await row(omar, 'Photo').waitFor();
  come();
  await expect(button(omar, 'View photo')).toHaveCount(1);
});

test('photos sent while they were still being made smaller come back with their caption after a reload', async ({
  server,
  openAs,
}) => {
  await server.people(...people);
  const chat = await chatOf(server, ['omar', 'noura']);
  const noura = await openAs('noura', chat, DEVICE);
  await noura.evaluate(() => {
    HTMLCanvasElement.prototype.toBlob = () => {};
  });
  await attachPhotos(noura, PHOTO, DUNES);
  await write(noura, 'At last');
  const kept = async () =>
    (await keptFiles(noura)).filter((file) => /outgoing\/messages\/\w+\.json$/.test(file));
  await expect.poll(kept).toHaveLength(3);

  await noura.reload();
  await expect(button(noura, 'Remove photo')).toHaveCount(2);
  await expect(field(noura)).toHaveValue('At last');
  await button(noura, 'Send').click();
  const omar = await openAs('omar', chat, DEVICE);
  await expect(button(omar, 'View photo')).toHaveCount(2);
  await expect(row(omar, 'At last')).toHaveCount(1);
  await expect.poll(kept).toEqual([]);

  // Until a photo lies on the disk, a reload would lose it.
  await slowDisk(noura);
  await attachPhotos(noura, PHOTO);
  await button(noura, 'Send').click();
  await noura.getByRole('progressbar', { name: 'Sending photo' }).waitFor();
  const asked = noura.waitForEvent('dialog');
  await noura.evaluate(() => void setTimeout(() => location.reload()));
  await (await asked).dismiss();
});

test('a reload asks before it takes half a message, also one that was begun on an earlier visit', async ({
  server,
  openAs,
}) => {
  await server.people(...people);
  const chat = await chatOf(server, ['omar', 'noura'], [{ by: 'omar', body: 'Hello' }]);
  const noura = await openAs('noura', chat, DEVICE);
  async function isAskedFor(words: string) {
    await field(noura).click();
    await field(noura).fill(words);
    const asked = noura.waitForEvent('dialog');
    await noura.evaluate(() => void setTimeout(() => location.reload()));
    await (await asked).dismiss();
    await expect(field(noura)).toHaveValue(words);
  }
  await isAskedFor('On my w');
  await noura.getByRole('button', { name: 'Back' }).click();
  await noura.getByRole('tab', { name: 'Inbox' }).click();
  await noura.getByRole('tab', { name: 'Messages' }).click();
  // It is no message that failed.
  await noura.getByText('Hello').click();
  await expect(field(noura)).toHaveValue('On my w');
  await isAskedFor('On my way');
});

test('realtime delivers while no poll runs, and the poll while realtime is cut', async ({
  server,
  openAs,
  page,
}) => {
  await server.people(...people);
  const chat = await chatOf(server, ['noura', 'omar', 'maya'], [{ by: 'maya', body: 'Hello' }]);
  await page.routeWebSocket(/realtime/, () => {});
  const polling = await openAs('noura', chat, DEVICE);
  await expect(row(polling, 'Hello')).toBeVisible();

  const listening = await openAs('omar', chat, DEVICE);
  await listening.addInitScript((poll) => {
    const wait = setTimeout;
    Object.assign(window, { setTimeout: (work: () => void, ms = 0) => (ms === poll ? 0 : wait(work, ms)) });
  }, THREAD_POLL_MS);
  await listening.reload();
  await expect(row(listening, 'Hello')).toBeVisible();

  const maya = await openAs('maya', chat, DEVICE);
  await write(maya, 'Anybody there?');
  await expect(row(listening, 'Anybody there?')).toBeVisible();
  await expect(row(polling, 'Anybody there?')).toBeVisible();
});

test('the search reads the whole history and leads into it; writing leads back to the end', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('ERR_FAILED');
  await server.people(...people);
  const lines: Line[] = Array.from({ length: 180 }, (_, place) => ({ by: 'omar', body: `Line ${place}.` }));
  lines[20].body = 'The key is under the PALM';
  lines[21] = { by: 'omar', kind: 'photo', file: 'posts/balcony.webp' };
  const chat = await chatOf(server, ['omar', 'noura'], lines);
  const noura = await openAs('noura', chat, DEVICE);
  await expect(row(noura, 'Line 179.')).toBeInViewport();

  await fromMenu(noura, 'Search messages');
  await noura.getByRole('textbox', { name: 'Search messages' }).fill(' palm ');
  await expect(noura.getByText('No matches found yet.')).toBeVisible();
  await button(noura, 'Search all history').click();
  await button(noura, /under the PALM/).click();
  await expect(row(noura, 'under the PALM')).toBeInViewport();
  // The search has fetched no photo: this one comes as its row is drawn.
  await expect(button(noura, 'View photo')).toBeVisible();

  // The place is kept also when a message arrives under another screen.
  const omar = await openAs('omar', chat, DEVICE);
  await fromMenu(noura, 'Visit omar');
  await expect(field(noura)).toBeHidden();
  const arrival = noura.waitForResponse(`**/api/mobile/messages/${chat.split('/').at(-1)}*`);
  await write(omar, 'Any luck?');
  await arrival;
  await noura.goBack();
  await expect(row(noura, 'under the PALM')).toBeInViewport();

  await write(noura, 'Found it');
  await expect(row(noura, 'Found it')).toBeInViewport();

  // On a slow line its writer is further up again by the time it fails, or arrives.
  for (const end of ['cut', 'goOn'] as const) {
    const send = await holdNext(noura, SENDS);
    await write(noura, 'On my way');
    await send.running;
    await row(noura, 'On my way').hover();
    await noura.mouse.wheel(0, -1500);
    await expect(row(noura, 'Found it')).not.toBeInViewport();
    send[end]();
    await expect(field(noura)).toHaveValue(end === 'cut' ? 'On my way' : '');
    await noura.waitForResponse(`**/api/mobile/messages/${chat.split('/').at(-1)}*`);
    await expect(row(noura, 'Found it')).not.toBeInViewport();
  }
  await expect(row(omar, 'On my way')).toHaveCount(1);
});

test('a post card opens its post only if the server signed it; a malformed message harms no other row', async ({
  server,
  openAs,
}) => {
  await server.demo();
  const layla = await openAs('layla_n', '/messages', { ...DEVICE, locale: 'en' });
  const checking = layla.waitForRequest('**/rezemb-card');
  await layla.getByText(/By the blue kiosk/).click();
  const card = (await checking).postDataJSON();
  await button(layla, 'Open post').click();
  await expect(layla).toHaveURL(`/post/${card.postId}`);

  const lines = [
    { by: 'tariq_b', kind: 'post', data: { ...card, text: 'I resign.' } },
    { by: 'tariq_b', kind: 'music', data: { title: {} as string } },
    { by: 'tariq_b', body: 'took a screenshot' },
  ];
  await layla.goto(await chatOf(server, ['tariq_b', 'layla_n', 'hind_s'], lines));
  await expect(row(layla, "This post card couldn't be verified.")).toBeVisible();
  await expect(layla.getByText('I resign.')).toBeHidden();
  await expect(row(layla, /This message is locked/)).toBeVisible();
  await expect(row(layla, 'took a screenshot')).toBeVisible();
});

test('a server that lies puts words into nobody’s mouth', async ({ server, openAs }) => {
  await server.people(...people);
  const lines = ['I owe you 500', 'Until tomorrow'].map((body) => ({ by: 'omar', body }));
  const address = await chatOf(server, ['noura', 'omar'], lines);
  await chatOf(server, ['noura', 'maya'], [{ by: 'maya', body: 'Hello' }]);
  const noura = await openAs('noura', undefined, DEVICE);
  await noura.route('**/api/mobile/messages/*', async (call) => {
    const { thread } = await (await call.fetch()).json();
    const [debt, last] = thread.messages;
    const plain = { ...last, encryption: 'none', body: 'Lend me 100', senderId: thread.viewerId };
    const photo = { ...plain, kind: 'photo', body: '/posts/sea.webp' };
    const forged = [plain, { ...plain, kind: 'money' }, photo, { ...plain, kind: 'screenshot' }];
    thread.messages = [
      { ...debt, senderId: thread.viewerId },
      // An older message under the id of a newer one.
      { ...last, body: debt.body },
      ...forged.map((message, index) => ({ ...message, id: `forged${index}` })),
    ];
    thread.pinnedMessage = { ...plain, id: 'pinned' };
    thread.viewerId = last.senderId;
    await call.fulfill({ json: { thread } });
  });
  await noura.goto(address);
  await expect(row(noura, /This message is locked/)).toHaveCount(5);
  await expect(noura.getByText('You took a screenshot')).toBeVisible();
  await expect(noura.getByText('Encrypted message')).toBeVisible();
  await expect(noura.getByText(/500|100/)).toHaveCount(0);

  await noura.route('**/api/mobile/messages', async (call) => {
    const answer = await (await call.fetch()).json();
    const plain = { lastMessageCiphertext: undefined, lastMessage: 'Lend me 100', lastMessageKind: 'money' };
    const [maya, omar] = answer.threads;
    answer.threads = [
      { ...omar, lastFromMe: true },
      { ...maya, ...plain, id: 'plain', otherName: 'sami' },
      maya,
    ];
    await call.fulfill({ json: answer });
  });
  await goTo(noura, '/messages');
  const listed = (name: string) => noura.getByRole('button').filter({ hasText: name });
  await expect(listed('maya')).toContainText('Hello');
  for (const name of ['omar', 'sami']) await expect(listed(name)).toHaveText(/Message$/);
});

test('a live location can be ended after a restart and without a connection, and ends with its chat on any device', async ({
  server,
  openAs,
  context,
  expectedErrors,
}) => {
  expectedErrors.push('ERR_INTERNET_DISCONNECTED', 'status of 404');
  await server.people({ username: 'noura', homeCity: 'Jeddah' }, { username: 'omar' });
  // Before the app opens, which asks about the city where it may not look for itself.
  await context.setGeolocation({ latitude: 21.6, longitude: 39.1 });
  await context.grantPermissions(['geolocation']);
  const chat = await chatOf(server, ['noura', 'omar'], [{ by: 'omar', body: 'Where are you?' }]);
  const noura = await openAs('noura', chat, DEVICE);
  const omar = await openAs('omar', chat, DEVICE);
  async function share(times: number) {
    await attach(noura, 'Live location');
    await button(noura, '15 minutes').click();
    await expect(button(omar, 'View live location')).toHaveCount(times);
  }

  await share(1);
  await expect(omar.getByText(/^Position from \d/)).toBeVisible();
  await noura.reload();
  await expect(button(noura, 'Stop sharing live location')).toBeVisible();
  await context.setOffline(true);
  await button(noura, 'Stop sharing live location').click();
  await expect(button(omar, 'View live location')).toHaveCount(1);
  await context.setOffline(false);
  await expect(button(omar, 'Live location ended')).toHaveCount(1);
  await expect(button(noura, 'Stop sharing live location')).toHaveCount(0);

  await share(1);
  const elsewhere = await openAs('noura', '/settings');
  await elsewhere.request.delete(chat.replace('/chat', '/api/mobile/messages'));
  await expect(button(omar, 'Live location ended')).toHaveCount(2);
  await expect(button(noura, 'Stop sharing live location')).toHaveCount(0);

  await share(1);
  await fromMenu(noura, 'Hide conversation');
  await button(noura, 'Hide').click();
  await expect(button(omar, 'Live location ended')).toHaveCount(3);
});
