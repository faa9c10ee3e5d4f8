/*
 * Drives the watch desk, its release calendar and the title pages, and compares them with the
 * server's own `catalogue`, so expected names, dates and counts are read rather than written down.
 * Clocks are moved with `setClocks`, and progress made on another device is played by
 * `server.callAs`. Several tests fail or hold a call and check that the page keeps its state, its
 * layout and the meaning of the next tap.
 */
import { utcDay } from '@/core/time/dates';
import { catalogue } from '../../server/titles/catalogue';
import { countFrom } from '../../server/titles/invented';
import { boxOf, button, comeBack, expect, onNextSend, setClocks, tapUnread, test } from '../app';
import { back, choose, openDesk, tab } from './desk';

// At its midnight, Greenwich is still in the day before.
test.use({ timezoneId: 'Asia/Riyadh' });

// The server's shows begin on the day of its reset, and a run of all tests may go on past midnight.
test.beforeEach(({ server: _ }) => countFrom(utcDay(Date.now())));

test('the calendar goes across a year’s end and never into the past', async ({ server, openAs, page }) => {
  // A year ahead of the real one, so the chosen dates lie in the future whenever the test runs.
  const year = new Date().getUTCFullYear() + 1;
  const [thisYear, nextYear] = [String(year), String(year + 1)];
  const midnight = Date.parse(`${nextYear}-01-01T00:00+03:00`);
  await server.people({ username: 'noura' });
  // Half an hour before midnight in Riyadh it is 23:30 on 31 December there and 20:30 in
  // Greenwich.
  await setClocks(server, page, midnight - 1_800_000);
  await openAs('noura');
  await openDesk(page);
  await tab(page, 'Next').first().click();
  await expect(button(page, /^31\s*\D{3}$/)).toBeVisible();
  await button(page, 'December').click();
  await expect(page.getByRole('menuitem', { name: 'November' })).toBeDisabled();
  await expect(page.getByRole('menuitem', { name: 'December' })).toBeInViewport({ ratio: 0.9 });
  await button(page, 'December').click();
  await button(page, thisYear).click();
  await choose(page, nextYear);
  await expect(button(page, nextYear)).toBeVisible();
  await button(page, 'December').click();
  await choose(page, 'January');

  const releases = catalogue.releases(`${nextYear}-01`);
  const count = page.getByText(`${releases.length} releases`);
  await expect(count).toBeVisible();
  // The start anchor keeps day 5 from matching 15 or 25, and the three non-digits keep day 1 from
  // matching 10 to 19.
  await button(page, new RegExp(`^${Number(releases[0].date.slice(8))}\\s*\\D{3}$`)).click();
  await expect(button(page, /January \d+ · Upcoming/)).toHaveCount(1);
  await button(page, nextYear).click();
  await choose(page, thisYear);
  // January was chosen in the other year, but in this one it is past. December is the only month
  // left, so the calendar has to move there.
  await expect(button(page, 'December')).toBeVisible();
  await button(page, /^31\s*\D{3}$/).click();
  // "Show all" proves that the 31st is picked, a day that will be over when the clock moves on.
  await expect(button(page, 'Show all')).toBeVisible();

  // One minute past midnight in Riyadh, while Greenwich still has 21:01 on 31 December. The
  // calendar must follow the reader's zone into January and drop the picked day, since the count
  // is that of the whole month.
  await setClocks(server, page, midnight + 60_000);
  await comeBack(page);
  await expect(button(page, 'January')).toBeVisible();
  await expect(button(page, nextYear)).toBeVisible();
  await expect(count).toBeVisible();
});

