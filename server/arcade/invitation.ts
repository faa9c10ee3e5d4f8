import { GAME_NAMES } from '@/android/arcade/catalogue';
import { type Pair, sentence, withoutMarks } from '@/design/sentence';
import type { Store } from '../base/store';
import type { Viewer } from '../base/viewer';
import { readsArabic } from '../settings/settings';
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
  const words = withoutMarks(sentence(invitation, await readsArabic(store, author)));
  const body = `${words}\nzemb://arcade/room/${table.id}`;
  table.postId = await addPost(store, { authorId: author.id, kind: 'post', audience, body });
}
