/*
 * Lists the episodes of one season, with a button that marks them all and a sheet for the one that
 * is tapped. Marks are not changed locally: `send` passes an action to the page's `change`, then
 * reads the season again, and rows and sheet redraw from that. The season's totals come by props
 * from the title document, so two separate loads describe the same marks, and an effect reads the
 * list again when they disagree.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useRemote } from '@/core/data/remote';
import { Icon } from '@/design/controls/Icon';
import { Loading } from '@/design/controls/Loading';
import { Notice } from '@/design/controls/Notice';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { TapSubject } from '@/platform/touch/secondTap';
import { Tap } from '@/platform/touch/tap';
import { EpisodeSheet } from './EpisodeSheet';
import {
  type ChangeTitle,
  type SeasonEpisode,
  type SeasonEpisodes,
  seasonPath,
  type TitleAction,
  type TitleId,
} from './titleDocument';

export interface EpisodesProps {
  /** The title's path. */
  endpoint: string;
  showName: string;
  season: number;
  /**
   * This and the count below come from the title document, not from the episodes loaded here, so
   * they can be ahead of the list.
   */
  complete: boolean;
  watchedCount: number;
  busy: boolean;
  /** Why the page's last action failed. */
  refusal: string | null;
  change: ChangeTitle;
}

/** The inside of an open season. */
export function Episodes({
  endpoint,
  showName,
  season,
  complete,
  watchedCount,
  busy: isOnItsWay,
  refusal,
  change,
}: EpisodesProps) {
  const path = seasonPath(endpoint, season);
  const { data, error, loading, reload, refresh } = useRemote<SeasonEpisodes>(path);
  // An id and not the episode itself, so that after a reload the sheet gets the new record and not
  // the one that was tapped.
  const [selectedId, setSelectedId] = useState<TitleId | null>(null);
  // Undefined until the list is there, or when a reload no longer has the id; no sheet is shown
  // then.
  const selected = data?.episodes.find(({ episodeId }) => episodeId === selectedId);
  // Undefined before the first load, which the effect must tell apart from a list with 0 marks.
  const marks = data?.episodes.filter(({ watched }) => watched).length;
  // "Completed", chosen above, marks them all.
  useEffect(() => {
    // With 3 marks in the list and a count of 10 from the page, the list is read again; at 10 and
    // 10 it rests. The effect runs again when a dependency changes, not on every render, so a
    // lasting difference does not by itself keep asking.
    if (marks !== undefined && marks !== watchedCount) void refresh();
  }, [marks, watchedCount, refresh]);
  /** On a slow line a mark that has arrived does not show for some seconds, and would be made again. */
  const [isAwaited, setAwaited] = useState(false);
  // Joins the page's action with the reading of this list that follows it, so both buttons stay
  // disabled through the two.
  const busy = isOnItsWay || isAwaited;
  /** The open episode lies over the page's own word of it. */
  const [hasFailed, setFailed] = useState(false);
  // The one way out for the season button and the sheet's toggle. It counts on `change` resolving
  // to 'failed' and not rejecting: a rejection would skip the reload and leave `isAwaited` set.
  async function send(body: TitleAction) {
    setAwaited(true);
    // A success writes false here, which also clears the failure of an earlier try.
    setFailed((await change(body)) === 'failed');
    // Whatever became of the action, the list shows what the server has.
    await reload();
    setAwaited(false);
  }
  // The loading sign is for the first load; on later ones the old rows stay, and an error stands
  // above them. Both actions send the wanted value and not "toggle", so sending one twice asks for
  // the same state.
  return (
    <View>
      <TapSubject value={String(complete)}>
        <Tap
          role="button"
          disabled={busy}
          onPress={() => send({ action: 'season', season, watched: !complete })}
          style={[styles.markAll, busy && styles.busy]}
        >
          <Text size={15} weight="semibold" tone="accent">
            {complete ? 'Mark season unwatched' : 'Mark season watched'}
          </Text>
        </Tap>
      </TapSubject>
      {loading && !data && <Loading kind="inline" />}
      {!!error && <Notice message={error} retry={reload} />}
      {data?.episodes.map((episode, place) => (
        <EpisodeRow
          key={episode.episodeId}
          episode={episode}
          ruled={place > 0}
          onPress={() => {
            // Without this, an episode opened after a failed season mark would show that mark's
            // refusal as its own.
            setFailed(false);
            setSelectedId(episode.episodeId);
          }}
        />
      ))}
      {selected && (
        <EpisodeSheet
          episode={selected}
          url={`${path}/episodes/${encodeURIComponent(selected.episodeId)}`}
          showName={showName}
          season={season}
          busy={busy}
          failure={hasFailed ? refusal : null}
          onToggle={() =>
            send({ action: 'episode', season, episodeId: selected.episodeId, watched: !selected.watched })
          }
          onClose={() => setSelectedId(null)}
        />
      )}
    </View>
  );
}

/**
 * The whole row opens the sheet, and its circle is no button: it just shows the mark, which
 * `selected` gives to assistive technology.
 */
function EpisodeRow({
  episode,
  ruled,
  onPress,
}: {
  episode: SeasonEpisode;
  /**
   * False for the first row, so the lines lie between rows and none under the season button.
   */
  ruled: boolean;
  onPress(): void;
}) {
  const { token } = useZuiTheme();
  const { episodeNumber, name, airDate, watched } = episode;
  return (
    <Tap
      role="button"
      selected={watched}
      onPress={onPress}
      style={[styles.row, ruled && { borderTopWidth: 1, borderColor: token('border') }]}
    >
      <Text size={15} weight="semibold" tone="quiet" style={styles.number}>
        {String(episodeNumber)}
      </Text>
      <View style={styles.texts}>
        <Text size={16} weight="semibold" tone="fg" numberOfLines={1} style={styles.left}>
          {name}
        </Text>
        {!!airDate && (
          <Text size={13} tone="quiet">
            {airDate}
          </Text>
        )}
      </View>
      <Icon
        name={watched ? 'checkmark-circle' : 'ellipse-outline'}
        size={24}
        color={token(watched ? 'accent-ink' : 'fg3')}
      />
    </Tap>
  );
}

/**
 * The fixed width of `number` lines the names up, beside 9 as beside 10.
 */
const styles = StyleSheet.create({
  markAll: { alignSelf: 'flex-start', minHeight: 40, justifyContent: 'center' },
  busy: { opacity: 0.6 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 8, paddingVertical: 10 },
  number: { width: 28 },
  texts: { flex: 1 },
  left: { textAlign: 'left' },
});
