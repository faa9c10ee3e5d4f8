/*
 * Opens a profile that does not exist in the default language and in Arabic, and compares what
 * each reader is told.
 */
import { expect, test } from './app';

test('a refusal and a lost connection are told in the language of the reader', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('profiles/nobody_here');
  await server.people({ username: 'noura' }, { username: 'omar' });
  const noura = await openAs('noura', '/profile/nobody_here');
  const omar = await openAs('omar', '/profile/nobody_here', { locale: 'ar' });
  await expect(noura.getByText('There is nobody by this name.')).toBeVisible();
  await expect(omar.getByText('ما فيه أحد بهذا الاسم.')).toBeVisible();

  // The route has to stand before the reload, because the reload is what asks for the profile
  // again.
  await omar.route('**/api/mobile/profiles/**', (route) => route.abort());
  await omar.reload();
  await expect(omar.getByText('ما قدرنا نوصل لزمب. تأكد من النت وحاول مرة ثانية.')).toBeVisible();
});
