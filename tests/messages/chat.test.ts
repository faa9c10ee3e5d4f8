/*
 * Plays out conversations between two or three people in browser pages and checks what each of
 * them sees. A test fills the server with people and chats, opens a page per person through
 * openAs, acts on one page and expects the result there or on another. The first test walks
 * through the table that kindsAt builds, whose entries must run in their order, since some count
 * or end what earlier ones sent. Where a lying server, a slow line or a lost connection matters,
 * the test changes the traffic between page and server. Waits for a response or a popup are set up
 * before the action that causes them, or a quick answer would be missed.
 */
import { readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import type { Locator } from '@playwright/test';
import { THREAD_POLL_MS } from '@/messages/state/records';
import type { Table } from '../../server/arcade/table';
import type { Line } from '../../server/messages/demo/script';
import { button, comeBack, expect, glimpse, goTo, type Page, tapUnread, test, turnTo } from '../app';
import {
  attach,
  attachPhotos,
  chatFromOmar,
  chatOf,
  choose,
  DEVICE,
  DUNES,
  field,
  fromMenu,
  holdNext,
  PHOTO,
  people,
  row,
  SENDS,
  write,
} from './chat';

/**
 * One row of the table for the first test. Both people run send in turn, and after each run the
 * matches of shown must have grown by exactly one on both pages, so shown may not match messages
 * of another kind unless before makes up for them.
 */
interface Kind {
  name: string;
  send(page: Page, as: string): Promise<unknown>;
  /** Finds every message of the kind. */
  shown(page: Page): Locator;
  /** How many of these the kinds before have sent. */
  before?: number;
}

/**
 * The order is part of the table: the pasted photo counts on the two captioned ones before it, the
 * live location uses the permission that the place was granted, and its end needs a running share.
 * The table id comes from the server, because the invitation must lead to a table that exists.
 */
const kindsAt = (tableId: string): Kind[] => [
  {
    name: 'text with a link',
    // The words before the link are looked for later in what the server kept, so a change here
    // needs the same change in the list of secrets.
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
      // A File cannot be handed to evaluate, so the photo travels as a plain array of byte values
      // and is put together again inside the page.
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
    // The captioned photos carry this button as well. Two are there already, so the count goes to
    // 3 after noura and to 4 after omar; a HEIC file that slipped through would push it higher.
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
      // Stops nothing before the counter begins with a digit other than zero, so that there is
      // something recorded to send.
      await page.getByText(/Recording · [1-9]/).waitFor();
      // A tap beside the sheet does not cost the recording.
      await page.keyboard.press('Escape');
      // Escape asks whether to give the recording up, and Cancel turns that down. If it were lost
      // here, the next step would find no recording to stop.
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
    // The artist and the hint stand directly after each other in the text of the row, hence no
    // space between them.
    shown: (page) => row(page, 'Velvet CircuitTap to play preview'),
  },
  {
    name: 'place',
    async send(page) {
      // Not before: an app that starts with it asks about the city.
      await page.context().grantPermissions(['geolocation']);
      // Choosing the entry is enough to send the place; no second button follows.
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
    // An ended share changes its label from the one that the kind before looks for. The count can
    // therefore start at zero here, although no new message is sent: the two shares of that kind
    // turn into ended ones, one after the other.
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
    // Leaves out who took it, because the person who did reads "You" in that place.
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
  // The keys double as the names passed to send, and their order decides who goes first: noura,
  // then omar.
  const pages = { noura: await openAs('noura', chat, DEVICE), omar: await openAs('omar', chat, DEVICE) };
  const { noura, omar } = pages;
  for (const page of [noura, omar]) {
    // High enough for all rows to be drawn.
    await page.setViewportSize({ width: 390, height: 4500 });
    await page.context().grantPermissions(['microphone']);
    // The latitude is written with six decimals so that it can be searched for as text at the end;
    // the list of secrets repeats it.
    await page.context().setGeolocation({ latitude: 21.600312, longitude: 39.107512 });
  }

  // A kind without before starts at 0 and ends at 2, one message from each person. Both pages are
  // checked after every single send, so a message that reaches only its sender fails at once.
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
  // Since noura sends first, the first voice message on this page is one that omar received, while
  // the last song is his own. The click is passed as a function, so that glimpse can run it when
  // it is ready to look.
  await glimpse(omar, 'Pause', () => button(omar, 'Play voice message').first().click());
  await glimpse(omar, 'Playing 30s preview', () => button(omar, 'Play preview of Neon Rain').last().click());

  // Reads the bytes of the picture as omar's browser shows it, which is the form that must not be
  // found on the server. They come back as a plain array because evaluate returns only values that
  // can be serialised.
  const picture = await button(omar, 'View photo')
    .locator('img')
    .first()
    .evaluate(async ({ src }: HTMLImageElement) => [
      ...new Uint8Array(await (await fetch(src)).arrayBuffer()),
    ]);
  const kept = server.kept();
  // Proves that the search works at all: a name that the server has to know is found. Without it,
  // an empty result from kept would let the two checks below pass.
  expect(kept.includes('noura')).toBe(true);
  // Pieces of what the kinds above sent. The last one is the start of a WebP file, where the
  // format name is directly followed by the name of its first chunk, so it would show up if such a
  // picture were stored as it is.
  const secrets = [
    'سرّ بيننا',
    'Flat as glass',
    'Join my table',
    'Velvet Circuit',
    '21.600312',
    'com.zemb',
    'WEBPVP8',
  ];
  // Compares the list of found secrets with an empty one instead of a single yes or no, so a
  // failure names the ones that leaked.
  expect(secrets.filter((secret) => kept.includes(secret))).toEqual([]);
  // Takes 32 bytes from the middle of the file, 500 to 531, so that picture data is looked for and
  // not just the header.
  expect(kept.includes(Buffer.from(picture.slice(500, 532)))).toBe(false);
});

test('a group replies, reacts, edits, pins, forwards, unsends and is renamed', async ({ server, openAs }) => {
  await server.people(...people);
  const group = await chatOf(server, ['noura', 'omar', 'maya'], [{ by: 'noura', body: 'Camp on Friday?' }]);
  // The forwarded message is to arrive in this second chat, which omar is not part of.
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

  // On the red of an own message a heart can only be seen by a light edge.
  await write(omar, 'Love you ❤️');
  await expect(omar.getByText('❤️', { exact: true })).toHaveCSS('text-shadow', /^rgb\(255, 255, 255\)/);

  await choose(omar, 'At two', 'Edit');
  await expect(field(omar)).toHaveValue('At two');
  // The words must differ from the message, so that there is an edit to lose when a reply is
  // started in the middle of it.
  await field(omar).fill('At th');
  await choose(omar, 'Camp on Friday?', 'Reply');
  await button(omar, 'Keep editing').click();
  await expect(omar.getByText('Editing message')).toBeVisible();
  await choose(omar, 'Camp on Friday?', 'Reply');
  await button(omar, 'Discard').click();
  // Neither the half edit nor the old text may stay behind, or the reply would begin with it. The
  // message itself is untouched, which is why it can still be found as "At two" in the next step.
  await expect(field(omar)).toHaveValue('');
  await choose(omar, 'At two', 'Edit');
  await write(omar, 'At three');
  // One pattern for two facts: the edited message still quotes what it replies to, and it is
  // marked as edited after that quote.
  await expect(row(noura, 'At three')).toContainText(/Camp on Friday\?.*edited/);
  // Done by maya, who did not write the message, and seen by noura, who did neither.
  await choose(maya, 'At three', 'Pin');
  await expect(button(noura, 'Pinned message: At three')).toBeVisible();

  await choose(noura, 'At three', 'Forward');
  await glimpse(noura, 'Forwarded', () => button(noura, /^maya/).click());

  await choose(omar, 'At three', 'Unsend');
  await expect(row(noura, 'Message unsent')).not.toContainText('edited');
  // Searches the whole page and not only the row, so words left over in the pinned message would
  // be found too.
  await expect(noura.getByText('At three')).toHaveCount(0);

  await goTo(noura, '/messages');
  // A group without a name is listed under its other members, so noura does not see herself in it.
  await expect(noura.getByText('omar, maya', { exact: true })).toBeVisible();
  await fromMenu(maya, 'Rename group');
  await maya.getByLabel('Group name').fill(' Dunes ');
  await button(maya, 'Save').click();
  await expect(omar.getByRole('heading', { name: 'Dunes' })).toBeVisible();
  await expect(noura.getByText('Dunes', { exact: true })).toBeVisible();

  await maya.goto(aside);
  // The copy outlives its original, which omar has unsent since it was forwarded.
  await expect(row(maya, 'At three')).toContainText('Forwarded');
  // A draft makes the question about hiding mention what would be lost.
  await field(maya).fill('Half a wo');
  await fromMenu(maya, 'Hide conversation');
  await expect(maya.getByRole('alertdialog')).toContainText('What has not been sent yet will be deleted.');
  await button(maya, 'Hide').click();
  await expect(maya).toHaveURL('/');
  await goTo(maya, '/messages');
  // Waits for the list to be there. The absence of the draft, checked next, would otherwise hold
  // on a page that has not loaded yet.
  await expect(maya.getByText('Dunes', { exact: true })).toBeVisible();
  await expect(maya.getByText('Half a wo')).toHaveCount(0);
  await maya.goto(aside);
  // Hiding takes the chat off the list but deletes no messages: its address still opens it.
  await expect(row(maya, 'At three')).toBeVisible();
});

test.describe('at a computer', () => {
  // Enter sends and the field takes the focus in this test, which is the behaviour at a device
  // without touch.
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
    // The Arabic labels used on this page mean the same as Reply, View photo and Message unsent on
    // the English ones.
    const omar = await openAs('omar', chat, { ...DEVICE, locale: 'ar', dark: true });
    // High enough for the whole history.
    for (const page of [noura, omar]) await page.setViewportSize({ width: 390, height: 6500 });
    // Message 1 of 70 is more than a page back, so omar must have loaded the older ones before
    // noura changes them. The edit then has to reach a row that is already drawn outside the
    // newest page.
    await expect(row(omar, 'Line 1.')).toBeVisible();

    await choose(noura, 'Line 1.', 'Edit');
    await expect(field(noura)).toBeFocused();
    // Selects the old words first, or the typed ones would be added to them.
    await noura.keyboard.press('ControlOrMeta+a');
    await noura.keyboard.type('The gate is open');
    await noura.keyboard.press('Enter');
    await choose(noura, 'Line 2.', 'Unsend');
    await expect(row(omar, /The gate is open.*edited/)).toBeVisible();
    await expect(row(omar, 'تم سحب الرسالة')).toHaveCount(1);

    // The second round answers the same message again while that reply is still open. Nothing
    // about the reply changes then, yet the field that was left must get the focus back.
    for (const _again of [1, 2]) {
      await field(omar).blur();
      await choose(omar, 'The gate is open', 'رد');
      await expect(field(omar)).toBeFocused();
    }
    await omar.keyboard.type('Coming');
    await omar.keyboard.press('Shift+Enter');
    await omar.keyboard.type('zemb://friends');
    await omar.keyboard.press('Enter');
    // Waits until the first message has left the field, so that the next Enter really meets an
    // empty one.
    await expect(field(omar)).toHaveValue('');
    // An empty field would send a checkmark.
    await omar.keyboard.press('Enter');
    await expect(row(noura, /Coming\s+zemb/)).toBeVisible();
    await choose(noura, 'Line 69.', '❤️ Love');

    for (const page of [noura, omar]) await page.setViewportSize({ width: 390, height: 844 });
    const line = await noura.context().newCDPSession(noura);
    // Throughput is in bytes per second and latency in milliseconds. At 6000 bytes per second, a
    // photo of 30 kB needs about five seconds to go up, long enough for its progress bar to be
    // seen.
    const slow = { offline: false, latency: 100, downloadThroughput: 60_000, uploadThroughput: 6000 };
    await line.send('Network.emulateNetworkConditions', slow);
    await attachPhotos(noura, PHOTO, DUNES);
    await button(noura, 'Send').click();
    const progress = noura.getByRole('progressbar', { name: 'Sending photo' });
    // Each photo has its own bar, and both are there at once.
    await expect(progress).toHaveCount(2);
    await expect(button(omar, 'عرض الصورة')).toHaveCount(2);
    await expect(progress).toHaveCount(0);

    await noura.getByRole('link', { name: 'zemb://friends' }).focus();
    await noura.keyboard.press('Enter');
    await expect(noura).toHaveURL('/friends');
  });
});

