/*
 * Drives the settings pages in a real browser and compares what they show with what the server has
 * stored. A test creates its people on the server, opens a page signed in as one of them and works
 * it through labels and roles, so the visible wording is part of what is checked. Harder cases put
 * a route between page and server to abort, hold or replace answers. There the order counts:
 * routes and waits are set up before the click or typing that causes the request. Tests that
 * provoke failures first push a piece of the message they expect into expectedErrors.
 */
import {
  boxOf,
  button,
  comeBack,
  expect,
  glimpse,
  goTo,
  loseAnswer,
  onNextSend,
  type Page,
  signOut,
  test,
} from '../app';

/**
 * Without exact, getByLabel matches parts of a label, so 'Message PIN' would also find 'Repeat
 * Message PIN', and Playwright refuses to act on a locator with several matches.
 */
const field = (page: Page, label: string) => page.getByLabel(label, { exact: true });

/** The tunnel ends with `page.unrouteAll()`. */
async function writeInTunnel(page: Page) {
  // The field must stand before the network is cut, since a page still loading could have its own
  // reads aborted and have nothing to fill.
  await field(page, 'Bio').waitFor();
  // Chromium logs this abort as ERR_INTERNET_DISCONNECTED, the text that callers have to push into
  // expectedErrors beforehand. The open page itself survives, because the pattern covers API
  // addresses alone.
  await page.route('**/api/**', (call) => call.abort('internetdisconnected'));
  await field(page, 'Bio').fill('Written in a tunnel');
  // Waiting for the message means that a save has been tried and has failed by the time this
  // returns, so callers can restore the network knowing the text is still unsaved.
  await expect(page.getByText("Couldn't reach Zemb").first()).toBeVisible();
}

test('language, look and text size change the running app and outlive a reload', async ({
  server,
  openAs,
}) => {
  await server.people({ username: 'noura' });
  // A section that another version has: all the others stand in the list.
  const page = await openAs('noura', '/settings/of-tomorrow');
  await button(page, 'Appearance and language').click();
  await page.getByRole('tab', { name: 'Dark' }).click();
  await field(page, '20 pt').click();
  await page.getByRole('tab', { name: 'العربية' }).click();
  // Finding this text shows that the language changed. A locator is looked up anew at each use, so
  // the same one also checks the document after the reload.
  const sample = page.getByText('إذا حبيبك عسل لا تلحسه كله');
  await expect(sample).toHaveCSS('font-size', '20px');
  await page.reload();
  await expect(sample).toHaveCSS('font-size', '20px');
  // Each channel has to be in the two hundreds, which means nearly white letters and hence the
  // dark look: rgb(236, 237, 238) passes, rgb(17, 24, 39) does not.
  await expect(sample).toHaveCSS('color', /^rgb\(2\d\d, 2\d\d, 2\d\d\)$/);
});

test('the button that enlarges the text stays under the finger that taps it again', async ({
  server,
  openAs,
}) => {
  await server.people({ username: 'noura' });
  const page = await openAs('noura', '/settings/appearance');
  // The size is set before the button is measured, because a later resize could move it.
  await page.setViewportSize({ width: 360, height: 640 });
  const larger = button(page, 'Larger text');
  // A trial click scrolls the button into view and waits until it is still, without pressing it.
  // The box measured next is therefore final, and the text size has not changed yet.
  await larger.click({ trial: true });
  // The position is taken once. The taps below go to these bare coordinates instead of the
  // locator, so a button that moved away would be missed and the size would stop growing.
  const { x, y, width, height } = await boxOf(larger);
  // One tap adds one point: the first has to show 16 pt and the fifth 20 pt. Waiting for the
  // number keeps a tap from coming before the previous one has taken effect.
  for (const size of [16, 17, 18, 19, 20]) {
    await page.touchscreen.tap(x + width / 2, y + height / 2);
    await expect(page.getByText(`${size} pt`, { exact: true })).toBeVisible();
    // Polled because the layout may settle after the number has changed. Rounding forgives a
    // fraction: 0.4 px further down counts as 0, 0.6 px as 1.
    await expect.poll(async () => Math.round((await boxOf(larger)).y - y)).toBe(0);
  }
});

