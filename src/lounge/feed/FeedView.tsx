/*
 * Lists the lounge's posts and holds the composer for new ones. Everything shown comes from the
 * store, and `threadId` switches between the two forms: without it the keys refresh and post, with
 * it they go back and reply. "Back" and "refresh" are the same call, `readFeed` without an id.
 * Reading and sending go through `perform`, together with the words to show if they fail.
 */
import { memo } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { growsWithText } from '@/platform/text/growing';
import { EveryTapCounts } from '@/platform/touch/secondTap';
import type { Lounge } from '../loungeStore';
import { DIM, green, Key, Mono, MonoInput } from '../terminal';
import { LOAD_FAILED, PostRow } from './PostRow';

/** Typing in the composer draws no row again. */
const Row = memo(PostRow);

/** The lounge's posts, or one of them with its replies. */
export function FeedView({ lounge }: { lounge: Lounge }) {
  // The draft lives in the same store, so this view may render on each letter typed. The rows are
  // spared only while their props stay equal: an inline function or a fresh object passed to `Row`
  // would undo that.
  const { posts, threadId, nextCursor, viewer, composerOpen } = lounge.useState();
  const { busy } = lounge.useStep();
  // Gives each root post its number. For a root, a reply and a root, the numbers are 1, 0 and 2: a
  // reply isn't found, and -1 + 1 is 0, which the row doesn't show.
  const roots = posts.filter(({ parentId }) => !parentId);
  // `threadId` is also the key of the scroll view, so opening or leaving a thread builds it anew,
  // at the top.
  return (
    <>
      <View style={styles.actions}>
        <Key
          text={threadId ? '[back]' : '[refresh]'}
          disabled={busy}
          onPress={() => lounge.perform(() => lounge.readFeed(), LOAD_FAILED)}
        />
        <Key
          text={threadId ? '[+ reply]' : '[+ post]'}
          disabled={busy}
          onPress={() => lounge.set({ composerOpen: !composerOpen })}
        />
      </View>
      {composerOpen && <Composer lounge={lounge} />}
      <ScrollView key={threadId} keyboardShouldPersistTaps="handled">
        {posts.map((post) => (
          <Row
            key={post.id}
            lounge={lounge}
            post={post}
            number={roots.indexOf(post) + 1}
            inThread={!!threadId}
            canPin={!!viewer?.canPin}
            busy={busy}
          />
        ))}
        {posts.length === 0 && !busy && <Mono color={DIM}>No posts yet.</Mono>}
        {!!nextCursor && (
          <Key
            text="[more posts]"
            disabled={busy}
            onPress={() => lounge.perform(lounge.readOlder, 'Could not load more posts.')}
          />
        )}
      </ScrollView>
    </>
  );
}

/**
 * Draft and stake are kept in the store, so closing the composer doesn't by itself lose them. A
 * draft of nothing but spaces can't be sent. A stake is offered only for a new post, not for a
 * reply, and 0 reads as "none".
 */
function Composer({ lounge }: { lounge: Lounge }) {
  const { draft, stake, threadId } = lounge.useState();
  const { busy } = lounge.useStep();
  const purpose = threadId ? 'Reply' : 'New post';
  return (
    <View>
      <View style={styles.composer}>
        <MonoInput
          multiline
          autoFocus
          aria-label={purpose}
          placeholder={purpose}
          editable={!busy}
          value={draft}
          onChangeText={lounge.write}
          style={[growsWithText, styles.input]}
        />
        <Key
          text="[send]"
          disabled={busy || !draft.trim()}
          onPress={() => lounge.perform(lounge.sendDraft, 'Could not publish.')}
        />
      </View>
      {!threadId && (
        <EveryTapCounts value>
          <Key
            text={stake ? `[stake: ${stake} pts]` : '[stake: none]'}
            label={`Stake ${stake} points`}
            hint="Win them if the post reaches +5 in 24 hours, lose them if not."
            style={styles.stake}
            onPress={lounge.nextStake}
          />
        </EveryTapCounts>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  actions: { flexDirection: 'row', justifyContent: 'space-between' },
  composer: { flexDirection: 'row', alignItems: 'flex-end', gap: 8 },
  input: { maxHeight: 100, padding: 10, borderWidth: 1, borderColor: green(0.5) },
  stake: { alignSelf: 'flex-start' },
});
