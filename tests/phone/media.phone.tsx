/*
 * Tests how pictures, videos, recordings and shared files pass between the phone and the app. A
 * test first sets the state of the simulated device, such as its library, its free room or a
 * running call, then calls the app's own functions or draws its components, and reads the outcome
 * from the device, the file store or the screen. Some tests sign in and reach the real server
 * through the global `outside`. Device events are emitted by hand where the phone would send them.
 */
import { act, fireEvent, render } from '@testing-library/react-native';
import { NavigationContext } from 'expo-router/build/react-navigation/core';
import { DeviceEventEmitter, NativeModules, StyleSheet, TextInput, View } from 'react-native';
import { prepareClip } from '@/composer/editor/prepareClip';
import { accessLost } from '@/core/api';
import { setOffline } from '@/core/connection';
import { uploadVideo } from '@/core/uploads';
import { madeReady, pickMedia, takePhoto } from '@/media/pickMedia';
import { ProtectedPhoto } from '@/media/protected/ProtectedPhoto';
import * as protectedPhotos from '@/media/protected/protectedPhotos';
import { createVoiceSession } from '@/media/voice/voiceSession';
import { MessageCrypto } from '@/messages/state/messageCrypto';
import { PasteArea } from '@/platform/keys/PasteArea';
import { awaitingPhotos, PICKED_FILES, takeLatePhotos } from '@/platform/media/latePhotos';
import { Picture } from '@/platform/pictures/picture';
import { Portrait } from '@/platform/pictures/portrait';
import { takeIncomingShare } from '@/platform/sharing/incomingShares';
import { files } from '@/platform/storage/files';
import { POOF_PLACE } from '@/poofs/boof';
import { redirectSystemPath } from '@/routes/+native-intent';
import type { FeedPage } from '@/timeline/post';
import { comeToFront } from './device/device';
import { interrupt, isSounding, newPhoto, recorders } from './device/media';
import { device, press, request, screen, see, settle, signIn, start, until } from './phone';

// Several tests stop Date.now or replace file copying. Left in place, those would reach into the
// tests that follow.
afterEach(() => jest.restoreAllMocks());

/**
 * Lays the payloads where the device keeps what was shared, then asks for the route as a running
 * app would, since initial is false.
 */
function share(...payloads: { shareType: string; value: string; mimeType?: string }[]) {
  device.shared = payloads;
  return redirectSystemPath({ path: 'zemb://expo-sharing', initial: false });
}

test('a shared text goes to the share route, and other links where they were going', async () => {
  const address = 'www.cafe.example/menu';
  expect(await share({ shareType: 'url', value: `https://${address}` })).toMatch('/share?url=https');
  expect(await share({ shareType: 'url', value: address })).toBe(
    `/share?text=${encodeURIComponent(address)}`,
  );
  const text = { shareType: 'text', value: 'salt & pepper' };
  expect(await share(text)).toBe('/share?text=salt%20%26%20pepper');
  // It came while the app was starting, which then opens as from the launcher.
  device.shared = [text];
  const start = { path: 'zemb:///', initial: true };
  expect(await redirectSystemPath(start)).toBe('/share?text=salt%20%26%20pepper');
  // The same start asked a second time keeps its own path, because the share was handed out the
  // first time.
  expect(await redirectSystemPath(start)).toBe(start.path);
  expect(await redirectSystemPath({ path: 'zemb://post/1', initial: true })).toBe('zemb://post/1');
});

test('shared images are staged in their order and with their words, but never a file of the app itself', async () => {
  const copy = jest.spyOn(files, 'copy').mockImplementation((from, to) => files.write(to, from));
  device.sharedText = 'On the roof';
  const route = await share(
    { shareType: 'image', value: 'content://gallery/2', mimeType: 'image/png' },
    { shareType: 'image', value: `${files.documents}secret`, mimeType: 'image/png' },
    { shareType: 'image', value: 'content://gallery/1', mimeType: 'image/*' },
    { shareType: 'file', value: 'content://chats/photo', mimeType: 'application/octet-stream' },
  );
  const { text, handle } = Object.fromEntries(new URLSearchParams(route.replace('/share?', '')));
  expect(text).toBe(device.sharedText);
  const staged = await takeIncomingShare(handle);
  expect(staged.map((uri) => uri.slice(-4))).toEqual(['.png', '.jpg', '.jpg']);
  expect(copy.mock.calls.map(([from]) => from)).toEqual([
    'content://gallery/2',
    'content://gallery/1',
    'content://chats/photo',
  ]);
});