test('the calendar opens at today or the next release, and leads back to its head', async ({
  server,
  openAs,
  page,
}) => {
  const now = new Date();
  // `Date.UTC` carries a month of 12 over into January of the next year, so this works in December
  // too.
  const nextMonth = new Date(Date.UTC(now.getUTCFullYear(), now.getUTCMonth() + 1)).toISOString().slice(0, 7);
  const releases = catalogue.releases(nextMonth);
  // A release from the middle of the month makes the day one with a release and leaves earlier
  // ones above it, which have to lie outside the window.
  const day = releases[Math.floor(releases.length / 2)].date.slice(0, 10);
  await server.people({ username: 'noura' });
  await setClocks(server, page, Date.parse(`${day}T00:30:00Z`));
  await openAs('noura');
  await openDesk(page);
  await tab(page, 'Next').first().click();
  await expect(button(page, /· Today$/)).toBeInViewport();
  await expect(tab(page, 'Now').first()).toBeInViewport({ ratio: 1 });
  await expect(button(page, /· Released$/).first()).not.toBeInViewport();
  await page.getByText('What’s next').scrollIntoViewIfNeeded();
  // The day loses its leading zero: "05" becomes 5, as the button shows it.
  await expect(button(page, new RegExp(`^${Number(day.slice(8))}\\s*\\D{3}$`))).toBeInViewport({ ratio: 1 });
});

test('a month that cannot be had leaves the one before, and can be picked again', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('/watch-desk');
  await server.people({ username: 'noura' });
  const page = await openAs('noura');
  await openDesk(page);
  await tab(page, 'Next').first().click();
  const year = button(page, /^\d{4}$/);
  const nextYear = String(Number.parseInt((await year.textContent())!, 10) + 1);
  const pickNextYear = async () => {
    await year.click();
    await choose(page, nextYear);
  };
  const isDown = (address: URL) => address.pathname.endsWith('/watch-desk');
  // Set only after the calendar has opened, so the failure hits the change of year and not the
  // first load.
  await page.route(isDown, (call) => call.fulfill({ status: 429, json: { error: 'Not now.' } }));
  await pickNextYear();
  await expect(page.getByText('Not now.')).toBeInViewport();
  await expect(year).not.toContainText(nextYear);
  await page.unroute(isDown);
  // The same year is picked again. If the failed choice had been remembered as made, this would
  // ask for nothing.
  await pickNextYear();
  await expect(year).toContainText(nextYear);
});

test('a failed "Load more" skips no page', async ({ server, openAs, expectedErrors }) => {
  expectedErrors.push('/discover');
  await server.people({ username: 'noura' });
  const page = await openAs('noura', '/discover');
  await expect(page.getByRole('link').first()).toBeVisible();
  const asked: string[] = [];
  await page.route('**/api/mobile/discover?*', (route) => {
    // Shortens an address to its type and page, so "…type=all&page=2" becomes "all 2". This needs
    // the type to come before the page.
    asked.push(
      route
        .request()
        .url()
        .replace(/.*type=(\w+).*page=/, '$1 '),
    );
    // The address is noted before this line, so a length of 1 means the first call.
    return asked.length === 1
      ? route.fulfill({ status: 429, json: { error: 'Not now.' } })
      : route.continue();
  });
  await button(page, 'Load more').click();
  await expect(page.getByText('Not now.')).toBeAttached();
  await button(page, 'Load more').click();
  await expect(page.getByText('Not now.')).toBeHidden();
  await button(page, 'Shows').click();
  // The repeat asks for page 2 again instead of 3, and another type starts at page 1.
  await expect.poll(() => asked).toEqual(['all 2', 'all 2', 'tv 1']);
});

