/*
 * Plays through the life of a post in browser pages, often with two friends at once: replies,
 * votes, photos, share cards, audiences, threads and deletion. Tests set up their people on the
 * server, prepare posts through requests that carry a page's own session, and then act through
 * what the page shows. Lost answers, slow readings and dead lines are staged by routing requests,
 * and the errors they log are announced in expectedErrors. Order matters: waiters and routes are
 * set before the click that needs them, and something that must be absent is best checked after a
 * sign that the page has caught up.
 */
import { readFileSync } from 'node:fs';
import type { Route } from '@playwright/test';
import sharp from 'sharp';
import { NEWS_PATH } from '@/core/news/frames';
import type { FeedPage } from '@/timeline/post';
import { HOUR } from '../../server/base/clock';
import {
  boxOf,
  button,
  comeBack,
  expect,
  glimpse,
  goTo,
  inNoTime,
  loseAnswer,
  onNextSend,
  type Page,
  publish,
  tapUnread,
  test,
} from '../app';
import { fingersOn } from '../poofs/poofs';

/**
 * Relative to the directory from which the tests are run.
 */
const PHOTO = 'server/demo/pictures/posts/sea.webp';
const PEOPLE = [
  { username: 'ali_first', displayName: 'Ali' },
  { username: 'reem_two', displayName: 'Reem' },
];

const commentBy = (page: Page, name: string) => page.getByLabel(`Comment by ${name}`);
const bar = (page: Page) => page.getByRole('textbox', { name: 'Reply' });

/**
 * Posts with the page's session and fails the test on a refusal, showing the body of the answer as
 * the reason. The path starts after /api/, so callers write mobile/ themselves where it belongs.
 */
async function call(page: Page, path: string, data: object) {
  const answer = await page.request.post(`/api/${path}`, { data });
  expect(answer.ok(), await answer.text()).toBe(true);
  return answer.json();
}

/**
 * Uploads first, as the post needs the address that the upload returns. The given fields come last
 * and win over the defaults: { body: '' } replaces 'The sea'. Name and type stay those of a WebP,
 * so another buffer should hold one too.
 */
async function publishPhoto(page: Page, fields: object = {}, buffer = readFileSync(PHOTO)): Promise<string> {
  const file = { name: 'sea.webp', mimeType: 'image/webp', buffer };
  const { url } = await (await page.request.post('/api/upload', { multipart: { file } })).json();
  return publish(page, { kind: 'photo', body: 'The sea', imageUrl: url, ...fields });
}

/**
 * Waits until the Send button has gone, so that the next step does not meet a field still busy
 * with these words. Tests that expect a failure, or look at the time in between, click Send
 * themselves.
 */
async function send(page: Page, text: string) {
  await bar(page).fill(text);
  await button(page, 'Send').click();
  await expect(button(page, 'Send')).toBeHidden();
}

async function fromMenu(page: Page, entry: string) {
  await button(page, 'Post actions').click();
  await button(page, entry).click();
}

/**
 * Asks the server with the page's session, so it tells what this person may see, whatever the page
 * has drawn so far.
 */
const feedOf = async (page: Page): Promise<{ title?: string }[]> =>
  (await (await page.request.get('/api/mobile/feed')).json()).posts;

