/*
 * Plays what a person reaches from the settings, such as Support, the status page, sticker ideas
 * and the team, partly with member and staff open side by side through openAs. Much of it is about
 * lost connections: a request is cut off, or only its answer is lost, and the app has to recover
 * without doing a thing twice.
 */
import { button, expect, expectMet, glimpse, loseAnswer, onNextSend, type Page, test } from '../app';

/**
 * Needs an open Support conversation, of a member or of the staff. It returns after the click
 * without waiting for the message to arrive, so a caller who writes again at once first waits
 * until the field is empty.
 */
async function say(page: Page, text: string) {
  await page.getByLabel('Reply to Support').fill(text);
  await button(page, 'Send').click();
}

test('a member writes, the staff answer from their inbox, and the member hears of it', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('ERR_INTERNET_DISCONNECTED');
  await server.demo();
  const member = await openAs('layla_n', '/settings');
  await button(member, 'Contact support').click();
  const question = member.getByText('How can we help?');
  await expect(question).toBeVisible();
  // The end of a conversation is kept in sight, so that a taller question would climb out of the screen.
  expect(
    await question.evaluate((words) => {
      let box: Element = words;
      // Climbs from the question to the nearest element that scrolls, or to the root if none does.
      // A box with 700 pixels of content and 640 of height would give 60; 0 means that nothing
      // overflows.
      while (getComputedStyle(box).overflowY !== 'auto' && box.parentElement) box = box.parentElement;
      return box.scrollHeight - box.clientHeight;
    }),
  ).toBe(0);
  await onNextSend(member, '**/api/mobile/support/*', (route) => route.abort('internetdisconnected'));
  await say(member, 'Is Zemb down?');
  await expect(member.getByText("Couldn't reach Zemb.")).toBeVisible();
  // Sent again without typing: the failed try must have left the words in the field.
  await button(member, 'Send').click();
  await expect(member.getByLabel('Reply to Support')).toHaveValue('');
  await expect(button(member, 'Resolve')).toBeHidden();
  await button(member, 'Back').click();
  await expect(member).toHaveURL('/settings');

  const staff = await openAs('zemb_house', '/inbox');
  await staff.getByText(/Layla.*wrote to Support/).click();
  await expect(staff.getByText('Is Zemb down?')).toBeVisible();
  await say(staff, 'No: see zemb://status');
  await button(staff, 'Resolve').click();
  await expect(button(staff, 'Reopen')).toBeVisible();

  await member.goto('/inbox');
  await member.getByText('answered you in Support').click();
  await expect(member.getByText('Is Zemb down?')).toBeVisible();
  // Written after the conversation was resolved, and yet it must appear on the member's open page
  // without a reload.
  await say(staff, 'Anything else?');
  await expect(member.getByText('Anything else?')).toBeVisible();
  await expectMet(member, 'support_reply');
  await member.getByRole('link', { name: 'zemb://status' }).click();
  await expect(member.getByText('Everything is running')).toBeVisible();
});

test('Support opens by itself once there is a connection', async ({ server, openAs, expectedErrors }) => {
  expectedErrors.push('ERR_INTERNET_DISCONNECTED');
  await server.people({ username: 'noura' });
  const page = await openAs('noura', '/settings');
  await onNextSend(page, '**/api/mobile/support', (route) => route.abort('internetdisconnected'));
  // The message can go as soon as Support opens by itself, so the click is handed to glimpse and
  // not made before it, when the message might be missed.
  await glimpse(page, "Couldn't reach Zemb.", () => button(page, 'Contact support').click());
  await expect(page.getByText('How can we help?')).toBeVisible();
});

test('the newest message to Support stays in sight over the keyboard, and whoever reads further up stays there', async ({
  server,
  openAs,
}) => {
  await server.demo();
  const member = await openAs('layla_n', '/settings');
  await button(member, 'Contact support').click();
  await say(member, Array.from({ length: 80 }, (_, line) => `Line ${line + 1}`).join('\n'));
  await expect(member.getByLabel('Reply to Support')).toHaveValue('');
  await say(member, 'That is all');
  await expect(member.getByLabel('Reply to Support')).toHaveValue('');
  const newest = member.getByText('That is all');
  // Ratio 1 asks for the whole message in sight; by default a sliver would do.
  await expect(newest).toBeInViewport({ ratio: 1 });
  // The keyboard opens.
  const { width, height } = member.viewportSize()!;
  await member.setViewportSize({ width, height: 400 });
  await expect(newest).toBeInViewport({ ratio: 1 });
  await member.setViewportSize({ width, height });
  // The wheel acts on what lies under the pointer, so it is put over the conversation first.
  await newest.hover();
  await member.mouse.wheel(0, -5000);
  // The last match but one marks the place reached by scrolling, which must stay in sight when the
  // answer comes in.
  const name = member.getByText('Layla').nth(-2);
  await expect(name).toBeInViewport();

  const staff = await openAs('zemb_house', '/inbox');
  await staff.getByText(/Layla.*wrote to Support/).click();
  await say(staff, 'Thank you');
  // A message that has not arrived is not in sight either, so the next check means something only
  // after this one.
  await expect(member.getByText('Thank you')).toBeAttached();
  await expect(member.getByText('Thank you')).not.toBeInViewport();
  await expect(name).toBeInViewport();
});

