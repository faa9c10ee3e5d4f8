/*
 * Writes posts of many kinds through the composer and checks what comes out at the other end. A
 * table drives the first tests: its entry names the tile, writes the post as Noura, and says what
 * Sami's card and Sami's feed must hold. The tests after it deal with single matters: edited and
 * tall photos, refused files, limits, what stays in sight, and focus. They mostly drive the page
 * through the shared composer helpers, and read the feed or fetch the stored files where the
 * screen cannot tell enough.
 */
import sharp from 'sharp';
import type { Post } from '@/timeline/post';
import { button, expect, type Page, test } from '../app';
import {
  caption,
  compose,
  demoPhoto,
  feedOf,
  fromMenu,
  pickFiles,
  shareAndWait,
  twoColours,
} from './composer';

/**
 * Picks one result from a search of the composer. The tab has to be opened before the field is
 * looked for, since the label differs between tabs: "Search shows" is there without a tab, "Search
 * movies" only after "Movies".
 */
async function choose(page: Page, search: string, query: string, result: RegExp, tab?: string) {
  await button(page, /^Search /).click();
  if (tab) await page.getByRole('tab', { name: tab }).click();
  await page.getByRole('textbox', { name: search }).fill(query);
  await button(page, result).click();
}

/**
 * One row of the table. `write` runs when the composer has been opened by `tile`, and must leave a
 * post that can be shared; the loop below does the sharing.
 */
interface Case {
  name: string;
  tile: string;
  write(page: Page): Promise<unknown>;
  /** What a friend reads on the card. */
  reads: (string | RegExp)[];
  /**
   * Compared by `toMatchObject`, so fields left out here are not checked. The values are `unknown`
   * to let matchers such as `upload` stand where the post has a string.
   */
  arrives: Partial<Record<keyof Post, unknown>>;
}

/**
 * Stored files get an address that the test cannot foretell, so only the folder in it is compared.
 */
const upload = expect.stringContaining('/uploads/');

