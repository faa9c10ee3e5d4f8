/*
 * Follows Poofs from the camera to the viewer: looking, answering, protection against capture,
 * drafts, and what notifications open. The screen is driven with the helpers of `./phone`, while
 * `request` asks the server as whoever signed in last, to see what was really counted or to find
 * an id. `device` plays the phone's part: recordings, storage, and calls that fail or stall until
 * the test lets them go. Looking at a Poof uses it up and the server's data lasts through the
 * file, so the order of the tests and the choice of person matter.
 */
import { act, fireEvent } from '@testing-library/react-native';
import { router } from 'expo-router';
import { DeviceEventEmitter, Modal } from 'react-native';
import { accountFolder } from '@/core/data/offlineCache';
import { keptKinds } from '@/core/outgoing/shelf';
import { openNotification } from '@/inbox/openNotification';
import { files } from '@/platform/storage/files';
import { ZembNative } from '@/platform/zembNative';
import { BOOFS, type TrayAnswer } from '@/poofs/boof';
import { POOFS } from '@/poofs/boofCalls';
import { comeToFront } from './device/device';
import { isSounding } from './device/media';
import { tap } from './device/notifications';
import {
  device,
  go,
  openAs,
  press,
  pressFound,
  reopen,
  request,
  screen,
  see,
  settle,
  shown,
  signIn,
  type,
  until,
} from './phone';

/**
 * Begins or ends a screen recording. The flag changes before the event goes out, so whoever hears
 * it and asks the device gets the new state. A viewer that opens later hears no event and has the
 * flag alone to go by.
 */
const record = (recorded: boolean) => {
  Object.assign(device, { recorded });
  act(() => DeviceEventEmitter.emit('zembRecording'));
};

test('a friend’s Poof is opened from her ring, answered, and used up', async () => {
  await openAs('layla_n');
  await see('Your Poof');
  // The first of that name is her avatar on the rail; the later ones stand on comments.
  await pressFound(() => screen.queryAllByLabelText('Maya')[0]);
  await see('The view from the late shift');
  // The name is the viewer's own, not the author's. Queries pass over what is hidden from screen
  // readers unless they are told to include it.
  await until(() => screen.queryAllByText('@layla_n', { includeHiddenElements: true })[0]);
  // Exact on purpose: a second window, or one that is not secured, fails here.
  expect(device.windows).toEqual([{ secured: true }]);
  await see('Viewing time');
  await press('Reply');
  await type('Reply before 24h ends…', 'What a view');
  await press('Send reply');
  await see('What a view');
  await press('Close');
  // On a busy machine its time may have run out meanwhile.
  if (shown('The view from the late shift')) {
    // Reaches the button's `onClick`; `fireEvent.press` would look for an `onPress`.
    fireEvent(screen.getByLabelText('Next Poof', { includeHiddenElements: true }), 'click');
  }
  await see('And now this');
  const { authors } = await request<TrayAnswer>(BOOFS);
  expect(authors.find(({ name }) => name === 'Maya')?.unseenCount).toBe(1);
});

test('a recording that began before the Poof was opened hides it until it ends, and its author is told', async () => {
  await openAs('layla_n');
  await see('Your Poof');
  // Layla's looks in the test before still count, as the data is the same. The recording starts
  // before the viewer is there, so the viewer has to ask for the state rather than wait for a
  // change.
  record(true);
  await pressFound(() => screen.queryAllByLabelText('Maya')[0]);
  await see('Protected Poof');
  record(false);
  await until(() => screen.queryAllByText('@layla_n', { includeHiddenElements: true })[0]);
  // The report of the recording has to reach the server while Layla is still signed in, because
  // the next line makes Maya the one who calls.
  await settle();
  await signIn('maya_rose');
  const { authors } = await request<TrayAnswer>(BOOFS);
  // Exactly one of Maya's Poofs may carry a capture: the one that was open, and not the whole
  // group.
  expect(authors.find(({ isOwn }) => isOwn)?.boofs.filter(({ captureCount }) => captureCount)).toHaveLength(
    1,
  );
});

test('a Poof that a notification leads to opens on the timeline that is there', async () => {
  await openAs('sami_waves');
  const { authors } = await request<TrayAnswer>(BOOFS);
  const { boofs } = authors.find(({ isOwn }) => !isOwn)!;
  await go('/inbox');
  openNotification({ linkHref: `/boofs/${boofs[0].id}` });
  await see('Viewing time');
  // `go` had pushed the inbox, so there was a way back. That there is none now shows that the app
  // returned to the first timeline instead of laying another one on top.
  expect(router.canGoBack()).toBe(false);
});

