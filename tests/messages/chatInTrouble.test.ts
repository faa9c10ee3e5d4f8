/*
 * Drives chats in browser pages while their requests are cut, held back, left hanging or answered
 * by someone else, and checks that words, photos and recordings neither get lost nor arrive twice.
 * A test seeds a conversation on the server, opens pages for one or more people, disturbs the
 * requests of one page and often reads from the other person's page what was delivered. A
 * disturbance has to be in place before the action it is meant for. A held send must have begun
 * before it is cut or let go, which is what awaiting running ensures.
 */
import { DAY } from '@/core/time/dates';
import { MARK } from '@/platform/storage/fileStore';
import {
  button,
  expect,
  glimpse,
  goTo,
  keptFiles,
  loseAnswer,
  onNextSend,
  slowDisk,
  tapTwice,
  tapUnread,
  test,
  turnTo,
} from '../app';
import {
  attach,
  attachPhotos,
  chatFromOmar,
  chatOf,
  choose,
  DEVICE,
  DUNES,
  FILES,
  field,
  fromMenu,
  holdNext,
  PHOTO,
  people,
  row,
  SENDS,
  tapAgain,
  write,
} from './chat';

// Noura enters the chat from her list and stays on one page through the cases, while Omar's page
// stays open on the chat as the witness of what arrived. The cases run one after the other in the
// same conversation, so each has to leave the field empty for the next.
test('a text outlives every cut of the connection, and makes one message', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('ERR_FAILED');
  const chat = await chatFromOmar(server, 'Hello');
  const noura = await openAs('noura', '/messages', DEVICE);
  const omar = await openAs('omar', chat, DEVICE);
  await noura.getByText('omar', { exact: true }).click();
  // The first check waits until the failure has been dealt with and the words are back. Sending
  // them again must then end in the single row that the loop below counts.
  const comesBack = async (text: string) => {
    await expect(field(noura)).toHaveValue(text);
    await button(noura, 'Send').click();
  };

  // The key of a case is also the text it sends. No key is contained in another, so a search for
  // one finds only the rows of its own case.
  const cases: Record<string, (text: string) => Promise<void>> = {
    async 'cut before it arrives'(text) {
      await onNextSend(noura, SENDS, (call) => call.abort());
      await write(noura, text);
      await expect(noura.getByText(/Couldn't reach Zemb/)).toBeVisible();
      // The failed words are back in the field. A row left in the list would show them a second
      // time.
      await expect(row(noura, text)).toHaveCount(0);
      // As on a small phone whose keyboard is open.
      const size = noura.viewportSize()!;
      await noura.setViewportSize({ width: 360, height: 240 });
      // The ratio of 1 asks for the whole button: with the notice on show, Send must still fit
      // into a window 240 pixels high.
      await expect(button(noura, 'Send')).toBeInViewport({ ratio: 1 });
      await noura.setViewportSize(size);
      await comesBack(text);
      await expect(noura.getByText(/Couldn't reach Zemb/)).toBeHidden();
    },
    async 'tried again from the notice'(text) {
      await onNextSend(noura, SENDS, (call) => call.abort());
      await write(noura, text);
      await expect(field(noura)).toHaveValue(text);
      await button(noura, 'Try again').click();
    },
    async 'only the answer is lost'(text) {
      // The server has the message here, but the page does not hear of it. The test does not send
      // again, so the page has to find out by itself.
      await loseAnswer(noura, SENDS);
      await write(noura, text);
      // The next page shows it, so that the field is free for the same words.
      await expect(row(noura, text)).toHaveCount(1);
      await expect(field(noura)).toHaveValue('');
    },
    async 'reloaded after it failed'(text) {
      await onNextSend(noura, SENDS, (call) => call.abort());
      await write(noura, text);
      await expect(field(noura)).toHaveValue(text);
      await noura.reload();
      await comesBack(text);
    },
    async 'reloaded on the way'(text) {
      const { running } = await holdNext(noura, SENDS);
      await write(noura, text);
      // The reload is meant to hit a request that is under way. Without this wait it could come
      // before the send had begun.
      await running;
      await noura.reload();
      await comesBack(text);
    },
    async 'the next message is being typed'(text) {
      const { running, cut } = await holdNext(noura, SENDS);
      await write(noura, text);
      await running;
      // The field is taken when the failure arrives, so the failed words cannot return there
      // without overwriting these. They wait in the list instead, as a row that can be tapped.
      await field(noura).fill('Next');
      cut();
      await tapAgain(noura, text).click();
      await expect(field(noura)).toHaveValue('Next');
      // The loop expects an empty field after each case, and 'Next' was never meant to be sent.
      await field(noura).fill('');
    },
    async 'the chat is left'(text) {
      const { running, cut } = await holdNext(noura, SENDS);
      await write(noura, text);
      await running;
      // The chat is closed before the send is cut, so the failure has to show up in the list of
      // conversations, and a tap there leads back to the words.
      await goTo(noura, '/messages');
      cut();
      await noura.getByText(`Not sent: ${text}`).click();
      await comesBack(text);
    },
  };
  for (const [name, happen] of Object.entries(cases)) {
    await test.step(name, async () => {
      await happen(name);
      // Both pages are counted. A second row at Omar's would be a message delivered twice, one at
      // Noura's could also be a leftover of the failed try.
      for (const page of [omar, noura]) await expect(row(page, name)).toHaveCount(1);
      await expect(field(noura)).toHaveValue('');
    });
  }

  // The same words, written anew on purpose, are a new message: one from the case above and this
  // one make two. Repeats must therefore not be recognised by their text alone.
  await write(noura, 'only the answer is lost');
  await expect(row(omar, 'only the answer is lost')).toHaveCount(2);
});

test('words that did not get out come back where they were sent, not in the same chat below it', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('ERR_INTERNET_DISCONNECTED');
  const chat = await chatFromOmar(server, 'Hello');
  const noura = await openAs('noura', chat, DEVICE);
  await row(noura, 'Hello').waitFor();
  // Chat, profile, then the chat again: the same address now stands twice in the browser's
  // history, and only the upper one is to get the words back.
  await fromMenu(noura, 'Visit omar');
  await button(noura, 'Message').click();
  await expect(noura).toHaveURL(chat);
  await row(noura, 'Hello').waitFor();
  await onNextSend(noura, SENDS, (call) => call.abort('internetdisconnected'));
  await write(noura, 'I take that back');
  await expect(field(noura)).toHaveValue('I take that back');
  // The words are thrown away by hand in the upper chat, so nothing of them may turn up in the
  // lower one.
  await field(noura).fill('');

  await noura.goBack();
  await expect(noura).toHaveURL('/profile/omar');
  await noura.goBack();
  await expect(noura).toHaveURL(chat);
  // With words in the field this button would be Send. The checkmark shows that the lower chat has
  // opened with an empty field.
  await expect(button(noura, 'Send checkmark')).toBeVisible();
  await expect(field(noura)).toHaveValue('');
});

test('a finger on its way to words that have arrived after all sends no checkmark', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('ERR_FAILED');
  const chat = await chatFromOmar(server, 'Hello');
  const [noura, omar] = [await openAs('noura', chat, DEVICE), await openAs('omar', chat, DEVICE)];
  await row(noura, 'Hello').waitFor();
  let load = () => {};
  const loaded = new Promise<void>((resolve) => {
    load = resolve;
  });
  // Holds back the loading of the conversation, so that the page cannot see yet that its message
  // arrived. For '/chat/abc' the pattern ends in 'messages/abc', which leaves the sends to
  // 'messages/abc/messages' alone.
  await noura.route(`**/api/mobile/messages/${chat.split('/').at(-1)}`, (call) =>
    loaded.then(() => call.fallback()),
  );
  await loseAnswer(noura, SENDS);
  await write(noura, 'On my way');
  // The message has reached the server, but the page takes it for failed and gives the words back.
  await expect(field(noura)).toHaveValue('On my way');
  // Her last tap was somewhere else.
  await button(noura, 'Attach').click();
  await noura.keyboard.press('Escape');
  load();
  // Now the conversation loads with the message in it, and the words leave the field because they
  // need not be sent again.
  await expect(field(noura)).toHaveValue('');
  await noura.evaluate('window.tapPause = -2000');
  // A moment ago this spot was Send. A finger that was aiming at it now meets the checkmark, and
  // the tap must not send one.
  await button(noura, 'Send checkmark').click();
  await noura.evaluate('delete window.tapPause');
  await write(noura, 'Here I am');
  await row(omar, 'Here I am').waitFor();
  await expect(omar.getByRole('article')).toHaveCount(3);
});

test('a reaction whose answer was lost is there, and nobody is told to try again', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('ERR_FAILED');
  const chat = await chatFromOmar(server, 'Bring the tent');
  const noura = await openAs('noura', chat, DEVICE);
  // A reaction goes out by the same address as a message, so the same pattern catches it.
  await loseAnswer(noura, SENDS);
  await choose(noura, 'Bring the tent', '❤️ Love');
  await expect(row(noura, 'Bring the tent')).toContainText('❤️');
  await expect(noura.getByText(/Couldn't reach Zemb/)).toBeHidden();
});

test('a chat that was open before is there without a connection, and goes on once it is back', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('ERR_FAILED');
  const chat = await chatFromOmar(server, 'Bring the tent');
  const noura = await openAs('noura', '/messages', DEVICE);
  await noura.getByText('omar', { exact: true }).click();
  await expect(row(noura, 'Bring the tent')).toBeVisible();
  // The route belongs to Noura's page only. Omar, who writes further down, keeps his connection.
  await noura.route('**/api/**', (call) => call.abort());
  // This loads the page afresh, so what it shows from here on must come from what the browser has
  // stored, not from the memory of the earlier page.
  await noura.goto('/messages');
  await noura.getByText('Bring the tent').click();
  await expect(row(noura, 'Bring the tent')).toBeVisible();
  await expect(noura.getByText('Today', { exact: true })).toBeVisible();
  await turnTo(noura, 'hidden');
  // The clock jumps a day while the page is hidden. On its return the chat has to work out its day
  // headings again: what was Today becomes Yesterday, without a connection.
  await noura.clock.setSystemTime(Date.now() + DAY);
  await turnTo(noura, 'visible');
  await expect(noura.getByText('Yesterday', { exact: true })).toBeVisible();
  await noura.clock.setSystemTime(Date.now());

  const omar = await openAs('omar', chat, DEVICE);
  await write(omar, 'And the lamp');
  // Nothing on Noura's page is touched after this. The open chat has to notice by itself that the
  // line is back.
  await noura.unroute('**/api/**');
  await expect(row(noura, 'And the lamp')).toBeVisible();
  // The stored copy and the one now fetched are the same message and must not stand side by side.
  await expect(row(noura, 'Bring the tent')).toHaveCount(1);
});

test('a chat whose last page holds nothing but reactions shows its messages, also once a line that fails is back', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('ERR_FAILED');
  await server.people(...people);
  // The 55 votes have to fill more than the page that is loaded first, so that the tea is reached
  // only by asking for what came before. In answers stands the distance to the tea: the first vote
  // is 1 line after it, the last 55.
  const votes = Array.from({ length: 55 }, (_, place) => ({
    by: place % 2 ? 'omar' : 'maya',
    kind: 'reaction',
    body: '👍',
    answers: place + 1,
  }));
  const chat = await chatOf(server, ['noura', 'omar', 'maya'], [{ by: 'omar', body: 'Tea?' }, ...votes]);
  // Opened away from the chat, so that the route below is in place before the chat asks for its
  // older messages.
  const noura = await openAs('noura', '/', DEVICE);
  let tries = 0;
  await noura.route(/beforeId/, (call) => {
    tries += 1;
    return call.abort();
  });
  await noura.goto(chat);
  // The app asks three times before it gives up.
  await expect.poll(() => tries).toBeGreaterThan(2);
  await noura.unroute(/beforeId/);
  // The page is not reloaded. It has to ask again by itself, and then to join the votes to a
  // message that came later than they did.
  await expect(row(noura, 'Tea?')).toContainText('👍');
});