test('two friends build a reply tree with a photo, a sticker, an edit and a like', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  await server.people(...PEOPLE);
  const ali = await openAs('ali_first');
  const id = await publish(ali, { body: 'Who is coming?', pollOptions: ['Me', 'Not me'] });
  const reem = await openAs('reem_two');
  await reem.getByText('Who is coming?').click();
  await button(reem, 'Me · 0').click();
  await expect(button(reem, 'Me · 1')).toHaveAttribute('aria-pressed', 'true');

  // The waiter comes before the click, or the chooser could open before anybody listens for it.
  const choosing = reem.waitForEvent('filechooser');
  await button(reem, 'Add comment photo').click();
  // As many pages of the web have theirs. The server takes none of this kind.
  const buffer = await sharp(PHOTO).avif({ effort: 0 }).toBuffer();
  await (await choosing).setFiles({ name: 'sea.avif', mimeType: 'image/avif', buffer });
  await expect(button(reem, 'Remove comment photo')).toBeVisible();
  // It arrives with its photo, and leaves the field to the next words although its answer is lost.
  expectedErrors.push('ERR_FAILED', 'ERR_INTERNET_DISCONNECTED');
  await loseAnswer(reem, '**/comments');
  await send(reem, 'I am here alredy');
  // A draft which the edit has to set aside: the field then holds the old comment, and must get
  // 'Where are' back once the correction is sent.
  await bar(reem).fill('Where are');
  await commentBy(reem, 'Reem').click({ button: 'right' });
  await button(reem, 'Edit').click();
  await expect(bar(reem)).toBeFocused();
  await expect(bar(reem)).toHaveValue('I am here alredy');
  await bar(reem).fill('I am here already');
  await button(reem, 'Send').click();
  await expect(bar(reem)).toHaveValue('Where are');

  await ali.goto(`/post/${id}`);
  await expect(commentBy(ali, 'Reem')).toContainText(/I am here already.*edited/);
  await expect(button(ali, 'Open comment photo')).toBeVisible();
  await send(ali, 'Anybody else?');
  await inNoTime(ali, () => commentBy(ali, 'Reem').getByText('edited').dblclick());
  // The double click likes the comment. The pattern is anchored at the end, where the count of
  // likes stands.
  await expect(commentBy(ali, 'Reem')).toContainText(/1$/);
  // The keyboard opens the same menu that a right click opens elsewhere.
  await commentBy(ali, 'Reem').press('Enter');
  await button(ali, 'Reply').click();
  await button(ali, 'Stickers and GIFs').click();
  await button(ali, 'Coffee').click();

  // Offline, the first try never reaches the server, so the second one cannot double it.
  await ali.context().setOffline(true);
  await bar(ali).fill('On my way');
  await button(ali, 'Send').click();
  const failure = ali.getByText(/^Couldn't reach Zemb/);
  await expect(failure).toBeVisible();
  // It is back, but somebody may be writing elsewhere by now.
  await expect(bar(ali)).toHaveValue('On my way');
  await expect(bar(ali)).not.toBeFocused();
  await ali.context().setOffline(false);
  // The second try arrives, and only its answer is lost.
  const lost = ali.waitForEvent('requestfailed', (call) => call.url().endsWith('/comments'));
  // Lets the request reach the server and only then drops it: the comment exists, while the page
  // is told that the connection failed.
  await onNextSend(ali, '**/comments', (call) => call.fetch().then(() => call.abort('internetdisconnected')));
  await button(ali, 'Send').click();
  // Until the failure has happened, the state of the field would say nothing about how the page
  // deals with it.
  await lost;
  await expect(bar(ali)).toHaveValue('');
  await expect(failure).toBeHidden();
  // Exactly three, in this order. The reply to Reem stands below her comment and before the later
  // 'Anybody else?', and neither the failed try nor the lost answer has left a second copy.
  await expect(ali.getByLabel(/^Comment by/)).toHaveText([/I am here/, /On my way/, /Anybody else/]);

  await reem.reload();
  await button(reem, 'View sticker pack').click();
  await expect(button(reem, 'Added')).toBeDisabled();
});

test('whoever has a post open sees by themselves what others write, choose and delete there', async ({
  server,
  openAs,
}) => {
  await server.people(...PEOPLE, { username: 'omar_three' });
  const ali = await openAs('ali_first');
  const id = await publish(ali, { body: 'Friday?', pollOptions: ['Yes', 'No'] });
  await goTo(ali, `/post/${id}`);
  const reem = await openAs('reem_two', `/post/${id}`);
  await expect(button(reem, 'No · 0')).toBeVisible();
  // Nobody is notified of an author's comment, nor of a choice.
  await send(ali, 'Say yes');
  await expect(reem.getByText('Say yes')).toBeVisible();
  // What its author reads there calls them nowhere else.
  await send(reem, 'I say no');
  await expect(ali.getByText('I say no')).toBeVisible();
  // Reem's comment has reached Ali's open page, so it must not stand as news for him as well.
  await expect.poll(async () => (await ali.request.get(NEWS_PATH)).json()).toEqual({ newest: null });
  // Options count from 0, so 1 is 'No'. Omar has no page open, and both others must see the count
  // rise from 0 to 1 without a reload.
  await server.callAs('omar_three', `posts/${id}/social`, { action: 'vote', optionIndex: 1 });
  for (const page of [ali, reem]) await expect(button(page, 'No · 1')).toBeVisible();
  // What comes below a comment moves nothing, and holds up no finger.
  await tapUnread(reem, button(commentBy(reem, 'Ali'), "Ali's profile"), 'Me too');
  await server.callAs('omar_three', `posts/${id}/comments`, { body: 'Me too' });
  await expect(reem).toHaveURL(/profile/);
  // Reem has to stand on the post again for the deletion to vanish before her eyes.
  await reem.goBack();
  await commentBy(ali, 'Ali').click({ button: 'right' });
  await button(ali, 'Delete comment').click();
  await ali.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click();
  await expect(reem.getByText('Say yes')).toBeHidden();
});

test('a comment or post whose deletion got no answer is gone all the same', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('Failed to load resource');
  await server.people(...PEOPLE);
  const ali = await openAs('ali_first');
  const id = await publish(ali, { body: 'Who is coming?' });
  await call(ali, `mobile/posts/${id}/comments`, { body: 'Nobody' });
  await ali.goto(`/post/${id}`);
  // Looks inside the dialog, so that a Delete entry elsewhere on the page cannot be hit instead.
  // It serves for the comment and for the post.
  const confirm = () => ali.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click();
  // The last star stands for the id of one comment, so this catches its deletion but not requests
  // to the list, whose address ends in /comments.
  await loseAnswer(ali, '**/comments/*');
  await commentBy(ali, 'Ali').click({ button: 'right' });
  await button(ali, 'Delete comment').click();
  await confirm();
  await expect(commentBy(ali, 'Ali')).toBeHidden();

  // Set only now, because this is the address of the post itself, which the page also uses to read
  // it.
  await loseAnswer(ali, `**/posts/${id}`);
  await button(ali, 'Post actions').click();
  await button(ali, 'Delete').click();
  await confirm();
  await expect(ali).toHaveURL('/');
  await expect(ali.getByText('Who is coming?')).toBeHidden();
});