test('photos go out small from a browser that writes no WebP, too', async ({ server, openAs }) => {
  const noura = await openAs('noura', await chatFromOmar(server, 'Hello'), DEVICE);
  await field(noura).evaluate(async (input) => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 4000, height: 3000 });
    const photo = await (await fetch(canvas.toDataURL('image/jpeg'))).blob();
    // Safari writes a PNG instead.
    const { toBlob, toDataURL } = HTMLCanvasElement.prototype;
    // Stands in for a browser without a WebP encoder, which by the standard falls back to PNG.
    // Other types pass through: "image/jpeg" stays itself, and so does a missing type.
    const written = (type?: string) => (type === 'image/webp' ? 'image/png' : type);
    // A function and not an arrow, because the original method has to be called on the canvas that
    // the app uses.
    HTMLCanvasElement.prototype.toBlob = function (done, type, quality) {
      toBlob.call(this, done, written(type), quality);
    };
    HTMLCanvasElement.prototype.toDataURL = function (type, quality) {
      return toDataURL.call(this, written(type), quality);
    };
    const clipboardData = new DataTransfer();
    clipboardData.items.add(new File([photo], 'sea.jpg', { type: 'image/jpeg' }));
    input.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true }));
  });
  await button(noura, 'Send').click();
  const sent = button(noura, 'View photo').locator('img');
  // The picture went in 4000 pixels wide and must come out at 2048, although the first format
  // asked for was not delivered. The check repeats until it holds, which it needs to, as the width
  // is 0 while the image loads.
  await expect(sent).toHaveJSProperty('naturalWidth', 2048);
});

