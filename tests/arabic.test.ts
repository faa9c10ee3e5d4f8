import { expect, test } from './app';

test('a refusal and a lost connection are told in the language of the reader', async ({ server, openAs }) => {
  await server.people({ username: 'noura' }, { username: 'omar' });
  const noura = await openAs('noura', '/profile/nobody_here');
  const omar = await openAs('omar', '/profile/nobody_here', { locale: 'ar' });
  await expect(noura.getByText('This profile is not available.')).toBeVisible();
  await expect(omar.getByText('هذا الملف مو متاح.')).toBeVisible();

  await omar.route('**/api/**', (route) => route.abort());
  await omar.getByRole('button', { name: 'إعادة المحاولة' }).click();
  await expect(omar.getByText('ما قدرنا نوصل لزمب. تأكد من النت وحاول مرة ثانية.')).toBeVisible();
});
