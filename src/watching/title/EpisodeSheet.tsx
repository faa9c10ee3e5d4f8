/*
 * Shows one episode in a sheet over the page: its picture, facts and overview, a button for the
 * watched mark, and the posts that discuss it. The sheet keeps no copy of the mark: its parent,
 * `Episodes`, sends the change when `onToggle` is called and passes the reloaded episode back in.
 * What the sheet does hold is its scroll position, because it hides while another screen has the
 * focus. The discussion is loaded here, by a request of its own to the episode's path.
 */
import { useIsFocused, useRouter } from 'expo-router';
import { useRef } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useRemote } from '@/core/data/remote';
import { Icon } from '@/design/controls/Icon';
import { ZuiSheet } from '@/design/controls/Sheet';
import { Loaded } from '@/design/states/Loaded';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { TapSubject } from '@/platform/touch/secondTap';
import { Tap } from '@/platform/touch/tap';
import { Poster } from '../Poster';
import { episodeFacts } from '../words';
import { Facts } from './Facts';
import type { EpisodeDiscussion, SeasonEpisode } from './titleDocument';

export interface EpisodeSheetProps {
  /**
   * Comes out of the loaded season, so a reload in the parent changes the open sheet in place.
   */
  episode: SeasonEpisode;
  /** The episode's path. */
  url: string;
  showName: string;
  season: number;
  /**
   * True while a change is being sent or the list is being read again after it; the toggle is then
   * disabled and dimmed.
   */
  busy: boolean;
  /** Why the toggle did nothing. */
  failure: string | null;
  /**
   * Takes no value: the parent works out the new mark from the episode it holds, as
   * `!selected.watched`.
   */
  onToggle(): void;
  /**
   * Serves both Done and the sheet's own dismissal. The parent clears its selection, which
   * unmounts this component, so the next episode opened starts again from the top.
   */
  onClose(): void;
}

export function EpisodeSheet({
  episode,
  url,
  showName,
  season,
  busy,
  failure,
  onToggle,
  onClose,
}: EpisodeSheetProps) {
  const { token } = useZuiTheme();
  const { name, stillPath, overview, watched } = episode;
  const outline = { borderWidth: 1, borderColor: token('border') };
  // A sheet lies over every screen: it steps aside for a post that is opened from it.
  const visible = useIsFocused();
  // Null once the scroll view is gone, which is how `onScroll` tells a late event from a real one.
  const column = useRef<ScrollView>(null);
  /** Where its reader was, who comes back from one of the posts. */
  const place = useRef(0);
  // This component stays mounted while the sheet is hidden, so `place` outlives the scroll view.
  // When the column is laid out again, `onLayout` puts it back: a reader who left at 420 returns
  // to 420, without a glide. The failure text is rendered even when it is null, because a live
  // region announces changes most reliably when it was there before the message.
  return (
    <ZuiSheet visible={visible} label={name} onDismiss={onClose}>
      <ScrollView
        ref={column}
        onScroll={({ nativeEvent }) => {
          // A browser tells of the end of a scroll late: 0, if the column is gone by then.
          if (column.current) place.current = nativeEvent.contentOffset.y;
        }}
        scrollEventThrottle={16}
        onLayout={() => column.current?.scrollTo({ y: place.current, animated: false })}
        showsVerticalScrollIndicator={false}
        style={styles.scroll}
        contentContainerStyle={styles.column}
      >
        <View style={styles.head}>
          {/* Beside the toggle it would move it from under the finger that tries again. */}
          <Text aria-live="polite" size={13} tone="danger-ink" style={styles.failure}>
            {failure}
          </Text>
          <Tap
            role="button"
            onPress={onClose}
            style={[styles.done, outline, { backgroundColor: token('bg3') }]}
          >
            <Text size={16} weight="semibold" tone="accent">
              Done
            </Text>
          </Tap>
        </View>
        {!!stillPath && (
          <View style={styles.still}>
            <Poster path={stillPath} width={330} style={styles.picture} />
          </View>
        )}
        <View style={styles.names}>
          <Text size={15} weight="semibold" tone="accent">
            {showName}
          </Text>
          <Text role="heading" size={26} weight="bold" tone="fg">
            {name}
          </Text>
          <Facts size={14} tone="quiet">
            {episodeFacts(episode, season)}
          </Facts>
        </View>
        <TapSubject value={String(watched)}>
          <Tap
            role="button"
            disabled={busy}
            onPress={onToggle}
            style={[
              styles.toggle,
              outline,
              { backgroundColor: token(watched ? 'bg3' : 'accent'), opacity: busy ? 0.6 : 1 },
            ]}
          >
            <Icon
              name={watched ? 'checkmark-circle' : 'ellipse-outline'}
              size={22}
              color={token(watched ? 'accent-ink' : 'on-accent')}
            />
            <Text size={19} weight="bold" tone={watched ? 'fg' : 'on-accent'}>
              {watched ? 'Watched' : 'Mark watched'}
            </Text>
          </Tap>
        </TapSubject>
        {!!overview && (
          <Text size={16} tone="fg" style={styles.overview}>
            {overview}
          </Text>
        )}
        <Text role="heading" size={20} weight="bold" tone="fg">
          Discussion
        </Text>
        <Discussion endpoint={url} />
      </ScrollView>
    </ZuiSheet>
  );
}

/**
 * Hands the whole remote to `Loaded`, so waiting and failing concern this part alone and the
 * episode above stays readable.
 */
function Discussion({ endpoint }: { endpoint: string }) {
  // Opening a post pushes a screen, which takes the focus from this one and so hides the sheet;
  // coming back shows it again.
  const router = useRouter();
  const { token } = useZuiTheme();
  // The spoiler flag is tested before the body, so a spoiler's words never reach the list, and one
  // with an empty body still reads as a spoiler. Another post with an empty body gets "View
  // moment", as its link would otherwise have no text.
  return (
    <Loaded remote={useRemote<EpisodeDiscussion>(endpoint)} kind="inline">
      {({ posts }) => (
        <View style={styles.posts}>
          {posts.length === 0 && (
            <Text size={15} tone="quiet">
              No episode discussions yet.
            </Text>
          )}
          {posts.map(({ id, spoiler, body }) => (
            <Tap
              key={id}
              role="link"
              onPress={() => router.push({ pathname: '/post/[id]', params: { id } })}
              style={[styles.post, { backgroundColor: token('bg2'), borderColor: token('border') }]}
            >
              <Text size={15} tone={spoiler ? 'quiet' : 'fg'} numberOfLines={3}>
                {spoiler ? 'Spoiler — tap to open' : body || 'View moment'}
              </Text>
            </Tap>
          ))}
        </View>
      )}
    </Loaded>
  );
}

/**
 * `failure` takes the free width of the head even when it is empty, which keeps Done at the far
 * end. `still` fixes the height from the width, 180 for 320, so the picture, laid over it
 * absolutely, moves nothing when it arrives.
 */
const styles = StyleSheet.create({
  scroll: { maxHeight: 640 },
  column: { gap: 14 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  failure: { flex: 1 },
  done: {
    minHeight: 40,
    paddingHorizontal: 18,
    borderRadius: 20,
    justifyContent: 'center',
  },
  still: { aspectRatio: 16 / 9 },
  picture: { position: 'absolute', width: '100%', height: '100%', borderRadius: 20 },
  names: { gap: 2, alignItems: 'flex-start' },
  toggle: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    minHeight: 46,
    borderRadius: 12,
  },
  overview: { lineHeight: 23 },
  posts: { gap: 8 },
  post: { padding: 14, borderRadius: 18, borderWidth: 1 },
});