test('what was unsent or hidden on another device cannot be read here without a connection either', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('ERR_FAILED');
  const spoken = await chatFromOmar(server, 'A slip of the pen', 'Hello');
  const hidden = await chatOf(server, ['maya', 'noura'], [{ by: 'maya', body: 'Between us' }]);
  const noura = await openAs('noura', hidden, DEVICE);
  // Seeing each of the two chats once makes this device keep a copy of it, which is what must be
  // gone or corrected later.
  await expect(row(noura, 'Between us')).toBeVisible();
  await goTo(noura, spoken);
  await expect(row(noura, 'A slip of the pen')).toBeVisible();

  // This device is away while it happens, and meets the server only at its start.
  await noura.goto('about:blank');
  const omar = await openAs('omar', spoken, DEVICE);
  await choose(omar, 'A slip of the pen', 'Unsend');
  await expect(row(omar, 'A slip of the pen')).toHaveCount(0);
  // The request carries Noura's session but does not pass through her page, as if another device
  // had made it. '/chat/abc' becomes '/api/mobile/messages/abc'.
  await noura.request.delete(hidden.replace('/chat', '/api/mobile/messages'));
  // The wait starts before the page does, since the answer may come while it is still loading.
  const changes = noura.waitForResponse(/changes\?since/);
  await noura.goto('/');
  await changes;
  // This function is handed to the page and runs there, so it can use only what exists in the
  // browser and nothing from this test.
  const kept = () => Object.keys(localStorage).filter((key) => /cache\/_api_mobile_messages_/.test(key));
  // The stored copy may go a little after the answer has come, hence the polling. The slice leaves
  // only the conversation's id, which must appear in none of the keys.
  await expect
    .poll(async () => (await noura.evaluate(kept)).join())
    .not.toContain(hidden.slice('/chat/'.length));

  await noura.route('**/api/**', (call) => call.abort());
  await goTo(noura, spoken);
  // Hello proves that the chat is really read from the device. Without it, the next check would
  // also pass on a chat that shows nothing at all.
  await expect(row(noura, 'Hello')).toBeVisible();
  await expect(row(noura, 'A slip of the pen')).toHaveCount(0);
  await goTo(noura, hidden);
  // Wait for the notice first: before the page has tried to load, the message would be absent for
  // the wrong reason.
  await expect(noura.getByText("Couldn't reach Zemb").first()).toBeVisible();
  await expect(row(noura, 'Between us')).toHaveCount(0);
});

