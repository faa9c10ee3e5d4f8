/*
 * Reads and records the prayers said on memorial profiles, and supplies the report text and avatar
 * names that go with a passing. The person's memorial field is the gate: without it memorialOf
 * answers null and pray refuses. Both work from the same list of cards, which also sets the order
 * of the answer.
 */
import type { Memorial } from '@/core/seals/prayerCards';
import type { Pair } from '@/design/sentence';
import { Refusal } from '../base/refusal';
import { sql } from '../base/sql';
import type { Store } from '../base/store';
import type { Viewer } from '../base/viewer';
import type { Person } from './person';

const CARDS = ['forgive', 'tasbih', 'shahada'];

export async function memorialOf(store: Store, viewer: Viewer, person: Person): Promise<Memorial | null> {
  if (!person.memorial) return null;
  // The comparison gives 0 or 1 per row, so its maximum is 1 once one prayer is the viewer's: 0,
  // 1, 0 gives 1.
  const said = await store.all<{ card: string; count: number; mine: number }>(
    sql`SELECT card, count(*) AS count, max(userId = ${viewer.id}) AS mine
      FROM prayer WHERE forId = ${person.id} GROUP BY card`,
  );
  return {
    pronoun: person.memorial,
    cards: CARDS.map((card) => {
      // A card that nobody has said forms no group, and so falls back to 0.
      const { count = 0, mine = 0 } = said.find((each) => each.card === card) ?? {};
      return { card, count, mine: mine === 1 };
    }),
  };
}

/** A reader says each prayer once. */
export async function pray(store: Store, viewer: Viewer, person: Person, card: string): Promise<void> {
  if (!person.memorial || !CARDS.includes(card)) throw new Refusal(422, 'This profile has no such card.');
  await store.run(
    sql`INSERT OR IGNORE INTO prayer (forId, card, userId) VALUES (${person.id}, ${card}, ${viewer.id})`,
  );
}

/** What a friend who reports a passing says to the support. */
export const passingNote = ({ username }: Person): Pair => [
  `I am reporting the passing of @${username}`,
  `أبلّغ عن وفاة @${username}`,
];

/** The file names by which the app knows the avatars that it draws in mourning. */
export async function memorialAvatars(store: Store): Promise<string[]> {
  const mourned = await store.all<{ image: string }>(
    sql`SELECT image FROM profile JOIN user ON user.id = userId WHERE memorial IS NOT NULL AND image IS NOT NULL`,
  );
  // "/a/Bc.PNG" becomes "bc.png"; a name without a slash stays whole, as -1 + 1 is 0.
  return mourned.map(({ image }) => image.slice(image.lastIndexOf('/') + 1).toLowerCase());
}
