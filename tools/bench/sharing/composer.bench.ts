/*
 * Times how long the caption field takes to appear after a tap on the Photo tile, for first and
 * later openings.
 */
import { inBrowser } from '../inBrowser';
import { tapRows, tapTime } from '../taps';

export default () =>
  inBrowser('maya_rose', async (page) => {
    await page.goto('/');
    await page.getByRole('button', { name: 'Skip tour' }).click();
    const tile = page.getByRole('button', { name: 'Photo', exact: true });
    return tapRows(page, 'the composer', async () => {
      // This tap is not timed: it only brings up the tile that tapTime taps.
      await page.getByRole('button', { name: 'Create a post' }).click();
      return tapTime(page, tile, 'textarea[aria-label=Caption]');
    });
  });