test('what is passed on without a connection waits in the conversation it was meant for', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('ERR_FAILED');
  const source = await chatFromOmar(server, 'Look at this', 'And at this');
  const target = await chatOf(server, ['maya', 'noura'], [{ by: 'maya', body: 'Hello' }]);
  const noura = await openAs('noura', source, DEVICE);
  // The default text lets the function serve as the repeated action in the loop below, where it is
  // handed over without arguments.
  async function passOn(text = 'Look at this') {
    await choose(noura, text, 'Forward');
    await button(noura, /^maya/).click();
  }
  // It arrived, and whoever does not hear of that passes it on once more, or tries again.
  for (const again of [passOn, () => button(noura, 'Try again').click()]) {
    // In each round the message arrives once, although Noura is told otherwise. The repeat, by
    // either way, must not deliver it again.
    await loseAnswer(noura, SENDS);
    await passOn();
    await expect(noura.getByText(/Couldn't reach Zemb/)).toBeVisible();
    await glimpse(noura, 'Forwarded', again);
    // The word has to be gone before the next round, or that round could take the old notice for
    // its own.
    await expect(noura.getByText('Forwarded')).toHaveCount(0);
  }

  for (const text of ['Look at this', 'And at this']) {
    // These two really fail, and both were meant for Maya while Noura is in the chat with Omar.
    // They have to wait in Maya's conversation.
    await onNextSend(noura, SENDS, (call) => call.abort());
    await passOn(text);
    await expect(noura.getByText(/Couldn't reach Zemb/)).toBeVisible();
  }
  await noura.goto('/messages');
  await noura.getByText('Not sent: And at this').click();
  // One that fails again takes the place of the one above.
  const again = await holdNext(noura, SENDS);
  await tapAgain(noura, 'And at this').click();
  await again.running;
  await tapUnread(noura, button(noura, 'Delete'), 'Tap to try againAnd at this');
  again.cut();
  await expect(button(noura, 'Delete')).toHaveCount(2);
  // The one above comes down under the finger.
  await tapTwice(button(noura, 'Delete').nth(1));
  await tapAgain(noura, 'Look at this').click();
  const maya = await openAs('maya', target, DEVICE);
  // Two come from the rounds above and the third from the last try. The pattern allows the label
  // on either side of the text.
  await expect(row(maya, /Look at this.*Forwarded|Forwarded.*Look at this/)).toHaveCount(3);
  await expect(tapAgain(noura, 'Look at this')).toHaveCount(0);
});

test('an edit of a message that another device has unsent gives its words back', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('409');
  await server.people(...people);
  const address = await chatOf(server, ['noura', 'omar'], [{ by: 'noura', body: 'At six' }]);
  const noura = await openAs('noura', address, DEVICE);
  await choose(noura, 'At six', 'Edit');
  await field(noura).fill('At seven, by the sea');
  const path = address.replace('/chat/', '/api/mobile/messages/');
  const { thread } = await (await noura.request.get(path)).json();
  // The conversation was seeded with one message, so the first is the one being edited. Unsending
  // it by a direct request leaves the open page with its edit under way.
  const data = { action: 'unsend', messageId: thread.messages[0].id };
  // Should this request fail, the message would still be there and the edit would simply succeed,
  // so it is checked before going on.
  await expect(await noura.request.post(path, { data })).toBeOK();
  await button(noura, 'Send').click();
  await expect(noura.getByText('This message can no longer be edited.')).toHaveCount(1);
  await expect(field(noura)).toHaveValue('At seven, by the sea');
  // The refusal ends the edit but keeps the words. The second Send makes them a new message beside
  // the row of the unsent one.
  await button(noura, 'Send').click();
  await expect(row(noura, 'At seven, by the sea')).toHaveCount(1);
  await expect(row(noura, 'unsent')).toHaveCount(1);
});

test('photos and a recording that fail behind a closed chat wait there, and a photo taken out is not sent', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('ERR_FAILED');
  const chat = await chatFromOmar(server, 'Hello');
  const noura = await openAs('noura', '/messages', DEVICE);
  await noura.context().grantPermissions(['microphone']);
  const omar = await openAs('omar', chat, DEVICE);
  // The order matters: the request must have begun, and the chat must be closed, before the
  // failure comes. The tap on the list's notice then leads back into the chat.
  const leaveAndFail = async ({ running, cut }: Awaited<ReturnType<typeof holdNext>>, summary: string) => {
    await running;
    await goTo(noura, '/messages');
    cut();
    await noura.getByText(`Not sent: ${summary}`).click();
  };
  await noura.getByText('omar', { exact: true }).click();

  // The same picture is attached twice on purpose, so the two have to be kept apart by something
  // other than their content.
  await attachPhotos(noura, PHOTO, DUNES, PHOTO);
  const upload = await holdNext(noura, FILES);
  await button(noura, 'Send').click();
  await upload.running;
  // Taken out while the upload is held: 3 less the middle one leaves 2, and that number must
  // survive the failure, the reload and the sending.
  await button(noura, 'Remove photo').nth(1).click();
  await leaveAndFail(upload, 'Photo');
  await expect(button(noura, 'Remove photo')).toHaveCount(2);
  await noura.reload();
  await expect(button(noura, 'Remove photo')).toHaveCount(2);
  await button(noura, 'Send').click();
  await expect(button(omar, 'View photo')).toHaveCount(2);
  await expect(button(noura, 'Remove photo')).toHaveCount(0);

  const recording = await holdNext(noura, FILES);
  await attach(noura, 'Voice');
  await button(noura, 'Record').click();
  // Waits until the count begins with a digit other than 0, so that there is something recorded
  // when it is stopped.
  await noura.getByText(/Recording · [1-9]/).waitFor();
  await button(noura, 'Stop recording').click();
  await button(noura, 'Use recording').click();
  await recording.running;
  await write(noura, 'Listen to this');
  // The next words can be typed at once, too.
  await expect(field(noura)).toBeFocused();
  await expect(row(noura, /Voice message|Listen to this/)).toHaveCount(2);
  await leaveAndFail(recording, 'Voice message');
  // The recording has failed, but the words written after it went out all the same.
  await expect(row(omar, 'Listen to this')).toBeVisible();
  // Deleting asks first. After Cancel the recording must still be there to be sent again.
  await button(noura, 'Delete').click();
  await button(noura, 'Cancel').click();
  await tapAgain(noura, 'Voice message').click();
  await expect(button(omar, 'Play voice message')).toHaveCount(1);
  await expect(tapAgain(noura, 'Voice message')).toHaveCount(0);
});

test('a photo that is stuck on a dead line can be taken out, and words behind it back; the others then go out', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('status of 409');
  const chat = await chatFromOmar(server, 'Hello');
  const noura = await openAs('noura', chat, DEVICE);
  const omar = await openAs('omar', chat, DEVICE);
  // This handler never answers, so uploads neither arrive nor fail. No error will come to free
  // what waits behind them.
  await noura.route(FILES, () => {});
  await attachPhotos(noura, PHOTO);
  await write(noura, 'Look at this');
  await write(noura, 'On my way');
  await expect(noura.getByRole('img', { name: 'Sending…' })).toHaveCount(2);
  await choose(noura, 'Look at this', 'Unsend');
  await expect(row(noura, 'Look at this')).toHaveCount(0);
  await button(noura, 'Remove photo').click();
  // Only the second text is left once the first has been taken back and the photo removed. Nothing
  // before it is stuck any more, so it goes out without another tap.
  await expect(row(omar, 'On my way')).toBeVisible();
  await expect(noura.getByRole('img', { name: 'Sending…' })).toHaveCount(0);
  await expect(row(omar, 'Look at this')).toHaveCount(0);

  // Already on its way, it comes after it was taken back.
  const send = await holdNext(noura, SENDS);
  await write(noura, 'Never mind');
  await send.running;
  await choose(noura, 'Never mind', 'Unsend');
  await expect(row(noura, 'Never mind')).toHaveCount(0);
  // The held request now reaches the server after the message was taken back, and must not bring
  // it to Omar.
  send.goOn();
  await write(noura, 'See you');
  // 'See you' was sent last. Once Omar has it, a missing 'Never mind' is no longer just a matter
  // of waiting.
  await expect(row(omar, 'See you')).toBeVisible();
  await expect(row(omar, 'Never mind')).toHaveCount(0);
});

