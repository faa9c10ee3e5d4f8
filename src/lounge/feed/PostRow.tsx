/*
 * Draws one entry of the feed, a root post or a reply, with what can be done to it. Votes, the
 * number, the way into the thread and pinning belong to root posts; a reply is indented and has
 * little more than its author, words and time. The row keeps no state: its keys call the store
 * through `perform`, each with its own words for a failure, and the outcome comes back as a new
 * `post`.
 */
import { StyleSheet, View } from 'react-native';
import { mediaUrl, sizedImage } from '@/core/mediaUrls';
import { formatDate } from '@/core/time/dates';
import { serverNow } from '@/core/time/serverNow';
import { ask } from '@/design/controls/alert';
import { Icon } from '@/design/controls/Icon';
import { Picture } from '@/platform/pictures/picture';
import { Tap } from '@/platform/touch/tap';
import type { Lounge } from '../loungeStore';
import type { LoungePost, LoungeVote, VoteValue } from '../loungeTypes';
import { DIM, GREEN, green, Key, Mono } from '../terminal';
import { LoungeBody } from './LoungeBody';
import { metaLine, nameLine, threadLabel } from './postLines';

/**
 * Shared with the feed's own refresh and back keys, so a failed load reads the same wherever it
 * began.
 */
export const LOAD_FAILED = 'Could not load Riraz Udidev.';

export interface PostRowProps {
  lounge: Lounge;
  post: LoungePost;
  /** Its place among the posts that are no replies. */
  number: number;
  /**
   * Turns the reply count from a key that opens the thread into plain text, shown only if the
   * count is known.
   */
  inThread: boolean;
  /**
   * A right of the viewer, the same for all rows; whether this post is pinned is told by
   * `post.pinned`.
   */
  canPin: boolean;
  /**
   * True while any step of the lounge runs, so the keys of all rows are held back together, not
   * just those of the row that was pressed.
   */
  busy: boolean;
}

export function PostRow({ lounge, post, number, inThread, canPin, busy }: PostRowProps) {
  // Taken off the store and called on its own, so `perform` must not rely on `this`.
  const { perform } = lounge;
  const { id, vote, pinned, replyCount } = post;
  const isRoot = !post.parentId;
  // `false` for a reply, which leaves the line out. The time is read while rendering, so the line
  // is only as fresh as the row's last render.
  const meta = isRoot && metaLine(post, serverNow());

  async function remove() {
    // The question comes before `perform`, so the lounge isn't busy while it is open, and a "no"
    // leaves everything as it was.
    if (await ask({ title: 'Delete this entry?', yes: 'Delete', destructive: true })) {
      await perform(() => lounge.deletePost(id), 'Could not delete.');
    }
  }

  // A root post that comes without `vote` shows no voting at all, not a score of 0.
  return (
    <View role="article" style={[styles.post, !isRoot && styles.reply]}>
      <View style={styles.line}>
        <Picture key={id} uri={sizedImage(mediaUrl(post.avatarUrl), 28)} fit="cover" style={styles.avatar} />
        <Author post={post} onOpen={lounge.host.openProfile} />
        {isRoot && <Mono size={12} color={DIM}>{`#${number}`}</Mono>}
        {pinned && <Mono size={12}>[pinned]</Mono>}
        {post.canDelete && <Key size={12} text="[delete]" disabled={busy} onPress={remove} />}
      </View>
      <LoungeBody body={post.body} />
      {!!meta && (
        <Mono size={11} color={DIM}>
          {meta}
        </Mono>
      )}
      <View style={[styles.line, styles.foot]}>
        <Mono size={11} color={DIM}>
          {formatDate(post.createdAt, undefined, { hour: 'numeric', minute: '2-digit' })}
        </Mono>
        {isRoot && vote && (
          <Votes
            vote={vote}
            own={post.mine}
            busy={busy}
            onVote={(value) => perform(() => lounge.castVote(id, value), 'Could not vote.')}
          />
        )}
        {isRoot && !inThread && (
          <Key
            size={12}
            text={threadLabel(replyCount)}
            disabled={busy}
            onPress={() => perform(() => lounge.readFeed(id), LOAD_FAILED)}
          />
        )}
        {isRoot && inThread && replyCount !== undefined && (
          <Mono size={12} color={DIM}>
            {threadLabel(replyCount)}
          </Mono>
        )}
        {isRoot && canPin && (
          <Key
            size={12}
            text={pinned ? '[unpin]' : '[pin]'}
            disabled={busy}
            style={styles.pin}
            onPress={() => perform(() => lounge.setPinned(id, !pinned), 'Could not pin.')}
          />
        )}
      </View>
    </View>
  );
}

function Author({ post, onOpen }: { post: LoungePost; onOpen(handle: string): void }) {
  // One's own posts link to `me` and not to the username. A post with neither shows the name as
  // plain text, since there is no profile to open.
  const handle = post.mine ? 'me' : post.username;
  const name = (
    <Mono size={13} numberOfLines={1}>
      {nameLine(post)}
    </Mono>
  );
  return (
    <View style={styles.author}>
      {handle ? (
        <Tap role="link" onPress={() => onOpen(handle)}>
          {name}
        </Tap>
      ) : (
        name
      )}
      {!!post.rank && (
        <Mono size={11} color={DIM}>
          {post.rank}
        </Mono>
      )}
    </View>
  );
}

interface VotesProps {
  vote: LoungeVote;
  /** Nobody votes on their own post. */
  own?: boolean;
  busy: boolean;
  /**
   * Receives the vote that shall stand afterwards, not a change to the score; 0 takes the vote
   * back.
   */
  onVote(value: VoteValue): void;
}

function Votes({ vote: { score, mine }, own, busy, onVote }: VotesProps) {
  // Pressing the arrow that is already chosen withdraws the vote, the other one replaces it. With
  // `mine` at 1, "up" sends 0 and "down" sends -1.
  const voteButton = (direction: 1 | -1) => (
    <Tap
      role="button"
      label={direction === 1 ? 'Upvote' : 'Downvote'}
      selected={mine === direction}
      disabled={busy}
      onPress={() => onVote(mine === direction ? 0 : direction)}
      style={[styles.arrow, mine === direction && styles.cast]}
    >
      <Icon
        name={direction === 1 ? 'arrow-up' : 'arrow-down'}
        size={16}
        color={mine === direction ? GREEN : DIM}
      />
    </Tap>
  );
  // On one's own post both arrows are left out and the score stays readable.
  return (
    <View style={styles.votes}>
      {!own && voteButton(1)}
      <Mono size={13} aria-label={`Vote score: ${score}`} style={styles.score}>
        {String(score)}
      </Mono>
      {!own && voteButton(-1)}
    </View>
  );
}

/**
 * The arrows measure 44 by 44 around an icon of 16, to leave room for a finger. The score has a
 * minimum width, so the arrows don't shift between one digit and two.
 */
const styles = StyleSheet.create({
  post: { paddingTop: 10, gap: 6, borderBottomWidth: 1, borderBottomColor: green(0.35) },
  reply: { marginLeft: 16 },
  line: { minHeight: 32, flexDirection: 'row', alignItems: 'center', columnGap: 8 },
  foot: { flexWrap: 'wrap' },
  avatar: { width: 28, height: 28, backgroundColor: 'rgba(255,255,255,0.1)' },
  author: { flex: 1 },
  pin: { marginLeft: 'auto' },
  votes: { flexDirection: 'row', alignItems: 'center' },
  arrow: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  cast: { backgroundColor: green(0.12) },
  score: { minWidth: 18, textAlign: 'center' },
});
