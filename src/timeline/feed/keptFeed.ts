import { readAfter } from '@/core/api';
import { keepPicture, keptPicture, readCache, saveCache } from '@/core/data/offlineCache';
import { createSessionRecords } from '@/core/session/sessionRecords';
import { onSignOut } from '@/core/session/signOutTasks';
import { firstFrame } from '@/core/shell/firstFrame';
import { files } from '@/platform/storage/files';
import type { FeedPage } from '../post';
import { heroOf, type TimelineHero } from './feedMerge';

/** The copy of the first page that an account keeps, with the pictures of its cover. */
export interface KeptFeed {
  page: FeedPage;
  hero: TimelineHero;
}

export async function readKeptFeed(user: string): Promise<KeptFeed | null> {
  const picture = async (name: string) => {
    const file = keptPicture(user, name);
    return file && (await files.shown(file).catch(() => undefined));
  };
  const [page, avatar, cover] = await Promise.all([
    readCache<FeedPage>(user, 'feed'),
    picture('hero-avatar'),
    picture('hero-cover'),
  ]);
  if (page?.user.id !== user) return null;
  const hero = heroOf(page);
  return { page, hero: { ...hero, avatar: avatar ?? hero.avatar, cover: cover ?? hero.cover } };
}

interface Reading {
  user: string;
  /** Undefined until it has ended. */
  kept?: KeptFeed | null;
  ended: Promise<KeptFeed | null>;
}

let ahead: Reading | undefined;
// The copy goes with the sign-out, and in a browser the addresses of its pictures lead nowhere then.
onSignOut(() => {
  ahead = undefined;
});

function begin(user: string): Reading {
  const ended = readKeptFeed(user).catch(() => null);
  const reading: Reading = { user, ended };
  ended.then((kept) => {
    reading.kept = kept;
  });
  return reading;
}

/** For the app's start: the copy is then there when the timeline is first drawn, and the server is asked after that. */
export async function readFeedAhead(): Promise<void> {
  const user = await createSessionRecords().rememberedUser();
  if (!user) return;
  ahead = begin(user);
  readAfter(firstFrame);
}

/** Reads the copy of an account, or takes what was read ahead for it. */
export function feedReading(user: string): Reading {
  const reading = ahead?.user === user ? ahead : begin(user);
  ahead = undefined;
  return reading;
}

/** Makes what keeps the newest page for a reader. It fetches only those pictures that have changed since the last one. */
export function feedKeeper() {
  let before: TimelineHero | undefined;
  return (user: string, page: FeedPage): void => {
    const hero = heroOf(page);
    saveCache(user, 'feed', { ...page, nextCursor: null });
    if (hero.avatar !== before?.avatar) keepPicture(user, 'hero-avatar', hero.avatar);
    if (hero.cover !== before?.cover) keepPicture(user, 'hero-cover', hero.cover);
    before = hero;
  };
}
