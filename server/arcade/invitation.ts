import { GAME_NAMES } from '@/android/arcade/catalogue';
import type { Store } from '../base/store';
import type { Viewer } from '../base/viewer';
import { addPost } from '../timeline/posts';
import type { Audience, Table } from './table';

/** Posts the table to the author's timeline, once for each table. The app draws the link as the table's card. */
export async function announceTable(store: Store, table: Table, author: Viewer, audience: Audience) {
  if (table.postId) return;
  const [en, ar] = GAME_NAMES[table.game];
  const [english, arabic] =
    table.status === 'lobby'
      ? [`Join my ${en} table`, `ادخل طاولتي: ${ar}`]
      : [`Watch us play ${en}`, `تفرّجوا علينا نلعب ${ar}`];
  const body = `${author.locale?.startsWith('ar') ? arabic : english}\nzemb://arcade/room/${table.id}`;
  table.postId = await addPost(store, { authorId: author.id, kind: 'post', audience, body });
}