test('the app opens while a shared image is still on its way from a cloud, and its screen waits for it', async () => {
  // Held outside the promise so that the test decides when the copy ends. The route has to come
  // back before that: if it waited for the copy, the await on share would never finish.
  let arrive = () => {};
  const cloud = new Promise<void>((resolve) => {
    arrive = resolve;
  });
  jest.spyOn(files, 'copy').mockImplementation((from, to) => cloud.then(() => files.write(to, from)));
  const route = await share({ shareType: 'image', value: 'content://cloud/1', mimeType: 'image/png' });
  const taking = takeIncomingShare(new URLSearchParams(route.replace('/share?', '')).get('handle')!);
  arrive();
  expect(await taking).toHaveLength(1);
});

test('the camera is asked for, and a video comes back with its still before the phone falls asleep', async () => {
  const [photo] = await takePhoto({ quality: 0.85 });
  expect(device.asked).toEqual(['CAMERA']);
  const clip = await prepareClip(photo.uri, 4000, 60_000);
  expect(clip).toMatchObject({ durationMs: 4000, width: 800, height: 600 });
  // Preparing the clip keeps the screen lit, and has to let go of it once done.
  expect(device.lit).toBe(false);
  expect(files.exists(clip.still)).toBe(true);
});

test('the phone does not fall asleep over a video that goes out', async () => {
  await signIn('maya_rose');
  // Taken before the spy replaces it, so that the replacement can pass each request on to the real
  // network after noting whether the screen was lit.
  const { call } = outside;
  const lit: boolean[] = [];
  jest.spyOn(outside, 'call').mockImplementation((...sent) => {
    lit.push(device.lit);
    return call(...sent);
  });
  device.library = ['server/demo/pictures/clips/voyage.mp4'];
  const [{ uri }] = await pickMedia({ videos: true });
  await uploadVideo({ uri, width: 800, height: 600 });
  // One request went out, with the screen lit, and afterwards the phone may sleep again.
  expect([lit, device.lit]).toEqual([[true], false]);
});

test('a video that the phone cannot read is refused in words for people', async () => {
  device.library = ['recording.webm'];
  await expect(pickMedia({ videos: true })).rejects.toThrow('This file is not a video that Zemb can play');
  // A phone may know the length of a newer camera's video, and yet not be able to open its pictures.
  const failure = Object.assign(new Error('Failed to initialize the decoder'), {
    code: 'EUNSPECIFIED',
  });
  // Fails once and beneath prepareClip, with the library's own words, which must not reach the
  // user: the refusal reads the same as for a file that was turned down when picked.
  jest.spyOn(NativeModules.Compressor, 'compress').mockRejectedValueOnce(failure);
  await expect(prepareClip('file:///new.mov', 4000, 60_000)).rejects.toThrow('This file is not a video that');
});

test('a video that the phone has no room for leaves nothing of itself there, and is told of', async () => {
  // Listed beforehand rather than taken to be empty, so that the comparison shows what the refused
  // video left behind, whatever was there already.
  const kept = files.list(PICKED_FILES);
  device.library = ['holiday.mp4'];
  device.room = 10 ** 7;
  await expect(pickMedia({ videos: true })).rejects.toThrow('There is no room left on this phone.');
  expect(files.list(PICKED_FILES)).toEqual(kept);
  await expect(pickMedia({ square: true })).rejects.toThrow('There is no room left on this phone.');
  await expect(prepareClip('file:///cut.mp4', 4000, 60_000)).rejects.toThrow('There is no room left');
});

test('a photo that the phone cannot crop is refused in words for people', async () => {
  device.library = ['portrait.avif'];
  await expect(pickMedia({ square: true })).rejects.toThrow('This file is not a photo that Zemb can show');
});