const CASES: Case[] = [
  {
    name: 'a thought with a mention, a tag and a feeling',
    tile: 'Zemba',
    async write(page) {
      await caption(page).pressSequentially('Tea with @sa');
      await button(page, /· @sami/).click();
      await page.keyboard.type('today');
      await button(page, 'Tag friends').click();
      await page.getByRole('checkbox', { name: 'Sami' }).click();
      await button(page, 'Choose how you feel').click();
      await button(page, 'Feeling laugh').click();
      await fromMenu(page, 'Turn comments off');
    },
    reads: ['Tea with @sami today'],
    arrives: { feeling: 'laugh', commentsDisabled: true, taggedFriends: [{ username: 'sami' }] },
  },
  {
    name: 'connected thoughts',
    tile: 'Zemba',
    async write(page) {
      await caption(page).fill('First of all');
      await button(page, 'Add connected thought').click();
      // Two thoughts arrive as `chainCount: 1`: the count is of what follows the first, not of the
      // whole chain.
      await page.getByLabel('Connected thought 2').fill('and then');
    },
    reads: ['First of all'],
    arrives: { chainCount: 1 },
  },
  {
    name: 'a poll',
    tile: 'Zemba',
    async write(page) {
      await caption(page).fill('Sea or desert?');
      await fromMenu(page, 'Add a poll');
      await page.getByLabel('Poll option 1').fill('Sea');
      // One filled option is not a poll yet. Sharing opens up only with the second, which the next
      // step fills.
      await expect(button(page, 'Share moment')).toBeDisabled();
      await page.getByLabel('Poll option 2').fill('Desert');
    },
    reads: ['Sea or desert?'],
    arrives: { kind: 'post' },
  },
  {
    name: 'photos',
    tile: 'Photo',
    async write(page) {
      await caption(page).fill('The weekend');
      // Five are picked and the last is removed, which leaves four: one in `imageUrl` and three in
      // `extraImageUrls`. The arrays must agree in length, so a fifth photo that slipped through
      // would fail the case.
      await pickFiles(page, ...['sea', 'dunes', 'camp', 'cat', 'city'].map(demoPhoto));
      await button(page, 'Remove').last().click();
    },
    reads: ['The weekend'],
    arrives: { kind: 'photo', imageUrl: upload, extraImageUrls: [upload, upload, upload] },
  },
  {
    name: 'a video',
    tile: 'Photo',
    async write(page) {
      // Firefox on a phone has none for pages.
      await page.evaluate('delete window.VideoDecoder');
      await caption(page).fill('Under sail');
      await pickFiles(page, 'server/demo/pictures/clips/voyage.mp4');
      // The options stay disabled while the video is being prepared, which can take far longer
      // than the usual wait allows.
      await expect(button(page, 'Video options')).toBeEnabled({ timeout: 40_000 });
    },
    reads: ['Under sail'],
    arrives: { kind: 'video', imageUrl: upload, videoUrl: upload },
  },
  {
    name: 'a voice note',
    tile: 'Zemba',
    async write(page) {
      await caption(page).fill('Hear this');
      await fromMenu(page, 'Voice note');
      await expect(caption(page)).toHaveValue('Hear this');
      await button(page, 'Record').click();
      // The digit after the dot must be 1 to 9, so the test goes on only when some time has been
      // recorded, not at zero.
      await expect(page.getByText(/Recording · [1-9]/)).toBeVisible();
      // Alone, too, it is not lost by a tap beside the composer.
      await caption(page).fill('');
      await page.keyboard.press('Escape');
      await button(page, 'Keep writing').click();
      await caption(page).fill('Hear this');
      // The button is still there after the question was answered with "Keep writing": neither
      // Escape nor the emptied caption has ended the recording.
      await button(page, 'Stop recording').click();
      await button(page, 'Use recording').click();
      await expect(page.getByText('This recording is in your post.')).toBeInViewport();
    },
    reads: ['Hear this'],
    arrives: { kind: 'voice_note', voiceNoteUrl: upload },
  },
  {
    name: 'a check-in nearby',
    tile: 'Check in',
    async write(page) {
      await page.context().grantPermissions(['geolocation']);
      await page.context().setGeolocation({ latitude: 24.71, longitude: 46.68 });
      await page.getByLabel('Search places').fill('palm');
      await button(page, /^Palm Café/).click();
    },
    reads: ['at Palm Café'],
    arrives: { kind: 'post', locationIsCheckin: true },
  },
  {
    name: 'a check-in with a photo',
    tile: 'Check in',
    async write(page) {
      await page.getByLabel('Search places').fill('The old pier');
      // No listed place is needed: the typed words are offered as a place themselves, and come
      // back unchanged as `location`.
      await button(page, 'Use "The old pier"').click();
      await pickFiles(page, demoPhoto('sea'));
      await expect(button(page, 'Photo options, 1 photos')).toBeVisible();
    },
    reads: [],
    arrives: { kind: 'photo', location: 'The old pier', imageUrl: upload },
  },
  {
    name: 'a song',
    tile: 'Listening',
    write: (page) => choose(page, 'Search for a song', 'paper', /^Paper Moons/),
    reads: ['Paper Moons', 'Ottilie Grey'],
    arrives: { targetType: 'track', targetCoverUrl: upload },
  },
  {
    name: 'a song by its link',
    tile: 'Zemba',
    async write(page) {
      // The link stands on a line of its own. Attaching the song takes it out of the text together
      // with the line break, so the body that arrives is just "On repeat".
      await caption(page).fill('On repeat\nhttps://song.link/s/neonrain0006');
      await button(page, 'Attach song').click();
    },
    reads: ['Neon Rain'],
    arrives: { targetType: 'track', body: 'On repeat' },
  },
  {
    name: 'a season of a show',
    tile: 'Watching',
    async write(page) {
      await choose(page, 'Search shows', 'kites', /^House of Kites/);
      // Choosing the show leads on to its seasons. The number picked here is what the feed must
      // return as `seasonNumber`.
      await button(page, 'Season 2').click();
    },
    reads: ['House of Kites'],
    arrives: { targetType: 'show', seasonNumber: 2 },
  },
  {
    name: 'a film',
    tile: 'Watching',
    write: (page) => choose(page, 'Search movies', 'lemons', /^Nine Lemons/, 'Movies'),
    reads: ['Nine Lemons'],
    arrives: { targetType: 'movie' },
  },
  {
    name: 'a finished book',
    tile: 'Watching',
    async write(page) {
      await choose(page, 'Search books', 'slow rivers', /^Slow Rivers/, 'Books');
      await button(page, 'Reading status').click();
      await button(page, 'Finished').click();
    },
    reads: ['Finished reading', 'Slow Rivers'],
    arrives: { targetType: 'book', targetCoverUrl: expect.any(String) },
  },
  {
    name: 'a game',
    tile: 'Playing',
    write: (page) => choose(page, 'Search for a game', 'caravans', /^Tiny Caravans/),
    reads: ['Tiny Caravans'],
    arrives: { targetType: 'game', playSessionActive: true },
  },
  {
    name: 'a game with a photo',
    tile: 'Playing',
    async write(page) {
      await choose(page, 'Search for a game', 'pearl', /^Pearl Divers/);
      await pickFiles(page, demoPhoto('sea'));
      // Sharing waits for the counted photo, since the feed must show both: the game in
      // `targetTitle` and the upload in `imageUrl`.
      await expect(button(page, 'Photo options, 1 photos')).toBeVisible();
    },
    reads: [],
    arrives: { targetTitle: 'Pearl Divers', imageUrl: upload },
  },
  {
    name: 'a quote that began as a poll',
    tile: 'Zemba',
    async write(page) {
      await caption(page).fill('Nine is plenty');
      await fromMenu(page, 'Add a poll');
      // The poll's options are still empty here, and a poll that lacks options blocks sharing, as
      // the poll case shows. The quote therefore has to put the poll aside for this post to go
      // out.
      await fromMenu(page, 'Quote a character');
      await page.getByLabel('Show or movie').fill('lemons');
      await button(page, 'Nine Lemons').click();
      await button(page, /^Aunt Widad · /).click();
    },
    reads: ['Nine is plenty'],
    arrives: { kind: 'character_quote', characterName: 'Aunt Widad', targetTitle: 'Nine Lemons' },
  },
  {
    name: 'a sticker',
    tile: 'Zemba',
    async write(page) {
      await button(page, 'Add a sticker').click();
      // A sticker is not uploaded: it arrives with a fixed address under "/stickers/", which is
      // why this row does not use `upload`.
      await button(page, 'Hooray').click();
    },
    reads: [],
    arrives: { kind: 'sticker', imageUrl: '/stickers/party.webp' },
  },
];

