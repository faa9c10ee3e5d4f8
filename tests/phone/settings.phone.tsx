/*
 * Walks through the settings on the test phone: that sections and rows open, that fields and
 * unsent input keep what was entered, and what is said when a connection fails. The tests steer
 * the network through the shared device object, setting a failure first, acting, and then taking
 * it back. The text 'Clear cache' serves as the sign that the settings home is in front. The last
 * test sends an export through a broken, a stalled and a whole download in turn.
 */
import { fireEvent } from '@testing-library/react-native';
import { files } from '@/platform/storage/files';
import { settingsHome } from '../../server/design/publication/settingsHome';
import { comeToFront } from './device/device';
import { device, go, openAs, press, reopen, request, screen, see, settle, shown, type, until } from './phone';

test('every section opens', async () => {
  await openAs('layla_n', '/settings');
  await see('Clear cache');
  // Pairs the last part of a section's path with a text that has to appear there. A new section
  // needs an entry here to be covered.
  for (const [section, text] of Object.entries({
    profile: 'Change cover',
    account: 'Confirm email',
    privacy: 'Hide my city',
    appearance: 'Glitter border',
    notifications: 'Post notifications',
    preferences: 'TV genres',
    premium: 'Nothing here yet',
    about: 'Acknowledgements',
    stickers: 'Stickers',
    'message-pin': 'Unlock history',
    report: 'Send report',
    data: 'Download all photos',
  })) {
    await go(`/settings/${section}`);
    await see(text);
  }
});

test('every published row of the settings home leads to another screen', async () => {
  await openAs('layla_n', '/settings');
  for (const { title, go: path } of settingsHome.groups.flatMap(({ rows }) => rows)) {
    // A row without a path or a title cannot be pressed by name and followed, so it is passed
    // over.
    if (!path || !title) continue;
    await press(title.en);
    // The home has to be gone before the test returns to it. Otherwise a row that leads nowhere
    // would pass, since 'Clear cache' would still be there.
    await until(() => !shown('Clear cache'), title.en);
    await go('/settings');
    await see('Clear cache');
  }
});

test('a password manager is given the passwords, and never a PIN', async () => {
  const autofillOf = async (label: string) => (await see(label)).props.autoComplete;
  await openAs('layla_n', '/settings/account');
  expect(await autofillOf('Current password')).toBe('current-password');
  expect(await autofillOf('New password')).toBe('new-password');
  await go('/settings/message-pin');
  expect(await autofillOf('Message PIN')).toBe('off');
});

test('whose two new passwords differ, or are too short, reads so: the dots do not show it', async () => {
  await openAs('layla_n', '/settings/account');
  await type('New password', 'sea-and-sand');
  // Both entries are longer than 8 characters, so the difference between them is what gets
  // reported. With 'sun', 3 characters long, the length is reported although the two still differ.
  await type('Confirm new password', 'sea-and-sun');
  await see('Both fields have to hold the same.');
  await type('New password', 'sun');
  await see('Use at least 8 characters for your password.');
});

test('without a connection it is said that the devices could not be listed, and they come with it', async () => {
  await openAs('layla_n', '/settings/message-pin');
  await type('Message PIN', '2468');
  await press('Unlock history');
  await see('This device');
  await go('/settings');
  device.offline = true;
  // This request is meant to fail without a connection. Its rejection is swallowed, or the test
  // would end here.
  await request('/api/mobile/feed').catch(() => {});
  await go('/settings/message-pin');
  await see('Couldn’t load your devices.');
  device.offline = false;
  // Nothing is pressed from here on: one request that gets through has to be enough for the
  // message to go and the devices to come.
  await request('/api/mobile/feed');
  await until(() => !shown('Couldn’t load your devices.'));
  await see('This device');
});