test('a Poof that a notification leads to in the middle of a game does not end the game', async () => {
  await openAs('layla_n');
  const { user } = await request<{ user: { id: string } }>('/api/auth/get-session');
  const { authors } = await request<TrayAnswer>(BOOFS);
  const { boofs } = authors.find(({ isOwn }) => !isOwn)!;
  await go('/arcade/offline/tictactoe');
  await press("Got it, let's play");
  await press('Square 5');
  const subject = { owner: user.id, linkHref: `/boofs/${boofs[0].id}` };
  tap({ id: 'poof', title: 'Zemb', body: '', data: { subject } });
  await see('Viewing time');
  // Here the Poof has to lie above the game, so that one step back uncovers the same board. A new
  // game would have lost the X.
  router.back();
  await until(() => screen.queryByHintText('X'));
});

test('a Poof that the window was closed over is there again in the next one only if it had not come into sight', async () => {
  await openAs('omar_dunes');
  const firstGroup = async () => (await request<TrayAnswer>(BOOFS)).authors.find(({ isOwn }) => !isOwn)!;
  const { boofs } = await firstGroup();
  // Keeps to the id fetched at the start, so each opening below is of the same Poof, whatever has
  // become of it by then.
  const open = () => openNotification({ linkHref: `/boofs/${boofs[0].id}` });
  record(true);
  open();
  await see('Protected Poof');
  await press('Close');
  await until(() => !shown('Protected Poof'));
  open();
  await see('Protected Poof');
  await reopen();
  // Opened twice, closed once by hand and once with the window, but hidden by the recording both
  // times: nothing may have been used up.
  expect(await firstGroup()).toMatchObject({ boofs, unseenCount: boofs.length });
  record(false);
  open();
  await see('Viewing time');
  // This call tells the server that the Poof came into sight. If the window closed before it, the
  // Poof could rightly be there again.
  await until(() => device.calls.some((call) => call.includes('/begin')));
  await reopen();
  open();
  await see('This Poof has vanished.');
  // The message goes by itself. It has to be gone before the next opening, which must bring a
  // different one.
  await until(() => !shown('This Poof has vanished.'));
  // Without an answer nobody knows whether it has.
  device.offline = true;
  open();
  await see(/^Couldn't reach Zemb/);
});

test('an own Poof tells who looked, also at the second try', async () => {
  await openAs('layla_n');
  await press('Your Poof');
  // Set before the press, as the list of those who looked is requested by it.
  device.breaksOff = /activity/;
  await press(/3 views/);
  await see('Try again');
  device.breaksOff = undefined;
  await press('Try again');
  await see('It was always his chair.');
});

test('a window that is opened anew keeps its Poofs out of screenshots too, and hears of them', async () => {
  const heard = jest.fn();
  await openAs('layla_n');
  // `settle` stands for the window that is already open and `reopen` for a new one. `reopen` sets
  // `secured` to false, so in the second round the app has to secure its window again.
  for (const open of [settle, reopen]) {
    await open();
    await press('Your Poof');
    await see(/3 views/);
    expect(device.windows).toEqual([{ secured: true }]);
  }
  const listening = ZembNative.addListener('protectedCapture', heard);
  DeviceEventEmitter.emit('zembScreenshot');
  listening.remove();
  // The phone's event has to arrive under the app's own name, and once, even though a second
  // window has been opened by now.
  expect(heard).toHaveBeenCalledTimes(1);
});

test('a voice note does not talk on under a Poof or its camera', async () => {
  await openAs('layla_n');
  // The keys are what each opening shows when it is there, the values how to get to it.
  const openings = {
    Close: () => press('Your Poof'),
    'Got it': async () => fireEvent(await see('Create a post'), 'longPress'),
  };
  for (const [sign, open] of Object.entries(openings)) {
    await press('Play voice note');
    // Without this the silence below could be that of a note which had not begun yet.
    await until(isSounding);
    await open();
    await see(sign);
    expect(isSounding()).toBe(false);
    // What Android's back button sends to a modal. The last one is on top.
    fireEvent(screen.UNSAFE_getAllByType(Modal).at(-1)!, 'requestClose');
    await until(() => !shown(sign));
  }
});

test('a hold on the create button leads through both cameras and the editor to a Poof', async () => {
  await openAs('layla_n');
  await see('Your Poof');
  fireEvent(await see('Create a post'), 'longPress');
  await press('Got it');
  await see('Take photo');
  // The camera can be used once its Flip button is enabled, which has to be awaited again after
  // each change of lens.
  const isReady = () => screen.queryByRole('button', { name: 'Flip', disabled: false });
  await until(isReady);
  await press('Flip');
  await until(isReady);
  expect(device.lens).toBeDefined();
  // With no room the shot fails with a message, and the camera has to stay usable for the next
  // try.
  device.room = 0;
  await press('Take photo');
  await see(/no room left/);
  device.room = 10 ** 9;
  await press('Take photo');
  await press('Text');
  await type('Text on the photo', 'From a phone');
  await press('Done');
  await see('From a phone');
  await press('Sound');
  await type('Search a song', 'Neon');
  // Pressed directly, because `press` would wait for the app to settle, and by then the song might
  // have been found.
  fireEvent.press(await see('Neon Rain'));
  // The app is left before the song is found, which then has to stay silent.
  await comeToFront(false);
  await settle();
  expect(isSounding()).toBe(false);
  await comeToFront(true);
  // On a slow line a sticker takes its time, though its picker has shown it.
  device.stalls = /coffee/;
  await press('Sticker');
  await press('Coffee');
  await press('Poof it');
  // That something does not happen cannot be waited for, so the post gets a second in which it
  // must not go out without its sticker.
  await new Promise((resolve) => setTimeout(resolve, 1000));
  expect(device.calls).not.toContain(`POST ${BOOFS} 200`);
  device.stalls = undefined;
  await until(() => !shown('Poof it'));
});

test('a Poof in the making outlives the app and what a notification opens, and goes once its maker throws it away', async () => {
  await openAs('layla_n');
  const { user } = await request<{ user: { id: string } }>('/api/auth/get-session');
  const openCreator = async () => fireEvent(await see('Create a post'), 'longPress');
  async function make(caption: string) {
    await openCreator();
    await until(() => screen.queryByRole('button', { name: 'Flip', disabled: false }));
    await press('Take photo');
    await type('Caption', caption);
  }
  await make('At the harbour');
  await comeToFront(false);
  await settle();
  await comeToFront(true);
  await settle();
  await press('Text');
  // Not confirmed with Done: even a text that is still being written has to come back.
  await type('Text on the photo', 'Half a wo');
  // Somebody calls.
  await reopen();
  await openCreator();
  await see('Half a wo');
  expect(screen.getByDisplayValue('At the harbour')).toBeTruthy();
  const subject = { owner: user.id, actorUsername: 'sami_waves' };
  tap({ id: 'profile', title: 'Zemb', body: '', data: { subject } });
  await see('@sami_waves');
  await press('Back');
  await openCreator();
  await see('Half a wo');
  await press('Discard photo');
  // The first press asks whether to throw the photo away, the second, on the question's own
  // button, does it.
  await press('Discard photo');
  await see('Take photo');
  // Besides the screen, the stored draft has to be gone, or it would return with the next opening.
  expect(keptKinds(user.id)).toEqual([]);
  await press('Close');

  await make('It did not get out');
  device.offline = true;
  await press('Poof it');
  await see(/^Couldn't reach Zemb/);
  await type('Caption', 'For only a few');
  await press('Friends');
  await press('Inner Circle');
  // The app may also end by itself.
  const folder = accountFolder(user.id, 'outgoing', POOFS);
  // `until` looks without waiting for promises, so each look starts a read and tests what an
  // earlier one brought; the first finds an empty text. The patterns rely on the caption standing
  // before the audience in the record.
  const isKept = (look: RegExp) => {
    let kept = '';
    return until(() => {
      const record = files.list(folder).find((file) => file.endsWith('.json'))!;
      files.readText(record).then((text) => (kept = text));
      return look.test(kept);
    });
  };
  // The change has to be on the disk while the app is still in front, since an app that ends by
  // itself gets no chance to save.
  await isKept(/For only a few.*inner_circle/);
  await reopen();
  device.offline = false;
  await openCreator();
  await see('Inner Circle');
  await type('Caption', 'For fewer');
  // A draft that was brought back goes on being saved, and keeps the audience chosen before the
  // window closed.
  await isKept(/For fewer.*inner_circle/);
  await press('Discard photo');
  await press('Discard photo');
  await press('Close');

  await make('');
  device.offline = true;
  await press('Poof it');
  await press('Discard photo');
  device.offline = false;
  // Changing one's mind at the question must leave the draft whole, so that it can still be sent,
  // here without a caption.
  await press('Keep editing');
  await press('Poof it');
  await until(() => !shown('Poof it'));

  await make('Its photo gets lost');
  await reopen();
  // Removes the draft's folder but leaves its record, which now speaks of a photo that is not
  // there. The creator must then offer the camera, and the next draft must be kept as usual.
  files.remove(files.list(folder).find((each) => each.endsWith('/'))!);
  await make('The next one');
  await reopen();
  await openCreator();
  await until(() => screen.queryByDisplayValue('The next one'));
});