test.beforeEach(({ server }) =>
  server.people({ username: 'noura' }, { username: 'sami', displayName: 'Sami' }),
);

for (const { name, tile, write, reads, arrives } of CASES) {
  test(`${name} stands in a friend's timeline`, async ({ openAs }) => {
    const page = await openAs('noura');
    await compose(page, tile);
    await write(page);
    await shareAndWait(page);
    // The writer's own timeline must show the post before the friend's page is opened, so a post
    // that never went out fails here and not at the friend's.
    await expect(page.getByRole('article')).toHaveCount(1);

    const friend = await openAs('sami');
    // Waits for exactly one card first, because the text checks below need a locator that finds a
    // single element. Rows with an empty `reads` are checked by this count and the feed alone.
    await expect(friend.getByRole('article')).toHaveCount(1);
    for (const text of reads) await expect(friend.getByRole('article')).toContainText(text);
    // The one-element array also says that the feed holds nothing besides this post.
    expect(await feedOf(friend)).toMatchObject([arrives]);
  });
}

test('an edited photo arrives turned and cropped', async ({ openAs }) => {
  const page = await openAs('noura');
  await page.setViewportSize({ width: 360, height: 640 });
  await compose(page, 'Photo');
  await pickFiles(page, await twoColours());
  await button(page, 'Edit photo').click();
  // Half a row tells that more follow: the effects, and "Done".
  await expect(button(page, 'Left')).toBeInViewport({ ratio: 0.3 });
  await button(page, 'Rotate').click();
  await button(page, 'Square').click();
  await button(page, 'Done').click();
  await expect(button(page, 'Cancel editing')).toBeHidden();
  await shareAndWait(page);

  const [{ imageUrl }] = await feedOf(page);
  const photo = sharp(await (await page.request.get(imageUrl!)).body());
  const { data, info } = await photo.raw().toBuffer({ resolveWithObject: true });
  expect([info.width, info.height]).toEqual([400, 400]);
  // Raw pixels lie row after row, with `channels` bytes to each and red first. At (380, 20) in a
  // picture 400 wide with 3 channels that is byte (20 * 400 + 380) * 3 = 25140. The channels are
  // read from `info`, as the stored format may carry a fourth.
  const isRed = (x: number, y: number) => data[(y * info.width + x) * info.channels] > 200;
  // The source is 800 by 400 with red on the left. A quarter turn clockwise makes it 400 by 800
  // with red on top, and the square keeps the middle 400 rows, 200 of each colour. So both upper
  // points are red and both lower ones are not. Points 20 pixels from the corners keep clear of
  // blurred edges.
  expect([isRed(20, 20), isRed(380, 20), isRed(20, 380), isRed(380, 380)]).toEqual([
    true,
    true,
    false,
    false,
  ]);
});

