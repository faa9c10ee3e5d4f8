// What reaches somebody who has the app open, without a pull or a tap.
import { ROOMS } from '@/android/arcade/table/room';
import { button, expect, type Page, test } from './table';

const openTab = (page: Page, name: string) => page.getByRole('tab', { name }).click();
const inboxTab = (page: Page) => page.getByRole('tab', { name: 'Inbox' });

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
    const visit = { messages: true, locale };
    const noura = await openAs('noura', '/', visit);
    // These locators are looked up anew at each check, so the description seen later belongs to a
    // page that nobody has touched since.
    const tab = inboxTab(noura);
    const sami = await openAs('sami', `/chat/${id}`, { messages: true });
    // The only line so far is noura's own, so there is no news for her yet and the description
    // below must come from sami's message.
    await expect(tab).not.toHaveAttribute('aria-description');
    await write(sami, 'Are you there?');
    await expect(tab).toHaveAttribute('aria-description', news);
    // The same account on a second page: reading the chat here has to clear the tab on the first.
    const phone = await openAs('noura', `/chat/${id}`, visit);
    await expect(phone.getByText('Are you there?')).toBeVisible();
    await expect(tab).not.toHaveAttribute('aria-description');
    // The phone leaves the chat, or it would read the next message itself.
    await phone.goto('/');

    await openTab(noura, 'Inbox');
    await write(sami, 'Still there?');
    // With her Inbox open she sees the message arrive, so it is no news on the phone either.
    await expect(noura.getByText('sent you a message')).toHaveCount(1);
    await expect(inboxTab(phone)).not.toHaveAttribute('aria-description');
    await openTab(noura, 'Messages');
    await write(sami, 'Look here');
    await expect(noura.getByText('Look here')).toBeVisible();
    // The Messages list shows the words too, yet this time the phone is told.
    await expect(inboxTab(phone)).toHaveAttribute('aria-description', news);
  });
}

test('a table that a friend opens shows on the arcade’s home by itself, and goes again', async ({
  cast,
  openArcade,
  openAs,
}) => {
  await cast('noura', 'sami');
  const noura = await openArcade('noura', '/arcade');
  await expect(noura.getByText('No open tables right now.')).toBeVisible();
  // Only the session of this page is needed, for the requests below.
  const sami = await openAs('sami', 'about:blank');
  const opened = await sami.request.post(ROOMS, { data: { game: 'dominoes' } });
  await expect(noura.getByText('3 seats left')).toBeVisible();
  await sami.request.delete(`${ROOMS}/${(await opened.json()).room.id}`);
  await expect(noura.getByText('3 seats left')).toBeHidden();
});