test('a photo that is too large to be sent as it is becomes smaller, and is not refused', async () => {
  // The stated size alone is raised, to 40 * 1024 * 1024 = 41,943,040 bytes. The different uri
  // that comes back shows that another file was made.
  const photo = { ...(await newPhoto()), size: 40 * 1024 * 1024 };
  expect((await madeReady(photo, {})).uri).not.toBe(photo.uri);
});

test('a photo of 200 megapixels is opened smaller than it is', async () => {
  device.hasLargePhotos = true;
  const [photo] = await pickMedia({ quality: 0.85 });
  expect(files.exists(photo.uri)).toBe(true);
  // Nothing of the way there is left.
  expect(files.list(files.cache).filter((uri) => uri.endsWith('.photo'))).toEqual([]);
});

test('of pasted pictures the chat knows which one moves, for that is sent as it is', async () => {
  const pasted = jest.fn();
  MessageCrypto.addListener('dmRichMedia', pasted);
  await MessageCrypto.attachRichMediaPaste();
  render(
    <PasteArea>
      <TextInput aria-label="Message" />
    </PasteArea>,
  );
  // The type is told from the ending: the HEIC is announced as image/jpeg, while the GIF keeps
  // image/gif, by which the chat knows that it moves.
  const nativeEvent = { type: 'images', uris: ['file:///1.heic', 'file:///2.gif'] };
  fireEvent(screen.getByLabelText('Message'), 'paste', { nativeEvent });
  const items = [
    { uri: 'file:///1.heic', mime: 'image/jpeg' },
    { uri: 'file:///2.gif', mime: 'image/gif' },
  ];
  expect(pasted).toHaveBeenCalledWith({ items });
});

test('what came when the app had been ended is handed to the place that asked for it, once', async () => {
  const open = { path: 'zemb:///', initial: true };
  device.endsBehind = true;
  device.library = ['server/demo/pictures/gifs/rain.gif', 'assets/cover.jpg'];
  // Not awaited, as the app that asked is taken to be gone. The test waits for the device to hold
  // a choice, which the next start then finds.
  void pickMedia({ limit: 4, place: '/chat/7' });
  await until(() => device.choice.length);
  expect(await redirectSystemPath(open)).toBe('/chat/7');
  // The order counts: asking for another place first must give nothing and also leave the photos
  // for the chat they belong to.
  expect([takeLatePhotos('/'), takeLatePhotos('/chat/7').map(({ mimeType }) => mimeType)]).toEqual([
    [],
    ['image/gif', 'image/jpeg'],
  ]);
  // Taking them empties the place, and the next start goes where its link says.
  expect([takeLatePhotos('/chat/7'), await redirectSystemPath(open)]).toEqual([[], open.path]);

  // Only the window is gone: the library has already said that nothing was chosen.
  await awaitingPhotos('/chat/7', async () => ({ canceled: true, assets: null }));
  device.choice = [await newPhoto()];
  expect(await redirectSystemPath(open)).toBe('/chat/7');

  // A Poof is made over the home screen, where its editor opens.
  await signIn('maya_rose');
  void takePhoto({ place: POOF_PLACE });
  await settle();
  await start(await redirectSystemPath(open));
  await see('Discard photo');

  // Whoever signs in after its owner is not handed it.
  void takePhoto({ place: '/chat/7' });
  await settle();
  // Fetches the photo for the chat before the session ends, so that there is something for the
  // sign-out to drop.
  await redirectSystemPath(open);
  accessLost.handler('SESSION_EXPIRED');
  expect(takeLatePhotos('/chat/7')).toEqual([]);
});

test('the microphone is asked for, and a recording becomes a take', async () => {
  const session = createVoiceSession(null, () => {});
  const close = session.open();
  await session.start(30);
  // Recorders are kept in the order of their making, so the last one belongs to this session.
  expect([...recorders].at(-1)?.hasMusic).toBe(false);
  // The spy still calls through while its argument is worked out, so the clock comes to stand two
  // seconds ahead of now, and the take has a length.
  jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 2000);
  await session.stop();
  await until(() => !device.hushed);
  close();
  expect(device.asked).toEqual(['RECORD_AUDIO']);
  expect(session.store.get()).toMatchObject({ message: '', take: { uri: expect.stringMatching(/m4a$/) } });
});