test('an older tab follows the choices of a newer one, and does not undo them', async ({
  server,
  openAs,
}) => {
  await server.people({ username: 'noura' });
  const older = await openAs('noura', '/settings/appearance');
  // A page from the same context shares cookies and localStorage with the first, so this is a
  // second tab of one signed-in browser, not a second device.
  const newer = await older.context().newPage();
  await newer.goto('/settings/appearance');
  await newer.getByRole('tab', { name: 'Dark' }).click();
  await field(newer, '20 pt').click();
  await newer.getByRole('tab', { name: 'العربية' }).click();
  // Requests made this way carry the context's cookies but bypass the page, so they show the
  // server's state and not what a tab believes.
  const settings = async () => (await (await older.request.get('/api/mobile/preferences')).json()).settings;
  const chosen = { theme: 'original-dark', locale: 'ar-SA', textSize: 20 };
  // The newer tab's choices must have reached the server before the older tab is made to compare,
  // or it would find nothing new there.
  await expect.poll(settings).toMatchObject(chosen);
  await expect(older.getByText('إذا حبيبك عسل لا تلحسه كله')).toHaveCSS('font-size', '20px');
  // The wait starts before the event is fired, as the answer could otherwise arrive unnoticed.
  const compared = older.waitForResponse('**/api/mobile/preferences');
  // Imitates a return to the tab by firing the event by hand; the tab's actual visibility does not
  // change.
  await older.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await compared;
  // What it sends would follow on its heels.
  await older.getByRole('tab', { name: 'فاتح' }).click();
  // The older tab changes the theme alone. Had it sent its whole former state, locale and textSize
  // would fall back from 'ar-SA' and 20 to what it started with.
  await expect.poll(settings).toMatchObject({ ...chosen, theme: 'original' });
});

test('of a language chosen twice quickly the last one stays, however slow the server is', async ({
  server,
  openAs,
}) => {
  await server.people({ username: 'noura' });
  const page = await openAs('noura', '/settings/appearance');
  // The empty function satisfies the type checker. The Promise constructor runs its callback at
  // once, so answer already is the resolver when the next statement begins.
  let answer = () => {};
  const held = new Promise<void>((resolve) => {
    answer = resolve;
  });
  await page.route('**/api/mobile/settings', async (route) => {
    // Saves wait while reads pass. Once the promise is resolved it stays so, and later saves go
    // through without delay.
    if (route.request().method() === 'POST') await held;
    await route.continue();
  });
  // An answer that still carries the Arabic locale does not count; the wait ends with the one in
  // which the server reports 'en'.
  const synced = page.waitForResponse(
    async (response) =>
      response.url().endsWith('/api/mobile/preferences') && (await response.json()).settings?.locale === 'en',
  );
  const arabic = page.getByRole('tab', { name: 'العربية' });
  const english = page.getByRole('tab', { name: 'English' });
  await arabic.click();
  // The tab is selected although its save is still held, so the page does not wait for the server.
  // Checking it here also makes sure that the two clicks count as two choices.
  await expect(arabic).toHaveAttribute('aria-selected', 'true');
  await english.click();
  await expect(english).toHaveAttribute('aria-selected', 'true');
  // Released after both clicks, so the Arabic save completes when English has already been chosen.
  answer();
  await synced;
  await expect(page.getByText('Saved.')).toBeVisible();
  // Checked again after the sync, because a late answer to the Arabic choice could have switched
  // the page back.
  await expect(english).toHaveAttribute('aria-selected', 'true');
});

