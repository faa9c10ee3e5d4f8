// What reaches somebody who has the app open, without a pull or a tap.
import { ROOMS } from '@/android/arcade/table/room';
import { NEWS_PATH } from '@/core/news/frames';
import { button, glimpse, publish } from '../app';
import { expect, type Page, test } from '../arcade/table';
import { shownAs } from '../texts';

/**
 * Goes through shownAs, whose pattern accepts the English name or its Arabic counterpart, so the
 * same helper works in both locales.
 */
const openTab = (page: Page, name: string) => page.getByRole('tab', { name: shownAs(name) }).click();
const inboxTab = (page: Page) => page.getByRole('tab', { name: shownAs('Inbox') });

/**
 * Returns once Send is clicked, not once the message has arrived, so callers wait for a sign of it
 * on the other page.
 */
async function write(page: Page, text: string) {
  await page.getByRole('textbox', { name: 'Message' }).fill(text);
  await button(page, 'Send').click();
}

for (const [locale, news] of [
  ['en', 'Something is new'],
  ['ar', 'وصلك جديد'],
] as const) {
  test(`the dock tells of news until it is seen or read on any device (${locale})`, async ({
    server,
    openAs,
    cast,
  }) => {
    await cast('noura', 'sami');
    const id = await server.conversation({
      members: ['noura', 'sami'],
      lines: [{ by: 'noura', body: 'Hi' }],
    });
    // Shared by both of Noura's pages, so that one expected text fits the tab on each of them.
    const visit = { messages: true, locale };
    const noura = await openAs('noura', '/', visit);
    const tab = inboxTab(noura);
    const sami = await openAs('sami', `/chat/${id}`, { messages: true });
    // The seeded line is Noura's own and must not count as news to her. Checked before Sami
    // writes, so that the mark seen later can come from his message alone.
    await expect(tab).not.toHaveAttribute('aria-description');
    await write(sami, 'Are you there?');
    await expect(tab).toHaveAttribute('aria-description', news);
    // A second page of the same person reads the message. The first page does nothing, yet has to
    // lose its mark.
    const phone = await openAs('noura', `/chat/${id}`, visit);
    await expect(phone.getByText('Are you there?')).toBeVisible();
    await expect(tab).not.toHaveAttribute('aria-description');
    await phone.goto('/');

    // With the inbox open here, the next message is seen as it comes, so the phone, which has left
    // the chat, must stay unmarked.
    await openTab(noura, 'Inbox');
    await write(sami, 'Still there?');
    await expect(noura.getByText('sent you a message')).toHaveCount(1);
    await expect(inboxTab(phone)).not.toHaveAttribute('aria-description');
    // Here the message shows under Messages instead of in the inbox. That does not count as having
    // seen the news, so the phone is marked this time.
    await openTab(noura, 'Messages');
    await expect(noura.getByText('Still there?')).toBeVisible();
    await write(sami, 'Look here');
    await expect(noura.getByText('Look here')).toBeVisible();
    await expect(inboxTab(phone)).toHaveAttribute('aria-description', news);
  });
}

test('the arcade’s home shows by itself when a friend opens or closes a table, and whose turn it is', async ({
  cast,
  openArcade,
  openAs,
  onlineTable,
}) => {
  await cast('noura', 'sami');
  const noura = await openArcade('noura', '/arcade');
  await expect(noura.getByText('No open tables right now.')).toBeVisible();
  // A blank page is enough, since Sami acts through requests that carry the session of his browser
  // context.
  const sami = await openAs('sami', 'about:blank');
  const opened = await sami.request.post(ROOMS, { data: { game: 'dominoes' } });
  await expect(noura.getByText('3 seats left')).toBeVisible();
  await sami.request.delete(`${ROOMS}/${(await opened.json()).room.id}`);
  await expect(noura.getByText('3 seats left')).toBeHidden();

  const { id } = await onlineTable({ game: 'dots', players: ['sami', 'noura'], maxPlayers: 2 });
  await expect(noura.getByText('Sami · playing')).toBeVisible();
  // The first edge on an empty board closes no box, so the turn passes from Sami to Noura.
  await sami.request.post(`${ROOMS}/${id}/action`, { data: { action: 'claim_edge', kind: 'h', index: 0 } });
  await expect(noura.getByText('Sami · your turn')).toBeVisible();
});