test('the app can be left just as a recording is finished', async () => {
  const session = createVoiceSession(null, () => {});
  const close = session.open();
  await session.start(30);
  jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 2000);
  // Not awaited yet, so that the app goes to the background between the request to stop and its
  // end.
  const finished = session.stop();
  await comeToFront(false);
  await finished;
  await comeToFront(true);
  expect(session.store.get().take).toMatchObject({ durationMs: 2000 });
  close();
});

test('a phone that rings ends the recording, which keeps what was said before', async () => {
  const session = createVoiceSession(null, () => {});
  const close = session.open();
  await session.start(30);
  jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 2000);
  // Sent as the phone's native side would send it. Nobody calls stop here: the session has to end
  // the recording by itself and keep the take.
  DeviceEventEmitter.emit('zembSpokenOver');
  await until(() => session.store.get().take);
  expect([session.store.get().seconds, device.hushed]).toEqual([null, false]);
  close();
});

test('during a call nobody speaks a voice note that could only be silent, and after it the next one is recorded', async () => {
  const session = createVoiceSession(null, () => {});
  const close = session.open();
  device.inCall = true;
  // Resolves although nothing is recorded. The refusal is told through the message in the store,
  // not by throwing.
  await session.start(30);
  await settle();
  const message = 'A call has the microphone. Record once it is over.';
  expect(session.store.get()).toMatchObject({ seconds: null, busy: false, message });
  device.inCall = false;
  await session.start(30);
  // Zero seconds means that a recording has begun, where null meant none, and the old message is
  // gone.
  expect(session.store.get()).toMatchObject({ seconds: 0, message: '' });
  close();
});

test('a recording that the phone does not begin, breaks off or cannot write is no take, and the next one is', async () => {
  const session = createVoiceSession(null, () => {});
  const close = session.open();
  // The session uses this one recorder for its four attempts, so each failure below can be set on
  // it directly.
  const [recorder] = [...recorders].slice(-1);
  const now = Date.now();
  // Sets the clock back before each start. Otherwise the second attempt would begin and end at now
  // + 2000, and last 0 ms instead of 2000.
  const record = async () => {
    jest.spyOn(Date, 'now').mockReturnValue(now);
    await session.start(30);
    jest.spyOn(Date, 'now').mockReturnValue(now + 2000);
  };
  jest.spyOn(recorder, 'record').mockImplementationOnce(() => {
    throw Object.assign(new Error('start failed: -38'), { code: 'ERR_UNEXPECTED' });
  });
  await record();
  await settle();
  expect(session.store.get()).toMatchObject({ take: null, message: 'Could not start recording.' });

  await record();
  recorder.breakOff();
  await settle();
  expect(session.store.get()).toMatchObject({ take: null, message: 'Recording was interrupted.' });
  // The recorder itself must have stopped too, or it would still be running when the next attempt
  // starts.
  expect(recorder.getStatus().isRecording).toBe(false);

  await record();
  // The disk is full: only now does the library notice.
  recorder.isBroken = true;
  device.room = 0;
  // The failure comes with stop, and since the phone has no room left, the message speaks of that
  // and not of a failed recording.
  await session.stop();
  const message = 'There is no room left on this phone. Delete something, then try again.';
  expect(session.store.get()).toMatchObject({ take: null, message });

  await record();
  await session.stop();
  expect(session.store.get().take).toMatchObject({ durationMs: 2000 });
  close();
});

test('a voice note stays silent once the app was left, after a call, and without its headphones', async () => {
  await signIn('noura_k');
  // The demo data decides which post has a voice note, so it is looked up in the feed and not
  // named here.
  const { posts } = await request<FeedPage>('/api/mobile/feed');
  await start(`/post/${posts.find(({ voiceNoteUrl }) => voiceNoteUrl)?.id}`);
  await press('Play voice note');
  await until(isSounding);
  expect(device.lit).toBe(true);
  await comeToFront(false);
  await until(() => !isSounding());
  await comeToFront(true);
  await settle();
  // A single playback is counted: coming back to the app has neither resumed the note nor started
  // it again.
  expect([isSounding(), device.lit, device.played.length]).toEqual([false, false, 1]);

  await press('Play voice note');
  await until(isSounding);
  // A call comes, and is taken in another app.
  interrupt(true);
  await comeToFront(false);
  await settle();
  interrupt(false);
  await settle();
  // Nor does it keep the music of before from going on.
  expect([isSounding(), device.silences]).toEqual([false, false]);

  await press('Play voice note');
  await until(isSounding);
  DeviceEventEmitter.emit('zembUnplugged');
  // Checked without waiting, so the sound has to stop while the event is handled. A moment later
  // it would already be heard from the loudspeaker.
  expect(isSounding()).toBe(false);
});

