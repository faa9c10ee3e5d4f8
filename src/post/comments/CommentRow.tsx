/*
 * Draws one comment of a thread: avatar, author, words, a photo or sticker, and a line with age,
 * likes and votes. Place, indent and addressee come ready in `entry`, and the time comes in `now`,
 * so a row reads no clock. The row is memoised and compares its props by identity; for that reason
 * it reports taps and votes through the shared `actions` and passes its comment along, where
 * callbacks made for each row by the parent would draw all rows again.
 */
import { memo } from 'react';
import { StyleSheet } from 'react-native';
import { dotted } from '@/core/dotted';
import { mediaUrl } from '@/core/mediaUrls';
import { shownName } from '@/core/shownName';
import { ageLong } from '@/core/time/age';
import { Icon } from '@/design/controls/Icon';
import { useCopy } from '@/design/copy';
import { english, setApart, withoutMarks } from '@/design/sentence';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { directionProps } from '@/platform/text/textDirection';
import { Tap } from '@/platform/touch/tap';
import { Box } from '@/platform/views/box';
import { AuthorLine } from '@/timeline/atoms/AuthorText';
import { ProtectedCommentPhoto } from '@/timeline/social/ProtectedCommentPhoto';
import { PackSticker } from '../body/PackSticker';
import { PostMetadata } from '../body/PostMetadata';
import { PersonAvatar } from '../PersonAvatar';
import type { PostComment, PostDetail, VoteValue } from '../postDetail';
import { VoteControl } from '../social/VoteControl';
import type { CommentThreadEntry } from './threadOrder';

/** One stable object for all rows. */
export interface CommentActions {
  /**
   * Called for each finger tap. Whether two of them make a double tap is for the receiver to
   * judge.
   */
  tap(comment: PostComment): void;
  hold(comment: PostComment): void;
  vote(comment: PostComment, value: VoteValue): void;
  /**
   * Gets the user's id or, where there is none, the username.
   */
  openProfile(key: string): void;
  openPack(packId: string): void;
}

interface CommentRowProps extends Pick<PostDetail, 'viewerId' | 'votes'> {
  entry: CommentThreadEntry;
  /**
   * Milliseconds, as `Date.parse` gives them. A value that differs on each drawing would undo the
   * memo.
   */
  now: number;
  highlighted: boolean;
  actions: CommentActions;
}

/**
 * Left padding by indent, so an indent must be 0, 1 or 2. The first step is 32, the width of an
 * avatar at indent 0: an answer's avatar begins at 42, where that of its root ends.
 */
const INSETS = [10, 42, 64];

/**
 * Joins the age (with the place, if there is one), the origin and the mark of an edit. The result
 * is both drawn under the comment and used in the row's `words`.
 */
function metaOf({ createdAt, location, originLabel, editedAt }: PostComment, now: number): string {
  const age = ageLong(Date.parse(createdAt), now);
  return dotted(
    location ? english('{age} from {location}', { age, location }) : age,
    originLabel,
    editedAt && 'edited',
  );
}

/**
 * A missing count is taken as 0. Nothing is drawn for 0 unless the viewer likes the comment, and
 * then the filled heart shows even so.
 */
function Likes({ comment: { likeCount = 0, likedByViewer } }: { comment: PostComment }) {
  const { token } = useZuiTheme();
  if (likeCount === 0 && !likedByViewer) return null;
  const tone = likedByViewer ? 'accent' : 'quiet';
  return (
    <Box style={styles.likes}>
      <Icon name={likedByViewer ? 'heart' : 'heart-outline'} size={14} color={token(tone)} />
      <Text size={12} tone={tone}>{`${likeCount}`}</Text>
    </Box>
  );
}

export const CommentRow = memo(function CommentRow({
  entry,
  viewerId,
  votes,
  now,
  highlighted,
  actions,
}: CommentRowProps) {
  const { token, alpha } = useZuiTheme();
  const { ar } = useCopy();
  const { comment, indent, replyToName } = entry;
  const name = shownName(comment);
  // `title` carries the team's mark and goes to the author line and the avatar; the row's own
  // label keeps the plain name.
  const title = comment.isTeamReply ? english('{name} - Zemb Team', { name }) : name;
  // Just an explicit `false` closes the profile; a missing `profileTappable` leaves it open.
  // Without a key, avatar and name get no handler.
  const key = comment.profileTappable !== false && (comment.userId ?? comment.username);
  const openAuthor = key ? () => actions.openProfile(key) : undefined;
  const meta = metaOf(comment, now);
  // No votes in the detail, or a hidden comment, means no control.
  const voteControl = votes && !comment.isHidden && (
    <VoteControl vote={votes.comments[comment.id]} onVote={(value) => actions.vote(comment, value)} />
  );

  // A hidden comment that is in the list keeps its place and is dimmed. The highlight is a tint of
  // about 0.18, laid on the row itself. A photo needs the viewer's id as its owner, so it is left
  // out when that is missing.
  return (
    <Tap
      label={`Comment by ${name}`}
      words={dotted(replyToName && `Replying to ${replyToName}`, comment.body, meta)}
      onFingerTap={() => actions.tap(comment)}
      onLongPress={() => actions.hold(comment)}
      style={[
        styles.row,
        { paddingLeft: INSETS[indent], borderColor: token('border') },
        highlighted && { backgroundColor: alpha('accent', 46 / 255) },
        comment.isHidden && styles.hidden,
      ]}
    >
      <PersonAvatar
        name={name}
        label={withoutMarks(`${title}'s profile`)}
        picture={mediaUrl(comment.avatarUrl ?? comment.image)}
        size={indent ? 28 : 32}
        onOpen={openAuthor}
      />
      <Box style={styles.column}>
        {!!replyToName && (
          <Text
            translate
            {...directionProps(ar)}
            numberOfLines={1}
            size={12}
            tone="quiet"
            style={styles.left}
          >
            {'↳ Replying to '}
            <Text size={12}>{setApart(replyToName, ar)}</Text>
          </Text>
        )}
        <AuthorLine
          name={title}
          text={comment.body}
          ink={token('fg')}
          textInk={token('fg')}
          onOpen={openAuthor}
        />
        {!!comment.photoUrl && !!viewerId && (
          <ProtectedCommentPhoto path={comment.photoUrl} owner={viewerId} />
        )}
        {!!comment.stickerUrl && (
          <PackSticker
            uri={mediaUrl(comment.stickerUrl)}
            size={156}
            author={title}
            packId={comment.stickerPackId}
            label="View sticker pack"
            onPack={actions.openPack}
          />
        )}
        <PostMetadata text={meta} voteControl={voteControl}>
          <Likes comment={comment} />
        </PostMetadata>
      </Box>
    </Tap>
  );
});

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    gap: 8,
    paddingVertical: 10,
    paddingRight: 10,
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
  hidden: { opacity: 0.62 },
  column: { flex: 1, gap: 4 },
  left: { textAlign: 'left' },
  likes: { flexDirection: 'row', alignItems: 'center', gap: 3, marginLeft: 'auto' },
});