test('what was typed without a connection is saved after the switch that finds it again', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('ERR_INTERNET_DISCONNECTED');
  await server.people({ username: 'noura' });
  const page = await openAs('noura', '/settings/profile');
  await writeInTunnel(page);
  await page.unrouteAll();
  // The bio is not touched again. Saving a different setting is what has to bring the waiting text
  // along.
  await page.getByRole('switch', { name: 'Hide my age' }).click();
  // page.request is not subject to page.route, so this reads the stored bio whatever routes the
  // page has.
  const stored = async () => (await (await page.request.get('/api/mobile/settings')).json()).profile.bio;
  await expect.poll(stored).toBe('Written in a tunnel');
  await expect(page.getByText('Saved.')).toBeVisible();
});

test('words from a tunnel and newer ones from another device: their writer chooses', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('ERR_INTERNET_DISCONNECTED');
  await server.people({ username: 'noura' });
  const page = await openAs('noura', '/settings/profile');
  await writeInTunnel(page);
  // Written while the page's own requests are still aborted, so the page cannot learn of the newer
  // bio before it comes back.
  await server.callAs('noura', 'settings', { action: 'profile', input: { bio: 'Written at home' } });
  await page.unrouteAll();
  await comeBack(page);
  const question = page.getByRole('alertdialog');
  await expect(question).toContainText('Written at home');
  // A slip beside it decides nothing.
  await page.mouse.click(5, 5);
  // That the button can still be clicked shows the question outlived the click beside it. This
  // choice drops the tunnel text and puts the other device's text into the field.
  await question.getByRole('button', { name: 'Keep that one' }).click();
  await expect(field(page, 'Bio')).toHaveValue('Written at home');
  await expect(page.getByText('Saved.')).toBeVisible();
});

test('typing is saved by itself, with a refusal in between', async ({ server, openAs, expectedErrors }) => {
  expectedErrors.push('/api/mobile/settings');
  await server.people({ username: 'noura' });
  const page = await openAs('noura', '/settings/profile');
  // Six characters of the ten that the format needs, so the date is refused. The bio typed
  // straight after it has to be stored all the same.
  await field(page, 'Birthday · YYYY-MM-DD').fill('1990-0');
  await field(page, 'Bio').fill('Dates and coffee');
  await expect(page.getByText('Enter your date of birth.')).toBeVisible();
  const stored = async () => (await (await page.request.get('/api/mobile/settings')).json()).profile.bio;
  await expect.poll(stored).toBe('Dates and coffee');
  // What is saved beside it does not hide that it is not.
  const saved = page.waitForResponse((answer) => !!answer.request().postData()?.includes('Gryffindor fan'));
  await field(page, 'Flair').fill('Gryffindor fan');
  // The error is looked for after this answer, since a successful save of another field is the
  // moment at which it might be wiped away.
  await saved;
  await expect(page.getByText('Enter your date of birth.')).toBeVisible();
  await field(page, 'Birthday · YYYY-MM-DD').fill('1990-02-03');
  await expect(page.getByText('Saved.')).toBeVisible();
  // With times set to 1 a single request gets the 503. The next one reaches the server, which lets
  // the save on leaving succeed.
  await page.route('**/mobile/settings', (call) => call.fulfill({ status: 503, json: {} }), { times: 1 });
  await field(page, 'Bio').fill('Dates and tea');
  await expect(page.getByText('The request failed (503)')).toBeVisible();
  await button(page, 'Back').click();
  await expect.poll(stored).toBe('Dates and tea');
  // A full load discards what the running page remembers, so the value below comes from the
  // server.
  await page.goto('/settings/profile');
  await expect(field(page, 'Bio')).toHaveValue('Dates and tea');
  // On a slow phone the first try begins before the page is left.
  await page.route('**/mobile/settings', (call) =>
    call.request().method() === 'POST' ? call.abort() : call.fallback(),
  );
  // The route above aborts saves but lets reads fall through, so the form can be opened again
  // while nothing can be stored.
  await field(page, 'Bio').fill('Gone at once');
  await button(page, 'Back').click();
  const tryAgain = page.getByRole('alertdialog').getByRole('button', { name: 'Try again' });
  await expect(tryAgain).toBeVisible();
  // A slip beside the question loses nothing.
  await page.mouse.click(5, 5);
  await expect(tryAgain).toBeHidden();
  await goTo(page, '/settings/profile');
  // The server still holds 'Dates and tea', as the saves since were aborted. This text can
  // therefore come only from what the page has kept.
  await expect(field(page, 'Bio')).toHaveValue('Gone at once');
  await button(page, 'Back').click();
  await expect(tryAgain).toBeVisible();
  // The route has to go before the retry, which would otherwise be aborted like the tries before
  // it.
  await page.unroute('**/mobile/settings');
  await tryAgain.click();
  await expect.poll(stored).toBe('Gone at once');
});

