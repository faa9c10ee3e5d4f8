/*
 * Follows a person from signing in to the timeline and tests what the back button does from there.
 * The hardware button is imitated by an event, while router.back and the dock move between screens
 * in the ordinary way. Most of the later tests lay one screen over another that has something
 * open, then check that one press undoes one step, the foremost first. The device object supplies
 * the missing connection and the height of the screen.
 */
import { router } from 'expo-router';
import { BackHandler, DeviceEventEmitter } from 'react-native';
import { PASSWORD } from '../server';
import {
  device,
  go,
  openAs,
  press,
  request,
  screen,
  see,
  server,
  settle,
  shown,
  start,
  type,
  until,
} from './phone';

test('a person signs in and sees the timeline', async () => {
  await start();
  await press('Log in');
  await type('Username or email', 'maya_rose');
  await type('Password', PASSWORD);
  await press('Log in');
  await press('Skip tour');
  await see(/^React or reply/);
});

test('every kind of post draws, and the timeline is there after a start without a connection', async () => {
  // On so tall a screen the list draws far more posts than would fit a phone, which the count of
  // more than 30 relies on.
  device.height = 20_000;
  await openAs('layla_n');
  await until(() => screen.queryAllByLabelText(/^React or reply/).length > 30);

  // Back to an ordinary height and without a connection, so the posts seen after this start have
  // to come from what the phone has kept.
  Object.assign(device, { offline: true, height: 844 });
  await start();
  await see(/^React or reply/);
});

test('the dock hears of news while the app is open', async () => {
  const news = () => screen.queryAllByHintText('Something is new')[0];
  await openAs('layla_n');
  await press('Inbox');
  // The mark has to be gone first, or the wait at the end would find the old one.
  await until(() => !news());
  await press('Timeline');
  // The visit happens on the server alone. Nothing is pressed on the phone afterwards, so the news
  // has to reach it by itself.
  await server.callAs('noura_k', 'profiles/layla_n', { action: 'visit', openingId: 'today' });
  await until(news);
});

test('the back button is that of the screen in front, though a menu is open on the one below', async () => {
  await openAs('layla_n');
  await press('Create a post');
  await see('Close create menu');
  await go('/inbox');
  const back = () => DeviceEventEmitter.emit('hardwareBackPress');
  back();
  // Nothing is left to go back to, so the timeline is in front again, and its menu is still open.
  // The next press belongs to that menu.
  await until(() => router.canGoBack() === false);
  await see('Close create menu');
  back();
  await until(() => !shown('Close create menu'));
});

test('whoever closes the create menu over falling asleep or waking up is told if that fails', async () => {
  await openAs('layla_n');
  await press('Create a post');
  await see(/^(Sleep|Wake up)$/);
  device.offline = true;
  // Closed straight after the press, so the failure arrives when the menu that caused it is gone.
  await press(/^(Sleep|Wake up)$/);
  await press('Close create menu');
  await see(/^That didn't work\. Couldn't reach Zemb/);
});

test('the back button undoes a step within a screen before it leaves the app', async () => {
  const back = () => DeviceEventEmitter.emit('hardwareBackPress');
  const leaves = jest.spyOn(BackHandler, 'exitApp');
  await start();
  await press('Log in');
  await press('Forgot password?');
  back();
  await see('Sign up');

  await openAs('layla_n');
  await press('Inbox');
  await press('Messages');
  await until(() => !shown(/^React or reply/));
  back();
  await see(/^React or reply/);

  // Puts a search into the address of the timeline. Back has to clear it and stay on the same
  // screen.
  router.setParams({ q: 'Gerald' });
  await see('Clear search');
  back();
  await until(() => !shown('Clear search'));

  const { posts } = await request<{ posts: { id: string }[] }>('/api/mobile/feed');
  await go(`/post/${posts[0].id}`);
  await press('Stickers and GIFs');
  back();
  await see('Stickers and GIFs');
  // Stands for the whole test: none of the presses above may have ended the app.
  expect(leaves).not.toHaveBeenCalled();
});

test('screens that nobody goes back to do not pile up, and the way home stays', async () => {
  await openAs('layla_n');
  // Six rounds open twelve screens, yet nine steps back reach the bottom, so older ones have been
  // dropped. The timeline is seen afterwards, so it was not among them.
  for (let times = 0; times < 6; times += 1) {
    await go('/friends');
    await go('/inbox');
  }
  let steps = 0;
  for (; router.canGoBack(); steps += 1) {
    router.back();
    await settle();
  }
  expect(steps).toBe(9);
  await see(/^React or reply/);
});

test('after a look at another screen the back button closes the menu of the composer, and not the composer', async () => {
  await openAs('layla_n');
  await go('/composer?kind=thought');
  await press('More composer tools');
  await see('Saved drafts');
  await go('/inbox');
  const back = () => DeviceEventEmitter.emit('hardwareBackPress');
  // The first press leaves the inbox, the second closes the menu. The caption still being there
  // shows that the composer stayed open.
  back();
  await settle();
  back();
  await until(() => !shown('Saved drafts'));
  expect(shown('Caption')).toBeDefined();
});
