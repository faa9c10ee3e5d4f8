/*
 * Takes posts from the composer to the feed by way of the camera, the picker, shares from other
 * apps, drafts and lost connections. The simulated device is set up before the step that meets it:
 * what the library or a share holds, which calls break off, whether Android ends the app behind
 * another one. A cold start is played by handing a link to redirectSystemPath with initial true
 * and starting at the path it returns; with initial false the running app goes there. Tests that
 * leave the composer with something in it discard it, so that no draft reaches the next one.
 */
import { fireEvent } from '@testing-library/react-native';
import { router } from 'expo-router';
import { Keyboard, NativeModules } from 'react-native';
import { alert } from '@/design/controls/alert';
import { pickMedia } from '@/media/pickMedia';
import * as location from '@/platform/sensors/location';
import { files } from '@/platform/storage/files';
import { redirectSystemPath } from '@/routes/+native-intent';
import type { FeedPage } from '@/timeline/post';
import { comeToFront } from './device/device';
import { tap } from './device/notifications';
import {
  device,
  go,
  openAs,
  press,
  reopen,
  request,
  screen,
  see,
  settle,
  shown,
  start,
  type,
  until,
} from './phone';

/**
 * Matches the whole text in the feed as the server now gives it. It yields undefined when there is
 * no such post, which the test of a taken-back post relies on.
 */
const newest = async (body: string) =>
  (await request<FeedPage>('/api/mobile/feed')).posts.find((post) => post.body === body);

test('a thought is written and shared', async () => {
  await openAs('maya_rose');
  await press('Create a post');
  await press('Zemba');
  await type('Caption', 'Written on a phone');
  await press('Choose how you feel');
  await press('Feeling heart');
  await press('Share moment');
  await see('Your thought was shared');
  expect(await newest('Written on a phone')).toMatchObject({ feeling: 'heart' });
});

test('after a mention the caret stays where its writer puts it, until a hashtag is begun', async () => {
  await openAs('maya_rose');
  await go('/composer?kind=thought');
  await type('Caption', 'Tea with @nou');
  // A caret is a selection of no length, so start and end are the same.
  const put = (start: number) =>
    fireEvent(screen.getByLabelText('Caption'), 'selectionChange', {
      nativeEvent: { selection: { start, end: start } },
    });
  put(13);
  await press(/@noura_k/);
  const caption = () => screen.getByLabelText('Caption').props;
  // The full name and a space bring the text to 18 characters, and the caret is set behind them.
  expect(caption()).toMatchObject({ value: 'Tea with @noura_k ', selection: { start: 18, end: 18 } });
  put(3);
  // With no selection given, the field leaves the caret to its writer. A value kept from the
  // mention would pull it back to 18 at each change.
  expect(caption().selection).toBeUndefined();
  await press('Hashtags');
  // Beginning a hashtag adds one character and takes hold of the caret once more, now at 19.
  expect(caption()).toMatchObject({ value: 'Tea with @noura_k #', selection: { start: 19, end: 19 } });
  await press('Close composer');
  await press('Discard');
});

test('what is told late waits until its reader pauses in writing', async () => {
  await openAs('maya_rose');
  await go('/composer?kind=thought');
  await type('Caption', 'Half a sen');
  alert('Could not post', 'An earlier thought');
  await settle();
  // Not shown yet, because the caption was changed just before. The next line waits for longer and
  // finds it.
  expect(shown('An earlier thought')).toBeUndefined();
  await see('An earlier thought');
  await press('OK');

  // A question that was asked for meanwhile does not wait behind it.
  await type('Caption', 'Half a sentence');
  alert('Could not post', 'Another thought');
  // Closing asks whether to discard, and that question may not be held up by the alert that is
  // still waiting. So the alert comes out at once and is answered first.
  await press('Close composer');
  await settle();
  expect(shown('Another thought')).toBeDefined();
  await press('OK');
  await press('Discard');
});

