/*
 * Opens every route of the app and checks that something is drawn. The paths come from the route
 * files themselves, so a new screen is covered without being listed. One test walks through all of
 * them in two languages with an id that does not exist; the other opens those that take ids with
 * records fetched from the server and waits for their content. Both return home after each screen,
 * so that one does not stand on top of the next.
 */
import { router } from 'expo-router';
import { type ArcadeRoom, ROOMS } from '@/android/arcade/table/room';
import type { ConversationList } from '@/messages/state/records';
import type { StatusReport } from '@/support/status/report';
import { SUPPORT } from '@/support/threads/conversation';
import type { FeedPage } from '@/timeline/post';
import { go, openAs, press, request, routes, screen, see, server, settle, shown, type } from './phone';

/**
 * Global, so that both ids of `/title/[kind]/[id]` are replaced. Use it with `replace` and
 * `match`: `test` would carry its position over to the next path.
 */
const ID = /\[\w+\]/g;

const paths = routes
  .keys()
  .filter((file) => !/\/(_layout|\+native-intent)\./.test(file))
  .map((file) => file.replace(/^\.|(\/index)?\.tsx$/g, '') || '/');

async function goHome() {
  // Dismissing is asked for only where there is a screen to dismiss.
  if (router.canDismiss()) router.dismissAll();
  await settle();
}

test.each(['en', 'ar'] as const)(
  'every route opens in %s, also for an id that does not exist',
  async (locale) => {
    await openAs('noura_k', '/', { locale });
    for (const address of paths.map((path) => path.replace(ID, 'unknown'))) {
      await go(address);
      // The address stands on both sides so that a failure names its route.
      expect({ address, drawn: screen.queryAllByText(/./).length > 0 }).toEqual({ address, drawn: true });
      await goHome();
    }
  },
);

/** For each route that takes ids: those of something that Maya can open, and what shows that it has come. */
async function examples(): Promise<Record<string, [ids: string[], content: string | RegExp]>> {
  // A silence of the server is an incident.
  await server.door('clock', { advanceMs: 180_000 });
  // Must follow the step of the clock, for `incidents[0]` below relies on the silence of three
  // minutes.
  const { incidents = [] } = await request<StatusReport>('/api/mobile/status?history=true');
  const { rooms } = await request<{ rooms: ArcadeRoom[] }>(ROOMS);
  const table = rooms.find(({ game }) => game === 'ludo')!;
  const { threads } = await request<ConversationList>('/api/mobile/messages');
  const { posts } = await request<FeedPage>('/api/mobile/feed');
  const post = posts.find(({ body }) => body.startsWith('سهرة بنات الخميس'))!;
  const support = await request<{ threadId: string }>(SUPPORT, { method: 'POST', body: { action: 'open' } });
  // The ids stand in the order of their places in the path.
  return {
    '/arcade/offline/[game]': [['tictactoe'], 'المربع 5'],
    '/arcade/room/[id]': [[table.code], new RegExp(table.code)],
    '/arcade/solo/[game]': [['solitaire'], 'السحب'],
    '/arcade/table/[id]': [[table.id], new RegExp(table.code)],
    '/chat/[id]': [
      [threads.find(({ otherName }) => otherName === 'Friday camp ⛺')!.id],
      'لا تنسون الجاكيتات، الليل بارد 🥶',
    ],
    '/page/[slug]': [['house-rules'], 'مكان للأصدقاء'],
    '/post/[id]': [[post.id], /أنا والحلا علي/],
    '/profile-card/[handle]': [['sami_waves'], '@sami_waves'],
    '/profile-section/[handle]/[section]': [['layla_n', 'badges'], 'أول كلمة'],
    '/profile/[handle]': [['layla_n'], 'Coffee first. Then the sea.'],
    '/settings/[section]': [['announcements'], 'هلا بك في زمب'],
    '/status/[id]': [[incidents[0].id], 'توقّف الخادم عن الرد.'],
    '/support/[id]': [[support.threadId], 'Can I keep my city off my profile?'],
    '/title/[kind]/[id]': [['show', '250'], /آخر أسبوع في الصيف|The Last Week of Summer/],
  };
}

// In Arabic, for the features' own files open their records in English.
test('every route that takes an id shows a real record', async () => {
  await openAs('maya_rose', '/', { locale: 'ar' });
  await go('/messages');
  await type('رمز الرسائل', '2468');
  await press('افتح السجل');
  await goHome();

  const records = await examples();
  // A route with an id but no example fails here, as does an example whose route is gone.
  expect(Object.keys(records).sort()).toEqual(paths.filter((path) => path.match(ID)).sort());
  for (const [path, [ids, content]] of Object.entries(records)) {
    // Content that was already on the screen would prove nothing about the route.
    expect({ path, shownBefore: !!shown(content) }).toEqual({ path, shownBefore: false });
    // Each place takes the next id: `layla_n` and `badges` give `/profile-section/layla_n/badges`.
    // This uses the list up.
    await go(path.replace(ID, () => ids.shift()!));
    await see(content);
    await goHome();
  }
});
