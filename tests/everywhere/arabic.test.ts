/*
 * Checks how the app treats Arabic, both as the language of the reader and as text among English
 * words. Some tests compare the wording and the names that a screen reader gets. The others
 * measure on the page where single letters and words stand, because the text content is the same
 * whether it is laid out well or badly.
 */
import { boxOf, button, expect, type Page, publish, test } from '../app';

test('a refusal and a lost connection are told in the language of the reader', async ({
  server,
  openAs,
  expectedErrors,
}) => {
  // The profile that both ask for does not exist, so its failed request is part of the test.
  expectedErrors.push('profiles/nobody_here');
  await server.people({ username: 'noura' }, { username: 'omar' });
  const noura = await openAs('noura', '/profile/nobody_here');
  const omar = await openAs('omar', '/profile/nobody_here', { locale: 'ar' });
  await expect(noura.getByText('There is nobody by this name.')).toBeVisible();
  await expect(omar.getByText('ما فيه أحد بهذا الاسم.')).toBeVisible();

  // Just the requests for profiles are cut off. The page itself still loads and can tell of the
  // failure in Arabic.
  await omar.route('**/api/mobile/profiles/**', (route) => route.abort());
  await omar.reload();
  await expect(omar.getByText('ما قدرنا نوصل لزمب. تأكد من النت وحاول مرة ثانية.')).toBeVisible();
});

test('a screen reader names icons and fields in the language of the reader', async ({ server, openAs }) => {
  await server.people({ username: 'noura' });
  const page = await openAs('noura', '/', { locale: 'ar' });
  await publish(page, { body: 'Good morning' });
  await page.reload();
  await expect(button(page, 'تفاعل أو رد. 0')).toBeVisible();
  const create = button(page, 'أنشئ ثوت');
  // The name says what the button does, and this second text is read out as its description, so
  // both need a translation.
  await expect(create).toHaveAccessibleDescription('افتح كاميرا البوف');
  await create.click();
  await expect(page.getByRole('dialog', { name: 'قائمة الإنشاء' })).toBeVisible();
  await page.goto('/composer');
  await expect(page.getByRole('textbox', { name: 'التعليق' })).toBeVisible();
});

test('what somebody typed runs as it did in their field', async ({ server, openAs }) => {
  await server.people({ username: 'noura' });
  const page = await openAs('noura');
  // The first letter with a direction decides: "I" makes the first text run left to right, and the
  // Arabic word makes the second run right to left, though both hold the same words.
  for (const [bio, direction] of [
    ['I love قهوة!', 'ltr'],
    ['قهوة I love!', 'rtl'],
  ]) {
    await server.callAs('noura', 'settings', { action: 'profile', input: { bio } });
    await page.goto('/profile/me');
    await expect(page.getByText(bio)).toHaveCSS('direction', direction);
  }
});

test('a handle among Arabic words has its sign in front', async ({ server, openAs }) => {
  await server.people({ username: 'noura' });
  await server.callAs('noura', 'settings', { action: 'profile', input: { bio: 'أخت @sami' } });
  const page = await openAs('noura', '/profile/me');
  // The sign has no direction of its own. In a line that runs right to left it would be drawn to
  // the right of the name, as in "sami@", while the text stays the same. Hence the left edges of
  // both characters are compared.
  const [sign, letter] = await page.getByText('أخت').evaluate(({ firstChild }) =>
    ['@', 's'].map((character) => {
      const range = document.createRange();
      // The first "s" is surely that of the handle, since the word before it is Arabic.
      const place = firstChild!.nodeValue!.indexOf(character);
      range.setStart(firstChild!, place);
      range.setEnd(firstChild!, place + 1);
      return range.getBoundingClientRect().x;
    }),
  );
  expect(sign).toBeLessThan(letter);
});

test('a name in a row keeps the dots of its last letter', async ({ server, openAs }) => {
  await server.people({ username: 'noura' }, { username: 'ali', displayName: 'علي' });
  const page = await openAs('noura', '/friends');
  const name = page.getByText('علي');
  // Photographs the name with the given overflow; an empty string takes the inline style away, so
  // the app's own rule applies. If both pictures are equal, that rule cuts nothing off.
  async function picture(overflow: string) {
    const { x, y, width, height } = await boxOf(name);
    await name.evaluate((text, overflow) => Object.assign(text.style, { overflow }), overflow);
    // The dots of the last letter hang below the line, so the picture reaches 4 pixels further
    // down than the box.
    return page.screenshot({ clip: { x, y, width, height: height + 4 } });
  }
  // A row that still fades in, or gets its font, looks another way each time.
  const isWhole = async () => (await picture('')).equals(await picture('visible'));
  await expect.poll(isWhole).toBe(true);
});

test('the lines of a card begin on one side, whatever the name is written in', async ({ server, openAs }) => {
  await server.people({ username: 'noura', displayName: 'نورة' });
  const page = await openAs('noura', '/wrapped');
  // The value must be "left" itself: "start" would follow the direction of the name and could put
  // this line on the other side.
  await expect(page.getByText('نورة')).toHaveCSS('text-align', 'left');
});

test('a long Arabic text behind English words is cut off at its end', async ({ server, openAs }) => {
  const body = 'بكرة الساعة خمسة عند المدخل الشمالي، لا تتأخرين لأن الحجز ينتهي بعد ربع ساعة';
  await server.people({ username: 'noura' }, { username: 'sami' });
  // The message is sent with a line break after the comma. Searching for the body with its space
  // still finds it, because getByText treats any white space alike.
  await server.conversation({
    members: ['noura', 'sami'],
    lines: [{ by: 'noura', body: body.replace('، ', '،\n') }],
  });
  const page = await openAs('noura', '/messages', { messages: true });
  // Arabic begins at the right, so a text cut off at the wrong end would have its first word
  // beyond the right edge of the surrounding div. One pixel is allowed for rounding.
  const isFirstWordSeen = (page: Page) =>
    page
      .getByText(body)
      .last()
      .evaluate((text) => {
        const words = document.createTreeWalker(text, NodeFilter.SHOW_TEXT).nextNode()!;
        const word = document.createRange();
        word.setStart(words, words.nodeValue!.indexOf('بكرة'));
        word.setEnd(words, words.nodeValue!.indexOf(' الساعة'));
        const { right } = text.closest('div')!.getBoundingClientRect();
        return word.getBoundingClientRect().right <= right + 1;
      });
  await expect.poll(() => isFirstWordSeen(page)).toBe(true);
  // Less than 30 pixels high means a single line, in spite of the line break in the message.
  expect((await boxOf(page.getByText(body).last())).height).toBeLessThan(30);
  // The same text again, now as the name of a place on the timeline.
  await publish(page, { body: '', checkin: { place: body } });
  await page.goto('/');
  await expect.poll(() => isFirstWordSeen(page)).toBe(true);
});