test('a chat takes pictures that are dropped on it, but not the one that copied words bring along', async ({
  server,
  openAs,
}) => {
  const noura = await openAs('noura', await chatFromOmar(server, 'Hello'), DEVICE);
  // Cells copied from a spreadsheet look like this: text, HTML and a picture of the same words in
  // one paste. The words are what was meant, so the picture must not be attached.
  await field(noura).evaluate((input) => {
    const words = new DataTransfer();
    words.setData('text/plain', 'Total');
    words.setData('text/html', '<td>Total</td>');
    words.items.add(new File(['drawn words'], 'cells.png', { type: 'image/png' }));
    input.dispatchEvent(new ClipboardEvent('paste', { clipboardData: words, bubbles: true }));
  });
  const line = await noura.context().newCDPSession(noura);
  // The browser itself opens the files for this drag, so it needs absolute paths.
  const files = [PHOTO, DUNES].map((file) => resolve(file));
  const data = { items: [], files, dragOperationsMask: 1 };
  // A drop only reaches a page that has accepted the drag before it, so the three steps come in
  // the order of a real one.
  for (const type of ['dragEnter', 'dragOver', 'drop'] as const)
    await line.send('Input.dispatchDragEvent', { type, x: 100, y: 200, data });
  // The two dropped files and nothing else; the picture from the paste would make it three.
  await expect(button(noura, 'Remove photo')).toHaveCount(2);

  await goTo(noura, '/');
  // dispatchEvent returns false when a listener has called preventDefault. That is wanted here,
  // outside of any chat, because the browser would otherwise leave the app and open the file.
  const leads = await noura.evaluate(() => {
    const dataTransfer = new DataTransfer();
    dataTransfer.items.add(new File(['notes'], 'notes.txt'));
    return document.body.dispatchEvent(
      new DragEvent('dragover', { dataTransfer, bubbles: true, cancelable: true }),
    );
  });
  expect(leads, 'a file dropped elsewhere opens in place of the app').toBe(false);
});