test('what is said at a table shows there while its chat is closed', async ({ cast, onlineTable }) => {
  await cast('noura', 'sami', 'reem');
  const { id, open } = await onlineTable({ game: 'ludo', players: ['noura', 'sami'], allowSpectators: true });
  const noura = await open('noura');
  const spectator = await open('reem');
  await expect(button(spectator, 'Table chat')).toBeVisible();
  const sami = await open('sami');
  const chat = button(noura, 'Table chat');
  await expect(chat).not.toHaveAttribute('aria-description');
  const nudge = { channel: 'town', body: '@Noura — Play Fast', nudgeSeat: 0 };
  // A function, so that nothing is sent before both pages are being watched.
  const say = () => sami.request.post(`${ROOMS}/${id}/messages`, { data: nudge });
  // Nested so that the sending happens innermost, within both glimpses. The words show in passing
  // and may be gone before a later check could find them.
  await glimpse(noura, nudge.body, () => glimpse(spectator, nudge.body, say));
  await expect(chat).toHaveAttribute('aria-description', 'Something is new');
  await expect(noura.getByText('@Noura — Play Fast')).toBeHidden();
  await chat.click();
  await expect(noura.getByRole('dialog').getByText('@Noura — Play Fast')).toBeVisible();
  await button(noura, 'Close').click();
  await expect(chat).not.toHaveAttribute('aria-description');

  const address = noura.url();
  // Or this might be an answer to the page that goes, whose end nobody would see.
  await noura.goto('about:blank');
  // Made before the page loads, as the answer may come during loading.
  const asked = noura.waitForResponse(/messages\?channel=town/);
  await noura.goto(address);
  // Waits for the whole body. Before that, a missing mark would prove nothing, as the messages
  // could still be on their way.
  await (await asked).finished();
  await chat.hover();
  await expect(chat).not.toHaveAttribute('aria-description');
});

test('a mention leads to its comment, and a comment just sent comes into sight', async ({ cast, openAs }) => {
  await cast('noura', 'sami');
  const sami = await openAs('sami', 'about:blank');
  const postId = await publish(sami, { body: 'A long thread' });
  // Sent one after another to keep their order. The mention is number 30 of 40, with 29 before it
  // and 10 after, so neither the top nor the end of the thread would bring it into sight.
  for (let number = 1; number <= 40; number += 1) {
    const data = { body: number === 30 ? 'What do you say, @noura?' : `Comment ${number}` };
    await sami.request.post(`/api/mobile/posts/${postId}/comments`, { data });
  }

  await sami.goto(`/post/${postId}`);
  await expect(sami.getByText('A long thread')).toBeVisible();
  const noura = await openAs('noura', '/inbox');
  // Seen in the list, it is not read yet.
  await expect.poll(async () => (await noura.request.get(NEWS_PATH)).json()).toEqual({ newest: null });
  await noura.getByRole('link', { name: /mentioned you/ }).click();
  await expect(noura).toHaveURL(/comment=/);
  // Being visible would not be enough: that also holds for a comment far outside the screen.
  await expect(noura.getByText('What do you say')).toBeInViewport();
  await noura.getByRole('textbox', { name: 'Reply' }).fill('I say yes');
  await button(noura, 'Send').click();
  await expect(noura.getByLabel('Comment by Noura')).toBeInViewport();
  await button(noura, 'Back').click();
  await expect(noura.getByRole('heading', { name: 'Earlier' })).toBeVisible();
  // Her portrait now stands among those who have seen the post.
  await expect(button(sami, 'Noura')).toBeVisible();
});
