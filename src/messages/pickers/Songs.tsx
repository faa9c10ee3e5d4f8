/*
 * Asks the server for songs that fit the query and draws one of four things, tested in this order:
 * the failure, the wait, an empty result, or a button per song.
 */
import { useRemote } from '@/core/data/remote';
import { dotted } from '@/core/dotted';
import { Action } from '@/design/controls/Action';
import { Notice } from '@/design/controls/Notice';

export interface SongCandidate {
  trackId: string;
  title: string;
  artist?: string;
}

/** The songs that match a search, each a button. */
export function Songs({ query, choose }: { query: string; choose(song: SongCandidate): void }) {
  // Encoding keeps what is typed inside q: "rock & roll" goes out as rock%20%26%20roll, where a
  // bare & would begin another parameter.
  const { data, error, reload } = useRemote<SongCandidate[]>(
    `/api/mobile/compose/candidates?kind=listening&q=${encodeURIComponent(query)}`,
  );
  if (error) return <Notice message={error} retry={() => reload()} />;
  if (!data) return <Notice message="Searching…" />;
  if (data.length === 0) return <Notice message="No songs found." />;
  return data.map((song) => (
    <Action key={song.trackId} quiet label={dotted(song.title, song.artist)} onPress={() => choose(song)} />
  ));
}