test('nothing is forwarded to a stranger who has taken the name of a friend', async ({ server, openAs }) => {
  const ids = await server.people(...people, { username: 'not_maya', displayName: 'maya' });
  // Ends the friendship but not the chat: noura still has a conversation with a person shown as
  // "maya".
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
  // The later chat is listed first, so this order puts lina above maya.
  for (const friend of ['maya', 'lina'])
    await chatOf(server, [friend, 'noura'], [{ by: friend, body: 'Hello' }]);
  const chat = await chatOf(server, ['omar', 'noura'], [{ by: 'omar', body: 'The door code' }]);
  const page = await openAs('noura', chat, DEVICE);
  await choose(page, 'The door code', 'Forward');
  const chats = page.getByRole('dialog').getByRole('button', { name: /@/ });
  // The open chat with omar is not offered, as a list of two patterns matches exactly two buttons.
  await expect(chats).toHaveText([/@lina/, /@maya/]);
  await button(page, 'Close').click();
  // Hides the imported write within this test. Calling it here lets the held answer of the server
  // go on.
  let write = () => {};
  const written = new Promise<void>((resolve) => {
    write = resolve;
  });
  await page.route('**/api/mobile/messages', async (call) => {
    await written;
    const { threads, ...rest } = await (await call.fetch()).json();
    // Turns the order around, from lina and maya to maya and lina, so that another person moves
    // into the place that was just tapped.
    await call.fulfill({ json: { ...rest, threads: threads.reverse() } });
  });
  await choose(page, 'The door code', 'Forward');
  await tapUnread(page, chats.last(), '@mayalina');
  write();
  // The buttons are searched inside the dialog, so this also shows that the early tap has not
  // closed it. Only the deliberate tap that follows forwards the message.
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
  // The chat is open on noura's page at this time, so having it on the screen does not count as
  // reading.
  await expect(omar.getByRole('img', { name: 'Not read yet' })).toBeVisible();

  await button(noura, 'Accept').click();
  await expect(button(noura, 'Accept')).toBeHidden();
  await comeBack(omar);
  // Names match by part and regardless of case unless exact is set, so "Read" alone would also
  // accept "Not read yet".
  await expect(omar.getByRole('img', { name: 'Read', exact: true })).toBeVisible();
  // Looked for only after the read mark has arrived, when omar's page is known to be up to date.
  // Accepting must not send the earlier screenshot late either.
  await expect(omar.getByText(/screenshot/)).toBeHidden();

  const unwanted = await chatOf(server, ['maya', 'noura'], [{ by: 'maya', body: 'Buy my watches' }]);
  await omar.close();
  const maya = await openAs('maya', unwanted, DEVICE);
  await field(maya).fill('Only today');
  await noura.goto(unwanted);
  // Her screen hears of it from the server before its own call is answered.
  await noura.route(`**/api${unwanted.replace('/chat/', '/mobile/messages/')}`, async (call) => {
    if (call.request().method() !== 'DELETE') return call.fallback();
    // The server has carried out the block by now, but noura's page gets the answer only after it
    // has refreshed and lost its button. It must still go on to the home page then.
    const response = await call.fetch();
    await comeBack(noura);
    await expect(button(noura, 'Block')).toBeHidden();
    await call.fulfill({ response });
  });
  await button(noura, 'Block').click();
  await expect(noura).toHaveURL('/');
  await comeBack(maya);
  await expect(maya.getByText('This conversation is blocked.')).toBeVisible();
  await expect(field(maya)).toBeHidden();
  // The field is gone, but the words that maya had begun stay readable for her.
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
  // Each call is a visit from a device that knows nothing yet. Nobody sets the PIN that is
  // offered, so the second visit of omar cannot get back the keys of the first.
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
  // The first message has to be answered by the server before omar changes phones, so that it is
  // sealed for the old keys.
  await Promise.all([noura.waitForResponse(SENDS), write(noura, 'Old phone?')]);

  const omar = await firstVisit('omar');
  await write(noura, 'New phone?');
  await expect(noura.getByRole('alert')).toContainText('omar has new message keys');
  await omar.goto(noura.url());
  await expect(row(omar, 'New phone?')).toBeVisible();
  // Exactly one row stays locked, the message from before the change. The second one was sealed
  // again for the new keys and opens.
  await expect(row(omar, /locked. It may open on the device that you used before/)).toHaveCount(1);
});

