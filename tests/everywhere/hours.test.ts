// The phone's clock may be hours off and its zone far away: what people see goes by the server's time.
import { button, comeBack, expect, setClocks, test } from '../app';

const HOUR = 3_600_000;
/** Not the next one: on its eve the server's clock, which only goes forward, may have passed the last hour. */
const newYear = Date.UTC(new Date().getUTCFullYear() + 2, 0);

for (const [timezoneId, hoursOff] of [
  ['Asia/Riyadh', 0],
  ['Pacific/Kiritimati', 3],
  ['America/Los_Angeles', -2],
] as const) {
  test.describe(`in ${timezoneId}, ${hoursOff} hours off`, () => {
    test.use({ timezoneId });

    test('the last hour of the year passes under open screens', async ({ page, server, openAs }) => {
      await server.people({ username: 'noura' });
      await setClocks(server, page, newYear - HOUR / 4, hoursOff * HOUR);
      await openAs('noura', '/profile/me');
      await button(page, 'Profile photo options').click();
      await page.getByRole('menuitem', { name: 'Set status' }).click();
      await page.getByLabel('Short note').fill('Counting down');
      await button(page, '1 hour').click();
      await button(page, 'Save status').click();
      await expect(button(page, 'Set status')).toHaveText('Counting down');

      // The screen stands before the server has told it the time.
      await page.route('**/api/**', async (call) => {
        await page.getByText('Daily check-in').waitFor();
        await call.fallback();
      });
      await page.goto('/arcade/rewards');
      await button(page, 'Check in').click();
      await page.unrouteAll({ behavior: 'wait' });
      await expect(button(page, 'Checked in today')).toBeVisible();
      await setClocks(server, page, newYear + HOUR / 4, hoursOff * HOUR);
      // An answer that was on its way while the phone's clock leapt tells no time; the next one does.
      await expect(async () => {
        await comeBack(page);
        await expect(button(page, 'Check in')).toBeEnabled({ timeout: 3000 });
      }).toPass();
      await button(page, 'Check in').click();
      await expect(button(page, 'Checked in today')).toBeVisible();
    });
  });
}

test('a page that was in sight all night shows the morning’s posts once its reader is back, who stays signed in', async ({
  page,
  server,
  openAs,
}) => {
  await server.people({ username: 'noura' }, { username: 'sami' });
  await openAs('noura');
  const post = page.getByRole('article').filter({ hasText: 'Good morning' });
  await expect(page.getByText('No moments here yet.')).toBeVisible();
  await server.callAs('sami', 'posts', {
    idempotencyKey: 'morning',
    kind: 'post',
    audience: 'friends',
    body: 'Good morning',
  });
  await setClocks(server, page, Date.now() + 9 * HOUR);
  await page.mouse.move(100, 100);
  await expect(post).toBeVisible();

  const asked: string[] = [];
  page.on('request', (call) => call.url().includes('/mobile/feed?') && asked.push(call.url()));
  await setClocks(server, page, Date.now() + 18 * HOUR);
  const answer = page.waitForResponse(/mobile\/feed\?/);
  await comeBack(page);
  await answer;
  await page.mouse.move(200, 200);
  await button(page, 'Create a post').click();
  await expect(button(page, 'Zemba')).toBeVisible();
  expect(asked).toHaveLength(1);

  // Each sign-in ends some time after the last such request.
  const prolonging = page.waitForRequest('**/get-session*');
  await setClocks(server, page, Date.now() + 48 * HOUR);
  await page.mouse.move(100, 100);
  await prolonging;
});
