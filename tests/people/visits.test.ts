/*
 * Opens the app for two people on one server and checks that the locale and dark look given to one
 * go along with an unchanged window size.
 */
import { expect, test } from '../app';

test('two people are in the app at once, each in their own language and look', async ({ server, openAs }) => {
  await server.people({ username: 'noura' }, { username: 'omar' });
  const noura = await openAs('noura');
  const omar = await openAs('omar', '/settings', { locale: 'ar', dark: true });

  await expect(noura.getByRole('button', { name: 'Create a post' })).toBeVisible();
  const title = omar.getByText('الملف الشخصي', { exact: true });
  // Each channel has to lie between 200 and 299, so light text such as rgb(240, 240, 240) passes
  // and dark text does not.
  await expect(title).toHaveCSS('color', /^rgb\(2\d\d, 2\d\d, 2\d\d\)$/);
  expect(omar.viewportSize()).toEqual(noura.viewportSize());
});
