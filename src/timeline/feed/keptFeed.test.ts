/*
 * Checks that a feed copy read ahead at the start is handed out once, and that a sign-out drops it
 * even when no screen took it.
 */
import { expect, test, vi } from 'vitest';
import { changeAccount } from '@/core/account';
import { clearOffline, saveCache } from '@/core/data/offlineCache';
import { fakeBrowser } from '@/core/fakes';
import { runSignOutTasks } from '@/core/session/signOutTasks';
import { feedReading, readFeedAhead } from './keptFeed';

const disk = await vi.hoisted(async () => (await import('@/core/fakeFiles')).fakeFiles());
vi.mock('@/platform/storage/files', () => disk);

test('what was read ahead for a timeline that never showed goes with the sign-out', async () => {
  const record = JSON.stringify({ userId: 'mona', session: 'first' });
  fakeBrowser('zemb_mark=first').held.set('zemb.session.verified', record);
  changeAccount('mona');
  await saveCache('mona', 'feed', { posts: [], user: { id: 'mona' }, profile: {} });
  await readFeedAhead();
  expect(await feedReading('mona').ended).toBeTruthy();

  // The first feedReading emptied the slot, so it is filled again here to give the sign-out
  // something to drop.
  await readFeedAhead();
  clearOffline('mona', false);
  runSignOutTasks();
  expect(await feedReading('mona').ended).toBeNull();
});