test('a choice whose answer was lost is saved, and nobody is told to make it again', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('net::ERR_FAILED');
  await server.people({ username: 'noura' });
  const page = await openAs('noura', '/settings/privacy');
  const hidden = page.getByRole('switch', { name: 'Hide my city' });
  // Armed before the click, so that it catches the save of this switch. The dot in the pattern
  // stands for the slash of the path.
  await loseAnswer(page, /mobile.settings$/);
  await hidden.click();
  await expect(page.getByText('Saved.')).toBeVisible();
  await expect(hidden).toBeChecked();
  await expect(page.getByText("Couldn't reach Zemb")).toBeHidden();
});

test('a username that the account has by now shows once it is asked for again', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  // The browser logs a 422 answer as a failed resource with the status in its text.
  expectedErrors.push('status of 422');
  await server.people({ username: 'noura' });
  const page = await openAs('noura', '/settings/account');
  // As it comes out of an Arabic text.
  await field(page, 'New username').fill('\u200fnoura_new');
  // As by a first try whose answer was lost.
  await server.callAs('noura', 'settings', { action: 'username', username: 'noura_new' });
  // The account already bears the new name on the server while the page still shows the old one.
  // The typed name also starts with U+200F, an invisible right-to-left mark, which must not make
  // it count as a different name.
  await button(page, 'Change username').click();
  // The button in the dialog has the same label as the one that opened it, hence the search within
  // the dialog.
  await page.getByRole('alertdialog').getByRole('button', { name: 'Change username' }).click();
  await expect(page.getByText('This is your username already.')).toBeVisible();
  await expect(page.getByText('@noura_new', { exact: true })).toBeVisible();
});

test('what was typed and saved here does not undo what another device has changed since', async ({
  server,
  openAs,
}) => {
  await server.people({ username: 'noura' });
  const page = await openAs('noura', '/settings/profile');
  const stored = async () => (await (await page.request.get('/api/mobile/settings')).json()).profile;
  await field(page, 'Display name').fill('Noura');
  // This save must be finished before the other device writes, or 'Noura' could arrive last and
  // replace 'Noura K.' by mere timing.
  await expect(page.getByText('Saved.')).toBeVisible();
  await server.callAs('noura', 'settings', { action: 'profile', input: { displayName: 'Noura K.' } });
  await field(page, 'Bio').fill('Dates and coffee');
  await expect.poll(async () => (await stored()).bio).toBe('Dates and coffee');
  // Read once the bio is stored, so the request that might have carried the stale 'Noura' along
  // has already been handled.
  expect((await stored()).displayName).toBe('Noura K.');
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await expect(field(page, 'Display name')).toHaveValue('Noura K.');
  // What it had here before is new again.
  await field(page, 'Display name').fill('Noura');
  // 'Noura' equals what this page sent at the start. A page that skips values it has sent before
  // would leave 'Noura K.' in place.
  await expect.poll(async () => (await stored()).displayName).toBe('Noura');
});