test('a tall screenshot stays wide enough to be read, edited or not', async ({ openAs }) => {
  const page = await openAs('noura');
  const size = { width: 1080, height: 8000 };
  const buffer = await sharp({ create: { ...size, channels: 3, background: 'teal' } })
    .jpeg()
    .toBuffer();
  await compose(page, 'Photo');
  await pickFiles(
    page,
    ...['chat.jpg', 'more.jpg'].map((name) => ({ name, mimeType: 'image/jpeg', buffer })),
  );
  // Both files hold the same bytes, and only the first goes through the editor. Any difference in
  // width between the two would come from the editing.
  await button(page, 'Edit photo').first().click();
  await button(page, 'Mono').click();
  await button(page, 'Done').click();
  await expect(button(page, 'Cancel editing')).toBeHidden();
  await shareAndWait(page);
  const [{ imageUrl, extraImageUrls }] = await feedOf(page);
  expect(extraImageUrls).toHaveLength(1);
  for (const url of [imageUrl!, ...extraImageUrls!]) {
    const { width } = await sharp(await (await page.request.get(url)).body()).metadata();
    // With -1 as precision the width may be less than 5 off, so 647 to 655 pass. In the
    // proportions of 1080 by 8000, a width of 651 goes with a height of about 4822.
    expect(width).toBeCloseTo(651, -1);
  }
});