test('the status page shows a silence of the server as an incident', async ({ server, openAs }) => {
  await server.people({ username: 'noura' });
  const page = await openAs('noura', '/settings/about');
  await page.getByText('System status').click();
  await button(page, 'The app · 100.00%').click();
  await expect(page.getByText('Server · 100.00%')).toBeVisible();
  await expect(button(page, 'Older')).toBeDisabled();

  // Moves the clock on by ten minutes. The pattern below takes 10 to 19, which leaves room for the
  // time that the test itself needs.
  await server.door('clock', { advanceMs: 600_000 });
  await button(page, 'Incident history').click();
  await page.getByText('Zemb could not be reached').click();
  await expect(page.getByText(/Working again after 1\d min/)).toBeVisible();
});

test('a sticker idea is sent, reaches the limit and is withdrawn', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('ERR_FAILED');
  await server.people({ username: 'noura' });
  const page = await openAs('noura', '/settings');
  await button(page, 'Suggest a sticker').click();
  // The third caption is blank: trimmed it is empty, and the idea is listed as 'Sticker idea'.
  for (const caption of ['One', 'Two', '   ']) {
    const choosing = page.waitForEvent('filechooser');
    await button(page, 'Choose a picture').click();
    await (await choosing).setFiles('server/demo/pictures/stickers/fox.webp');
    await page.getByLabel('Caption (optional)').fill(caption);
    // A lost answer: sent again it is the same idea.
    await loseAnswer(page, '**/sticker-suggestions');
    await button(page, 'Send suggestion').click();
    await expect(page.getByText(/Couldn't reach Zemb/)).toBeVisible();
    // Only the answer to the first send was lost. Three ideas sent twice each must make 3 waiting
    // below, not 6.
    await button(page, 'Send suggestion').click();
    await expect(page.getByText(caption.trim() || 'Sticker idea', { exact: true })).toBeVisible();
  }
  await expect(page.getByText('You have 3 waiting.')).toBeVisible();
  // Three buttons fit, and a click needs exactly one, hence first.
  await button(page, 'Withdraw').first().click();
  await expect(button(page, 'Send suggestion')).toBeDisabled();
  await expect(button(page, 'Withdraw')).toHaveCount(2);
});

test('one member applies to the team and withdraws; an accepted one swears the oath', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('ERR_FAILED', 'status of 404');
  await server.demo();
  const page = await openAs('layla_n', '/settings');
  await button(page, 'Join the Zemb team').click();
  await button(page, 'Send application').click();
  await expect(page.getByText('Answer every question.')).toBeVisible();
  for (const choice of [/^Specialist/, 'Data and analytics', 'IT', '3+ years', '8+ hours'])
    await button(page, choice).click();
  await page.getByLabel('6. Why Zemb?').fill('I like it here.');
  // The answers are long to write, and outlive the page.
  await page.reload();
  // Nothing is filled in again after the reload, so the choices and the text must have been kept
  // for this to go through.
  await button(page, 'Send application').click();
  await expect(page.getByText('reviewing your application for Specialist.')).toBeVisible();
  // A lost answer: once there is a connection again, the form is back by itself.
  await loseAnswer(page, '**/team-applications');
  await button(page, 'Withdraw application').click();
  await expect(button(page, 'Send application')).toBeVisible();

  const omar = await openAs('omar_dunes', '/settings/team');
  await expect(button(omar, 'Swear & Accept')).toBeDisabled();
  await button(omar, /^I have read/).click();
  await button(omar, 'Swear & Accept').click();
  await expect(omar.getByText("You're already on the Zemb team.")).toBeVisible();
});

test('announcements, the roadmap and the updater are reached from the settings', async ({
  server,
  openAs,
}) => {
  await server.people({ username: 'noura' });
  const page = await openAs('noura', '/settings');
  for (const [row, text] of [
    ['Announcements', 'Welcome to Zemb'],
    ['App updates', 'Keep Zemb up to date'],
  ]) {
    await button(page, row).click();
    await expect(page.getByText(text)).toBeVisible();
    // Leads back to the settings, where the next row and later 'About Zemb' are found.
    await button(page, 'Back').click();
  }
  await button(page, 'About Zemb').click();
  await button(page, 'Roadmap').click();
  await expect(page.getByText('Voice at the tables')).toBeVisible();
});
