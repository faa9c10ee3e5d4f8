/*
 * Draws what readers added to a post: a strip of reactions, a line with the number of comments,
 * and previews of the comments themselves. Everything comes from one feed row, and `part` picks
 * the reactions, the comments or both, so a caller can place the halves separately. Nothing is
 * drawn while the `WithOthers` context is falsy. Each preview works out name, direction and tap
 * target once and shares them among avatar, words and photo. Theme colours come from `look`, fixed
 * measures from the style sheets at the end, and both avatars and indents derive from the same
 * avatar size.
 */
import { useContext } from 'react';
import { StyleSheet } from 'react-native';
import { GIF_HOST } from '@/core/mediaUrls';
import { WithOthers } from '@/core/shell/firstFrame';
import { ZuiAvatar } from '@/design/controls/Avatar';
import { Icon } from '@/design/controls/Icon';
import { zuiMetrics } from '@/design/controls/metrics';
import { useCopy } from '@/design/copy';
import { font } from '@/design/fonts';
import { setApart, withoutMarks } from '@/design/sentence';
import { Text } from '@/design/Text';
import { useZuiTheme, type ZuiTheme } from '@/design/theme';
import { Picture } from '@/platform/pictures/picture';
import { directionProps } from '@/platform/text/textDirection';
import { Tap } from '@/platform/touch/tap';
import { Box } from '@/platform/views/box';
import { AuthorLine } from '../atoms/AuthorText';
import { isRightToLeft } from '../direction';
import type { FeedRow, RowActions, RowComment } from '../feedRow';
import { measured } from '../geometry';
import { ReactorStrip } from '../reactions/ReactorStrip';
import { ProtectedCommentPhoto } from './ProtectedCommentPhoto';

const AVATAR = zuiMetrics['avatar-stack'].avatarSize;
const avatar = { size: AVATAR };
/**
 * Four smaller than a top-level avatar but never below 22: a size of 30 gives 26, while 24 would
 * give 20 and is held at 22.
 */
const replyAvatar = { size: Math.max(22, AVATAR - 4) };

/**
 * Holds just what changes with the theme; both components call it with the current theme and mix
 * the result with the fixed styles.
 */
const look = measured((theme: ZuiTheme) => ({
  ink: theme.token('card-ink'),
  quiet: theme.token('card-quiet'),
  styles: StyleSheet.create({
    hairLine: { borderTopWidth: 1, borderTopColor: theme.token('card-line') },
    count: { color: theme.token('fg'), backgroundColor: theme.token('bg3') },
  }),
}));

interface CommentPreviewProps {
  comment: RowComment;
  /**
   * Without a viewer a comment's photo is left out, because the photo is loaded on behalf of one
   * account.
   */
  viewerId?: string | null;
  onOpenProfile?: (handle: string) => void;
  /** Draws a line above. */
  divided: boolean;
}

function CommentPreview({ comment, viewerId, onOpenProfile, divided }: CommentPreviewProps) {
  const { copy, ar } = useCopy();
  const { ink, quiet, styles: themed } = look(useZuiTheme());
  const { author, authorHandle, isTeamReply, indent, art, photo, replyToName } = comment;
  // The suffix is for reading only: the avatar still gets the bare author name.
  const shownAuthor = isTeamReply ? copy('{author} - Zemb Team', '{author} - فريق زمب', { author }) : author;
  // Judged by the bare name, so the team suffix has no say in the alignment. It is `false` for
  // other names, which a style array ignores.
  const aligned = isRightToLeft(author) && styles.right;
  // Needs both a handle and a callback. When it is undefined the avatar's tap is disabled, and the
  // author line gets no handler either.
  const open = authorHandle && onOpenProfile ? () => onOpenProfile(authorHandle) : undefined;
  return (
    <Box style={[styles.comment, indents[indent], divided && themed.hairLine]}>
      <Tap role="button" label={withoutMarks(`${shownAuthor}'s profile`)} disabled={!open} onPress={open}>
        <ZuiAvatar name={author} imageUri={comment.avatar} metrics={indent > 0 ? replyAvatar : avatar} />
      </Tap>
      <Box style={styles.words}>
        {!!replyToName && (
          <Text
            {...directionProps(ar)}
            translate
            style={[styles.meta, ar && styles.arabic, aligned, { color: quiet }]}
          >
            {'↳ Replying to '}
            <Text>{setApart(replyToName, ar)}</Text>
          </Text>
        )}
        <AuthorLine name={shownAuthor} text={comment.body} ink={ink} textInk={ink} onOpen={open} />
        {!!photo && !!viewerId && (
          <ProtectedCommentPhoto path={photo} owner={viewerId} width={140} maxHeight={96} />
        )}
        {!!art && (
          <Picture
            label={art.includes(GIF_HOST) ? 'GIF' : 'Sticker'}
            uri={art}
            fit="contain"
            style={styles.art}
          />
        )}
        {comment.meta !== '' && <Text style={[styles.meta, aligned, { color: quiet }]}>{comment.meta}</Text>}
      </Box>
    </Box>
  );
}