test('a file that is no photo, or too large a one, gets a sentence and leaves the post as it was', async ({
  openAs,
}) => {
  const page = await openAs('noura');
  await compose(page, 'Photo');
  await pickFiles(page, demoPhoto('cat'));
  // It takes the tile's place, and a tap begun on the one would end on the other.
  await expect(button(page, 'Photo options, 1 photos')).toBeVisible();
  // Name and type both claim a JPEG, but the bytes are plain words, so only reading the content
  // can tell that it is no photo.
  await pickFiles(page, { name: 'letter.jpg', mimeType: 'image/jpeg', buffer: Buffer.from('Dear Sami') });
  await expect(page.getByText('This file is not a photo that Zemb can show')).toBeInViewport();
  // The cat chosen at first must still be counted: a refused file neither replaces it nor is added
  // to it.
  await expect(button(page, 'Photo options, 1 photos')).toBeVisible();
  const square = { width: 2700, height: 2700, channels: 3 as const, background: 'teal' };
  // The browser reads it from the disk: handing it over takes a busy machine half a minute.
  const wall = test.info().outputPath('wall.png');
  // Without compression the file is as large as its pixels: 2700 * 2700 * 3 is 21,870,000 bytes. A
  // single colour would otherwise shrink to very little and never reach the limit.
  await sharp({ create: square }).png({ compressionLevel: 0 }).toFile(wall);
  await pickFiles(page, wall);
  await expect(page.getByText('This photo is too large')).toBeInViewport();
  await expect(button(page, 'Photo options, 1 photos')).toBeVisible();
});

test('who chooses more photos than a post holds is told how many it took', async ({ openAs }) => {
  const page = await openAs('noura');
  await compose(page, 'Photo');
  // Twelve times the same file: ten are taken and two left out. Repeats count as photos of their
  // own, or the tile would show one.
  await pickFiles(page, ...Array.from({ length: 12 }, () => demoPhoto('cat')));
  await expect(page.getByText('There is only room for 10 photos.')).toBeInViewport();
  await button(page, 'OK').click();
  await expect(button(page, 'Photo options, 10 photos')).toBeVisible();
});

test('a video that a browser recorded, without its length, can be posted', async ({ openAs }) => {
  const page = await openAs('noura');
  const recorded = await page.evaluate(async () => {
    const canvas = document.createElement('canvas');
    const brush = canvas.getContext('2d')!;
    const recorder = new MediaRecorder(canvas.captureStream(), { mimeType: 'video/webm' });
    const pieces: Blob[] = [];
    recorder.ondataavailable = ({ data }) => pieces.push(data);
    // Set up before the recorder is stopped. The last piece is delivered before the stop event, so
    // after this promise `pieces` is complete.
    const ended = new Promise((resolve) => {
      recorder.onstop = resolve;
    });
    // The canvas gives its stream a new frame when it is painted, so it is painted anew every 40
    // ms for as long as the recording runs.
    const painting = setInterval(() => brush.fillRect(0, 0, Math.random() * 300, 150), 40);
    // Handed out in pieces, it has no place left for its length.
    recorder.start(200);
    await new Promise((resolve) => setTimeout(resolve, 1500));
    recorder.stop();
    clearInterval(painting);
    await ended;
    // What `evaluate` returns has to be serialised on its way out of the page, so the bytes travel
    // as an array of plain numbers and become a buffer again outside.
    return [...new Uint8Array(await new Blob(pieces).arrayBuffer())];
  });
  await compose(page, 'Photo');
  await pickFiles(page, { name: 'me.webm', mimeType: 'video/webm', buffer: Buffer.from(recorded) });
  await expect(button(page, 'Video options')).toBeEnabled({ timeout: 40_000 });
  await shareAndWait(page);
  expect(await feedOf(page)).toMatchObject([{ kind: 'video' }]);
});

test('a text that is too long cannot be shared, and shows why', async ({ openAs }) => {
  const page = await openAs('noura');
  await compose(page, 'Zemba');
  // Five characters, 201 times, make 1005. The line breaks count too.
  await caption(page).fill('line\n'.repeat(201));
  await expect(page.getByText('1005 / 1000')).toBeInViewport();
  await expect(button(page, 'Share moment')).toBeDisabled();
  await caption(page).fill('line');
  await button(page, 'Add connected thought').click();
  // The caption is short again by now, so this part alone blocks sharing. Its 202 lines make 1010,
  // a figure that cannot be mistaken for the caption's earlier 1005.
  await page.getByLabel('Connected thought 2').fill('line\n'.repeat(202));
  await expect(page.getByText('1010 / 1000')).toBeInViewport();
  await expect(button(page, 'Share moment')).toBeDisabled();
});

