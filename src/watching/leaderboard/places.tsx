/*
 * Draws one ranked person in two shapes that take the same props: an upright card for the podium
 * and a flat row for the places after it. The caller has already worked out the figure, whether
 * the entry is the reader's own and what a tap opens. Both shapes share one outline, so the
 * reader's own entry is marked the same way in each. Without a username there is no profile to
 * open, and the tap is disabled.
 */
import { StyleSheet, View } from 'react-native';
import { mediaUrl } from '@/core/mediaUrls';
import { zuiLaid } from '@/design/color';
import { ZuiAvatar } from '@/design/controls/Avatar';
import { legibleOn } from '@/design/legible';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { type LeaderboardEntry, ringColor } from './rankings';

export interface PlaceProps {
  entry: LeaderboardEntry;
  /**
   * Ready to show, with its unit where it has one, such as "45m".
   */
  figure: string;
  isOwn: boolean;
  onOpen(): void;
}

/**
 * The reader's own entry gets the accent colour and a border of 1.5 in place of 1. This is a hook,
 * because it reads the theme, so the cards must go on calling it unconditionally on each render.
 */
function useOutline(isOwn: boolean) {
  const { token } = useZuiTheme();
  return {
    backgroundColor: token('bg2'),
    borderColor: token(isOwn ? 'accent-ink' : 'border'),
    borderWidth: isOwn ? 1.5 : 1,
  };
}

export function PodiumCard({ entry, figure, isOwn, onOpen }: PlaceProps) {
  const { rank, name, username, avatarUrl, image } = entry;
  // Ring, badge, avatar size and top padding all go by the rank and not by the position on the
  // podium. Two people who share rank 1 would both get the large avatar and the first colour.
  const color = ringColor(rank);
  // The picture is chosen with || and not ??, so an empty avatarUrl gives way to image just as a
  // missing one does. The name and figure are handed to the tap as label and hint.
  return (
    <Tap
      role="button"
      label={`${rank}. ${name}`}
      hint={figure}
      disabled={!username}
      onPress={onOpen}
      style={[styles.podium, useOutline(isOwn), { paddingTop: rank === 1 ? 18 : 14 }]}
    >
      <ZuiAvatar
        name={name}
        imageUri={mediaUrl(avatarUrl || image)}
        ring={color}
        metrics={{ size: rank === 1 ? 68 : 56, ringWidth: 3, ringInset: 1.5 }}
      />
      <View style={[styles.badge, { backgroundColor: color }]}>
        <Text size={12} weight="bold" style={styles.badgeInk}>
          {String(rank)}
        </Text>
      </View>
      <Text size={14} weight="semibold" tone="fg" numberOfLines={1} style={styles.within}>
        {name}
      </Text>
      <Text size={15} weight="bold" tone="accent">
        {figure}
      </Text>
    </Tap>
  );
}

export function RankRow({ entry, figure, isOwn, onOpen }: PlaceProps) {
  const { rank, name, username, avatarUrl, image, flair, flairColor } = entry;
  const { token, alpha } = useZuiTheme();
  // The reader's own row has the accent laid thinly over the page's background. The result is kept
  // in one variable because it is needed twice: as the ground of the card and as the colour
  // against which legibleOn judges the flair. If the two differed, the flair would be fitted to
  // the wrong ground.
  const card = isOwn ? zuiLaid(alpha('accent', 0.08), token('bg')) : token('bg2');
  // The background stands after the outline in the style list, since the later entry wins; the
  // other way round the tint of the reader's own row would be lost. A flair without a colour of
  // its own takes the accent ink.
  return (
    <Tap role="button" disabled={!username} onPress={onOpen} style={styles.row}>
      <Text size={12} weight="semibold" tone="quiet" style={styles.rank}>
        {String(rank)}
      </Text>
      <View style={[styles.card, useOutline(isOwn), { backgroundColor: card }]}>
        <ZuiAvatar silent name={name} imageUri={mediaUrl(avatarUrl || image)} metrics={{ size: 40 }} />
        <View style={styles.names}>
          <Text size={16} weight="semibold" tone="fg" numberOfLines={1} style={styles.left}>
            {name}
          </Text>
          {!!flair && (
            <Text
              size={12}
              weight="semibold"
              numberOfLines={1}
              style={[styles.left, { color: flairColor ? legibleOn(card, flairColor) : token('accent-ink') }]}
            >
              {flair}
            </Text>
          )}
        </View>
        <Text size={14} weight="bold" tone="accent">
          {figure}
        </Text>
      </View>
    </Tap>
  );
}

/**
 * The gap of 2 and the margin of -13 together lift the badge by 11, half of its least height of
 * 22, so it straddles the lower edge of the avatar. Its sizes are minimums, which lets it grow
 * with larger text. The maximum width on the name is what makes a long one end in dots, as centred
 * children are not stretched to the card.
 */
const styles = StyleSheet.create({
  podium: {
    flex: 1,
    alignItems: 'center',
    gap: 2,
    paddingHorizontal: 8,
    paddingBottom: 14,
    borderRadius: 20,
  },
  badge: {
    minWidth: 22,
    minHeight: 22,
    marginTop: -13,
    borderRadius: 11,
    alignItems: 'center',
    justifyContent: 'center',
  },
  badgeInk: { color: '#1f1f1f' },
  within: { maxWidth: '100%' },
  row: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  rank: { width: 24, textAlign: 'center' },
  card: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 12, padding: 10, borderRadius: 14 },
  names: { flex: 1 },
  left: { textAlign: 'left' },
});