test('an invitation to a film opens it inside the app, and what stands elsewhere beside it', async ({
  server,
  openAs,
}) => {
  await server.people(...people);
  const link = `${server.origin}/movie/160`;
  // The same server under another name, which makes it another origin. The link counts as foreign
  // and still leads to a page that answers.
  const elsewhere = server.origin.replace('localhost', '127.0.0.1');
  // The bracket after the second link belongs to the sentence: the address opened below must end
  // in "/faq" without it.
  const body = `Tonight? ${link} (${elsewhere}/faq)`;
  const chat = await chatOf(server, ['omar', 'noura'], [{ by: 'omar', body }]);
  const noura = await openAs('noura', chat, DEVICE);
  const opening = noura.waitForEvent('popup');
  await noura.getByRole('link', { name: elsewhere }).click();
  await expect(await opening).toHaveURL(`${elsewhere}/faq`);
  await noura.getByRole('link', { name: link }).click();
  await expect(noura).toHaveURL('/title/movie/160');
});

test('an opened chat asks once for the weather at the other end', async ({ server, openAs }) => {
  await server.people({ username: 'noura', homeCity: 'Jeddah' }, { username: 'omar' });
  await chatOf(server, ['noura', 'omar'], [{ by: 'noura', body: 'Hello' }]);
  const omar = await openAs('omar', '/messages', DEVICE);
  const asked: string[] = [];
  omar.on('request', (call) => call.url().includes('/api/weather') && asked.push(call.url()));
  await omar.getByText('Hello').click();
  await expect(omar.getByText('Jeddah |')).toBeVisible();
  // Counted once the city is on the screen, so the one request has been made and drawing the chat
  // has added no other.
  expect(asked).toHaveLength(1);
});

