/*
 * Opens a popover beside a tapped reaction pill and fills its card with the faces, the post's
 * viewers and the menu. ReactionPicker asks for the viewers, and OpenPicker exists only while a
 * post is selected. The card cannot be placed until two measurements are in: where the overlay
 * lies in the window, and how high the card is. placePicker turns them into the card's position
 * and the pointer's height, and until then the card is laid out but transparent.
 */
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { request } from '@/core/api';
import { mediaUrl } from '@/core/mediaUrls';
import { ZuiAvatar } from '@/design/controls/Avatar';
import { REACTIONS, ReactionFace } from '@/design/icons/ReactionFace';
import { timelinePack, useDesignRevision } from '@/design/publication/store';
import type { Point } from '@/platform/geometryTypes';
import { useInWords } from '@/platform/text/labelWords';
import { Tap } from '@/platform/touch/tap';
import { Overlay } from '@/platform/window/Overlay';
import type { FeedRow } from '../feedRow';
import { postPath, type ReactionKind, type Seer } from '../post';
import { PostMenu, type PostMenuProps } from './PostMenu';
import { ZuiReactionCard } from './ReactionCard';
import {
  placePicker,
  type ReactionCardMetrics,
  type ReactionSelection,
  reactionCardWidth,
  zuiReactionCardDefaults,
} from './reactionCardShape';

export type { ReactionSelection } from './reactionCardShape';

export interface ReactionPickerProps extends Omit<PostMenuProps, 'row'> {
  /** Null while the picker is closed. */
  selection: ReactionSelection | null;
  /**
   * Called with the tapped face even if it is the viewer's present reaction: nothing here tells
   * the two cases apart.
   */
  onReact(postId: string, kind: ReactionKind): void;
  /** The height that something floating takes of the host's lower edge. */
  bottomRoom?: number;
}

/**
 * Ten viewers fill two rows of five seats.
 */
const SEERS_SHOWN = 10;

/** The latest answer stays after closing: the same post then shows its viewers at once. */
function useSeers(postId: string | undefined): Seer[] {
  // The answer is kept together with its post's id, so that one post's viewers are not shown under
  // another.
  const [held, setHeld] = useState<{ postId: string; seers: Seer[] }>();
  useEffect(() => {
    if (!postId) return;
    // The cleanup clears this when the post changes or the picker closes. A slow answer for the
    // former post is then dropped and cannot replace a newer one.
    let wanted = true;
    // A failed request is passed over in silence: the seats stay empty, or keep what an earlier
    // answer for this post gave them.
    request<{ seers: Seer[] }>(`${postPath(postId)}/seers`)
      .then(({ seers }) => wanted && setHeld({ postId, seers: seers.slice(0, SEERS_SHOWN) }))
      .catch(() => {});
    return () => {
      wanted = false;
    };
  }, [postId]);
  // Opening the same post again shows the held viewers while a new request is under way. For
  // another post the list is empty until its answer comes.
  return held && held.postId === postId ? held.seers : [];
}

/** More may have seen the post since the timeline was read: their faces stand above the text. */
function seenText(row: FeedRow, faces: number): string | undefined {
  // The count is never lower than the faces shown: a count of 3 with five faces becomes 5.
  const seenCount = Math.max(row.publicSeenCount ?? row.seenCount, faces);
  if (row.publicSeenCount !== null) return `Seen by ${seenCount}`;
  // A face may also be that of a friend who is new, or who is none any more but has taken a screenshot.
  const friends = Math.max(row.audienceCount, seenCount);
  // With an audience of 8, a count of 3 and four faces this reads "Seen by 4 of 8 friends". An
  // audience of 4 with five faces gives 5 of 5, not 5 of 4. Without an audience there is no text.
  return row.audienceCount > 0 ? `Seen by ${seenCount} of ${friends} friends` : undefined;
}

/**
 * The defaults serve only as the list of keys here, and the values come from the picker's design
 * pack. A new metric must therefore be added to zuiReactionCardDefaults to reach the card.
 */
const cardMetrics = () =>
  Object.fromEntries(
    Object.keys(zuiReactionCardDefaults).map((key) => [
      key,
      timelinePack('picker', key as keyof ReactionCardMetrics),
    ]),
  ) as ReactionCardMetrics;

