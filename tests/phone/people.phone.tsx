/*
 * Plays demo people through signing in, profiles, friends, cards, settings and notifications, and
 * checks what the screen tells them. A test signs in by request with `openAs` or begins at the
 * sign-in screen with `start`, then acts through `press` and `type`, which let the app settle
 * before they return. `see` waits for something to come, whereas `shown` looks once, so an absence
 * counts only after the app has had its chance to show the thing. Fields of `device` are set
 * before the step that is to meet them. The server's data lasts through the file, so a change made
 * by one test is there for the next.
 */
import { fireEvent } from '@testing-library/react-native';
import { DeviceEventEmitter } from 'react-native';
import { request } from '@/core/api';
import { redirectSystemPath } from '@/routes/+native-intent';
import { PASSWORD } from '../server';
import { tap } from './device/notifications';
import {
  device,
  go,
  openAs,
  press,
  reopen,
  screen,
  see,
  server,
  settle,
  shown,
  start,
  type,
  until,
} from './phone';

test('a person sets a status, looks at friends and answers a request in the inbox', async () => {
  await openAs('layla_n');
  await press('Inbox');
  await press('Accept friend request');
  await see(/You're now friends with .*Lina/);

  await go('/profile/me');
  await see('Coffee first. Then the sea.');
  await press('Set status');
  await type('Short note', 'On the road');
  await press('Save status');
  await see('On the road');
  await press('Profile menu');
  await press('Card creator');
  await see('No saved cards yet.');
  await press('Close');
  await press('Profile menu');
  await press('Friends');
  await press('Sami');
  await press('Visit');
  // Of several controls with this name `press` takes the last, which lies on top. Here that is the
  // menu of the profile just visited, not that of the person's own profile opened before.
  await press('Profile menu');
  await press('About Sami');
  await see(/^Member since/);
  await go('/profile/abu_salem');
  await see('In loving memory');
  await go('/profile-section/layla_n/badges');
  await see('First word');
});

test('a finger that was on its way as a friendship had been asked for does not take that back', async () => {
  const now = performance.now();
  // The clock stands still from here on, so the touches below can be placed exactly by their
  // timestamps. `until` measures its patience by the same clock and cannot run out of it
  // meanwhile: only a find or a fault ends its wait.
  const clock = jest.spyOn(performance, 'now').mockReturnValue(now);
  await openAs('clara_mint', '/profile/yousef_q');
  await press('Add friend');
  // The button has to be enabled again, or the touches below would be ignored for that reason and
  // prove nothing.
  const asked = await until(() => screen.queryByRole('button', { name: 'Requested', disabled: false }));
  const tapAt = async (timestamp: number) => {
    fireEvent.press(asked, { nativeEvent: { pageX: 10, pageY: 10, timestamp } });
    await settle();
  };
  // 300 ms after the request the touch still counts as part of the first one and changes nothing;
  // at 800 ms it is a decision of its own and takes the request back.
  await tapAt(now + 300);
  expect(shown('Requested')).toBeTruthy();
  await tapAt(now + 800);
  await see('Add friend');
  clock.mockRestore();
});

test('a card in the making is kept when a tapped notification opens above it, and when the app is closed behind another', async () => {
  const openCards = async () => {
    await go('/profile/me');
    await press('Profile menu');
    await press('Card creator');
  };
  await openAs('layla_n');
  const { user } = await request<{ user: { id: string } }>('/api/auth/get-session');
  await openCards();
  await press('New card');
  await type('Card name', 'Eid');
  await type('Card words', 'Many happy returns');
  await press('Design card');
  await see('Paper color #17503A');
  const subject = { owner: user.id, actorUsername: 'sami_waves' };
  tap({ id: 'profile', title: 'Zemb', body: '', data: { subject } });
  await see('@sami_waves');
  // The sheet has to make way for the profile. That the card survives this is seen once the sheet
  // is opened again.
  expect(shown('Card creator')).toBeUndefined();
  await openCards();
  await see('Eid');

  await press('New card');
  await type('Card words', 'Half a thought');
  // No button has saved these words, so they must have been kept while they were typed or as the
  // window went.
  await reopen();
  await openCards();
  await see('Half a thought');
});

test('a phone hears of a button that it can be pressed by now, or its screen reader would go on calling it disabled', async () => {
  await start('/auth');
  await press('Log in');
  // Looks the button up at each call, as its props are those of the last drawing.
  const stateOf = (name: string) => screen.getByRole('button', { name }).props.accessibilityState;
  expect(stateOf('Log in')).toMatchObject({ disabled: true });
  await type('Username or email', 'layla_n');
  await type('Password', PASSWORD);
  // An absent `disabled` would not do: `toMatchObject` wants the key to be there with the value
  // false.
  expect(stateOf('Log in')).toMatchObject({ disabled: false });
});

test('a name and password that were pasted with a line break sign in, and no keyboard mends a password that is shown', async () => {
  const asTyped = { autoCapitalize: 'none', autoCorrect: false };
  await start('/signup');
  expect((await see('New password')).props).toMatchObject(asTyped);

  await start('/auth');
  await press('Log in');
  await type('Username or email', 'layla_n\n');
  await type('Password', `${PASSWORD}\r\n`);
  // Showing the password turns `secureTextEntry` off, and with it the reason for a keyboard to
  // leave the text alone. The other two props have to do that by themselves.
  await press('Show password');
  expect(screen.getByLabelText('Password').props).toMatchObject({ ...asTyped, secureTextEntry: false });
  await press(/^(Log|Sign) in$/);
  // `signIn` marks the tour as seen, but this test signs in on the screen. The offer to skip the
  // tour therefore tells that name and password were accepted.
  await see('Skip tour');
});

test('a code is still asked for when the window was closed behind the app that has it', async () => {
  await start('/auth');
  await press('Log in');
  await press('Log in with an email code');
  await type('Email address', 'layla_n@demo.example');
  await press('Send code');
  await see(/^Enter the sign-in code/);
  // This leaves the app.
  DeviceEventEmitter.emit('hardwareBackPress');
  await settle();
  await reopen();
  await see(/^Enter the sign-in code/);
  // Unlike the phone's own back button above, this one gives the code up, so the next window must
  // not ask for it.
  await press('Back');
  await reopen();
  expect(shown(/^Enter the sign-in code/)).toBeUndefined();
});

test('a notification comes through the channel, and a tap opens who it is from', async () => {
  await openAs('maya_rose', '/settings/notifications');
  await press('Enable notifications');
  await see('Inbox notifications are enabled.');
  await see(/exempt from battery optimization/);
  await server.callAs('omar_dunes', 'profiles/maya_rose', { action: 'follow' });
  const shown = await until(() => device.notifications[0]);
  expect(shown).toMatchObject({ title: 'Omar', body: 'followed you' });
  expect(device.standing).toBe(true);
  // The tap comes to a new window, which has to find its way to the person without anything left
  // of the old screens.
  await reopen();
  tap(shown);
  await see('Probably camping.');

  // Without a connection, and without the record of who is signed in.
  device.secureStore.delete('zemb.session.verified');
  device.offline = true;
  await start();
  await see(/^Couldn't reach Zemb/);
  // Gives the app time to do what it would do to somebody signed out. Being out of reach must not
  // count as that, so the notifications have to stand afterwards.
  await settle();
  expect(device.standing).toBe(true);
  device.offline = false;
  await press('Try again');

  // Taken back in the system's settings.
  device.refused = ['POST_NOTIFICATIONS'];
  await go('/settings/notifications');
  await see(/^Allow notifications in Android settings/);
  // A permission given back is noticed when the person asks for a refresh; they need not enable
  // the notifications again.
  device.refused = [];
  await press('Refresh connection');
  await see('Inbox notifications are enabled.');
  // By holding one of them in the shade.
  device.channelsOff = ['inbox'];
  await press('Refresh connection');
  await see(/^Allow notifications in Android settings/);
  await press('Turn off notifications');
  // Turning off has to do both: clear away what is already shown and end what stands.
  await until(() => device.notifications.length === 0 && !device.standing);
});

test.each([
  ['/profile/me', 'Use photo'],
  ['/settings/profile', 'Saved.'],
])('a new portrait is not lost when Android ends the app behind the picker: %s', async (place, sign) => {
  await openAs('maya_rose', place);
  device.endsBehind = true;
  // On the profile the button is inside a menu; in the settings it is on the page itself.
  if (place === '/profile/me') await press('Profile photo options');
  await press('Change profile photo');
  await settle();
  // The address that the system would start the app with goes through the redirect first, and
  // `start` then mounts the app anew. The profile comes back to the step where the photo is
  // confirmed, the settings to a photo that is saved.
  await start(await redirectSystemPath({ path: 'zemb:///', initial: true }));
  await see(sign);
});

test('a question that the window was closed over is not asked again in the next one', async () => {
  await openAs('maya_rose', '/settings');
  await press(/^Sign out/);
  await see('Sign out of Zemb?');
  // Stores in modules outlive the window, so a question held in one would come up again over the
  // first screen of the next.
  await reopen();
  expect(shown('Sign out of Zemb?')).toBeUndefined();
});

test('the Message PIN is asked for where somebody wants to write, and not wherever they are once the line is back', async () => {
  await openAs('noura_k', '/profile-card/omar_dunes');
  await see('Message');
  device.offline = true;
  await press('Message');
  await press('Close profile');
  // Empties the record, so that the wait below is ended by a call made after the line came back
  // and not by an earlier one.
  device.calls = [];
  device.offline = false;
  jest.advanceTimersByTime(1000);
  // Once the keys have arrived the app could ask for the PIN. Before that, its absence would say
  // nothing.
  await until(() => device.calls.includes('GET /api/mobile/message-keys 200'));
  await settle();
  expect(shown('Enter PIN')).toBeUndefined();
  await go('/profile-card/omar_dunes');
  // The counterpart: the same person is asked as soon as they want to write again, so the silence
  // above was not for want of a PIN to enter.
  await press('Message');
  await see('Enter PIN');
});

test('a link from outside closes the sheet that was left open', async () => {
  await openAs('maya_rose', '/profile/me');
  await press('Profile photo options');
  await press('Set status');
  await see('Save status');
  const link = { path: 'zemb://friends', initial: false };
  // `initial: false` means that the app is already running. The path comes back unchanged, and no
  // `settle` follows: the sheet has to be gone by the time the call has answered.
  expect(await redirectSystemPath(link)).toBe(link.path);
  expect(shown('Save status')).toBeUndefined();
});

test('a public figure can select the code to hand out', async () => {
  await openAs('reem_sings', '/friends');
  expect((await see('ZEMB-SONG-2468')).props.selectable).toBe(true);
});

test('a friend is told apart from another one of that name before they get into the Inner Circle', async () => {
  await openAs('layla_n', '/friends');
  await see('@sami_waves');
});