test('whoever reports a post or a comment hears that it has arrived', async ({ server, openAs }) => {
  await server.people(...PEOPLE);
  const ali = await openAs('ali_first');
  const id = await publish(ali, { body: 'Who is coming?' });
  await call(ali, `mobile/posts/${id}/comments`, { body: 'Not you' });
  const reem = await openAs('reem_two', `/post/${id}`);
  // Waits until the dialog has gone. Otherwise the 'Report sent' of the first report could pass
  // for that of the second.
  const confirm = async () => {
    await button(reem, 'Send report').click();
    await expect(reem.getByRole('alertdialog')).toContainText('Report sent');
    await button(reem, 'OK').click();
    await expect(reem.getByRole('alertdialog')).toHaveCount(0);
  };
  await button(reem, 'Post actions').click();
  await button(reem, 'Report').click();
  await button(reem, 'Harassment').click();
  await confirm();
  await commentBy(reem, 'Ali').click({ button: 'right' });
  // A comment's menu names the reason in the entry itself, while a post asks for it in a step of
  // its own.
  await button(reem, 'Report · harassment').click();
  await confirm();
});

test('a vote stays, though its answer was lost or the finger came down twice', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('Failed to load resource');
  await server.people(...PEOPLE);
  const id = await publish(await openAs('ali_first'), { body: 'Who is coming?', audience: 'everyone' });
  const reem = await openAs('reem_two', `/post/${id}`);
  await loseAnswer(reem, '**/votes');
  const heard = reem.waitForResponse('**/votes');
  await button(reem, 'Vote up').click();
  // Before the answer, a pressed button could be no more than the page's guess. Afterwards it
  // shows that the vote is kept in spite of the failure.
  await heard;
  await expect(button(reem, 'Vote up')).toHaveAttribute('aria-pressed', 'true');
  await expect(reem.getByText("Couldn't reach Zemb")).toBeHidden();

  const votes: unknown[] = [];
  // Listens from here on, so the first vote up is not in the list.
  reem.on('request', (call) => call.url().endsWith('/votes') && votes.push(call.postDataJSON().value));
  const down = button(reem, 'Vote down');
  const counted = reem.waitForResponse('**/votes');
  await down.click();
  await counted;
  await expect(down).toHaveAttribute('aria-pressed', 'true');
  await reem.evaluate('window.tapPause = 300');
  await down.click();
  // The reload reads the vote back from the server, so the pressed button is not just what the old
  // page remembered.
  await reem.reload();
  await expect(down).toHaveAttribute('aria-pressed', 'true');
  // Two clicks, one request: the second click neither sent -1 again nor took the vote back.
  expect(votes).toEqual([-1]);
});

test('a post that its author closes or deletes takes no more comments, and a deleted one is not shown again', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('Failed to load resource');
  await server.people(...PEOPLE);
  const ali = await openAs('ali_first');
  const id = await publish(ali, { body: 'Who is coming?' });
  const reem = await openAs('reem_two');
  // Hears of nothing: it meets what has changed only as it sends.
  await reem.routeWebSocket(`**${NEWS_PATH}`, () => {});
  await reem.goto(`/post/${id}`);
  await bar(reem).fill('I am');
  // Reem's page cannot learn of this, as its news line is held silent. Her next comment is what
  // runs into the refusal.
  await ali.request.patch(`/api/mobile/posts/${id}`, { data: { commentsDisabled: true } });
  // After a refusal the page reads the post again by itself. The waiter is made before the click,
  // as that reading may follow at once.
  const readAnew = reem.waitForResponse(`**/posts/${id}`);
  await button(reem, 'Send').click();
  await expect(reem.getByText('Comments are turned off for this post.')).toBeVisible();
  // A refused comment must leave its words in the field.
  await expect(bar(reem)).toHaveValue('I am');
  // Or the page itself would find the post gone, before anything is sent there.
  await readAnew;
  await ali.request.delete(`/api/mobile/posts/${id}`);
  await button(reem, 'Send').click();
  await expect(reem.getByText('This post was deleted, or is not open to you')).toBeVisible();
  // The words that can no longer be sent stay on the page and can be selected, so their writer can
  // still copy them. The exact match keeps other texts that contain 'I am' out.
  await expect(reem.getByText('I am', { exact: true })).toHaveCSS('user-select', 'text');
  await goTo(reem, '/');
  await expect(bar(reem)).toBeHidden();
  // Reem has seen this post before. Coming back must not bring up what the page may still remember
  // of it.
  await goTo(reem, `/post/${id}`);
  await expect(reem.getByText('This post was deleted, or is not open to you')).toBeVisible();
  await expect(reem.getByText('Who is coming?')).toBeHidden();
});