export interface SocialProps {
  row: FeedRow;
  actions: RowActions;
  /** In a bubble of its own, whose parts are divided by the bubble. */
  standalone: boolean;
  /**
   * `SocialBubble` asks for the two halves in separate calls, so that it can put its own divider
   * or caption between them.
   */
  part?: 'all' | 'reactions' | 'comments';
}

/** Who reacted to a post and what was said about it. */
export function Social({ row, actions, standalone, part = 'all' }: SocialProps) {
  const { quiet, styles: themed } = look(useZuiTheme());
  const { comments, latestComment, commentCount } = row;
  // The latest comment stands in only when the list is empty, so it is not shown twice. With
  // neither, the list stays empty and at most the count line appears.
  const previews = comments.length > 0 || !latestComment ? comments : [latestComment];
  const withComments = part !== 'reactions';
  // The line appears only when there are more comments than previews, and it shows the total, not
  // the rest: 5 comments with 2 previews read "5 Comments", 2 with 2 show no line.
  const counted = withComments && commentCount > previews.length;
  // The theme hook has run above and this is the last hook, so returning here keeps the order of
  // hooks the same in every render.
  if (!useContext(WithOthers)) return null;
  // In a part of its own, the first preview has a line above it only if the count line precedes
  // it; later previews are always divided. Previews are keyed by position, so one may be reused
  // for another comment; the photo restarts by its own key of owner and path.
  return (
    <>
      {part !== 'comments' && row.reactors.length > 0 && (
        <Box style={[styles.reactors, !standalone && themed.hairLine]}>
          <ReactorStrip row={row} actions={actions} within={standalone ? 'bubble' : 'card'} />
        </Box>
      )}
      {counted && (
        <Box style={[styles.countLine, !(standalone && part === 'comments') && themed.hairLine]}>
          <Icon name="ellipsis-horizontal" size={14} color={quiet} />
          <Text style={[styles.count, themed.count]}>{`${commentCount}`}</Text>
          <Text style={[styles.meta, { color: quiet }]}>{commentCount === 1 ? 'Comment' : 'Comments'}</Text>
        </Box>
      )}
      {withComments &&
        previews.map((comment, place) => (
          <CommentPreview
            key={place}
            comment={comment}
            viewerId={actions.viewerId}
            onOpenProfile={actions.openProfile}
            divided={part === 'all' || counted || place > 0}
          />
        ))}
    </>
  );
}

const styles = StyleSheet.create({
  reactors: { paddingVertical: 8, paddingHorizontal: 5 },
  countLine: { flexDirection: 'row', alignItems: 'center', gap: 6, paddingVertical: 7, paddingHorizontal: 5 },
  count: { ...font(10, 'semibold'), borderRadius: 8, paddingHorizontal: 6, paddingVertical: 1 },
  comment: { flexDirection: 'row', gap: 8, paddingVertical: 8, paddingRight: 8 },
  words: { flex: 1, gap: 2 },
  // Age and place read from the left in both languages.
  meta: { ...font(10), writingDirection: 'ltr' },
  arabic: { writingDirection: 'rtl', textAlign: 'left' },
  right: { textAlign: 'right' },
  art: { width: 72, height: 72 },
});

/**
 * The keys are the values of `indent`. Level 1 starts where the words of level 0 start: 5 of
 * padding, the avatar, and the row's gap of 8. With an avatar of 28 the levels begin at 5, 41 and
 * 59. A change of that padding or gap has to be made here too.
 */
const indents = StyleSheet.create({
  0: { paddingLeft: 5 },
  1: { paddingLeft: 5 + AVATAR + 8 },
  2: { paddingLeft: 5 + AVATAR + 26 },
});