test('a photo is taken, kept as a draft, and shared from there, though memory was short behind the camera', async () => {
  await openAs('maya_rose');
  // The first attempt to shrink the photo fails as if memory had run out; later ones work. The
  // photo must still reach the post.
  jest.spyOn(NativeModules.ZembDevice, 'shrink').mockRejectedValueOnce(new Error('Out of memory'));
  await go('/composer?kind=photo');
  await press('Add a photo or video');
  await press('Take photo');
  await type('Caption', 'From the camera');
  const dismissed = jest.spyOn(Keyboard, 'dismiss');
  await press('Edit photo');
  // The spy was set after the caption was typed, so the one dismissal belongs to opening the
  // editor.
  expect(dismissed).toHaveBeenCalledTimes(1);
  await press('Cancel editing');
  await press('Close composer');
  await press('Save draft');

  await go('/composer?kind=photo');
  // The draft has to bring back the photo itself and not only the caption, since it is shared from
  // here.
  await see('Photo options, 1 photos');
  await press('Share moment');
  await see('Your thought was shared');
  expect(await newest('From the camera')).toMatchObject({ kind: 'photo', imageUrl: expect.any(String) });
});

test('a recording that was not taken over yet is in its post again after the window was closed', async () => {
  await openAs('maya_rose');
  await go('/composer?kind=voice');
  await press('Record');
  await see(/Recording · [1-9]/);
  await press('Stop recording');
  await see('Use recording');
  // The recording was stopped but "Use recording" was not pressed, so at this moment it belongs to
  // no post yet.
  await reopen();
  await go('/composer?kind=voice');
  await see('This recording is in your post.');
  await press('Close composer');
  await press('Discard');
});

test('a photo finds its way into the post although Android has ended the app behind the camera', async () => {
  await openAs('maya_rose');
  await go('/composer?kind=thought');
  await type('Caption', 'The first of two');
  await press('Add post to thread');
  await press('Photo post');
  // The photo is meant for the second part of the thread. This caption tells the parts apart after
  // the restart.
  await type('Caption', 'Before the camera');
  await press('Add a photo or video');
  // From here on, the simulated system ends the app while the camera is in front, so the result
  // cannot return to the code that asked for it.
  device.endsBehind = true;
  await press('Take photo');
  await comeToFront(false);
  await settle();
  // The launch link names no place of its own. The redirect has to find the waiting photo and lead
  // to the composer it was taken for.
  await start(await redirectSystemPath({ path: 'zemb:///', initial: true }));
  await see('Photo options, 1 photos');
  expect((await see('Caption')).props.value).toBe('Before the camera');
  await press('Close composer');
  await press('Discard');
});

test('a video finds its way there in the same way, and goes from the phone once there is a smaller one, though another app breaks that off', async () => {
  // Counts copies named by 36 hexadecimal digits and dashes, the length of a UUID, which keeps
  // other clips in the cache out of the count.
  const copies = () => files.list(files.cache).filter((uri) => /[\da-f-]{36}\.mp4$/.test(uri));
  await openAs('maya_rose');
  await go('/composer?kind=photo');
  await press('Add a photo or video');
  Object.assign(device, { endsBehind: true, library: ['server/demo/pictures/clips/voyage.mp4'] });
  await press('Choose photos or a video');
  await comeToFront(false);
  await settle();
  const place = await redirectSystemPath({ path: 'zemb:///', initial: true });
  // The redirect alone has already copied the video into the cache, before any screen is drawn.
  expect(copies()).toHaveLength(1);
  // The first compression sends the app behind and then fails, as when another app takes the
  // decoder. It is replaced once, so the next try runs as usual.
  const compress = jest.spyOn(NativeModules.Compressor, 'compress').mockImplementationOnce(async () => {
    await comeToFront(false);
    throw new Error('The decoder was taken.');
  });
  await start(place);
  await until(() => compress.mock.calls.length);
  await settle();
  await comeToFront(true);
  await see('Video options');
  // The large copy may go only when a smaller video has taken its place, so an empty list also
  // tells that the second try succeeded.
  await until(() => copies().length === 0);
  await press('Close composer');
  await press('Discard');
});

test('a video that is too long leaves no copy of gigabytes on the phone', async () => {
  const clips = () => files.list(files.cache).filter((uri) => uri.endsWith('.mp4'));
  // Clips left by other tests may be in the cache, so the list is compared with this one and not
  // with an empty one.
  const before = clips();
  await openAs('maya_rose');
  await go('/composer?kind=photo');
  await press('Add a photo or video');
  // The picker names no length here, which counts as too long.
  device.library = ['server/demo/pictures/clips/voyage.mp4'];
  await press('Choose photos or a video');
  await see(/^Videos can be up to 60 seconds long/);
  expect(clips()).toEqual(before);
});

