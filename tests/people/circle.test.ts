// A circle begins on an empty server: nobody is here yet, and nobody knows anybody's address.
import { button, goTo, logIn, publish, signOut, signUp } from '../app';
import { expect, type Page, test } from '../arcade/table';
import type { Server } from '../server';
import { shownAs } from '../texts';

/**
 * The language is picked by choice, and the other three are matched as they stand here, while
 * names such as Inbox or Send are given in English in both rounds and go through shownAs.
 */
const LANGUAGES = {
  en: { choice: 'English', add: 'Add friend', message: 'Message', news: 'Something is new' },
  ar: { choice: 'العربية', add: 'أضف صديق', message: 'رسالة', news: 'وصلك جديد' },
};

const openTab = (page: Page, name: string) => page.getByRole('tab', { name: shownAs(name) }).click();

/** Signs up, and waits for the keys that let others write to them. */
async function join(page: Page, server: Server, username: string, language: string) {
  await page.goto('/');
  await signUp(page, server, username);
  await button(page, 'Skip tour').click();
  // The set-up goes on by itself after the sign-up, so the browser's storage is polled. Only the
  // beginning of the key is compared, and whatever follows it does not matter.
  await page.waitForFunction(() =>
    Object.keys(localStorage).some((key) => key.startsWith('zemb.messages.setup')),
  );
  await goTo(page, '/settings/appearance');
  await openTab(page, language);
  // Back to the screen from before the settings, where the test goes on with a search or a look at
  // the dock.
  await page.goBack();
}

/** What somebody does elsewhere, without its screen. */
async function send(page: Page, path: string, data: object) {
  // The request shares the cookies of the page's browser context, so it is made as whoever is
  // signed in there. Any status outside 200 to 299 fails the test on the next line.
  const answer = await page.request.post(`/api/mobile/${path}`, { data });
  await expect(answer).toBeOK();
  return answer.json();
}

async function search(page: Page, text: string) {
  await page.getByRole('search').click();
  await page.getByRole('textbox', { name: shownAs('Search timeline') }).fill(text);
  await page.keyboard.press('Enter');
}

for (const [locale, { choice, add, message, news }] of Object.entries(LANGUAGES)) {
  test(`two people sign up, find each other, and hear from each other (${locale})`, async ({
    page: dalia,
    server,
    anotherDevice,
  }) => {
    const sara = await anotherDevice();
    // Both have to be through before the search, as neither can be found, or written to, until
    // then.
    await Promise.all([join(dalia, server, 'dalia', choice), join(sara, server, 'sara', choice)]);

    await search(dalia, 'sara');
    await button(dalia, 'sara').click();
    await button(dalia, add).click();
    // Sara has done nothing since she joined, so the news has reached her open page by itself.
    await expect(sara.getByRole('tab', { name: shownAs('Inbox') })).toHaveAccessibleDescription(news);
    await openTab(sara, 'Inbox');
    const accept = button(sara, shownAs('Accept friend request'));
    await accept.click();
    // Once the button is gone the request is dealt with, and the two can write to each other as
    // friends.
    await expect(accept).toBeHidden();
    await openTab(sara, 'Timeline');

    const people = [
      { name: 'dalia', page: dalia },
      { name: 'sara', page: sara },
    ];
    // In the first round dalia acts and sara is the friend who hears of it, in the second the
    // other way round. The method toReversed gives a new array, so the order of people itself
    // stays as it was.
    for (const [{ name, page }, friend] of [people, people.toReversed()]) {
      // The friend waits on the timeline, where the message can show only as news on the dock. In
      // the second round this also takes dalia away from the post she replied to in the first.
      await goTo(friend.page, '/');
      await goTo(page, `/profile-card/${friend.name}`);
      await button(page, message).click();
      await page.getByRole('textbox', { name: shownAs('Message') }).fill(`Hello from ${name}`);
      await button(page, shownAs('Send')).click();
      await expect(friend.page.getByRole('tab', { name: shownAs('Inbox') })).toHaveAccessibleDescription(
        news,
      );
      await openTab(friend.page, 'Inbox');
      await openTab(friend.page, 'Messages');
      await expect(friend.page.getByText(`Hello from ${name}`)).toBeVisible();

      const postId = await publish(friend.page, { body: 'Tea?' });
      // The list is open before the reply is written, so the link has to appear in it without a
      // reload.
      await openTab(friend.page, 'Notifications');
      await goTo(page, `/post/${postId}`);
      await page.getByRole('textbox', { name: shownAs('Reply') }).fill('On my way');
      await button(page, shownAs('Send')).click();
      await expect(friend.page.getByRole('link', { name: /On my way/ })).toBeVisible();

      // The mark is set before the arcade opens, so that its welcome does not cover the tables.
      await friend.page.evaluate(() => localStorage.setItem('zemb.arcade.welcome.v1', '1'));
      await goTo(friend.page, '/arcade');
      await send(page, 'arcade/rooms', { game: 'dominoes' });
      // The name comes first and the dot somewhere after it, so what the button says in between
      // may differ with the language.
      await expect(button(friend.page, new RegExp(`${name}.* · `))).toBeVisible();
    }
  });
}

test('a table’s link that is opened signed out leads there after the sign-up', async ({
  page,
  server,
  onlineTable,
}) => {
  const table = await onlineTable({ game: 'whist', players: ['noura'], lobby: true });
  await page.goto(`/arcade/room/${table.id}`);
  await expect(page).toHaveURL('/auth');
  // Phones close a page while its reader looks for the code in another app.
  await page.goto('/');
  await signUp(page, server, 'sara');
  await expect(page).toHaveURL(`/arcade/table/${table.id}`);
  // The order counts: the introduction is put away first, and only then is the table's button
  // within reach.
  for (const name of ["Got it, let's play", 'Join table']) await button(page, name).click();
  // Noura was seated from the start, so sara is the second of four.
  await expect(page.getByText('2 of 4 seated')).toBeVisible();
  // The table was opened over the timeline, where the tour still waits for the newcomer.
  await page.goBack();
  await expect(button(page, 'Skip tour')).toBeVisible();
  await expect(page).toHaveURL('/');
});

test('a link opened signed out opens over the timeline after the sign-in', async ({ page, onlineTable }) => {
  const table = await onlineTable({ game: 'whist', players: ['noura'], lobby: true });
  // Needs a page that is signed out. The last check compares the whole address, so for the post
  // below the part after the question mark has to survive the sign-in too.
  const logInFrom = async (address: string) => {
    await page.goto(address);
    await expect(page).toHaveURL('/auth');
    await logIn(page, 'noura');
    await expect(page).toHaveURL(address);
  };
  await logInFrom(`/arcade/table/${table.id}`);
  await button(page, "Got it, let's play").click();
  // Nothing of the app lies before this page in the browser's history.
  await page.goBack();
  await expect(page).toHaveURL('/');
  const postId = await publish(page, { body: 'Wind at last' });
  await page.goto('/settings');
  await signOut(page);
  await expect(page).toHaveURL('/auth');

  await logInFrom(`/post/${postId}?comment=first`);
  await expect(page.getByRole('textbox', { name: 'Reply' })).toBeVisible();
  await page.goBack();
  await expect(page).toHaveURL('/');
});