test('a comment that is still on its way when its writer goes back shows in the timeline too', async ({
  server,
  openAs,
}) => {
  await server.people(...PEOPLE);
  const ali = await openAs('ali_first');
  await publish(ali, { body: 'Who is coming?' });
  // The post was published by request, so the page loads its timeline anew to show it.
  await ali.reload();
  await ali.getByText('Who is coming?').click();

  // It has arrived, but does not show yet: whoever misses it would write it again. So it is with a correction.
  await bar(ali).fill('And where?');
  const arrival = ali.waitForResponse(/\/comments$/);
  // Matches the address of the post itself. Its comments have one more slash after the id and do
  // not match, so arrival and reading are told apart.
  const reading = ali.waitForRequest(/\/mobile\/posts\/[^/]+$/);
  // Holds each reading of the post back for two seconds, which leaves time to look at the page
  // after the comment has arrived and before it shows. The fallback then passes the request on as
  // usual.
  await ali.route(/\/mobile\/posts\/[^/]+$/, (call) => setTimeout(() => call.fallback(), 2000));
  await button(ali, 'Send').click();
  await Promise.all([arrival, reading]);
  // By now the server has answered the comment and the new reading has begun, but the field must
  // still say that it is sending.
  await expect(bar(ali)).toHaveAttribute('placeholder', 'Sending…');
  await expect(commentBy(ali, 'Ali')).toContainText('And where');
  await commentBy(ali, 'Ali').click({ button: 'right' });
  await button(ali, 'Edit').click();
  await bar(ali).fill('And when?');
  await button(ali, 'Send').click();
  // A correction goes the same way, since the delay above also holds the reading that follows it.
  await expect(bar(ali)).toHaveAttribute('placeholder', 'Sending…');
  await expect(commentBy(ali, 'Ali')).toContainText('And when');
  // The field has to be free again before the next comment is written into it.
  await expect(bar(ali)).toHaveAttribute('placeholder', 'Share your thought');

  await bar(ali).fill('Me, for one');
  const left = ali.waitForResponse(/mobile\/feed/);
  // Holds the comment until the timeline has been read. That reading cannot contain it yet, so the
  // timeline has to get it some other way.
  await onNextSend(ali, '**/comments', async (call) => {
    await left;
    await call.fallback();
  });
  await button(ali, 'Send').click();
  await ali.goBack();
  // The same words may also stand in a screen that is kept but not shown, so only visible ones
  // count.
  await expect(ali.getByText('Me, for one').filter({ visible: true })).toBeVisible();
});

test('a changed audience takes the post and its photo from those left out', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  await server.people(...PEOPLE);
  const ali = await openAs('ali_first');
  const id = await publishPhoto(ali);
  const reem = await openAs('reem_two');
  // A line that brings her no news.
  await reem.routeWebSocket(`**${NEWS_PATH}`, () => {});
  await reem.goto(`/post/${id}`);
  // The photo's own address, kept while Reem may still see it, to be asked for directly once she
  // may not.
  const photo = await button(reem, 'View photo').locator('img').getAttribute('src');
  await reem.keyboard.press('PrintScreen');
  // Opens the post anew on each try, as the screenshot may be noted only after the page was read.
  // The short wait of three seconds leaves room for several tries.
  await expect(async () => {
    await ali.goto(`/post/${id}`);
    await expect(ali.getByRole('img', { name: 'Took a screenshot' })).toBeVisible({ timeout: 3000 });
  }).toPass();

  // Reem's share sheet is open before the audience changes, so it still stands on a post that is
  // then closed to her.
  await fromMenu(reem, 'Share');
  await expect(button(reem, 'Share to timeline')).toBeEnabled();
  await fromMenu(ali, 'Who can see it');
  await ali.getByRole('button', { name: 'Only me' }).click();
  // Asked without the page, so this proves that the server refuses the photo itself and not only
  // the post around it.
  await expect.poll(async () => (await reem.request.get(`${photo}`)).status()).toBe(404);
  expectedErrors.push('404');
  const closed = reem.getByText('This post was deleted, or is not open to you.');
  // Both ways out must ask for the post again before they make anything of it. The name of the way
  // goes with the check, to tell which of them failed.
  for (const way of ['Share / Save PNG', 'Share to timeline']) {
    const asked = reem.waitForResponse((answer) => answer.url().endsWith(`/posts/${id}`));
    await button(reem, way).click();
    await asked;
    await expect(closed, way).toBeVisible();
  }
  expect(await feedOf(reem)).toEqual([]);
  await reem.reload();
  await expect(closed).toBeVisible();
  await expect(button(reem, 'Post actions')).toBeHidden();

  // Now a protected photo, which no card carries out of the app.
  await fromMenu(ali, 'Share');
  // Waits for the quotation mark first. On a card not yet drawn, finding no photo would prove
  // nothing.
  await expect(ali.getByTestId('share-card')).toContainText('“');
  await expect(ali.getByTestId('share-card').locator('img[src*="/photos/"]')).toHaveCount(0);
});