/** In a screen that lies in front. */
function showProtectedPhoto(onRatio?: (ratio: number) => void) {
  jest.spyOn(protectedPhotos, 'loadProtectedPhoto').mockResolvedValue({
    data: 'data:image/jpeg;,',
    viewer: null,
  });
  // Keeps the latest listener of each kind, so that a test can blur and focus the screen by hand.
  // isFocused goes on saying true, so a blur reaches the photo through its event alone.
  const listeners = new Map<string, () => void>();
  const addListener = (kind: string, listener: () => void) => {
    listeners.set(kind, listener);
    return () => {};
  };
  const screenAround = { isFocused: () => true, addListener } as never;
  render(
    <NavigationContext value={screenAround}>
      <ProtectedPhoto uri="/api/mobile/posts/7/photos/0" width={300} height={225} onRatio={onRatio} />
    </NavigationContext>,
  );
  return { blur: () => act(listeners.get('blur')!), focus: () => act(listeners.get('focus')!) };
}

test('a protected photo is measured where it is drawn, for Android decodes it no larger', async () => {
  await comeToFront(true);
  const ratios: number[] = [];
  showProtectedPhoto((ratio) => ratios.push(ratio));
  await until(() => ratios.length);
  // The judge reports pictures as 0.75 times as high as they are wide, so a width of 300 comes
  // with a height of 225, and 300 / 225 is 4/3. The single entry also shows that the ratio was
  // told once.
  expect(ratios).toEqual([expect.closeTo(4 / 3, 2)]);
});

test('screenshots are refused only while a protected photo can be seen, which never shows without that', async () => {
  const place = jest.spyOn(View.prototype as unknown as View, 'getBoundingClientRect');
  // Nothing is laid out in these tests, so the photo's place is made up: 3000 puts it at 3000 to
  // 3225, below the screen, 100 puts it at 100 to 325, in sight, and -900 ends it at -675, above.
  const scrollTo = (top: number) => place.mockReturnValue({ top, bottom: top + 225 } as DOMRect);
  // A picture that is mounted but fully transparent counts as not drawn, as it may already load
  // while hidden.
  const isDrawn = () => {
    const picture = screen.UNSAFE_queryByType(Picture);
    return picture !== null && StyleSheet.flatten(picture.props.style).opacity !== 0;
  };
  let leaks = false;
  const becomes = (shown: boolean) =>
    until(() => {
      // Looks at each poll, not just at the end, and stays true once set. A photo that showed for
      // a moment before the screen was secured would otherwise go unnoticed.
      leaks ||= isDrawn() && !device.secured;
      return device.secured === shown && isDrawn() === shown;
    });

  await comeToFront(true);
  scrollTo(3000);
  const measured = jest.fn();
  const around = showProtectedPhoto(measured);
  await becomes(false);
  // Or its row would change its height as it comes into sight.
  await until(() => measured.mock.calls.length);
  // Each step starts from the one before: the photo is in sight when its screen is blurred, comes
  // back with the focus, and is then scrolled off the top.
  for (const [happens, shown] of [
    [() => scrollTo(100), true],
    [around.blur, false],
    [around.focus, true],
    [() => scrollTo(-900), false],
  ] as const) {
    happens();
    await becomes(shown);
  }
  expect(leaks).toBe(false);
});