test('the words of a chat are there while its photos still come on a slow line', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('status of 404');
  const chat = await chatFromOmar(server, 'Hello');
  const noura = await openAs('noura', chat, DEVICE);
  await attachPhotos(noura, PHOTO);
  await button(noura, 'Send').click();

  // Omar starts in his list, so that the route is in place before his page asks for the photo.
  const omar = await openAs('omar', '/messages', DEVICE);
  let come = () => {};
  const slow = new Promise<void>((resolve) => {
    come = resolve;
  });
  // Before the line is good, a café's network and a gateway answer in the server's place.
  const pages = [200, 404];
  await omar.route('**/uploads/*.bin*', async (route) => {
    // The answers are used up in turn: 200 with a web page, 404, then none, from where on requests
    // wait for the line and go to the server. Even the 200 must not be kept as the photo.
    const status = pages.shift();
    if (status) return route.fulfill({ status, contentType: 'text/html', body: '<p>Our café</p>' });
    await slow;
    await route.continue();
  });
  await goTo(omar, chat);
  // Both rows have to be there before come is called, while the photo itself cannot have arrived.
  await row(omar, 'Hello').waitFor();
  await row(omar, 'Photo').waitFor();
  come();
  await expect(button(omar, 'View photo')).toHaveCount(1);
});

