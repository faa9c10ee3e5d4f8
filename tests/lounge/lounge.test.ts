/*
 * Plays through the terminal that opens when the Timeline tab is held down, and the lounge behind
 * its login. The helpers open it, type into a named prompt and log in, and each test builds on
 * them in that order. The first test follows one visit from a failed login to the exit, with a
 * lost answer in between. The second leaves the lounge for other screens and checks what is there
 * on return. Published builds lie in a folder on disk, so they are removed after each test.
 */
import { button, expect, onNextSend, PASSWORD, type Page, tapTwice, test } from '../app';
import { publish, unpublish } from './releases';

const title = (page: Page) => page.getByRole('heading', { name: 'zemb terminal' });

/**
 * The button stays down until the heading shows. Let go earlier, it would be an ordinary tap on
 * the tab.
 */
async function holdTimelineTab(page: Page) {
  await page.getByRole('tab', { name: 'Timeline' }).hover();
  await page.mouse.down();
  await expect(title(page)).toBeVisible();
  await page.mouse.up();
}

async function enter(page: Page, text: string, field = 'Command') {
  await page.getByLabel(field, { exact: true }).fill(text);
  await page.keyboard.press('Enter');
}

/**
 * The name has to be entered first, as the password has a prompt of its own after it. After a
 * refusal the name is asked again, so the whole pair is repeated.
 */
async function logIn(page: Page, username: string, password = PASSWORD) {
  await enter(page, username, 'Username');
  await enter(page, password, 'Password');
}

test.afterEach(({ server }) => unpublish(server));

test('from a wrong password over a post and a thread to the exit', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  // The 403 comes from the wrong password, the other from the call that is aborted below.
  expectedErrors.push('status of 403', 'ERR_FAILED');
  await server.demo();
  const page = await openAs('layla_n');
  await holdTimelineTab(page);
  await enter(page, 'login');
  await logIn(page, 'layla_n', 'wrong');
  await expect(page.getByRole('log')).toContainText('Login incorrect');
  await logIn(page, 'layla_n');

  await button(page, '[+ post]').click();
  await page.getByLabel('New post').fill('Hello, `world`');
  // Each of two quick taps counts.
  await tapTwice(button(page, 'Stake 0 points'));
  // Its answer is lost: sent again it is the same post, with one stake.
  await onNextSend(page, '**/geeks-lounge', (call) => call.fetch().then(() => call.abort()));
  await button(page, '[send]').click();
  await expect(page.getByText(/Couldn't reach Zemb/).last()).toBeVisible();
  await button(page, '[send]').click();
  // The backquotes mark code and are not shown. The locator must match a single article, so a
  // second copy of the post would fail the next check.
  const own = page.getByRole('article').filter({ hasText: 'Hello, world' });
  await expect(own).toContainText('vanishes in 24h · needs +5 · staked 3 pts');

  // Hers is the vote that proves it.
  const nearly = page.getByRole('article').filter({ hasText: 'أول قاعدة' });
  await nearly.getByLabel('Upvote').click();
  // The fifth point is the one that counts: after it this post no longer carries the notice that
  // it vanishes, which is checked further down.
  await expect(nearly.getByLabel('Vote score: 5')).toBeVisible();

  // The count of replies is also what opens the thread.
  await own.getByText('0 replies').click();
  await button(page, '[+ reply]').click();
  await page.getByLabel('Reply', { exact: true }).fill('Anybody?');
  await button(page, '[send]').click();
  await expect(own).toContainText('1 reply');
  await own.getByText('[delete]').click();
  await button(page, 'Delete').click();
  await expect(nearly).not.toContainText('vanishes');
  await expect(own).toBeHidden();

  await page.keyboard.press('Escape');
  await enter(page, 'coffee');
  await expect(page.getByRole('log')).toContainText('First to find it');
  await enter(page, 'matrix');
  const rain = button(page, 'Falling code. Tap to close.');
  await rain.waitFor();
  // After six seconds it ends by itself, and a busy machine may be slower than that.
  await rain.click({ timeout: 6000 }).catch(() => {});
  await expect(rain).toBeHidden();
  await enter(page, 'exit');
  await expect(title(page)).toBeHidden();
  await holdTimelineTab(page);
  await expect(page.getByText('guest@zemb:~$')).toBeVisible();
  // Leaving ends the session: the prompt is a guest's again and the earlier commands are gone.
  await expect(page.getByRole('log')).not.toContainText('coffee');
});

test('a profile card and the updater hide the lounge, and it is as it was afterwards', async ({
  server,
  openAs,
}) => {
  await server.demo();
  const page = await openAs('layla_n');
  await holdTimelineTab(page);
  await enter(page, 'login');
  await logIn(page, 'layla_n');
  await page.getByRole('link', { name: 'omar_dunes' }).click();
  await expect(page).toHaveURL('/profile-card/omar_dunes');
  await expect(title(page)).toBeHidden();
  // Going back leads to the timeline. Held again, the tab opens the lounge without a new login,
  // and the terminal is reached from there by a button.
  await page.goBack();

  await holdTimelineTab(page);
  await button(page, 'Open terminal').click();
  publish(server, 2);
  // The extra spaces between the words must make no difference.
  await enter(page, 'sudo ze-get   update');
  await expect(page.getByText('Keep Zemb up to date')).toBeVisible();
  await button(page, 'Back').click();
  await holdTimelineTab(page);
  // The log outlives the trip to the updater. Version code 2 is published as 1.2.0, and 3 × 1024 ×
  // 1024 bytes read as 3.0 MB.
  await expect(page.getByRole('log')).toContainText('Get:1 zemb-android 1.2.0 (2) [3.0 MB]');
});