test('realtime delivers while no poll runs, and the poll while realtime is cut', async ({
  server,
  openAs,
  page,
}) => {
  await server.people(...people);
  const chat = await chatOf(server, ['noura', 'omar', 'maya'], [{ by: 'maya', body: 'Hello' }]);
  // The handler never connects to the server, so the socket looks open but stays silent, and only
  // the poll can bring the message.
  await page.routeWebSocket(/realtime/, () => {});
  const polling = await openAs('noura', chat, DEVICE);
  await expect(row(polling, 'Hello')).toBeVisible();

  const listening = await openAs('omar', chat, DEVICE);
  // Drops each timer whose delay equals the poll interval and passes on the others, so this page
  // can learn of a message only through realtime. The interval is an argument because the function
  // runs in the page, where the import does not exist.
  await listening.addInitScript((poll) => {
    const wait = setTimeout;
    Object.assign(window, { setTimeout: (work: () => void, ms = 0) => (ms === poll ? 0 : wait(work, ms)) });
  }, THREAD_POLL_MS);
  // An init script takes effect from the next load on.
  await listening.reload();
  await expect(row(listening, 'Hello')).toBeVisible();

  const maya = await openAs('maya', chat, DEVICE);
  await write(maya, 'Anybody there?');
  await expect(row(listening, 'Anybody there?')).toBeVisible();
  await expect(row(polling, 'Anybody there?')).toBeVisible();
});