test('"Try again" does again what has failed', async ({ server, openAs, expectedErrors }) => {
  expectedErrors.push('status of 503');
  const show = catalogue.find('show', '250')!;
  await server.people({ username: 'noura' });
  const page = await openAs('noura', `/title/show/${show.id}`);
  // The empty body carries no error text, so the app has to word the message itself from the
  // status, as the episode's sheet shows below.
  const failNext = (path: string) =>
    onNextSend(page, `**/api/mobile/${path}*`, (call) => call.fulfill({ status: 503, json: {} }));
  await failNext(`titles/show/${show.id}`);
  const { y } = await boxOf(button(page, 'Track'));
  await button(page, 'Track').click();
  await choose(page, 'Watching');
  await expect(button(page, 'Try again')).toBeVisible();
  // Whoever taps there again means the same.
  expect((await boxOf(button(page, 'Track'))).y).toBe(y);
  // This one tap must set "Watching" without the menu being opened again.
  await button(page, 'Try again').click();
  await expect(button(page, 'Watching')).toBeVisible();

  // An open episode hides the foot of the page.
  await button(page, /^Season 1/).click();
  await page.getByText(show.episodes[0].name, { exact: true }).click();
  const episode = page.getByRole('dialog');
  await failNext(`titles/show/${show.id}`);
  const marking = button(episode, 'Mark watched');
  // While the sheet rises, its place would be another one.
  await marking.click({ trial: true });
  const before = await boxOf(marking);
  await marking.click();
  await expect(episode.getByText('The request failed (503). Please try again.')).toBeInViewport({ ratio: 1 });
  // The message appears inside the sheet and must not push the button away from the finger.
  expect((await boxOf(marking)).y).toBe(before.y);
  await button(episode, 'Done').click();

  await back(page);
  await openDesk(page);
  const card = page.getByRole('group', { name: show.title });
  // On a small phone the shows lie far below the head of the page.
  await page.setViewportSize({ width: 360, height: 640 });
  await failNext('watch-desk');
  await button(card, 'Mark watched').click();
  await expect(button(page, 'Try again')).toBeInViewport({ ratio: 1 });
  await button(page, 'Try again').click();
  // The failed mark and its repeat count once: episode 1 is done and 2 is next. Had both counted,
  // it would be E3.
  await expect(card).toContainText('S1 · E2');
  await expect(button(page, 'Try again')).toBeHidden();
});

test('a show keeps its place while its episodes are marked, until the next visit', async ({
  server,
  openAs,
}) => {
  const [short, long] = ['250', '203'].map((id) => catalogue.find('show', id)!);
  await server.people({ username: 'noura' });
  const say = (show: string, body: object) => server.callAs('noura', `titles/show/${show}`, body);
  // The order matters: `short` is touched last and so comes first on the desk. Its season is
  // marked as watched and episode 104 is taken back, which leaves it one episode from the end.
  await say(long.id, { action: 'status', status: 'watching' });
  await say(short.id, { action: 'season', season: 1, watched: true });
  await say(short.id, { action: 'episode', season: 1, episodeId: 104, watched: false });
  const page = await openAs('noura');
  await openDesk(page);
  const cards = page.getByRole('group').filter({ hasText: /S\d · E|caught up/ });
  for (const next of ['S1 · E2', 'S1 · E3']) {
    // The second card stays second although it is the one marked most recently.
    await button(cards.nth(1), 'Mark watched').click();
    await expect(cards.nth(1)).toContainText(`${long.title}${next}`);
  }
  await button(cards.first(), 'Mark watched').click();
  // Even a finished show keeps its card until the desk is left; the next visit shows only `long`.
  await expect(cards.first()).toContainText(`${short.title}All caught up`);
  await expect(cards.nth(1)).toContainText(long.title);
  await tab(page, 'Timeline').click();
  await openDesk(page);
  await expect(cards).toHaveCount(1);
  await expect(cards).toContainText(long.title);

  // Continued elsewhere, the other one comes first again, under a finger that was meant for this one.
  await tab(page, 'Timeline').click();
  await say(short.id, { action: 'episode', season: 1, episodeId: 104, watched: false });
  let answer = () => {};
  const asked = new Promise<void>((resolve) => (answer = resolve));
  // Holds the fresh list back, so the desk opens with the old order and changes under the finger.
  await page.route('**/watch-desk*', (call) => asked.then(() => call.fallback()));
  await openDesk(page);
  await tapUnread(page, button(cards, 'Mark watched'), short.title);
  answer();
  // `long` stood at E3 and goes to E4 by this tap alone, while `short` still waits at E4. So the
  // tap made during the change marked neither show.
  await button(cards.nth(1), 'Mark watched').click();
  await expect(cards.nth(1)).toContainText(`${long.title}S1 · E4`);
  await expect(cards.first()).toContainText(`${short.title}S1 · E4`);
});

