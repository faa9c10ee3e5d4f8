/*
 * Draws a thought as a speech bubble holding voice, sticker, text or a rezemb card, then tags and
 * feeling, with reactions and the social part in the same bubble. The content's height goes
 * through meetingPoint to onMeet; the parent stores the result and passes it back as meet, which
 * places the pointer and the pill. The first render therefore uses the parent's starting value and
 * settles after layout.
 */
import { StyleSheet, View } from 'react-native';
import { useZuiTheme } from '@/design/theme';
import { RezembCardView } from '@/messages/cards/RezembCardView';
import { Picture } from '@/platform/pictures/picture';
import { FeelingLine, TaggedLine } from '../atoms/CaptionLines';
import { PostText } from '../atoms/PostText';
import { ReactionPill } from '../atoms/ReactionPill';
import type { FeedRow, RowActions } from '../feedRow';
import { G, measured, meetingPoint, THOUGHT_TEXT_INSET } from '../geometry';
import { Social } from '../social/Social';
import { TailedBubble } from '../social/SpeechBubble';
import { VoiceStrip } from './VoiceStrip';

/**
 * The pill floats over the content, so minHeight leaves room for it with an inset above and below,
 * and paddingRight keeps the words clear of it.
 */
const look = measured(() =>
  StyleSheet.create({
    content: {
      gap: 8,
      justifyContent: 'center',
      minHeight: G.pillHeight + 2 * G.reactionInset,
      paddingLeft: 5,
      paddingRight: G.pillWidth + G.thoughtPillInset + 5,
      paddingVertical: THOUGHT_TEXT_INSET,
    },
    pill: { position: 'absolute', right: G.thoughtPillInset },
  }),
);

export interface ThoughtCardProps {
  row: FeedRow;
  actions: RowActions;
  /** How far below the bubble's top its pointer, the avatar and the pill line up. */
  meet: number;
  /**
   * Called whenever the content's layout changes. Social lies outside the measured view, so its
   * growth does not move the meeting point.
   */
  onMeet: (meet: number) => void;
}

export function ThoughtCard({ row, actions, meet, onMeet }: ThoughtCardProps) {
  const { token } = useZuiTheme();
  const ink = token('card-ink');
  const { content, pill } = look();
  const quoted = row.kind === 'quote';
  // A rezemb takes the place of the body, which is then not drawn even when filled. Voice and
  // sticker are tested separately and can stand above either. The pill's top is meet less half its
  // height, so its centre lies on the pointer's line.
  return (
    <TailedBubble
      fill={token('card')}
      pointerOffset={meet}
      outline={row.bubble}
      onPress={() => actions.openPost(row.id)}
      style={styles.bubble}
    >
      <View style={content} onLayout={({ nativeEvent }) => onMeet(meetingPoint(nativeEvent.layout.height))}>
        {row.voice !== undefined && <VoiceStrip row={row} />}
        {row.kind === 'sticker' && <Picture uri={row.photos[0]} fit="contain" style={styles.sticker} />}
        {row.rezemb ? (
          <RezembCardView card={row.rezemb} label />
        ) : (
          row.body !== '' && (
            <PostText
              text={quoted ? `“ ${row.body} ”` : row.body}
              rightToLeft={row.bodyRightToLeft}
              italic={quoted}
              color={ink}
            />
          )
        )}
        <TaggedLine row={row} actions={actions} />
        <FeelingLine feeling={row.feeling} />
      </View>
      <ReactionPill row={row} actions={actions} style={[pill, { top: meet - G.pillHeight / 2 }]} />
      <Social row={row} actions={actions} standalone={false} />
    </TailedBubble>
  );
}

const styles = StyleSheet.create({
  bubble: { flex: 1 },
  sticker: { width: 220, height: 220, alignSelf: 'center' },
});