test('a post for some friends reaches nobody else, and all of them only after a question', async ({
  server,
  openAs,
}) => {
  // The server returns the ids under the usernames, and recipientIds takes ids.
  const { reem_two } = await server.people(...PEOPLE);
  const ali = await openAs('ali_first');
  const id = await publish(ali, { body: 'Between us', audience: 'lock', recipientIds: [reem_two] });
  const reem = await openAs('reem_two');
  await expect(reem.getByText('Between us')).toBeVisible();
  await ali.goto(`/post/${id}`);
  await fromMenu(ali, 'Who can see it');
  // A post for named friends is not one for the author alone: the entry is unpressed while Reem is
  // a recipient, and pressed once she has been taken out.
  await expect(button(ali, 'Only me')).toHaveAttribute('aria-pressed', 'false');
  await button(ali, 'Only me').click();
  await expect.poll(() => feedOf(reem)).toEqual([]);
  await fromMenu(ali, 'Who can see it');
  await expect(button(ali, 'Only me')).toHaveAttribute('aria-pressed', 'true');

  await ali.goto(`/post/${id}`);
  await fromMenu(ali, 'Share');
  // The composer has to take over the audience of the post, so that a card made from a private one
  // does not start out wider.
  await button(ali, 'Open in Photo Composer').click();
  await expect(button(ali, /^Audience: Only me/)).toBeVisible();

  await ali.goto('/');
  // Takes the name of the button that answers the question. The card must be gone after either
  // answer, so the feed is looked at when the matter is settled.
  const shareWith = async (answer: string) => {
    await ali.getByRole('button', { name: /^React or reply/ }).click();
    await button(ali, 'Share to timeline').click();
    await expect(ali.getByRole('alertdialog')).toContainText('Share it with all your friends?');
    await button(ali, answer).click();
    await expect(ali.getByTestId('share-card')).toBeHidden();
  };
  await shareWith('Cancel');
  expect(await feedOf(reem)).toEqual([]);
  await ali.goto('/');
  await shareWith('Share with all');
  // The list must match as a whole: exactly one post reaches Reem, the card, and not the private
  // post beside it.
  await expect.poll(() => feedOf(reem)).toMatchObject([{ title: 'rezemb' }]);
});

test('a photo that is loaded anew after hours keeps its height', async ({ server, openAs }) => {
  await server.people(...PEOPLE);
  const page = await openAs('ali_first');
  await publishPhoto(page);
  await page.reload();
  const photo = button(page, 'View photo');
  const height = async () => (await photo.boundingBox())?.height;
  // Waits until the photo has taken its place in the layout, so that the height kept for
  // comparison is not one from halfway through.
  await expect.poll(height).toBeLessThan(300);
  const [before, address] = [await height(), (await photo.locator('img').getAttribute('src')) ?? ''];

  // Moves the server's clock seven hours on, after which the page gets a new address for the same
  // photo.
  await server.door('clock', { advanceMs: 7 * HOUR });
  // Never answered, so the photo under its new address does not load and the height has to hold
  // without it.
  await page.route('**/uploads/**', () => {});
  await comeBack(page);
  await expect(photo.locator('img')).not.toHaveAttribute('src', address);
  expect(await height()).toBe(before);
});