/** The popover of a post: the faces to react with, who saw it, and the post's menu. */
export function ReactionPicker({ selection, ...host }: ReactionPickerProps) {
  // Asked for here and not in OpenPicker, whose state is lost on closing. While the picker is
  // closed the id is undefined and no request goes out.
  const seers = useSeers(selection?.row.id);
  return selection && <OpenPicker selection={selection} seers={seers} {...host} />;
}

interface OpenPickerProps extends ReactionPickerProps {
  selection: ReactionSelection;
  seers: Seer[];
}

function OpenPicker({ selection: { row, pill }, seers, onReact, bottomRoom = 0, ...menu }: OpenPickerProps) {
  useDesignRevision();
  const window = useWindowDimensions();
  const insets = useSafeAreaInsets();
  const frame = useRef<View>(null);
  const [origin, setOrigin] = useState<Point>();
  const [height, setHeight] = useState<number>();

  const metrics = cardMetrics();
  const faceSize = timelinePack('picker', 'faceSize');
  const faceRow = timelinePack('picker', 'faceRow');
  const faceDim = timelinePack('picker', 'faceDim');
  // The overlay's origin is taken off the pill's place: a pill at y 400 under an overlay that
  // starts at 24 lies at 376. Missing measurements count as 0, which gives a provisional place
  // that the opacity hides. The bottom room is added to the inset, so the card also stays above
  // what floats there.
  const { left, top, tailY } = placePicker({
    pill: { ...pill, x: pill.x - (origin?.x ?? 0), y: pill.y - (origin?.y ?? 0) },
    card: { width: reactionCardWidth(metrics), height: height ?? 0 },
    window,
    insets: { top: insets.top, bottom: insets.bottom + bottomRoom },
    facesMiddle: metrics.paddingVertical + faceRow / 2,
  });

  // The area that dismisses the picker fills the overlay and comes before the card, so the card
  // lies on top and gets its own taps.
  return (
    <Overlay
      aria-label="Reactions"
      onClose={menu.onClose}
      ref={frame}
      style={styles.screen}
      onLayout={() => frame.current?.measureInWindow((x, y) => setOrigin({ x, y }))}
    >
      <Tap role="button" label="Dismiss reactions" style={StyleSheet.absoluteFill} onPress={menu.onClose} />
      <View
        style={{ position: 'absolute', left, top, opacity: origin && height ? 1 : 0 }}
        onLayout={(event) => setHeight(event.nativeEvent.layout.height)}
      >
        <ZuiReactionCard
          metrics={metrics}
          tailY={tailY}
          faces={REACTIONS.map((kind) => (
            <Tap
              key={kind}
              role="button"
              label={`React ${kind}`}
              selected={row.viewerReaction === kind}
              onPress={() => {
                onReact(row.id, kind);
                menu.onClose();
              }}
              style={[styles.face, { height: faceRow }]}
              pressedStyle={{ opacity: 0.6 }}
            >
              <ReactionFace
                kind={kind}
                size={faceSize}
                opacity={row.viewerReaction && row.viewerReaction !== kind ? faceDim : 1}
              />
            </Tap>
          ))}
          seats={seers.map((seer) => <Seat key={seer.userId} seer={seer} size={metrics.seat} />)}
          seenText={seenText(row, seers.length)}
          footer={<PostMenu row={row} {...menu} />}
        />
      </View>
    </Overlay>
  );
}

function Seat({ seer, size }: { seer: Seer; size: number }) {
  // An empty display name falls back to the name as well, which ?? would not do.
  const name = seer.displayName || seer.name;
  // A hook, so it runs for each seat, even one without a reaction.
  const face = useInWords(seer.emoji ?? undefined);
  return (
    <View aria-label={name}>
      <ZuiAvatar name={name} imageUri={mediaUrl(seer.avatarUrl) ?? mediaUrl(seer.image)} metrics={{ size }} />
      {seer.emoji && (
        <View role="img" aria-label={face} style={styles.reaction}>
          <ReactionFace kind={seer.emoji} size={11} />
        </View>
      )}
    </View>
  );
}

/**
 * The faces share the card's inner width equally, however many there are.
 */
const styles = StyleSheet.create({
  screen: { zIndex: 30 },
  face: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  reaction: { position: 'absolute', right: -3, bottom: -3 },
});
