import { partVoices } from '../arcade/voice/calls';
import type { House } from '../base/house';
import { signalNews } from '../notifications/news';
import { part } from './friends';

/** `one` blocks `other`: every tie between them ends, and so does what they hear of each other at a table. */
export async function shutOut(house: House, one: string, other: string): Promise<void> {
  await part(house.store, one, other, { block: true });
  for (const kind of ['inbox', 'posts'] as const) signalNews(house, kind, [one, other]);
  house.store.afterCommit(() => partVoices(house, one, other));
}
