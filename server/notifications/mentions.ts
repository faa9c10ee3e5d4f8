import { pieces } from '@/timeline/atoms/markup';
import type { House } from '../base/house';
import { anyOf, sql } from '../base/sql';
import { meantBy } from '../people/usernames';
import { notify } from './notify';

const MOST_MENTIONS = 20;

interface Writing {
  actorId: string;
  postId: string;
  commentId?: string;
  text: string;
  /** Those who hear of this text in another way. */
  except?: string[];
  at?: Date;
}

/** Tells whoever a post or comment names with "@", and answers who is named. After an edit only new names are told. */
export async function notifyMentioned(
  house: House,
  { text, except = [], ...deed }: Writing,
): Promise<string[]> {
  const usernames = pieces(text)
    .filter(({ kind }) => kind === 'mention')
    .slice(0, MOST_MENTIONS)
    .map((mention) => mention.text.slice(1).toLowerCase());
  if (usernames.length === 0) return [];
  const named = await house.store.all<{ id: string; isTold: number }>(sql`SELECT id, EXISTS (SELECT 1
      FROM notification WHERE actorId = ${deed.actorId} AND type = 'mention' AND userId = user.id
        AND subject = ${deed.commentId ?? deed.postId}) AS isTold
    FROM user WHERE id IN (SELECT ${meantBy(sql`value`)} FROM ${anyOf(usernames)})
      AND id NOT IN ${anyOf(except)}`);
  await notify(house, {
    ...deed,
    type: 'mention',
    to: named.filter(({ isTold }) => !isTold).map(({ id }) => id),
  });
  return named.map(({ id }) => id);
}