test('a connection that comes back takes no field from under the fingers that type a new password', async () => {
  await openAs('layla_n', '/settings');
  await see('Sign out');
  // The pattern picks out the requests that fail, so the section opens with one part missing while
  // the connection otherwise holds.
  device.breaksOff = /friendship-history/;
  await go('/settings/account');
  await press('Use the address exactly as entered');
  device.breaksOff = undefined;
  await request('/api/mobile/feed');
  await settle();
  // The switch was turned by hand and not saved. If the returning connection built the form anew,
  // it would be off again, and a half-typed password would be lost the same way.
  expect(screen.getByRole('switch', { name: 'Use the address exactly as entered' })).toBeChecked();
});

test('a row that is tapped twice opens one screen', async () => {
  await openAs('layla_n', '/settings');
  const row = await see('Privacy and location');
  // There is no wait between the two presses, so the second arrives before the test has waited for
  // the new screen.
  fireEvent.press(row);
  fireEvent.press(row);
  await see('Hide my city');
  await settle();
  expect(screen.queryAllByText('Hide my city')).toHaveLength(1);
});

test('the note past the end of the settings shows while a finger drags there', async () => {
  await openAs('layla_n', '/settings');
  const row = await see('Sign out');
  // The end is reached where offset and window add up to the content: 1200 + 800 = 2000. At 1100
  // the view ends at 1900, 100 short of it, and the note has to go.
  const scrollTo = (y: number) =>
    fireEvent.scroll(row, {
      nativeEvent: {
        contentSize: { height: 2000 },
        layoutMeasurement: { height: 800 },
        contentOffset: { y },
      },
    });
  fireEvent(row, 'scrollBeginDrag');
  scrollTo(1200);
  await see("That's the end.");
  scrollTo(1100);
  expect(shown("That's the end.")).toBeFalsy();
  scrollTo(1200);
  await see("That's the end.");
  // The offset is still 1200 here, so it is the lifted finger alone that takes the note away.
  fireEvent(row, 'scrollEndDrag');
  expect(shown("That's the end.")).toBeFalsy();
});

test('a half-written report is there again after its writer has looked at what went wrong, until it is sent', async () => {
  await openAs('layla_n', '/settings/report');
  await type('What went wrong?', 'The board turns');
  // Opens the app again and returns what the field holds then, so the draft has to have outlived
  // the screen it was typed on.
  const back = async () => {
    await reopen();
    await go('/settings/report');
    await see('What went wrong?');
    return screen.getByLabelText('What went wrong?').props.value;
  };
  expect(await back()).toBe('The board turns');
  await press('Send report');
  await see('Saved.');
  expect(await back()).toBe('');
});

test('an archive that is larger than the memory is handed on whole, and of one that broke off nothing stays', async () => {
  const archive = `${files.cache}zemb-account-export.zip`;
  await openAs('layla_n', '/settings/data');
  // The first try breaks off. The small memory stays set through the whole test and is the measure
  // for the archive at its end.
  Object.assign(device, { memory: 50_000, breaksOff: /export/ });
  await press('Download my data');
  await see(/Couldn't reach Zemb/);
  expect(files.exists(archive)).toBe(false);
  Object.assign(device, { breaksOff: undefined, stalls: /export/ });
  await press('Download my data');
  // Checked without waiting: the new try has to clear the old message at once, or the wait after
  // the three minutes would find that one.
  expect(shown(/Couldn't reach Zemb/)).toBeFalsy();
  jest.advanceTimersByTime(3 * 60_000);
  await see(/Couldn't reach Zemb/);
  // Emptying the calls keeps earlier tries out of the search for the successful request below.
  Object.assign(device, { stalls: undefined, calls: [] });
  await press('Download my data');
  // Its owner does something else until it is there.
  await comeToFront(false);
  await until(() => device.calls.includes('GET /api/export 200'));
  await settle();
  await comeToFront(true);
  // An empty list is truthy, so the first entry is asked for before the list is handed on.
  const [{ name, bytes }] = await until(() => device.offered[0] && device.offered);
  expect(name).toBe('zemb-account-export.zip');
  // Shows that the archive really exceeded the 50,000 bytes. A smaller one would have proved
  // nothing about memory.
  expect(bytes).toBeGreaterThan(device.memory);
});