test('what the composer offers while one types comes into sight above a keyboard', async ({ openAs }) => {
  const page = await openAs('noura');
  await compose(page, 'Zemba');
  // A low window takes the place of an open keyboard. The forty lines that follow are more than it
  // can show, so the offer below the text must be scrolled to.
  await page.setViewportSize({ width: 360, height: 350 });
  await caption(page).fill(`${'line\n'.repeat(40)}https://song.link/s/neonrain0006`);
  await expect(button(page, 'Attach song')).toBeInViewport({ ratio: 1 });
  await fromMenu(page, 'Quote a character');
  await page.getByLabel('Show or movie').fill('wolves');
  await button(page, 'Wolves of the Timber Line').click();
  await page.getByLabel('Who said it').fill('i');
  await expect(button(page, /^Imara/)).toBeInViewport({ ratio: 1 });
});

test('who has only looked at a song and the recorder can still share the words, with their poll', async ({
  openAs,
}) => {
  const page = await openAs('noura');
  await compose(page, 'Zemba');
  await caption(page).fill('Words first https://song.link/s/neonrain0006');
  await button(page, 'Attach song').click();
  // Going back to a text post drops the song, while its link has already left the caption. That is
  // why the body at the end is "Words first #sea", without an address.
  await fromMenu(page, 'Text post');
  // The hashtag goes in where the cursor stands, so the cursor is first moved behind the words.
  await caption(page).press('End');
  await button(page, 'Hashtags').click();
  await page.keyboard.type('sea');
  await fromMenu(page, 'Add a poll');
  await page.getByLabel('Poll option 1').fill('Agreed');
  await fromMenu(page, 'Voice note');
  await expect(button(page, 'Record')).toBeVisible();
  await fromMenu(page, 'Text post');
  // The poll has come back from the visit to the recorder with its one option, and so it blocks
  // sharing again until the second is filled.
  await expect(button(page, 'Share moment')).toBeDisabled();
  await page.getByLabel('Poll option 2').fill('Pictures first');
  await shareAndWait(page);
  expect(await feedOf(page)).toMatchObject([{ kind: 'post', body: 'Words first #sea' }]);
});

test('the composer holds the focus until it closes; its menu floats and moves nothing', async ({
  openAs,
}) => {
  const page = await openAs('noura');
  const create = button(page, 'Create a post');
  await create.press('Enter');
  await button(page, 'Zemba').press('Enter');
  await expect(page.getByRole('dialog', { name: 'Zemba' })).toBeFocused();
  // With the focus on the dialog, one more Enter must neither close the composer nor bring back
  // the create menu behind it.
  await page.keyboard.press('Enter');
  await expect(button(page, 'Close create menu')).toHaveCount(0);

  // The last to come: above it the card makes room.
  await expect(button(page, 'Add connected thought')).toBeVisible();
  // Waits until it stands still.
  await caption(page).click({ trial: true });
  // Measured with the menu closed and compared exactly, so a caption that shifts by even one pixel
  // fails.
  const before = await caption(page).boundingBox();
  await button(page, 'More composer tools').press('Enter');
  await expect(page.getByRole('menu')).toBeInViewport({ ratio: 1 });
  expect(await caption(page).boundingBox()).toEqual(before);
  await page.keyboard.press('Escape');
  await expect(page.getByRole('menu')).toBeHidden();

  const audience = button(page, 'Audience: Friends');
  await audience.press('Enter');
  await expect(page.getByRole('dialog', { name: 'Who can see it' })).toBeVisible();
  // Each Escape closes one layer and hands the focus to the button that opened it: first the
  // audience, then the whole composer. Nothing has been written, so no question about a draft
  // comes between.
  await page.keyboard.press('Escape');
  await expect(audience).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(create).toBeFocused();
});