test('a photo stands in its post, and enlarged, as the timeline has shown it, until all of it has come', async ({
  server,
  openAs,
}) => {
  await server.people(...PEOPLE);
  const page = await openAs('ali_first');
  const id = await publishPhoto(page);
  // Leaves requests unanswered whose query begins with pass. The timeline's version, whose address
  // has a width, still comes and has to stand in for the full photo.
  await page.route(/uploads[^?]+\?pass=/, () => {});
  await page.reload();
  const photo = button(page, 'View photo').locator('img');
  await expect(photo).toHaveAttribute('src', /width=/);
  const address = `${await photo.getAttribute('src')}`;

  await page.goto(`/post/${id}`);
  await expect(photo).toHaveAttribute('src', address);
  await photo.click();
  const enlarged = page.getByRole('img', { name: 'Photo 1 of 1' }).locator(`img[src="${address}"]`);
  // An image has a natural width only once its data has come, so this shows a picture and not
  // merely the right address.
  await expect.poll(() => enlarged.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeTruthy();

  // Black ink on nothing can be told from the black around the photo.
  const nothing = { width: 90, height: 90, channels: 4 as const, background: 'transparent' };
  // Fully transparent, so whatever is seen in its place is the ground that the page puts behind
  // it.
  const drawing = await sharp({ create: nothing }).webp().toBuffer();
  await page.goto(`/post/${await publishPhoto(page, {}, drawing)}`);
  await photo.click();
  const brightness = async () => (await sharp(await page.screenshot()).stats()).channels[0].mean;
  // The mean of the first colour channel, from 0 to 255. A transparent photo on plain black would
  // leave the screen close to 0, so more than 30 means a lighter ground.
  await expect.poll(brightness).toBeGreaterThan(30);
});

test('photos are paged and enlarged, and their strip keeps its place under another screen', async ({
  server,
  openAs,
}) => {
  await server.demo();
  const page = await openAs('layla_n', '/?q=camels');
  // Counted from 0, so this is the second photo.
  const second = button(page, 'View photo').nth(1);
  await second.click();
  const fingers = await fingersOn(page);
  await expect(page.getByText('2 / 2')).toBeVisible();
  await button(page, 'Previous photo').click();
  const photo = page.getByRole('img', { name: 'Photo 1 of 2' }).locator('img');
  await fingers.press([150, 400], [250, 400]);
  // The fingers start 250 - 150 = 100 apart and end 300 - 100 = 200 apart, which doubles the
  // photo: from 390 to 780 wide.
  await fingers.move([100, 400], [300, 400]);
  await fingers.lift();
  await expect.poll(async () => (await boxOf(photo)).width).toBeCloseTo(2 * 390, 0);
  await button(page, 'Close photo').click();

  await second.click({ button: 'right' });
  await expect(bar(page)).toBeVisible();
  await page.goBack();
  await expect(bar(page)).toBeHidden();
  // The strip must still stand at its second photo after the way to the post and back. A strip
  // that had started over would show the first.
  await expect(second).toBeInViewport({ ratio: 0.9 });
});

test('a share card is a PNG that looks like its editor', async ({ server, openAs }) => {
  await server.people(...PEOPLE);
  const page = await openAs('ali_first');
  await page.goto(`/post/${await publishPhoto(page, { body: 'By the ~~lake~~ **sea**' })}`);
  await fromMenu(page, 'Design card');
  // The signs for struck and bold text are in the body, but must not appear as characters on the
  // card.
  await expect(page.getByTestId('share-card')).toContainText('By the lake sea');
  await button(page, 'Paper color #17503A').click();
  await button(page, 'Zoom in').click();
  await page.getByLabel('Add text layer').fill('Wish you were here');
  const card = page.getByTestId('share-card');
  const layer = card.getByText('Wish you were here');
  await card.hover({ position: { x: 170, y: 60 } });
  const before = await boxOf(layer);
  await page.mouse.down();
  // The pointer goes far down, in many small steps as a hand would, to push the layer against its
  // limit.
  await page.mouse.move(200, 800, { steps: 40 });
  await page.mouse.up();
  // However far the pointer went, the layer stops 0.42 * 340 = 142.8 pixels below its start, give
  // or take half a pixel.
  await expect.poll(async () => (await boxOf(layer)).y - before.y).toBeCloseTo(0.42 * 340, 0);

  await button(page, 'Fill card').click();
  // Taken right before saving, with no change between, so that both pictures show the same state
  // of the card.
  const shown = await card.screenshot();
  const downloading = page.waitForEvent('download');
  await button(page, 'Share / Save PNG').click();
  const download = await downloading;
  expect(download.suggestedFilename()).toMatch(/^zemb-post-card-\d+\.png$/);
  const saved = readFileSync(await download.path());
  expect(await sharp(saved).metadata()).toMatchObject({ format: 'png', width: 1080 });
  // The corner lies outside of the round card, however far its photo reaches.
  expect([...(await sharp(saved).ensureAlpha().raw().toBuffer()).subarray(0, 4)]).toEqual([0, 0, 0, 0]);

  // Shrinks both pictures to the same small size, which evens out fine differences in how letters
  // are drawn. Three pixels are cut from each side, as the round corners have the page behind them
  // in one picture and nothing in the other: 68 - 6 = 62 and 90 - 6 = 84. Without alpha, three
  // values remain for each pixel.
  const pixels = (png: Buffer) =>
    sharp(png)
      .resize(68, 90, { fit: 'fill' })
      .extract({ left: 3, top: 3, width: 62, height: 84 })
      .removeAlpha()
      .raw()
      .toBuffer();
  const [one, other] = await Promise.all([pixels(shown), pixels(saved)]);
  // Counts colour values that differ by more than 40 of 255. There are 62 * 84 * 3 = 15624 of
  // them, and a two-hundredth is 78.12, so up to 78 may differ.
  expect(one.filter((value, index) => Math.abs(value - other[index]) > 40).length).toBeLessThan(
    one.length / 200,
  );
});

test('a tap in the timeline shares a card at once; the same address as a link waits for a tap', async ({
  server,
  openAs,
}) => {
  await server.people(...PEOPLE);
  const id = await publishPhoto(await openAs('ali_first'));
  const reem = await openAs('reem_two');
  // Counts only cards, as the feed also holds the post they were made from.
  const cards = async () => (await feedOf(reem)).filter(({ title }) => title === 'rezemb').length;
  await reem.getByRole('button', { name: /^React or reply/ }).click();
  await button(reem, 'Share to timeline').click();
  await expect.poll(cards).toBe(1);

  await reem.goto(`/post/${id}?share=timeline`);
  // An enabled button shows that the sheet is ready. Had the address shared by itself, it could
  // have done so by now, and the count below would be 2.
  await expect(button(reem, 'Share to timeline')).toBeEnabled();
  await button(reem, 'Close').click();
  await expect(reem.getByTestId('share-card')).toBeHidden();
  expect(await cards()).toBe(1);
});

test('a protected photo without words makes no empty card', async ({ server, openAs }) => {
  await server.people(...PEOPLE);
  const page = await openAs('ali_first');
  const id = await publishPhoto(page, { body: '', audience: 'lock' });
  await page.goto(`/post/${id}`);
  await fromMenu(page, 'Share');
  // The explanation is awaited first, so that the missing button is not just one that has yet to
  // be drawn.
  await expect(page.getByText(/A protected photo stays in the app/)).toBeVisible();
  await expect(button(page, 'Share / Save PNG')).toHaveCount(0);
  await button(page, 'Close').click();
  await expect(button(page, 'Post actions')).toBeVisible();
});

test('a part added to a thread shows on the open post as soon as it is out', async ({ server, openAs }) => {
  await server.people(...PEOPLE);
  const page = await openAs('ali_first');
  const postId = await publish(page, { body: 'First of all' });
  await page.goto(`/post/${postId}`);
  await page.getByText('Add to thread').click();
  await page.getByLabel('Caption', { exact: true }).fill('And then');
  // The post is in front again long before.
  await page.route('**/api/mobile/posts', async (route) => {
    // Keeps the new part on its way for two seconds, so the open post has to take it in later,
    // without being opened again.
    await new Promise((done) => setTimeout(done, 2000));
    await route.continue();
  });
  await button(page, 'Share moment').click();
  await expect(page.getByText('And then').filter({ visible: true })).toBeVisible();
  await expect(page).toHaveURL(`/post/${postId}`);
});

test('a post that leaves nothing on a picture is not shared as one, and says why', async ({
  server,
  openAs,
}) => {
  await server.people(...PEOPLE);
  const page = await openAs('ali_first');
  await call(page, 'mobile/sleep', { asleep: true });
  // The post comes from going to sleep and not from publish, so its id is taken from the top of
  // the feed.
  const { posts } = await (await page.request.get('/api/mobile/feed')).json();
  await page.goto(`/post/${posts[0].id}`);
  await button(page, 'Post actions').click();
  // Shows that the menu is open, without which the missing entry below would prove nothing.
  await expect(button(page, 'Share')).toBeVisible();
  await expect(button(page, 'Share to timeline')).toHaveCount(0);
  await button(page, 'Share').click();
  await expect(page.getByText(/its picture would be empty/)).toBeVisible();
  await expect(button(page, 'Share / Save PNG')).toHaveCount(0);
});

test('a hidden photo is covered on its share card, and hidden again where the card goes, until it is deleted', async ({
  server,
  openAs,
}) => {
  await server.people(...PEOPLE);
  const ali = await openAs('ali_first');
  const id = await publishPhoto(ali, { spoiler: true });
  const reem = await openAs('reem_two', `/post/${id}`);
  await fromMenu(reem, 'Share');
  // Looked up anew at each use, so it also serves for the sheet opened later. It is bound to the
  // dialog, as the post behind it has a covered photo too.
  const veil = reem.getByRole('dialog').getByRole('button', { name: 'Reveal photo' });
  await expect(veil).toHaveText('Hidden — tap to reveal');
  await button(reem, 'Open in Photo Composer').click();
  await expect(button(reem, 'Hide')).toHaveAttribute('aria-pressed', 'true');
  await button(reem, 'Share moment').click();
  // Until the composer has gone, the page asks before it is left.
  await expect(reem).toHaveURL(`/post/${id}`);
  // Ali's post and the card that Reem has just made of it in the composer.
  expect((await feedOf(reem)).length).toBe(2);
  await reem.goto(`/post/${id}`);
  await fromMenu(reem, 'Share');
  // Lifts the cover for Reem's own eyes only: the card she shares next must still be marked as a
  // spoiler.
  await veil.click();
  await expect(veil).toBeHidden();
  await button(reem, 'Share to timeline').click();
  await expect
    .poll(async () => (await feedOf(reem)).find(({ title }) => title === 'rezemb'))
    .toMatchObject({ spoiler: true });
  // Its page asks the server about the post once more after sharing it.
  await reem.close();
  await ali.request.delete(`/api/mobile/posts/${id}`, { headers: { origin: server.origin } });
  // Ali's post is gone, and both cards that Reem made of it with it. Her page is closed, but its
  // requests belong to the browser context, which is still open.
  expect(await feedOf(reem)).toEqual([]);
});

test('a later part of a chain opens at its place, a link at its comment, and a long thread reads to its end', async ({
  server,
  openAs,
}) => {
  await server.people(...PEOPLE);
  const page = await openAs('ali_first');
  const first = await publish(page, { body: 'The beginning' });
  const second = await publish(page, { body: 'The sequel', continuesPostId: first });
  await publish(page, { checkin: { place: 'The harbour' }, continuesPostId: first });
  const ids: string[] = [];
  // Each comment waits for the one before, so ids[50] belongs to 'Number 50.'. The full stop keeps
  // a search for 'Number 5.' from also finding 'Number 50.'.
  for (let number = 0; number < 70; number++) {
    ids.push((await call(page, `mobile/posts/${second}/comments`, { body: `Number ${number}.` })).commentId);
  }
  await page.goto(`/post/${second}`);
  await expect(page.getByText('The sequel')).toBeInViewport();
  await expect(page.getByText('The beginning')).not.toBeInViewport();
  await expect(page.getByText('At The harbour')).toBeVisible();
  // Above it two photos come, of which the browser follows only the first by itself.
  const { y: top } = await boxOf(page.getByText('The sequel'));
  // Each round pushes what follows down by another 80 pixels. In the second, the browser's own
  // scroll anchoring is switched off, so the page itself has to keep the sequel where it was.
  for (const [height, overflowAnchor] of [
    ['80px', 'auto'],
    ['160px', 'none'],
  ]) {
    await page.addStyleTag({ content: `* { overflow-anchor: ${overflowAnchor} }` });
    await page
      .getByText('The beginning')
      .evaluate((part, height) => (part.closest('div')!.style.paddingTop = height), height);
    await expect.poll(async () => (await boxOf(page.getByText('The sequel'))).y).toBeCloseTo(top, 0);
  }
  await page.mouse.move(200, 400);
  // Turns the wheel again and again until the last comment is in sight, as the thread may grow
  // while it is scrolled and one turn need not reach its end.
  await expect(async () => {
    await page.mouse.wheel(0, 2000);
    await expect(page.getByText('Number 69.')).toBeInViewport({ timeout: 200 });
  }).toPass({ intervals: [0] });

  // Like a photo that comes a little later.
  await page.addInitScript(() =>
    new MutationObserver((_changes, drawing) => {
      // The comment right above the one that the link leads to, so that its growth pushes the
      // target away.
      const above = [...document.querySelectorAll('span')].find((each) =>
        each.textContent?.includes('Number 49.'),
      );
      if (!above) return;
      // Stops watching before the padding is set, so that this happens once in a page.
      drawing.disconnect();
      setTimeout(() => (above.closest('div')!.style.paddingTop = '900px'), 300);
    }).observe(document, { subtree: true, childList: true }),
  );
  await page.goto(`/post/${second}?comment=${ids[50]}`);
  // Until the padding is there, the comment would be in sight anyway. Only after the shift does
  // the check below show that the page has followed it.
  await expect(page.locator('[style*="900px"]')).toBeAttached();
  await expect(page.getByText('Number 50.')).toBeInViewport();

  await fromMenu(page, 'Delete');
  // Asked for from the second part, yet it must take the beginning and the check-in along, so the
  // feed ends up empty.
  await button(page, 'Whole thread').click();
  await expect(page).toHaveURL('/');
  expect(await feedOf(page)).toEqual([]);
});

test('a post is passed on, taken back and sent into a conversation', async ({ server, openAs }) => {
  await server.people(...PEOPLE);
  await server.conversation({
    members: ['ali_first', 'reem_two'],
    lines: [{ by: 'ali_first', body: 'Hello' }],
  });
  const id = await publish(await openAs('ali_first'), { body: 'Worth repeating' });
  const reem = await openAs('reem_two', `/post/${id}`, { messages: true });
  await fromMenu(reem, 'Share to timeline');
  await fromMenu(reem, 'Undo re-zemb');
  await expect(reem.getByText('Re-zemb undone')).toBeVisible();
  // Only Ali's post is left: the card passed on has gone from the feed as well.
  expect(await feedOf(reem)).toHaveLength(1);

  await fromMenu(reem, 'Send to chat');
  await reem.getByRole('dialog').getByRole('button', { name: 'Ali' }).click();
  await expect(reem.getByText('Sent', { exact: true })).toBeVisible();
  await reem.goto('/messages');
  await expect(reem.getByText('You: Post')).toBeVisible();
});

test('a voice note or video that did not load is not said to play, and can be played once the line is back', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('ERR_FAILED');
  await server.demo();
  const page = await openAs('noura_k', '/', { locale: 'en' });
  const { posts }: FeedPage = await (await page.request.get('/api/mobile/feed')).json();
  await page.goto(`/post/${posts.find(({ voiceNoteUrl }) => voiceNoteUrl)?.id}`);
  const calls: Route[] = [];
  // Keeps the first request for the sound without answering it, so the test decides when it fails.
  // Later ones go through, so that the second try can play.
  await page.route('**/*.m4a', (call) => void calls.push(call), { times: 1 });
  await button(page, 'Play voice note').click();
  await button(page, 'Pause voice note').waitFor();
  // The request has to be in hand before it can be aborted.
  await expect.poll(() => calls.length).toBe(1);
  await calls[0].abort();
  await expect(button(page, 'Play voice note')).toBeVisible();
  await page.evaluate(() => {
    const { play } = HTMLMediaElement.prototype;
    // Keeps the element on which play was last called, so that its source can be looked at in the
    // end, and then plays it as before.
    HTMLMediaElement.prototype.play = function () {
      Object.assign(window, { heard: this });
      return play.call(this);
    };
  });
  await glimpse(page, 'Pause voice note', () => button(page, 'Play voice note').click());

  // Has to stay in the same document: a fresh load would lose both the changed play and the
  // element it has kept.
  await goTo(page, `/post/${posts.find(({ videoUrl }) => videoUrl)?.id}`);
  await page.route('**/*.mp4', (call) => call.abort(), { times: 1 });
  await button(page, 'Play video').click();
  await expect(page.getByText("Couldn't load the video")).toBeVisible();
  await button(page, 'Try again').click();
  // A time above 0 shows that the video really runs, which a changed button alone would not.
  await expect
    .poll(() => page.locator('video').evaluate((video: HTMLVideoElement) => video.currentTime))
    .toBeGreaterThan(0);

  // Or the buttons of headphones would start both again, out of reach.
  const video = await page.locator('video').elementHandle();
  // The element was taken hold of before this, since no locator finds it once it has left the
  // page.
  await button(page, 'Close video').click();
  await expect(page.locator('video')).toBeHidden();
  expect(await video?.evaluate((closed: HTMLVideoElement) => closed.src)).toBe('');
  expect(await page.evaluate('heard.src')).toBe('');
});
