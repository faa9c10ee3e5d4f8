// The app for those who have no finger on it: by a keyboard, and by what a screen reader is told.
import { boxOf, button, expect, heardOn, PASSWORD, test } from '../app';

// The browser reports no touch, so the tests below cannot lean on anything that a finger sets off.
test.use({ hasTouch: false });

test('the arrow keys go through a menu, and what closes or answers no longer keeps the place', async ({
  server,
  openAs,
}) => {
  await server.demo();
  const page = await openAs('layla_n', '/profile/me');
  const portrait = button(page, 'Profile photo options');
  await portrait.press('Enter');
  const [first, second] = ['Set status', 'Change profile photo'].map((name) =>
    page.getByRole('menuitem', { name }),
  );
  // Opening the menu by key moves the focus into it; without that the arrows would have nothing to
  // start from.
  await expect(first).toBeFocused();
  await page.keyboard.press('ArrowDown');
  await expect(second).toBeFocused();
  await page.keyboard.press('ArrowUp');
  // This one is the browser's own, its Forward.
  await page.keyboard.press('Alt+ArrowRight');
  // The focus was on the first entry before this key. Had the menu taken it for a plain arrow, the
  // focus would have moved on.
  await expect(first).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(portrait).toBeFocused();

  await page.goto('/title/show/250');
  const rating = button(page, 'Rate');
  await rating.press('Enter');
  // This menu opens at its 10 / 10 entry, and Escape leads back to the button that opened it.
  await expect(page.getByRole('menuitem', { name: '10 / 10' })).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(page.getByRole('menu')).toBeHidden();
  await expect(rating).toBeFocused();

  await page.goto('/?q=camels');
  await button(page, 'View photo').first().press('Enter');
  const next = button(page, 'Next photo');
  await next.press('Enter');
  await expect(next).toBeDisabled();
  // At the last photo the button is switched off while the focus is on it. Were the focus lost
  // there, somebody at the keyboard would have to begin again from the top of the page.
  await expect(next).toBeFocused();

  await page.goto('/inbox');
  const friend = button(page, 'Clara').first();
  await friend.press('Enter');
  // Until it is there, another screen with a way back stands in its place.
  await expect(page.getByText('@clara_mint')).toBeVisible();
  await page.getByRole('button', { name: 'Back' }).press('Enter');
  await expect(friend).toBeFocused();
});

test('a ring shows also on what fills its row, not around a sheet', async ({ server, openAs }) => {
  await server.people({ username: 'noura' }, { username: 'omar' });
  await server.conversation({ members: ['noura', 'omar'], lines: [{ by: 'omar', body: 'Are you there?' }] });
  const page = await openAs('noura', '/messages', { messages: true });
  const row = button(page, /Are you there/);
  const { x, y, height } = await boxOf(row);
  // A strip three pixels wide at the left end of the row. A ring drawn outside a row that fills
  // the width would be cut off, and this strip would look the same as before.
  const edge = () => page.screenshot({ clip: { x, y, width: 3, height } });
  const unmarked = await edge();
  // A key press just before makes the browser treat the focus that follows as a keyboard's, for
  // which rings are shown; focus set by script after a click may show none.
  await button(page, 'New chat').press('Shift+Tab');
  await row.focus();
  expect((await edge()).equals(unmarked)).toBe(false);

  await button(page, 'New chat').press('Enter');
  const sheet = page.getByRole('dialog', { name: 'New chat' });
  await expect(sheet).toBeFocused();
  // The sheet itself has the focus, so that a screen reader starts there, but its ::before draws
  // nothing.
  expect(await sheet.evaluate((whole) => getComputedStyle(whole, '::before').content)).toBe('none');
});

test('a message is heard as it comes, and answered without holding it', async ({ server, openAs }) => {
  await server.people({ username: 'noura' }, { username: 'omar' });
  const lines = [{ by: 'noura', body: 'Are you there?' }];
  const chat = `/chat/${await server.conversation({ members: ['noura', 'omar'], lines })}`;
  const omar = await openAs('omar', chat, { messages: true });
  const theirs = omar.getByRole('article').filter({ hasText: 'Are you there?' });
  await expect(theirs).toBeVisible();

  const noura = await openAs('noura', chat, { messages: true });
  await noura.getByRole('textbox', { name: 'Message', exact: true }).fill('At the gate');
  await button(noura, 'Send').click();
  await expect.poll(() => heardOn(omar)).toMatch(/noura: At the gate/i);

  const bubble = theirs.locator('[tabindex="0"]').first();
  await expect(bubble).toHaveAccessibleDescription(/noura/i);
  // Enter on the focused bubble has to bring up the actions that a finger gets by holding it, as
  // Reply is pressed next.
  await bubble.press('Enter');
  await button(omar, 'Reply').click();
  await expect(omar.getByRole('textbox', { name: 'Message', exact: true })).toBeFocused();
});

test('whoever has mistyped their password writes it anew where they are', async ({
  page,
  server,
  expectedErrors,
}) => {
  expectedErrors.push('status of 401');
  await server.people({ username: 'noura' });
  await page.goto('/auth');
  await page.getByRole('button', { name: 'Log in' }).press('Enter');
  await page.getByLabel('Username or email').fill('noura');
  await page.getByLabel('Password', { exact: true }).fill('wrong');
  const tries: string[] = [];
  page.on('request', (call) => call.url().includes('/sign-in/') && tries.push(call.url()));
  await page.keyboard.down('Enter');
  await expect(page.getByRole('alert')).toBeVisible();
  // Held down, the key goes on telling of itself.
  await page.keyboard.down('Enter');
  await page.keyboard.up('Enter');
  // No click comes before this: selecting and typing reach the password field just because the
  // focus has stayed there after the refusal.
  await page.keyboard.press('ControlOrMeta+a');
  await page.keyboard.type(PASSWORD);
  await page.keyboard.press('Enter');
  await expect(page).toHaveURL('/');
  // One try with the wrong password and one with the right one; a repeat taken for a press would
  // make three.
  expect(tries).toHaveLength(2);
});