test('a text that is put back while another one is being saved stays, though its writer leaves', async ({
  server,
  openAs,
}) => {
  await server.people({ username: 'noura' });
  const page = await openAs('noura', '/settings/profile');
  await field(page, 'Bio').fill('Coffee');
  await expect(page.getByText('Saved.')).toBeVisible();
  let letThrough = () => {};
  const held = new Promise<void>((resolve) => {
    letThrough = resolve;
  });
  // The method is checked because the same address also serves reads.
  const sent = page.waitForRequest((call) => call.method() === 'POST' && /mobile.settings$/.test(call.url()));
  await onNextSend(page, '**/api/mobile/settings', (call) => held.then(() => call.continue()));
  await field(page, 'Bio').fill('Tea');
  const saving = await sent;
  // The server has 'Coffee' and 'Tea' is on its way. Compared with the stored text, the field
  // looks unchanged, yet without another save 'Tea' would win on arrival.
  await field(page, 'Bio').fill('Coffee');
  await button(page, 'Back').click();
  // The form must be gone before the held save is released, so that the correction has to happen
  // after its writer has left.
  await expect(field(page, 'Bio')).toBeHidden();
  letThrough();
  // From here on the server has dealt with 'Tea'. Polling earlier could be satisfied by the first
  // 'Coffee', before anything was put right.
  await saving.response();
  const stored = async () => (await (await page.request.get('/api/mobile/settings')).json()).profile.bio;
  await expect.poll(stored).toBe('Coffee');
});

test('nobody is told that a text was not saved which a newer one has replaced meanwhile', async ({
  server,
  openAs,
}) => {
  await server.people({ username: 'noura' });
  const page = await openAs('noura', '/settings/profile');
  await field(page, 'Bio').waitFor();
  let letThrough = () => {};
  const held = new Promise<void>((resolve) => {
    letThrough = resolve;
  });
  const sent = page.waitForRequest((call) => call.method() === 'POST' && /mobile.settings$/.test(call.url()));
  // Holds back the save of 'Coffee', so the longer text typed later can overtake it.
  await onNextSend(page, '**/api/mobile/settings', (call) => held.then(() => call.continue()));
  await field(page, 'Bio').fill('Coffee');
  const stuck = await sent;
  await button(page, 'Back').click();
  await goTo(page, '/settings/profile');
  await field(page, 'Bio').fill('Coffee and tea');
  const stored = async () => (await (await page.request.get('/api/mobile/settings')).json()).profile.bio;
  await expect.poll(stored).toBe('Coffee and tea');
  await expect(page.getByText('Saved.')).toBeVisible();
  letThrough();
  // response() gives null for a request that failed, hence the question mark; finished() waits for
  // the whole body.
  await (await stuck.response())?.finished();
  // toBeHidden passes at once when there is no dialog, so a late one is given time to appear
  // first.
  await page.waitForTimeout(300);
  await expect(page.getByRole('alertdialog')).toBeHidden();
  expect(await stored()).toBe('Coffee and tea');
});

test('what the server answers late moves nothing under the finger', async ({ server, openAs }) => {
  await server.people({ username: 'noura' });
  const page = await openAs('noura', '/settings');
  // A row names a section, the request in it that is made slow, and a control whose position must
  // not change when the answer comes.
  for (const [section, late, target] of [
    ['Notifications and sounds', '**/android-push', page.getByRole('switch', { name: 'Sound effects' })],
    ['Email and password', '**/friendship-history', button(page, 'Activity history')],
  ] as const) {
    let answer = () => {};
    const held = new Promise<void>((resolve) => {
      answer = resolve;
    });
    await page.route(late, (call) => held.then(() => call.continue()));
    const asked = page.waitForRequest(late);
    const answered = page.waitForResponse(late);
    await button(page, section).click();
    // Makes sure that the slow request is really under way before the position is taken.
    await asked;
    // Started but not awaited, so that answer() is reached even if boxOf has to wait for the
    // control to appear. The pause below gives it time to measure before the answer.
    const early = boxOf(target);
    await page.waitForTimeout(300);
    answer();
    await (await answered).finished();
    const first = await early;
    await expect(target).toBeEnabled();
    await page.waitForTimeout(300);
    // The second argument puts the section's name into the failure message. The comparison is
    // exact, without rounding.
    expect((await boxOf(target)).y, section).toBe(first.y);
    await button(page, 'Back').click();
    await expect(button(page, section)).toBeVisible();
  }
});

