// Not beside the other tests of films: those run last, and so long a story would go on alone after them.
import { DAY, utcDay } from '@/core/time/dates';
import { catalogue } from '../../server/titles/catalogue';
import { countFrom } from '../../server/titles/invented';
import { boxOf, button, comeBack, expect, type Page, setClocks, test } from '../app';
import { back, choose, openDesk, tab } from '../watching/desk';

/**
 * Goes 45 pixels to the left in nine moves of 5 pixels each, so the page sees a finger that
 * travels and not one jump. The same swipe turns the titles on the desk and the cards of Wrapped.
 */
async function swipeLeft(page: Page) {
  await page.mouse.move(250, 300);
  await page.mouse.down();
  await page.mouse.move(205, 300, { steps: 9 });
  await page.mouse.up();
}

// At its midnight, Greenwich is still in the day before.
test.use({ timezoneId: 'Asia/Riyadh' });

// The server's shows begin on the day of its reset.
test.beforeEach(({ server: _ }) => countFrom(utcDay(Date.now())));

test('a show is found, watched to its end, and counted alike everywhere', async ({ server, openAs }) => {
  // Looked up inside the test, after the hook above has set the day that invented titles count
  // from.
  const show = catalogue.find('show', '250')!;
  // Runtimes are minutes. Dividing by 6, rounding and dividing by 10 gives hours with one decimal:
  // 200 minutes are 33.3 tenths, rounded to 33, so 3.3. A whole number of hours prints without a
  // decimal, and both the leaderboard and Wrapped are held to this text.
  const hours = Math.round(show.episodes.reduce((sum, { runtime }) => sum + runtime, 0) / 6) / 10;
  await server.people({ username: 'noura' });
  const page = await openAs('noura');
  await openDesk(page);
  await expect(page.getByText('Nothing in progress.')).toBeVisible();
  const inFront = page.locator('[aria-description="Opens details"]');
  // Read before the swipe, as the locator finds whichever title is in front at the time.
  const first = await inFront.getAttribute('aria-label');
  await swipeLeft(page);
  await expect(inFront).not.toHaveAttribute('aria-label', first!);
  await button(page, 'Search').click();
  // Typed key by key, as the search follows the typing. The single link that is left shows that
  // two loose words are enough to find the show.
  await page.getByLabel('Search titles').pressSequentially('week summer');
  await expect(page.getByRole('link')).toHaveCount(1);
  await page.getByRole('link', { name: show.title }).click();
  await button(page, 'Track').click();
  await choose(page, 'Watching');
  await expect(button(page, 'Watching')).toBeVisible();
  await button(page, 'Rate').click();
  await expect(page.getByRole('menu')).toBeInViewport({ ratio: 1 });
  const menu = await boxOf(page.getByRole('menu'));
  // The first row gives the row height. With rows of 48 pixels and 308 pixels from the first row's
  // top to the menu's bottom, 20 pixels of a seventh row show: 4 away from half a row, so it
  // passes. An even 288 would leave 0, which is 24 away, and fail.
  const best = await boxOf(page.getByRole('menuitem').first());
  // Half a row tells that lower scores follow.
  expect(Math.abs(((menu.y + menu.height - best.y) % best.height) - best.height / 2)).toBeLessThan(6);
  await choose(page, '1 / 10');
  await expect(button(page, '1/10')).toBeVisible();
  await button(page, /^Country/).click();
  await page.getByRole('menuitem').last().click();
  // Which services appear depends on the country just chosen, so the first one that bears any of
  // these names will do.
  const service = page.getByRole('button', { name: /^(Lumo|Sahra|Reelbox|Marsa|Openair|Town TV)/ }).first();
  await service.click();
  await expect(service).toHaveAttribute('aria-pressed', 'true');
  await back(page);
  await back(page);

  // A locator is looked up anew at each use, so this one also finds the card later under another
  // tab.
  const card = page.getByRole('group', { name: show.title });
  await button(card, 'Mark watched').click();
  await expect(card).toContainText('S1 · E2');
  await card.getByRole('link').click();
  await page.getByRole('switch').click();
  await expect(page.getByRole('switch')).toBeChecked();
  // The one of four is the first episode, marked from the card. Marking the fourth in its dialog
  // then brings the count to 4/4, so the two between are marked along with it.
  await button(page, /^Season 1.*1\/4/).click();
  await page.getByText(show.episodes[3].name, { exact: true }).click();
  await button(page.getByRole('dialog'), 'Mark watched').click();
  await expect(button(page, 'Watched')).toBeVisible();
  await button(page, 'Done').click();
  await expect(button(page, /^Season 1.*4\/4/)).toBeVisible();
  await expect(button(page, 'Completed')).toBeVisible();
  await button(page, 'Mark season unwatched').click();
  // Matches only while the first episode is pressed, which shows that choosing Completed has
  // marked the episodes again.
  const marked = page.getByRole('button', { name: show.episodes[0].name, pressed: true });
  const watching = button(page, 'Watching');
  await watching.waitFor();
  // The page scrolls up to it, which closes a menu that has opened meanwhile.
  await expect(async () => {
    // On a second round the status may have changed already, and a click would then wait for a
    // button that is gone. The short limits leave time for further rounds.
    if (await watching.isVisible()) {
      await watching.click({ timeout: 3000 });
      await page.getByRole('menuitem', { name: 'Completed' }).click({ timeout: 3000 });
    }
    await expect(marked).toBeVisible({ timeout: 3000 });
  }).toPass();
  await back(page);
  await tab(page, 'Up to date').click();
  await expect(card).toContainText('All caught up');

  await button(page, 'Lists').click();
  await choose(page, 'Watched');
  await expect(page.getByText('1 title', { exact: true })).toBeVisible();
  await page.getByRole('link', { name: show.title }).click({ button: 'right' });
  await choose(page, 'Favorite');
  await back(page);
  await button(page, 'Lists').click();
  await choose(page, 'Leaderboard');
  await expect(button(page, '1. noura')).toContainText(String(hours));
  await button(page, 'Wrapped').click();
  await button(page, 'Next').click();
  await expect(page.getByText(`${hours}h`)).toBeVisible();
  await swipeLeft(page);
  await expect(page.getByText('4 eps · 0 films')).toBeVisible();
  // Listened for before the click, or a quick download could be over before anyone waits for it.
  const shared = page.waitForEvent('download');
  await button(page, 'Share card').click();
  expect((await shared).suggestedFilename()).toBe('zemb-wrapped.png');
  await back(page);
  await tab(page, 'This week').click();
  await expect(button(page, '1. noura')).toBeVisible();
  // Eight days on lies in another week, whatever the weekday of the run.
  await setClocks(server, page, Date.now() + 8 * DAY);
  await comeBack(page);
  await expect(page.getByText('No rankings yet.')).toBeVisible();

  await page.goto('/lists?section=favorites');
  const favorite = page.getByRole('link', { name: show.title });
  await favorite.click();
  await button(page, 'Remove from favourites').click();
  await expect(button(page, 'Add to favourites')).toBeVisible();
  await back(page);
  await expect(favorite).toBeHidden();
});