test('photos sent while they were still being made smaller come back with their caption after a reload', async ({
  server,
  openAs,
}) => {
  const chat = await chatFromOmar(server);
  const noura = await openAs('noura', chat, DEVICE);
  await noura.evaluate(() => {
    // The callback is never called, so making a photo smaller never ends on this page. The reload
    // further down brings the real function back, and the second Send can get through.
    HTMLCanvasElement.prototype.toBlob = () => {};
  });
  await attachPhotos(noura, PHOTO, DUNES);
  await write(noura, 'At last');
  const kept = async () =>
    (await keptFiles(noura)).filter((file) => /outgoing\/messages\/\w+\.json$/.test(file));
  // Two photos and the caption make three. Reloading before they are written would test nothing.
  await expect.poll(kept).toHaveLength(3);

  // After a power cut the browser may know of none: it writes that down up to a minute late.
  await noura.evaluate((index) => {
    for (const key of Object.keys(localStorage)) if (key.startsWith(index)) localStorage.removeItem(key);
  }, MARK);
  await noura.reload();
  await expect(button(noura, 'Remove photo')).toHaveCount(2);
  await expect(field(noura)).toHaveValue('At last');
  await button(noura, 'Send').click();
  const omar = await openAs('omar', chat, DEVICE);
  await expect(button(omar, 'View photo')).toHaveCount(2);
  await expect(row(omar, 'At last')).toHaveCount(1);
  // What has been sent must leave the disk, or the next visit would offer it again.
  await expect.poll(kept).toEqual([]);

  // Until a photo lies on the disk, a reload would lose it.
  await slowDisk(noura);
  await attachPhotos(noura, PHOTO);
  await button(noura, 'Send').click();
  await noura.getByRole('progressbar', { name: 'Sending photo' }).waitFor();
  const asked = noura.waitForEvent('dialog');
  // The timer lets evaluate return before the reload begins. Called directly, the reload would
  // hold up the very call that started it.
  await noura.evaluate(() => void setTimeout(() => location.reload()));
  await (await asked).dismiss();
});

test('a reload asks before it takes half a message, also one that was begun on an earlier visit', async ({
  server,
  openAs,
}) => {
  const chat = await chatFromOmar(server, 'Hello');
  const noura = await openAs('noura', chat, DEVICE);
  async function isAskedFor(words: string) {
    // Browsers ask before leaving only if the page has been touched, so filling the field by
    // script alone might not be enough.
    await field(noura).click();
    await field(noura).fill(words);
    const asked = noura.waitForEvent('dialog');
    await noura.evaluate(() => void setTimeout(() => location.reload()));
    // Dismissing the question keeps the page, and the words must still be in the field.
    await (await asked).dismiss();
    await expect(field(noura)).toHaveValue(words);
  }
  await isAskedFor('On my w');
  await noura.getByRole('button', { name: 'Back' }).click();
  await noura.getByRole('tab', { name: 'Inbox' }).click();
  await noura.getByRole('tab', { name: 'Messages' }).click();
  // It is no message that failed.
  await noura.getByText('Hello').click();
  await expect(field(noura)).toHaveValue('On my w');
  // The words now come from the earlier visit to this chat, and a reload has to ask for them just
  // the same.
  await isAskedFor('On my way');
});