test('a photo, two teams and a favourite are chosen and kept', async ({ server, openAs }) => {
  await server.people({ username: 'noura' });
  await server.door('features', { name: 'two_teams', enabled: true });
  const page = await openAs('noura', '/settings/profile');
  // The event is awaited before the click, since a chooser that opens with nobody listening would
  // be missed.
  const choosing = page.waitForEvent('filechooser');
  await button(page, 'Change profile photo').click();
  await (await choosing).setFiles('server/demo/pictures/stickers/fox.webp');
  const photo = page.locator('img[src*="/uploads/"]');
  await expect(photo).toBeVisible();

  await button(page, 'Football').click();
  // 'Oasis Rovers' is ticked second, so the request that mentions it is the save that follows both
  // clicks.
  const saved = page.waitForResponse((answer) => !!answer.request().postData()?.includes('Oasis Rovers'));
  for (const team of ['Club 1905', 'Oasis Rovers']) await page.getByRole('checkbox', { name: team }).click();
  // With two teams ticked the remaining boxes are locked, which is how the limit of two shows.
  await expect(page.getByRole('checkbox', { checked: false }).first()).toBeDisabled();
  await saved;
  await page.keyboard.press('Escape');
  // As low as over a phone's keyboard. What is found comes into sight below its field.
  await page.setViewportSize({ width: 390, height: 240 });
  await field(page, 'Search favorite movie').fill('The Last Lighthouse');
  // A ratio of 1 asks for the whole button within the 240 px of height. The check does not scroll,
  // so the page has to bring it into sight by itself.
  await expect(button(page, 'The Last Lighthouse')).toBeInViewport({ ratio: 1 });
  await button(page, 'The Last Lighthouse').click();
  await expect(button(page, 'Clear favorite')).toBeVisible();

  await page.reload();
  await expect(photo).toBeVisible();
  await expect(button(page, 'Football')).toContainText('Club 1905 · Oasis Rovers');
  await button(page, 'Clear favorite').click();
  await expect(page.getByText('The Last Lighthouse')).toBeHidden();
});

test('settings show the name that was typed last, clear the cache, and switch the girls-only access by five taps', async ({
  server,
  openAs,
}) => {
  await server.people({ username: 'noura', gender: 'female' });
  const page = await openAs('noura', '/settings');
  await button(page, 'Profile').click();
  await field(page, 'Display name').fill('Noura K.');
  // It is saved as she leaves.
  await button(page, 'Back').click();
  await expect(button(page, 'Edit profile')).toContainText('Noura K.');
  await button(page, 'Clear cache').click();
  await expect(page.getByText('Cache cleared.')).toBeVisible();
  await button(page, 'About Zemb').click();
  const version = page.getByRole('button', { name: /^Version / });
  // The five taps are handed over as a function, so that glimpse can start looking before they
  // happen. clickCount makes them one quick series.
  await glimpse(page, 'Girls-only access disabled', () => version.click({ clickCount: 5 }));
});

test('a Message PIN is set, and changed only by who knows it', async ({ server, openAs, expectedErrors }) => {
  expectedErrors.push('Failed to load resource');
  await server.people({ username: 'noura' });
  const page = await openAs('noura', '/settings/message-pin');
  for (const label of ['Message PIN', 'Repeat Message PIN']) await field(page, label).fill('1357');
  // Both entries match, yet the button stays locked until the switch is on.
  await expect(button(page, 'Set permanent Message PIN')).toBeDisabled();
  await page.getByRole('switch').click();
  await button(page, 'Set permanent Message PIN').click();
  // Six digits after a first PIN of four, so both lengths have to be accepted.
  for (const label of ['New Message PIN', 'Repeat new Message PIN']) await field(page, label).fill('975310');
  await field(page, 'Current Message PIN').fill('0000');
  await button(page, 'Change PIN').click();
  await expect(page.getByRole('status')).toContainText('PIN');
  // The refusal of the wrong current PIN leaves the new one in its field, so one field is enough
  // for the second try.
  await expect(field(page, 'New Message PIN')).toHaveValue('975310');
  await field(page, 'Current Message PIN').fill('1357');
  await button(page, 'Change PIN').click();
  await expect(page.getByText('Your Message PIN was changed.')).toBeVisible();
});