test('the search and a pinned message lead far back into the history; writing leads back to the end', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('ERR_FAILED');
  await server.people(...people);
  const lines: Line[] = Array.from({ length: 180 }, (_, place) => ({ by: 'omar', body: `Line ${place}.` }));
  lines[10].pinned = true;
  lines[20].body = 'The key is under the PALM';
  // Placed right after the line that the search will find, so that the jump there also draws a
  // photo.
  lines[21] = { by: 'omar', kind: 'photo', file: 'posts/balcony.webp' };
  const chat = await chatOf(server, ['omar', 'noura'], lines);
  const noura = await openAs('noura', chat, DEVICE);
  await expect(row(noura, 'Line 179.')).toBeInViewport();

  // While she is away more is written than a page holds, and nothing is left of what she had scrolled to.
  await row(noura, 'Line 179.').hover();
  await noura.mouse.wheel(0, -1500);
  await expect(row(noura, 'Line 179.')).not.toBeInViewport();
  await turnTo(noura, 'hidden');
  const omar = await openAs('omar', chat, DEVICE);
  // Counts from 0 to 50, which makes 51 messages.
  for (let line = 0; line <= 50; line++) await write(omar, `News ${line}.`);
  // Everything must have reached the server before noura returns, or she would find a shorter gap.
  await expect(omar.getByLabel('Sending…')).toHaveCount(0);
  await turnTo(noura, 'visible');
  await expect(row(noura, 'News 50.')).toBeInViewport();

  await fromMenu(noura, 'Search messages');
  await noura.getByRole('textbox', { name: 'Search messages' }).fill(' palm ');
  await expect(noura.getByText('No matches found yet.')).toBeVisible();
  await button(noura, 'Search all history').click();
  await button(noura, /under the PALM/).click();
  await expect(row(noura, 'under the PALM')).toBeInViewport();
  // The search has fetched no photo: this one comes as its row is drawn.
  await expect(button(noura, 'View photo')).toBeVisible();

  await button(omar, 'Pinned message: Line 10.').click();
  await expect(row(omar, 'Line 10.')).toBeInViewport({ ratio: 1 });

  // The place is kept also when a message arrives under another screen.
  await fromMenu(noura, 'Visit omar');
  await expect(field(noura)).toBeHidden();
  // The chat goes on fetching while the other screen covers it. The last part of the address is
  // the id of the chat.
  const arrival = noura.waitForResponse(`**/api/mobile/messages/${chat.split('/').at(-1)}*`);
  await write(omar, 'Any luck?');
  await arrival;
  const look = noura.waitForResponse(`**/api/mobile/messages/${chat.split('/').at(-1)}*`);
  await noura.goBack();
  await expect(row(noura, 'under the PALM')).toBeInViewport();

  // What she has not seen there has not been read.
  await look;
  await omar.reload();
  // Her page has fetched the message and the chat is open again, but she is looking at an old
  // place in it, so it stays unread until she gets to the end.
  await expect(row(omar, 'Any luck?').getByLabel('Not read yet')).toBeVisible();
  await write(noura, 'Found it');
  await expect(row(noura, 'Found it')).toBeInViewport();
  await expect(row(omar, 'Any luck?').getByLabel('Read', { exact: true })).toBeVisible();

  // On a slow line its writer is further up again by the time it fails, or arrives.
  for (const end of ['cut', 'goOn'] as const) {
    const send = await holdNext(noura, SENDS);
    await write(noura, 'On my way');
    // Scrolls only once the request is under way, so that its end comes after she has moved.
    await send.running;
    await row(noura, 'On my way').hover();
    await noura.mouse.wheel(0, -1500);
    await expect(row(noura, 'Found it')).not.toBeInViewport();
    send[end]();
    // After a failure the words are back in the field to be sent again; after a success it is
    // empty.
    await expect(field(noura)).toHaveValue(end === 'cut' ? 'On my way' : '');
    await noura.waitForResponse(`**/api/mobile/messages/${chat.split('/').at(-1)}*`);
    await expect(row(noura, 'Found it')).not.toBeInViewport();
  }
  // Sent twice by noura, but the first attempt was cut, so omar gets one.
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
  // The card as the app sends it for checking, which gives the test a real signed one to work
  // with.
  const card = (await checking).postDataJSON();
  await button(layla, 'Open post').click();
  await expect(layla).toHaveURL(`/post/${card.postId}`);

  const lines = [
    { by: 'tariq_b', kind: 'post', data: { ...card, text: 'I resign.' } },
    { by: 'tariq_b', kind: 'music', data: { title: {} as string } },
    { by: 'tariq_b', body: 'took a screenshot' },
  ];
  // The first line keeps everything of the signed card except its text, so the signature no longer
  // fits. The second has an object where a title belongs. The third is plain typed text that reads
  // like a notice, and it has to come through beside them.
  await layla.goto(await chatOf(server, ['tariq_b', 'layla_n', 'hind_s'], lines));
  await expect(row(layla, "This post card couldn't be verified.")).toBeVisible();
  await expect(layla.getByText('I resign.')).toBeHidden();
  await expect(row(layla, /This message is locked/)).toBeVisible();
  await expect(row(layla, 'took a screenshot')).toBeVisible();
});

