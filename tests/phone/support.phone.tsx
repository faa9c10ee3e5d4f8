/*
 * Goes through the support thread, the status pages, announcements, sticker ideas and the team's
 * form, entering text and looking for it afterwards.
 */
import { go, openAs, press, see, server, type } from './phone';

test('a support thread and the status pages', async () => {
  await openAs('maya_rose');
  await go('/support');
  await see('zemb://settings/privacy');
  await type('Reply to Support', 'Thank you');
  await press('Send');
  await see('Thank you');

  // Moves the server's clock on by ten minutes before the status pages are read, where an incident
  // is then expected.
  await server.door('clock', { advanceMs: 600_000 });
  await go('/status');
  await press(/^The app · /);
  await see(/^Server · /);
  await press('Incident history');
  await press(/Zemb could not be reached/);
  await see('The server stopped answering.');
});

test('announcements, a sticker idea, the team’s form and its oath', async () => {
  await openAs('layla_n', '/settings/announcements');
  await see('Welcome to Zemb');
  await go('/settings/sticker-ideas');
  await press('Choose a picture');
  await see('Your picture');
  await type('Caption (optional)', 'The sea');
  await press('Send suggestion');
  await see('The sea');
  await go('/settings/team');
  await press(/^Specialist/);
  await see('Track');

  // The same path is opened by another account in Arabic, and has to show that person's section in
  // that language.
  await openAs('omar_dunes', '/settings/team', { locale: 'ar' });
  await see('قسم المتطوّع');
});
