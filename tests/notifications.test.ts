/*
 * Walks one signed-in person through the settings to turn notifications on and off again, and then
 * signs out. Each switch is checked by the server's answer and by the words on the screen.
 */
import { expect, signIn, signOut, test } from './app';

test.use({ permissions: ['notifications'] });

test('notifications are turned on and off, from the timeline by way of the profile', async ({
  page,
  server,
}) => {
  await server.people({ username: 'noura' });
  await signIn(page, 'noura');
  await page
    .getByRole('button', { name: /profile/i })
    .first()
    .click();
  await page.getByRole('button', { name: 'Settings' }).click();
  await page.getByRole('button', { name: 'Notifications and sounds' }).click();
  // The wait begins before the tap, as an answer that came earlier than its listener would be
  // missed.
  const registered = page.waitForResponse(
    (answer) => answer.url().endsWith('/android-push') && answer.request().method() === 'POST',
  );
  await page.getByRole('button', { name: 'Enable notifications' }).click();
  expect((await registered).ok()).toBe(true);
  await expect(page.getByText('Inbox notifications are enabled.')).toBeVisible();

  const removed = page.waitForResponse((answer) => answer.request().method() === 'DELETE');
  await page.getByRole('button', { name: 'Turn off notifications' }).click();
  expect((await removed).ok()).toBe(true);
  await expect(page.getByRole('button', { name: 'Enable notifications' })).toBeVisible();

  await page.goBack();
  await signOut(page);
  await expect(page).toHaveURL('/auth');
  // The history still holds screens from before the sign-out, and Back must not bring them up
  // again.
  await page.goBack();
  await expect(page.getByRole('button', { name: 'Sign up' })).toBeVisible();
});
