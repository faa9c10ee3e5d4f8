import { inWrittenOrder } from '@/design/scripts';
import { pieces } from '@/timeline/atoms/markup';
import type { House } from '../base/house';
import { anyOf, sql } from '../base/sql';
import { meantBy } from '../people/usernames';
import { showAnew } from '../push/channel';
import { notify, toldOf, withdraw } from './notify';

interface Writing {
  actorId: string;
  postId: string;
  commentId?: string;
  text: string;
  /** Nobody has been told anything of it yet. */
  isNew?: boolean;
  /** Those who hear of this text in another way. */
  except?: string[];
  at?: Date;
}

/**
 * Tells whoever a post or comment names with "@", and answers who is named. After an edit only new names are told, whoever
 * is named no more has nothing of it left in the inbox, and phones that quote the text show it as it now is.
 */
export async function notifyMentioned(
  house: House,
  { text, isNew = false, except = [], ...deed }: Writing,
): Promise<string[]> {
  // As the text is drawn: an Arabic "and" stands right before the name, without a blank.
  const usernames = pieces(inWrittenOrder(text))
    .filter(({ kind }) => kind === 'mention')
    .map((mention) => mention.text.slice(1).toLowerCase());
  const people = await house.store.all<{ id: string }>(
    sql`SELECT id FROM user WHERE id IN (SELECT ${meantBy(sql`value`)} FROM ${anyOf(usernames)})`,
  );
  const named = people.map(({ id }) => id);
  const mention = { ...deed, type: 'mention' } as const;
  const others = named.filter((id) => !except.includes(id));
  if (isNew) {
    await notify(house, { ...mention, to: others });
    return others;
  }
  const told = await toldOf(house.store, mention);
  for (const to of told) if (!named.includes(to)) await withdraw(house, { ...mention, to });
  await notify(house, { ...mention, to: others.filter((id) => !told.includes(id)) });
  const { postId, commentId } = deed;
  await showAnew(
    house,
    commentId ? sql`commentId = ${commentId}` : sql`postId = ${postId} AND commentId IS NULL`,
  );
  return others;
}
