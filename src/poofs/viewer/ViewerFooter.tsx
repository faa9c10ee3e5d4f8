/*
 * Draws the band along the bottom of the viewer: the caption, then controls that depend on whose
 * Poof it is. On an own Poof `Counts` shows the views, replies and captures and opens the activity
 * when pressed; on someone else's there are `Faces` to react with and a Reply button. `Counts`
 * prefers the figures in the shared tray to those it was given. `Faces` keeps the choice in its
 * own state, so a tap shows at once.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useAction } from '@/core/action';
import { dotted } from '@/core/dotted';
import { useSession } from '@/core/session';
import { Icon } from '@/design/controls/Icon';
import { useCopy } from '@/design/copy';
import { ReactionFace } from '@/design/icons/ReactionFace';
import { REACTIONS, type ReactionKind } from '@/design/icons/reactions';
import { counted } from '@/design/sentence';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import type { Boof } from '../boof';
import { reactBoof } from '../deeds';
import { refreshBoofsTray, useBoofsTray } from '../tray';

/**
 * Exported for the activity sheet, so captures have the same colour in both places.
 */
export const AMBER = '#F59E0B';

interface ViewerFooterProps {
  boof: Boof;
  /**
   * Passed apart from `boof` because the viewer modal holds it back until the photo has come, and
   * for good if that failed. Null or empty leaves no gap.
   */
  caption: string | null;
  isOwn: boolean;
  onActivity(): void;
  onReply(): void;
}

export function ViewerFooter({ boof, caption, isOwn, onActivity, onReply }: ViewerFooterProps) {
  const { copy } = useCopy();
  // Added to the band's own padding, so that its ground reaches the screen's edge while the
  // controls stay clear of the system's bar: an inset of 34 gives 48.
  const insets = useSafeAreaInsets();
  return (
    <View style={[styles.band, { paddingBottom: insets.bottom + 14 }]}>
      {!!caption && (
        <Text size={16} style={[styles.words, styles.caption]}>
          {caption}
        </Text>
      )}
      {isOwn ? (
        <Counts boof={boof} onPress={onActivity} />
      ) : (
        <View style={styles.row}>
          <Faces boof={boof} />
          <Tap role="button" onPress={onReply} style={styles.pill} pressedStyle={styles.pressed}>
            <Icon name="chatbubble-outline" size={17} color="#FFFFFF" />
            <Text size={14} weight="semibold" style={styles.words}>
              {copy('Reply', 'رد')}
            </Text>
          </Tap>
        </View>
      )}
    </View>
  );
}

/**
 * A count of 1 takes the singular, 0 and the rest the plural in English, while `counted` picks the
 * Arabic form. Captures are a text of their own because of their colour, which is why their words
 * bring the dot along; at 0 they are left out.
 */
function Counts({ boof, onPress }: { boof: Boof; onPress(): void }) {
  const { copy, ar } = useCopy();
  // The Poof is as it was when the timeline last asked, and friends have looked since.
  useEffect(() => void refreshBoofsTray(), []);
  // Looks for this Poof by id among all authors in the tray, which changes once the refresh is in.
  const newest = useBoofsTray().authors.flatMap(({ boofs }) => boofs.filter(({ id }) => id === boof.id));
  // If the tray doesn't have the Poof, the figures that came with it are used, so there is always
  // something to show.
  const { viewCount, replyCount, captureCount } = newest[0] ?? boof;
  return (
    <Tap
      role="button"
      onPress={onPress}
      style={[styles.pill, styles.counts, ar && styles.fromRight]}
      pressedStyle={styles.pressed}
    >
      <Icon name="eye-outline" size={18} color="#FFFFFF" />
      <Text size={14} weight="semibold" style={styles.words}>
        {dotted(
          copy(
            viewCount === 1 ? '{viewCount} view' : '{viewCount} views',
            counted(viewCount, 'مشاهدة وحدة', 'مشاهدتين', '{viewCount} مشاهدات', '{viewCount} مشاهدة'),
            { viewCount },
          ),
          copy(
            replyCount === 1 ? '{replyCount} reply' : '{replyCount} replies',
            counted(replyCount, 'رد واحد', 'ردّين', '{replyCount} ردود', '{replyCount} رد'),
            { replyCount },
          ),
        )}
      </Text>
      {captureCount > 0 && (
        <Text size={14} weight="semibold" style={styles.captures}>
          {copy(
            captureCount === 1 ? '· {captureCount} capture' : '· {captureCount} captures',
            counted(
              captureCount,
              '· لقطة وحدة',
              '· لقطتين',
              '· {captureCount} لقطات',
              '· {captureCount} لقطة',
            ),
            { captureCount },
          )}
        </Text>
      )}
    </Tap>
  );
}

function Faces({ boof }: { boof: Boof }) {
  const theme = useZuiTheme();
  // Only the first value is taken from `boof`; later ones don't replace the choice. That works
  // because the viewer modal mounts everything anew for each Poof.
  const [chosen, setChosen] = useState(boof.myReaction);
  const { run } = useAction();
  const { userId } = useSession();
  function react(kind: ReactionKind) {
    // Tapping the chosen face takes the reaction back, and tapping another replaces it, so at most
    // one is ever marked.
    const next = kind === chosen ? null : kind;
    // Set before the request goes out, so that the face lights up without waiting for the server.
    setChosen(next);
    void run(() => reactBoof(userId ?? '', boof.id, next ?? ''), { setting: 'reaction' });
  }
  return (
    <View style={styles.faces}>
      {REACTIONS.map((kind) => (
        <Tap
          key={kind}
          role="button"
          label={kind}
          selected={kind === chosen}
          onPress={() => react(kind)}
          style={[styles.face, kind === chosen && { backgroundColor: theme.token('accent') }]}
          pressedStyle={styles.pressed}
        >
          <ReactionFace kind={kind} size={26} />
        </Tap>
      ))}
    </View>
  );
}

/**
 * Shared by the faces and the pills. The accent of a chosen face comes later in its style list and
 * so wins over it.
 */
const GLASS = 'rgba(255,255,255,0.16)';

/**
 * Faces share the width evenly and stop at 44, shrinking together on a narrow screen. The aspect
 * ratio keeps them square, and a radius of 22 is at least half their side, so they stay round at
 * any size. The counts may wrap when large text doesn't fit on one line.
 */
const styles = StyleSheet.create({
  band: { gap: 12, paddingHorizontal: 14, paddingTop: 14, backgroundColor: 'rgba(0,0,0,0.5)' },
  words: { color: '#FFFFFF' },
  caption: { textAlign: 'center' },
  row: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  faces: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 6 },
  face: {
    flex: 1,
    maxWidth: 44,
    aspectRatio: 1,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: GLASS,
  },
  pill: {
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: 16,
    borderRadius: 22,
    backgroundColor: GLASS,
  },
  counts: {
    alignSelf: 'center',
    maxWidth: '100%',
    flexWrap: 'wrap',
    justifyContent: 'center',
    alignContent: 'center',
    rowGap: 0,
    paddingVertical: 6,
  },
  fromRight: { flexDirection: 'row-reverse' },
  captures: { color: AMBER },
  pressed: { opacity: 0.7 },
});
