// Phones take their edges for themselves: whatever a solo game is played with shows between these.
import { SOLO_GAMES } from '@/android/arcade/catalogue';
import { boxOf, expect, goTo, test } from '../app';

for (const [width, height, top, bottom] of [
  [360, 640, 24, 48],
  [390, 844, 47, 34],
])
  test(`all of every solo game shows on ${width} × ${height} points`, async ({ page, server, openAs }) => {
    await server.people({ username: 'noura' });
    await page.setViewportSize({ width, height });
    const device = await page.context().newCDPSession(page);
    const insets = { top, bottom, topMax: top, bottomMax: bottom };
    await device.send('Emulation.setSafeAreaInsetsOverride', { insets });
    await page.addInitScript((games) => {
      for (const game of games) localStorage.setItem(`zemb.arcade.gameIntro.v1.${game}`, '1');
    }, SOLO_GAMES);
    await openAs('noura', '/arcade');
    for (const game of SOLO_GAMES) {
      await goTo(page, `/arcade/solo/${game}`);
      await expect(page).toHaveURL(new RegExp(game));
      await expect(page.getByLabel('Loading')).toHaveCount(0);
      const board = page.getByTestId('solo-board').last();
      await expect
        .poll(async () => {
          const { y, height: high } = await boxOf(board);
          return high > 300 && y >= top + 56 && y + high <= height - bottom;
        }, game)
        .toBe(true);
      await page.goBack();
      await expect(page).toHaveURL('/arcade');
    }
  });