test('a season opens where it was tapped, and follows what is marked on another device', async ({
  server,
  openAs,
}) => {
  await server.people({ username: 'noura' });
  const page = await openAs('noura', '/title/show/203');
  const [first, second] = [button(page, /^Season 1/), button(page, /^Season 2/)];
  const lists = catalogue.find('show', '203')!.episodes;
  const marks = (season: number) => page.getByText(lists.find((each) => each.season === season)!.name);
  // Read before, the lists have their whole height at once.
  for (const [season, header] of [second, first, second].entries()) {
    await header.click({ trial: true });
    const { y } = await boxOf(header);
    await header.click();
    await expect(marks(season === 1 ? 1 : 2)).toBeVisible();
    // The header may move by less than two pixels in either direction while the lists change their
    // height.
    await expect.poll(async () => Math.abs((await boxOf(header)).y - y)).toBeLessThan(2);
  }

  // Marked elsewhere meanwhile, which a finger on its way to the same button does not take back.
  await server.callAs('noura', 'titles/show/203', { action: 'season', season: 2, watched: true });
  await button(page, 'Mark season watched').scrollIntoViewIfNeeded();
  await tapUnread(page, button(page, 'Mark season watched'), 'Mark season unwatched');
  await comeBack(page);
  // Only this tap, made after the page has caught up, takes the marks back, which leaves 0 of 9.
  await button(page, 'Mark season unwatched').click();
  await expect(button(page, /^Season 2.*0\/9/)).toBeVisible();
});

test('an invite arrives in the friend’s chat, and its link opens the title', async ({ server, openAs }) => {
  await server.people({ username: 'noura' }, { username: 'omar' });
  const thread = await server.conversation({ members: ['noura', 'omar'], lines: [] });
  const page = await openAs('noura', '/', { messages: true });
  await openDesk(page);
  await tab(page, 'Next').first().click();
  await button(page.getByRole('link', { name: 'The Lantern Fish Waltz' }), 'Watch tonight invite').click();
  await button(page.getByRole('group', { name: 'omar' }), 'Invite').click();
  // Once sent, the button is disabled, so the same invite cannot go out twice from here.
  await expect(button(page, 'Sent ✓')).toBeDisabled();

  const friend = await openAs('omar', '/messages', { messages: true });
  await friend.goto(`/chat/${thread}`);
  await expect(friend.getByText('Watch tonight? The Lantern Fish Waltz · Film')).toBeVisible();
  await expect(friend.getByText(`${server.origin}/movie/160`)).toBeVisible();
  // Opens the short address as the message gives it, which must lead to the title page.
  await friend.goto('/movie/160');
  await expect(friend.getByRole('heading', { name: 'The Lantern Fish Waltz' })).toBeVisible();
});

test('a post leads to its show, and a discussion to a post and back', async ({ server, openAs }) => {
  await server.demo();
  const page = await openAs('layla_n', '/profile/clara_mint');
  // The low window makes the post lie out of sight at first, so finding it in view after "Back"
  // means that the place was restored.
  await page.setViewportSize({ width: 360, height: 480 });
  await page
    .getByRole('link', { name: /House of Kites/ })
    .first()
    .click();
  await button(page, /^Season 1/).click();
  await page.getByText(catalogue.find('show', '201')!.episodes[0].name, { exact: true }).click();
  const post = page.getByText('Spoiler — tap to open');
  // Nobody taps in the same frame in which they scroll, before the app has heard of it.
  await post.scrollIntoViewIfNeeded();
  await expect(post).toBeInViewport();
  await post.click();
  await expect(page).toHaveURL(/\/post\//);
  // Makes sure the title page has really been left; otherwise the last check could pass before
  // going back.
  await expect(post).toBeHidden();
  await back(page);
  await expect(post, 'where its reader was').toBeInViewport();
});
