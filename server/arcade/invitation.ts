import { GAME_NAMES } from '@/android/arcade/catalogue';
import { type Pair, sentence, withoutMarks } from '@/design/sentence';
import { clock, MINUTE } from '../base/clock';
import type { House } from '../base/house';
import { sql } from '../base/sql';
import type { Store } from '../base/store';
import type { Viewer } from '../base/viewer';
import { openApps } from '../notifications/news';
import { notify } from '../notifications/notify';
import { addPost } from '../timeline/posts';
import type { Audience, Table } from './table';

/** Posts the table to the author's timeline, once for each table. The app draws the link as the table's card. */
export async function announceTable(store: Store, table: Table, author: Viewer, audience: Audience) {
  if (table.postId) return;
  const game = GAME_NAMES[table.game];
  const invitation: Pair =
    table.status === 'lobby'
      ? ['Join my {game} table', 'ادخل طاولتي: {game}', { game }]
      : ['Watch us play {game}', 'تفرّجوا علينا نلعب {game}', { game }];
  const words = withoutMarks(sentence(invitation, author.locale?.startsWith('ar') === true));
  const body = `${words}\nzemb://arcade/room/${table.id}`;
  table.postId = await addPost(store, { authorId: author.id, kind: 'post', audience, body });
}

/** Rings somebody's phone: once a minute, however many call. */
export async function callToTable(
  house: House,
  table: Table,
  callerId: string,
  to: string,
  content?: string,
): Promise<void> {
  const rangLately = await house.store.get(sql`SELECT 1 FROM notification
    WHERE userId = ${to} AND type = 'table_nudge' AND createdAt > ${new Date(clock.now() - MINUTE)}`);
  if (rangLately) return;
  const link = `/arcade/room/${table.id}` as const;
  await notify(house, { type: 'table_nudge', actorId: callerId, to, about: table.id, content, link });
}

/** A table can wait for hours until all are there. Whoever has put the app away would not hear that they are. */
export async function callAbsent(house: House, table: Table, callerId: string, ids: string[]): Promise<void> {
  for (const id of ids)
    if (id !== callerId && openApps(house, id).length === 0) await callToTable(house, table, callerId, id);
}