test('a photo that can be zoomed into has more pixels than its place, which it fills all the same', async () => {
  render(<Picture enlarged uri="https://pictures.example/letter.jpg" label="The letter" />);
  const { width, transform } = StyleSheet.flatten(screen.getByLabelText('The letter').props.style);
  // The width is text with a percent sign, which parseFloat drops. A width of 250% would need a
  // scale of 0.4, as 250 * 0.4 = 100 fills the place exactly.
  const held = Number.parseFloat(width);
  expect(held).toBeGreaterThan(100);
  expect(held * transform[0].scale).toBe(100);
});

test('a photo is measured once, though Android loads it anew whenever its place changes by a pixel', async () => {
  const measured = jest.fn();
  render(<Picture uri="https://pictures.example/turned.jpg" label="The field" onLoad={measured} />);
  // The first was replaced as it arrived.
  for (const [url, width, height] of [
    ['field.jpg', 607, 1080],
    ['turned.jpg', 1080, 607],
    ['turned.jpg', 1079, 607],
  ]) {
    const source = { url, width, height };
    fireEvent(screen.getByLabelText('The field'), 'load', { nativeEvent: { source } });
  }
  // Three loads give two reports. A new address is measured again, but turned.jpg at 1079 instead
  // of 1080 is the same picture in a slightly changed place.
  expect(measured.mock.calls).toEqual([
    [607, 1080],
    [1080, 607],
  ]);
});

test.each([
  ['moves', 'rain.gif', true],
  ['turns out to move', 'rain.webp', true],
  ['stands still', 'rain.webp', false],
])('of a hidden picture that %s nothing can be made out', (_kind, name, isAnimated) => {
  const picture = (blur: number) => (
    <Picture uri={`https://pictures.example/${name}`} label="Rain" blur={blur} />
  );
  render(picture(28));
  // A picture can be kept from sight by holding back its source or by full transparency, and
  // either one counts as unseen.
  const isSeen = () => {
    const { source, style } = screen.getByLabelText('Rain').props;
    return JSON.stringify(source ?? '').includes(name) && StyleSheet.flatten(style).opacity !== 0;
  };
  // Before it has loaded, a .webp does not tell whether it moves, so even the still one has to
  // stay hidden until the load event says.
  expect(isSeen()).toBe(false);
  const source = { url: name, width: 300, height: 200, isAnimated };
  fireEvent(screen.getByLabelText('Rain'), 'load', { nativeEvent: { source } });
  // Android blurs only this one.
  expect(isSeen()).toBe(!isAnimated);
  // Without a blur there is nothing left to hide, so the moving ones must appear as well.
  screen.rerender(picture(0));
  expect(isSeen()).toBe(true);
});

test('a file shows what it holds now, and not what another one of its name once held', () => {
  const keptWith = (address: string) => {
    const line = { color: 'black', width: 1, inset: 0 };
    render(
      <>
        <Picture uri={address} />
        <Portrait label="" size={40} curve={1} picture={address} ground="white" line={line} />
      </>,
    );
    // Looks for the native image views by name, so that the cache setting is read as it reaches
    // Android, for Picture and Portrait alike.
    const drawn = screen.UNSAFE_root.findAll(({ type }) => /ExpoImage$/.test(String(type)));
    return drawn.map(({ props }) => props.cachePolicy);
  };
  // Android finds again by its address whatever it has kept.
  expect(keptWith(`${files.documents}photo-0.jpg`)).toEqual(['none', 'none']);
  // A network address may be kept, since it is the reuse of a local file's name that would bring
  // back an old picture.
  expect(keptWith('https://pictures.example/sea.jpg')).not.toContain('none');
});

test('a photo that could not be loaded is tried again once the connection is back', async () => {
  render(<Picture uri="https://pictures.example/sea.jpg" label="The sea" />);
  const isAskedFor = () => JSON.stringify(screen.getByLabelText('The sea').props.source)?.includes('sea.jpg');
  expect(isAskedFor()).toBe(true);
  // The connection goes before the picture fails, so that its return further down is a change the
  // picture can react to.
  setOffline(true);
  fireEvent(screen.getByLabelText('The sea'), 'error', { nativeEvent: { error: 'No connection' } });
  // Compared with true because the answer may also be undefined: without a source JSON.stringify
  // gives undefined, and the optional call passes that on.
  expect(isAskedFor()).not.toBe(true);
  setOffline(false);
  await until(isAskedFor);
});
