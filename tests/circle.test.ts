// A circle begins on an empty server: nobody is here yet, and nobody knows anybody's address.
import { signUp } from './app';
import { button, expect, type Page, test } from './table';

test.describe.configure({ timeout: 150_000 });

const openTab = (page: Page, name: string) => page.getByRole('tab', { name }).click();

/**
 * The search on the timeline merely opens the field; the words are typed there and sent with
 * Enter.
 */
async function search(page: Page, text: string) {
  await page.getByRole('search', { name: 'Search your timeline' }).click();
  await page.getByRole('textbox', { name: 'Search timeline' }).fill(text);
  await page.keyboard.press('Enter');
}

test('two people sign up, find each other and become friends', async ({ page: dalia, server, browser }) => {
  // A context of her own keeps Sara's cookies and storage apart from Dalia's, so both can be
  // signed in at once.
  const sara = await (await browser.newContext()).newPage();
  for (const [username, page] of Object.entries({ dalia, sara })) {
    await page.goto('/');
    await signUp(page, server, username);
    await button(page, 'Skip tour').click();
  }

  await search(dalia, 'sara');
  await button(dalia, 'sara').click();
  await button(dalia, 'Add friend').click();
  // Sara's page is not reloaded after the request was sent; opening the inbox has to be enough to
  // find it.
  await openTab(sara, 'Inbox');
  await button(sara, 'Accept friend request').click();
  await expect(sara.getByText('is now your friend')).toBeVisible();
  await sara.context().close();
});

test('a table’s link that is opened signed out leads there after the sign-up', async ({
  page,
  server,
  onlineTable,
}) => {
  const table = await onlineTable({ game: 'whist', players: ['noura'], lobby: true });
  await page.goto(`/arcade/room/${table.id}`);
  await signUp(page, server, 'sara');
  // The link said room, and the sign-up ends at the table's own address with the same id.
  await expect(page).toHaveURL(`/arcade/table/${table.id}`);
  for (const name of ["Got it, let's play", 'Join table']) await button(page, name).click();
  // Noura, who was there from the start, and Sara make two.
  await expect(page.getByText('2 of 4 seated')).toBeVisible();
  // Back leads to the timeline with its tour still waiting, not into the sign-up again.
  await page.goBack();
  await expect(button(page, 'Skip tour')).toBeVisible();
  await expect(page).toHaveURL('/');
});
