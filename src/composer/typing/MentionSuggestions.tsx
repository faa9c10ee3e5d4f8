/*
 * Asks the server who fits the beginning of a mention and shows the answers as a row of pills,
 * each of which hands its username to `choose`.
 */
import { useRemote } from '@/core/data/remote';
import { dotted } from '@/core/dotted';
import { Revealed } from '@/design/controls/Revealed';
import { PillRow } from '@/media/PillRow';

export interface Mentionable {
  id: string;
  name: string;
  /** May be empty. */
  displayName: string;
  username: string;
}

export function MentionSuggestions({ prefix, choose }: { prefix: string; choose(username: string): void }) {
  const { data } = useRemote<Mentionable[]>(`/api/mobile/compose/mentions?q=${encodeURIComponent(prefix)}`);
  // Covers both the wait, while data is undefined, and an answer without matches.
  if (!data?.length) return null;
  return (
    <Revealed>
      <PillRow
        pills={data.map(({ name, displayName, username }) => ({
          label: dotted(displayName || name, `@${username}`),
          // Passes the bare username, without the "@" that the label puts before it.
          onPress: () => choose(username),
        }))}
      />
    </Revealed>
  );
}
