/*
 * Derives the words for a sleep post from its flags, text and id. headlineOf uses the post's own
 * text or a fixed Arabic line where one applies, and otherwise chooses a pool, partly by tallyOf,
 * from which pick takes an entry. sleepDuration works on the text alone.
 */
import { howMany } from '@/core/howMany';
import type { FeedRow } from '../feedRow';

/**
 * The entry depends on a pool's length and order, so changing either can give existing posts
 * another headline.
 */
const POOLS = {
  nap: ['Quick nap.', 'Resting my eyes.', 'Power nap.'],
  napOver: ['Back from a nap.', 'Nap done.', 'Recharged.'],
  asleepChickens: ['Early night.', 'Off to roost.', 'Counting chickens now.', 'See you at sunrise!'],
  asleepSheep: ['Lights out.', 'Off to dreamland.', 'Counting sheep now.', 'See you in the morning!'],
  awakeChickens: ["That's a lot of chickens.", 'Not a bad coop.', 'Chickens well spent.'],
  awakeSheep: ["That's a lot of sheep.", 'Not a bad flock.', 'Sheep well spent.'],
  awake: ['Rise and shine!', 'Good morning!', 'Back in action.'],
};

type SleepPost = Pick<FeedRow, 'id' | 'kind' | 'isNap' | 'isNapOverrun' | 'body' | 'chickens' | 'flockCount'>;

export const isResting = ({ kind }: Pick<FeedRow, 'kind'>): boolean => kind === 'sleep_start';

/** How many figures friends sent. A post of waking up has the number only in its text. */
export function tallyOf(post: SleepPost): number {
  if (post.isNap) return 0;
  // Without a number after "got" the tally is 0.
  return isResting(post) ? post.flockCount : Number(/got (\d+)/.exec(post.body)?.[1] ?? 0);
}

/** Always the same entry for the same post. */
function pick(pool: readonly string[], id: string): string {
  let hash = 0;
  // The "| 0" keeps the hash a 32-bit integer. It can turn negative, hence the Math.abs below.
  for (let i = 0; i < id.length; i++) hash = (hash * 31 + id.charCodeAt(i)) | 0;
  return pool[Math.abs(hash) % pool.length];
}

export function headlineOf(post: SleepPost, arabic: boolean): string {
  // An overrun nap with an empty text falls through to the headlines below.
  if (post.isNapOverrun && post.body) return post.body;
  const resting = isResting(post);
  if (post.isNap) {
    if (arabic) return resting ? 'غفوة سريعة.' : 'خلصت الغفوة.';
    return pick(resting ? POOLS.nap : POOLS.napOver, post.id);
  }
  if (resting) return pick(post.chickens ? POOLS.asleepChickens : POOLS.asleepSheep, post.id);
  // Must come before the choice of animal, since those lines speak of a flock that was counted.
  if (tallyOf(post) === 0) return pick(POOLS.awake, post.id);
  return pick(post.chickens ? POOLS.awakeChickens : POOLS.awakeSheep, post.id);
}

/** How long the author slept, read from the server's text about waking up. */
export function sleepDuration(body: string): string | null {
  const start = body.indexOf(' after ');
  if (start < 0) return null;
  const [text] = body.slice(start + ' after '.length).split(' —');
  // Both parts are optional, so this matches any text, if need be with nothing: "45m" gives only
  // minutes, "a while" neither.
  const [, h, m] = /^(?:(\d+)h)?\s*(?:(\d+)m)?/.exec(text) ?? [];
  const hours = Number(h ?? 0);
  const minutes = Number(m ?? 0);
  // Zero minutes are left out after hours but kept without them, so the result is never empty:
  // "1h" reads "1 hour".
  return [hours > 0 && howMany(hours, 'hour'), (minutes > 0 || hours === 0) && howMany(minutes, 'minute')]
    .filter(Boolean)
    .join(' and ');
}
