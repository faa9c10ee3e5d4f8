/*
 * Turns tagged people and feelings into the words of a caption.
 */
import { setApart } from '@/design/sentence';
import type { FeedRow } from '../feedRow';

/** Who is tagged, told from the viewer's side. */
export function taggedNames(tagged: FeedRow['tagged'], viewerId: string | null): string {
  const others = tagged.filter(({ id }) => id !== viewerId).map(({ name }) => setApart(name, false));
  const [first, second] = others;
  // The list is shorter only if the viewer was taken out of it, so this tells whether "you"
  // belongs in the words.
  if (others.length < tagged.length) {
    if (others.length === 0) return 'you';
    if (others.length === 1) return `you and ${first}`;
    return others.length === 2 ? `you, ${first} and ${second}` : `you and ${others.length} others`;
  }
  // Joining also covers a single name, which comes back without an "and".
  if (others.length < 3) return others.join(' and ');
  // Two names are spelled out and the rest counted: five people give "3 more".
  return `${first}, ${second} and ${others.length - 2} more`;
}

const FEELINGS: Record<string, string | undefined> = {
  smile: 'fine',
  laugh: 'happy',
  shock: 'surprised',
  sad: 'sad',
};

export const feelingWord = (feeling: string): string => FEELINGS[feeling] ?? 'loved';