test('a private profile hides its bio from a stranger', async ({ server, openAs }) => {
  await server.door('people', { people: [{ username: 'noura' }, { username: 'omar' }], strangers: true });
  await server.callAs('noura', 'settings', { action: 'profile', input: { bio: 'Dates and coffee' } });
  const noura = await openAs('noura', '/settings/privacy');
  const omar = await openAs('omar', '/profile/noura');
  // Seen once while the profile is open to strangers; otherwise its absence later would prove
  // nothing.
  await expect(omar.getByText('Dates and coffee')).toBeVisible();
  await noura.getByRole('switch', { name: 'Private profile' }).click();
  await expect(noura.getByRole('switch', { name: 'Private profile' })).toBeChecked();
  await omar.reload();
  // The name is awaited first, because a page that is still loading has no bio either and would
  // pass the next check too early.
  await expect(omar.getByText('noura').first()).toBeVisible();
  await expect(omar.getByText('Dates and coffee')).toBeHidden();
});

test('an export is downloaded, and gone after signing out', async ({ server, openAs, expectedErrors }) => {
  expectedErrors.push('net::ERR_FAILED');
  await server.people({ username: 'noura' });
  const page = await openAs('noura', '/settings');
  // Counts the archives the page keeps, recognised by localStorage keys that end in '.zip'.
  const archives = () =>
    page.evaluate(() => Object.keys(localStorage).filter((key) => key.endsWith('.zip')).length);
  await button(page, 'Your data').click();
  // Stands for a public network's login page: status 200, but HTML. It must be reported as a
  // failed connection and not be kept as an archive.
  const café = { contentType: 'text/html', body: '<p>Log in to our café</p>' };
  await page.route('**/api/export*', (call) => call.fulfill(café), { times: 1 });
  await button(page, 'Download my data').click();
  await expect(page.getByText(/Couldn't reach Zemb/)).toBeVisible();
  expect(await archives()).toBe(0);
  // Whoever has left by the time that one fails reads which.
  let breakOff = () => {};
  // breakOff does nothing until the request is intercepted; then it becomes the abort of that
  // request. This is why the request is awaited before leaving the page.
  await page.route('**/api/export*', (call) => (breakOff = () => call.abort()), { times: 1 });
  const asked = page.waitForRequest('**/api/export*');
  await button(page, 'Download my data').click();
  await asked;
  await page.goBack();
  breakOff();
  await expect(page.getByRole('alertdialog', { name: 'Could not download your data.' })).toBeVisible();
  await button(page, 'Cancel').click();
  await button(page, 'Your data').click();
  const download = page.waitForEvent('download');
  await button(page, 'Download my data').click();
  expect((await download).suggestedFilename()).toBe('zemb-account-export.zip');
  expect(await archives()).toBe(1);
  await page.goBack();
  await signOut(page);
  // Polled, since the archive may go a moment after signing out has finished.
  await expect.poll(archives).toBe(0);
});

test('a second browser is locked, unlocks with the PIN, and after its removal reads nothing new', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  // The removed device is refused.
  expectedErrors.push('Failed to load resource');
  await server.people({ username: 'noura' }, { username: 'omar' });
  const id = await server.conversation({
    members: ['omar', 'noura'],
    lines: [{ by: 'omar', body: 'Meet at the gate' }],
  });
  const phone = await openAs('noura', '/settings', { messages: true });
  const laptop = await openAs('noura', '/settings/message-pin');
  await expect(button(laptop, 'Unlock history')).toBeDisabled();
  const sent: string[] = [];
  // Listens from before the PIN is typed, so the unlocking itself is among the collected bodies.
  // Requests without a body add an empty string.
  laptop.on('request', (call) => sent.push(call.postData() ?? ''));
  await field(laptop, 'Message PIN').fill('2468');
  await button(laptop, 'Unlock history').click();
  await expect(button(laptop, 'Change PIN')).toBeVisible();
  await laptop.goto(`/chat/${id}`);
  await expect(laptop.getByText('Meet at the gate')).toBeVisible();
  // As a value of its own: the digits alone turn up among random bytes.
  const thePin = /"2468"|":2468\b/;
  // latin1 turns each byte into one character, so binary data can be searched too. The pattern
  // finds "2468" in quotes or ":2468 as a number, but not ":24680, where no word boundary follows
  // the 8.
  expect([sent.join(), server.kept().toString('latin1')].some((seen) => thePin.test(seen))).toBe(false);

  await phone.goto('/settings/message-pin');
  await expect(phone.getByText('New', { exact: true })).toBeVisible();
  await button(phone, 'Remove').last().click();
  await phone.getByRole('alertdialog').getByRole('button', { name: 'Remove' }).click();
  await expect(phone.getByText('New', { exact: true })).toBeHidden();
  const omar = await openAs('omar', `/chat/${id}`, { messages: true });
  await omar.getByRole('textbox').fill('Only for the phone');
  await button(omar, 'Send').click();
  await phone.goto(`/chat/${id}`);
  await expect(phone.getByText('Only for the phone')).toBeVisible();
  // The phone has just read the message, so it did reach the server. The laptop, still on the chat
  // it opened earlier, shows it as locked because it was removed, not because nothing was sent.
  await expect(laptop.getByText(/This message is locked/)).toBeVisible();
  await expect(laptop.getByText('Only for the phone')).toBeHidden();
  await laptop.goto('/messages');
  await expect(button(laptop, 'Unlock history')).toBeVisible();
});

test('a new address holds once both mailboxes have answered, in one field', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  expectedErrors.push('net::ERR_FAILED');
  await server.people({ username: 'noura', email: 'old@demo.example' });
  const page = await openAs('noura', '/settings/account');
  const enter = async (code: string) => {
    await page.getByLabel('Email verification code').fill(code);
    await page.getByRole('button', { name: 'Confirm email' }).click();
  };
  await page.getByLabel('New email address').fill('new@demo.example');
  const status = page.getByRole('status').first();
  // The request is carried out on the server and then its answer is thrown away: the mail goes out
  // while the page sees a failure.
  await page.route(/mobile.settings$/, (call) => call.fetch().then(() => call.abort()));
  await page.getByRole('button', { name: 'Send verification code' }).click();
  await expect(status).toContainText("Couldn't reach Zemb");
  // This code belongs to the first request. It is entered after the second one, so asking again
  // must leave it valid.
  const code = await server.mailed('old@demo.example');
  // Waits for route handlers that are still running, so that none aborts a request after this
  // point.
  await page.unrouteAll({ behavior: 'wait' });
  await page.getByRole('button', { name: 'Send verification code' }).click();
  await expect(status).toContainText('Now enter the code that we sent to old@demo.example.');
  await enter(code);
  await expect(status).toContainText('Now enter the code that we sent to new@demo.example.');
  await expect(page.getByText('old@demo.example')).toBeVisible();
  // The field has to be empty again, because the code from the second mailbox goes into the same
  // one.
  await expect(page.getByLabel('Email verification code')).toHaveValue('');
  await enter(await server.mailed('new@demo.example'));
  await expect(status).toHaveText('Saved.');
  await expect(page.getByText('new@demo.example')).toBeVisible();
});