test('what takes the phone a while to copy is on its way, and cannot be chosen once more', async () => {
  await openAs('maya_rose');
  await go('/composer?kind=photo');
  await press('Add a photo or video');
  let copy = () => {};
  // The copy stays unfinished until the test calls copy(), which leaves time to go away and come
  // back while it runs.
  device.copied = new Promise<void>((done) => {
    copy = done;
  });
  await press('Choose photos or a video');
  await comeToFront(false);
  await comeToFront(true);
  await see('One moment…');
  // The button is still on the screen but disabled, or the same photos could be picked a second
  // time during the copy.
  expect((await see('Add a photo or video')).props.accessibilityState.disabled).toBe(true);
  copy();
  await see('Photo options, 1 photos');
  await press('Close composer');
  await press('Discard');
});

test('photos that come so wait until it is known how many a post holds', async () => {
  // The limit for photos comes from this address. The dot in the pattern stands for any character
  // and so also matches the slash.
  device.breaksOff = /mobile.compose$/;
  await openAs('noura_k');
  Object.assign(device, { endsBehind: true, library: ['assets/cover.jpg', 'assets/cover.jpg'] });
  // Not awaited, because the app is ended behind the picker and the answer goes to the next start.
  void pickMedia({ limit: 2, place: '/composer?kind=photo&part=0' });
  await until(() => device.choice.length);
  await start(await redirectSystemPath({ path: 'zemb:///', initial: true }));
  await see(/^Couldn't reach Zemb/);
  device.breaksOff = undefined;
  // Nobody presses a button to try again. Once a request gets through, the composer has to ask for
  // its limit anew and then take both photos in.
  await request('/api/mobile/feed');
  await see('Photo options, 2 photos');
});

test('of more shared photos than a post holds the first are made ready, and their writer is told', async () => {
  await openAs('maya_rose');
  device.shared = Array.from({ length: 30 }, () => ({
    shareType: 'image',
    value: 'content://9',
    mimeType: 'image/heic',
  }));
  // No content provider stands behind these addresses, so the copy is replaced by one that writes
  // a small file at the target.
  const copy = jest.spyOn(files, 'copy').mockImplementation(async (_from, to) => files.write(to, 'photo'));
  await go(await redirectSystemPath({ path: 'zemb://expo-sharing', initial: false }));
  await see(/^There is only room for 10 photos/);
  // Thirty were shared and ten fit. Eleven copies means that the work stopped one past the limit
  // and did not go through the other nineteen.
  expect(copy).toHaveBeenCalledTimes(11);
  copy.mockRestore();
  await press('OK');
  await see('Photo options, 10 photos');
  await type('Caption', 'A whole trip');
  await press('Share moment');
  await see('Your thought was shared');
  // One photo is the main image of the post, which leaves nine of the ten as extra ones.
  expect((await newest('A whole trip'))?.extraImageUrls).toHaveLength(9);
});

test('words from another app open the composer over the timeline, also where they start the app', async () => {
  await openAs('maya_rose');
  device.shared = [{ shareType: 'text', value: 'From elsewhere' }];
  // The share itself starts the app here, so there is no timeline yet that the composer could open
  // over.
  await start(await redirectSystemPath({ path: 'zemb://expo-sharing', initial: true }));
  expect((await see('Caption')).props.value).toBe('From elsewhere');
  await press('Close composer');
  await press('Discard');
  // Had the composer been the only screen, closing it would leave nothing to return to.
  await see('Create a post');
});

test('a shared photo that cannot be read is told of, and words that came along stay', async () => {
  await openAs('maya_rose');
  // The first round shares a photo alone, the second a photo with words. Both are told of the
  // failure, and the second must still leave its words in the composer.
  for (const words of [null, 'On the roof']) {
    device.shared = [{ shareType: 'image', value: 'content://gone', mimeType: 'image/jpeg' }];
    device.sharedText = words;
    await go(await redirectSystemPath({ path: 'zemb://expo-sharing', initial: false }));
    await see(/^This file is not a photo/);
    await press('OK');
  }
  await until(() => screen.queryByDisplayValue('On the roof'));
});

test('a shared photo that a cloud takes its time over does not take the place of what is opened meanwhile', async () => {
  await openAs('maya_rose');
  let arrive = () => {};
  // Every copy hangs on this one promise, so the photo arrives exactly when the test calls
  // arrive().
  const cloud = new Promise<void>((resolve) => {
    arrive = resolve;
  });
  const copy = jest
    .spyOn(files, 'copy')
    .mockImplementation((_from, to) => cloud.then(() => files.write(to, 'photo')));
  device.shared = [{ shareType: 'image', value: 'content://cloud/1', mimeType: 'image/jpeg' }];
  await go(await redirectSystemPath({ path: 'zemb://expo-sharing', initial: false }));
  await see('Preparing share…');
  await go('/settings');
  arrive();
  await settle();
  // The composer may be ready by now, but it must not come up over the settings that were opened
  // in the meantime.
  expect(screen.queryByLabelText('Caption')).toBeNull();
  router.back();
  // Going back shows that the photo was not lost: it was put into the composer beneath.
  await see('Photo options, 1 photos');
  copy.mockRestore();
  await press('Close composer');
  await press('Discard');
});

test('a thread that is on its way goes on beneath what a notification opens, and takes only its own screen along', async () => {
  await openAs('maya_rose');
  const { user } = await request<{ user: { id: string } }>('/api/auth/get-session');
  const [{ id }] = (await request<FeedPage>('/api/mobile/feed')).posts;
  await go('/composer?kind=thought');
  await type('Caption', 'Gate 12');
  await press('Add post to thread');
  await press('Text post');
  await type('Caption', 'Boarding now');
  // Kept before the spy is set, since the mock passes the calls on to it.
  const { sendRequest } = NativeModules.Networking;
  let arrive = () => {};
  const line = new Promise<void>((resolve) => {
    arrive = resolve;
  });
  const calls = jest.spyOn(NativeModules.Networking, 'sendRequest').mockImplementation(async (...call) => {
    // Only requests that create posts are held back. The others pass, or the post opened by the
    // notification could not load while the thread waits.
    if (call[0] === 'POST' && /posts/.test(String(call[1]))) await line;
    return sendRequest(...call);
  });
  await press('Share moment');
  const subject = { owner: user.id, linkHref: `/post/${id}` };
  // The notification is tapped while the thread is still being sent, so its post opens over the
  // composer.
  tap({ id: 'post', title: 'Zemb', body: '', data: { subject } });
  await see('•••');
  arrive();
  await see('Your thread was shared');
  calls.mockRestore();
  await settle();
  // The finished thread removes the composer beneath and must leave the post on top where it is.
  await see('•••');
  router.back();
  await settle();
  // One step back has to land on the first screen, with no composer left under the post and
  // nothing further behind it.
  expect([shown('Close composer'), router.canGoBack()]).toEqual([undefined, false]);
});

test('a song that is shared in the middle of a game leads back to it, and so does the way out of a tag', async () => {
  await openAs('maya_rose');
  const body = { idempotencyKey: 'tag', kind: 'post', audience: 'friends', body: 'Tonight #rooftop' };
  const { postId } = await request<{ postId: string }>('/api/mobile/posts', { method: 'POST', body });
  await go('/arcade/offline/tictactoe');
  await press("Got it, let's play");
  // This move marks the game. Finding its X later proves that the same game is still there and
  // that no new one was begun.
  await press('Square 5');
  device.shared = [{ shareType: 'url', value: 'https://song.link/s/papermoons04' }];
  await go(await redirectSystemPath({ path: 'zemb://expo-sharing', initial: false }));
  await press('Cancel');
  await until(() => screen.queryByHintText('X'));
  await go(`/post/${postId}`);
  await press('#rooftop');
  await see('Create a post');
  // Two steps back, from the tag to the post and from the post to the game.
  router.back();
  router.back();
  await until(() => screen.queryByHintText('X'));
});

test('a check-in that was begun on the way offers the places of its writer as they are once they are there', async () => {
  await openAs('layla_n');
  const callHome = (home: string) =>
    request('/api/mobile/settings', { method: 'POST', body: { action: 'presets', presets: { home } } });
  await callHome('Palm Street 12');
  await go('/checkin');
  // Both the coarse and the fine permission are refused, since either of them would be enough to
  // find places nearby.
  device.refused = ['ACCESS_COARSE_LOCATION', 'ACCESS_FINE_LOCATION'];
  await press('Enable location to see nearby places');
  await see(/^Location permission is needed/);
  device.refused = [];
  // The permission is granted while the app is away, as in the system settings. Coming back must
  // be enough to load the places and clear the message.
  await comeToFront(false);
  await comeToFront(true);
  await see('Seven Lamps');
  expect(shown(/^Location permission is needed/)).toBeUndefined();
  const position = jest.spyOn(location, 'currentPosition');
  position.mockResolvedValue({ latitude: 25.2, longitude: 55.27, accuracy: 20 });
  await comeToFront(false);
  // On another device.
  await callHome('');
  await comeToFront(true);
  // The new place shows that position and presets were asked for again on return; the saved one is
  // pressed only after that.
  await see('Museum of Maps');
  position.mockRestore();
  await press('Home');
  await see('Location options, Home');
});

test('every other kind opens, and so does a shared song', async () => {
  await openAs('maya_rose');
  for (const kind of ['listening', 'watching', 'playing', 'checkin', 'quote', 'voice', 'sticker']) {
    await go(`/composer?kind=${kind}`);
    await press('Tag friends');
    // Nothing was entered, so closing asks no question and the next kind can open right away.
    await press('Close composer');
  }
  await go('/share?url=https://song.link/s/papermoons04');
  await press('Edit in composer');
  await see('Change Paper Moons');
});

test('a sign-out from elsewhere takes along what is asked and told of unsent posts, and leaves them in the drafts', async () => {
  await openAs('maya_rose');
  await go('/composer?kind=thought');
  await type('Caption', 'For friends alone');
  // Offline at the moment of sharing, the post is kept on the phone and the question about sending
  // it later is put.
  device.offline = true;
  await press('Share moment');
  await see(/For friends alone$/);
  await see('Post when online');
  // By now one question is open and this alert waits behind it; the sign-out has to take both
  // away.
  alert('Could not post', 'Nor is this for others');
  device.offline = false;
  await request('/api/auth/sign-out', { method: 'POST', body: {} });
  // The session has ended outside the app's own sign-out, and a refused request is how the app
  // gets to know. The failure is expected and therefore swallowed.
  await request('/api/mobile/feed').catch(() => {});
  await see('Log in');
  expect(shown(/For friends alone|Nor is this/)).toBeUndefined();

  // The same person signs in again, and the unsent post has to be among the drafts of that
  // account.
  await openAs('maya_rose');
  await go('/composer?kind=thought');
  await press('More composer tools');
  await press('Saved drafts');
  await see('For friends alone');
});

test('a post that had arrived unheard is taken back, also where windows were closed over the questions', async () => {
  await openAs('maya_rose');
  await press('Create a post');
  await press('Zemba');
  await type('Caption', 'Regretted');
  const { call } = outside;
  outside.call = async (url, sent) => {
    // The real call runs first, so the server does create the post. Only then is the answer
    // dropped, which leaves the app believing that nothing arrived.
    const answer = await call(url, sent);
    if (sent.method === 'POST' && url.endsWith('/api/mobile/posts')) throw new Error('The answer is lost.');
    return answer;
  };
  await press('Share moment');
  await see('Post when online');
  // Closing the window over the question must not lose it; it is answered after the app has opened
  // again.
  await reopen();
  await press('Post when online');
  // The post is in the feed although the app still lists it as waiting.
  expect(await newest('Regretted')).toBeDefined();
  await press(/Waiting to post/);
  await press('Delete');
  await see('Delete this post?');
  // This first Delete speaks of a post that is thought to be unsent. Since it turns out to be
  // published, a second question follows before it is removed from the server.
  await press('Delete');
  await see('It is out already');
  // The second question has to survive a closed window too, or the post would stay public without
  // its writer knowing.
  await reopen();
  await see('It is out already');
  await press('Delete');
  // The real call is put back for what comes after, so that answers to new posts arrive again.
  outside.call = call;
  expect(await newest('Regretted')).toBeUndefined();
});
