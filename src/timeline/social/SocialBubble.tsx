/*
 * Puts a post's caption, its reactions and its comments into one bubble that points up at the card
 * above. `SocialBubble` first decides which of the three sections have content, then stacks them
 * with a divider between neighbours, and draws nothing if all are absent. Reactions and comments
 * are both drawn by `Social`, called once for each; the caption is built here. The sections are
 * tested against the same `WithOthers` context that `Social` reads, so no divider is left beside a
 * section that stays blank. A press on the bubble opens the post.
 */
import { useContext } from 'react';
import { StyleSheet } from 'react-native';
import { dotted } from '@/core/dotted';
import { WithOthers } from '@/core/shell/firstFrame';
import { useAppearance } from '@/design/appearance';
import { ZuiAvatar } from '@/design/controls/Avatar';
import { zuiMetrics } from '@/design/controls/metrics';
import { font } from '@/design/fonts';
import { translated } from '@/design/publication/store';
import { english } from '@/design/sentence';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { RezembCardView } from '@/messages/cards/RezembCardView';
import { Box } from '@/platform/views/box';
import { AuthorLine } from '../atoms/AuthorText';
import { FeelingLine, TaggedLine } from '../atoms/CaptionLines';
import { isRightToLeft } from '../direction';
import { type FeedRow, markedAge, type RowActions } from '../feedRow';
import { G } from '../geometry';
import { Social } from './Social';
import { TailedBubble } from './SpeechBubble';

export { ProtectedCommentPhoto } from './ProtectedCommentPhoto';
export { Social } from './Social';

const avatar = { size: zuiMetrics['avatar-stack'].avatarSize };

/**
 * A rezemb card takes the place of the post's words; without one, an empty body draws no author
 * line. Tags, feeling and the line of age and place follow in either case.
 */
function Caption({ row, actions }: { row: FeedRow; actions: RowActions }) {
  const { token } = useZuiTheme();
  const { locale } = useAppearance();
  // A check-in's location is left out of this line.
  const place = row.location && !row.isCheckin ? english('from {place}', { place: row.location }) : '';
  const meta = dotted(markedAge(row, translated('Hidden', locale)), place);
  // The id is preferred and the handle is the fallback; with neither, the author line gets no
  // handler.
  const author = row.authorId ?? row.authorHandle;
  return (
    <Box style={styles.caption}>
      <ZuiAvatar silent name={row.authorName} imageUri={row.avatar} metrics={avatar} />
      <Box style={styles.words}>
        {row.rezemb ? (
          <RezembCardView card={row.rezemb} label />
        ) : (
          row.body !== '' && (
            <AuthorLine
              name={row.authorName}
              text={row.body}
              ink={token('card-ink')}
              textInk={token('card-ink')}
              onOpen={author ? () => actions.openProfile(author) : undefined}
            />
          )
        )}
        <TaggedLine row={row} actions={actions} />
        <FeelingLine feeling={row.feeling} />
        {meta !== '' && (
          <Text
            numberOfLines={1}
            tone="card-quiet"
            style={[styles.meta, isRightToLeft(row.authorName) && styles.right]}
          >
            {meta}
          </Text>
        )}
      </Box>
    </Box>
  );
}

export interface SocialBubbleProps {
  row: FeedRow;
  actions: RowActions;
  /** Shows the post's own words above the comments. */
  caption: boolean;
  /**
   * Becomes the bubble's left margin. The pointer's offset is counted from the bubble's own side,
   * so it moves along with it.
   */
  leading: number;
  topSpacing?: number;
  /** In the colour of activity rows. */
  night?: boolean;
}

/** What people said, in a bubble that hangs under a card. */
export function SocialBubble({
  row,
  actions,
  caption,
  leading,
  topSpacing = G.mediaBubbleGap,
  night = false,
}: SocialBubbleProps) {
  const { token } = useZuiTheme();
  const withSocial = useContext(WithOthers);
  const hasReactors = withSocial && row.reactors.length > 0;
  // Either sign is enough. A count of 3 without any preview still gives the count line, and a
  // latest comment is shown even if the count is 0.
  const hasComments = withSocial && (row.commentCount > 0 || !!row.latestComment);
  if (!caption && !hasReactors && !hasComments) return null;
  // Decides the width: a caption with no body, tags, reactions or comments, such as a lone feeling
  // or age, shrinks the bubble to its content.
  const wide = row.body !== '' || row.tagged.length > 0 || hasReactors || hasComments;
  // One element, used in up to two places. Reactions, caption and comments together get two
  // dividers, any two of them get one, and a single section gets none.
  const divider = <Box style={[styles.divider, { backgroundColor: token('card-line') }]} />;
  return (
    <TailedBubble
      edge="top"
      fill={token(night ? 'activity' : 'card')}
      pointerOffset={G.socialTail}
      onPress={() => actions.openPost(row.id)}
      style={[
        { marginLeft: leading, marginTop: topSpacing, paddingHorizontal: G.bubbleInset },
        !wide && styles.narrow,
      ]}
    >
      {hasReactors && <Social row={row} actions={actions} standalone part="reactions" />}
      {caption && hasReactors && divider}
      {caption && <Caption row={row} actions={actions} />}
      {hasComments && (hasReactors || caption) && divider}
      {hasComments && <Social row={row} actions={actions} standalone part="comments" />}
    </TailedBubble>
  );
}

/**
 * `words` grows and shrinks from its content's own width. `flex: 1` would start from zero, which
 * does not suit the narrow bubble, whose width comes from its content.
 */
const styles = StyleSheet.create({
  narrow: { alignSelf: 'flex-start' },
  divider: { height: 1 },
  caption: { flexDirection: 'row', gap: 8, paddingVertical: 8, paddingLeft: 5, paddingRight: 8 },
  words: { flexGrow: 1, flexShrink: 1, gap: 4 },
  meta: { ...font(10), writingDirection: 'ltr' },
  right: { textAlign: 'right' },
});