test('a server that lies puts words into nobody’s mouth', async ({ server, openAs }) => {
  const address = await chatFromOmar(server, 'I owe you 500', 'Until tomorrow');
  await chatOf(server, ['noura', 'maya'], [{ by: 'maya', body: 'Hello' }]);
  const noura = await openAs('noura', undefined, DEVICE);
  await noura.route('**/api/mobile/messages/*', async (call) => {
    const { thread } = await (await call.fetch()).json();
    const [debt, last] = thread.messages;
    // A message without encryption that claims to come from noura herself.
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
    // Has to come after the lines above, which still need the true id of the viewer. The answer
    // now says that noura is omar, yet the page must go by what it knows itself.
    thread.viewerId = last.senderId;
    await call.fulfill({ json: { thread } });
  });
  await noura.goto(address);
  // Six messages are in the answer: the two real ones, altered, and four forged. All are locked
  // but the screenshot, which carries no words and appears as a notice.
  await expect(row(noura, /This message is locked/)).toHaveCount(5);
  await expect(noura.getByText('You took a screenshot')).toBeVisible();
  await expect(noura.getByText('Encrypted message')).toBeVisible();
  await expect(noura.getByText(/500|100/)).toHaveCount(0);

  await noura.route('**/api/mobile/messages', async (call) => {
    const answer = await (await call.fetch()).json();
    // An undefined value is left out of JSON, so this entry has no ciphertext and offers readable
    // words in its place.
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
  // The one untouched entry shows its text, so the two below are not merely waiting to be opened.
  await expect(listed('maya')).toContainText('Hello');
  for (const name of ['omar', 'sami']) await expect(listed(name)).toHaveText(/Message$/);
});

test('a live location can be ended from another tab, after a restart and without a connection, and ends with its chat on any device', async ({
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
  // The argument is the number of shares still running on omar's page. Ended ones carry another
  // label, so it is 1 each time while the ended ones add up to 3.
  async function share(times: number) {
    await attach(noura, 'Live location');
    await button(noura, '15 minutes').click();
    await expect(button(omar, 'View live location')).toHaveCount(times);
  }

  const otherTab = await context.newPage();
  await otherTab.goto(chat);
  // The second tab is ready before the share starts, so it has to learn of it from outside.
  await expect(row(otherTab, 'Where are you?')).toBeVisible();
  await share(1);
  await expect(omar.getByText(/^Position from \d/)).toBeVisible();
  await expect(button(otherTab, 'Stop sharing live location')).toBeVisible();
  await otherTab.close();
  await noura.reload();
  await expect(button(noura, 'Stop sharing live location')).toBeVisible();
  await context.setOffline(true);
  await button(noura, 'Stop sharing live location').click();
  // The end cannot have reached anyone yet. It must be remembered and go out when the connection
  // is back, without another tap.
  await expect(button(omar, 'View live location')).toHaveCount(1);
  await context.setOffline(false);
  await expect(button(omar, 'Live location ended')).toHaveCount(1);
  await expect(button(noura, 'Stop sharing live location')).toHaveCount(0);

  await share(1);
  const elsewhere = await openAs('noura', '/settings');
  // Deletes the chat from another device of noura, past the page that is sharing, which has to
  // notice it and stop.
  await elsewhere.request.delete(chat.replace('/chat', '/api/mobile/messages'));
  await expect(button(omar, 'Live location ended')).toHaveCount(2);
  await expect(button(noura, 'Stop sharing live location')).toHaveCount(0);

  await share(1);
  await fromMenu(noura, 'Hide conversation');
  await button(noura, 'Hide').click();
  await expect(button(omar, 'Live location ended')).toHaveCount(3);
});
