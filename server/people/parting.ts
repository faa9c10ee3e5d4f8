import { partVoices } from '../arcade/voice/calls';
import type { House } from '../base/house';
import { signalNews } from '../notifications/news';
import { part } from './friends';

/** Ends a friendship, and what either of them still has open or running for the other, such as a live location. */
export async function unfriend(house: House, one: string, other: string, { block = false } = {}) {
  await part(house.store, one, other, { block });
  for (const kind of ['inbox', 'posts', 'tables'] as const) signalNews(house, kind, [one, other]);
}

/** `one` blocks `other`: every tie between them ends, and so does what they hear of each other at a table. */
export async function shutOut(house: House, one: string, other: string): Promise<void> {
  await unfriend(house, one, other, { block: true });
  house.store.afterCommit(() => partVoices(house, one, other));
}
