/*
 * Draws a member's picture or initials, with an optional ring, badge and mourning look. ZuiAvatar
 * lays the caller's metrics over the published ones, asks for an image of the resulting size and
 * hands both to AvatarDrawing. That one draws the portrait around the initials and, when a kind of
 * post is given, hangs a ZuiAvatarBadge on its corner.
 */
import { StyleSheet, View } from 'react-native';
import { sizedImage } from '@/core/mediaUrls';
import { MourningBand } from '@/core/seals/MourningBand';
import { useMemorialAvatar } from '@/core/seals/memorialAvatars';
import { Portrait } from '@/platform/pictures/portrait';
import { useElementValues } from '../publication/store';
import { splitEmoji } from '../scripts';
import { type PostKindColor, useZuiTheme, zuiKinds, zuiTones } from '../theme';
import { Icon, type IconName } from './Icon';
import { type ZuiMetrics, zuiMetricsWith } from './metrics';
import { PlainText } from './PlainText';

export type AvatarTone = 'neutral' | keyof typeof zuiTones;

export interface ZuiAvatarProps {
  name: string;
  /** In a row that says the name itself. */
  silent?: boolean;
  tone?: AvatarTone;
  imageUri?: string;
  /** The colour of a ring around the avatar. */
  ring?: string;
  /** The kind of post that a small badge names. */
  badge?: PostKindColor;
  metrics?: Partial<ZuiMetrics<'avatar'>>;
}

/**
 * Being a Record over PostKindColor, this stops compiling when a kind of post is added without a
 * glyph.
 */
const badgeGlyphs: Record<PostKindColor, IconName> = {
  reaction: 'heart',
  watching: 'film',
  listening: 'musical-notes',
  photo: 'image',
  quote: 'chatbox',
  announcement: 'megaphone',
  text: 'reorder-three',
  sticker: 'happy',
  checkin: 'location',
  voice: 'mic',
};

export interface ZuiAvatarBadgeProps {
  kind: PostKindColor;
  metrics?: Partial<ZuiMetrics<'avatar-badge'>>;
}

export function ZuiAvatarBadge({ kind, metrics }: ZuiAvatarBadgeProps) {
  const theme = useZuiTheme();
  const { size, lineWidth, glyphSize } = zuiMetricsWith('avatar-badge', metrics);
  return (
    <View
      style={[
        styles.centered,
        {
          width: size,
          height: size,
          borderRadius: size / 2,
          borderWidth: lineWidth,
          borderColor: theme.token('bg2'),
          backgroundColor: zuiKinds[kind],
        },
      ]}
    >
      <Icon name={badgeGlyphs[kind]} size={glyphSize} color="#FFFFFF" />
    </View>
  );
}

/** An emoji counts whole: the first half of a flag is a letter in a box. */
function firstSignOf(word: string): string {
  // Where splitEmoji finds nothing to split, the whole word counts as text. Empty text means that
  // the emoji comes first and is returned whole; otherwise spreading takes the first code point,
  // so a surrogate pair is not cut in half.
  const [text, emoji] = splitEmoji(word) ?? [word];
  return text === '' ? emoji : [...text][0];
}

/**
 * The filter drops the empty pieces that outer blanks leave, so firstSignOf gets no empty word. "
 * red  green blue " gives "rg", in the case it was written; an empty name gives "".
 */
const initialsOf = (name: string) => name.split(/\s+/).filter(Boolean).slice(0, 2).map(firstSignOf).join('');

/** The avatar as its metrics say, whatever a publication holds. */
export function AvatarDrawing(props: ZuiAvatarProps) {
  const { name, silent, tone = 'neutral', imageUri, ring, badge, metrics } = props;
  const theme = useZuiTheme();
  const m = zuiMetricsWith('avatar', metrics);
  // Undefined for neutral, which switches two things below: the ground falls back to bg3 and the
  // initials to fg2 instead of white.
  const colors = tone === 'neutral' ? undefined : zuiTones[tone];
  const portrait = (
    <Portrait
      label={silent ? '' : name}
      size={m.size}
      curve={m.curve}
      picture={imageUri}
      ground={colors ?? theme.token('bg3')}
      line={
        ring
          ? { color: ring, width: m.ringWidth, inset: m.ringInset }
          : { color: theme.token('border'), width: m.lineWidth, inset: 0 }
      }
    >
      <PlainText
        aria-hidden
        allowFontScaling={false}
        style={{
          fontSize: m.size * m.initialsScale,
          fontWeight: '500',
          color: colors ? '#FFFFFF' : theme.token('fg2'),
        }}
      >
        {initialsOf(name)}
      </PlainText>
    </Portrait>
  );
  // Rows hold many avatars: one without a badge needs no box around it.
  if (!badge) return portrait;
  // The negative offsets push the badge out over the corner by badgeOverhang, and `end` moves it
  // to the other side in a right-to-left layout.
  return (
    <View>
      {portrait}
      <View style={{ position: 'absolute', end: -m.badgeOverhang, bottom: -m.badgeOverhang }}>
        <ZuiAvatarBadge kind={badge} metrics={{ size: m.badgeSize }} />
      </View>
    </View>
  );
}

/** A member's picture or initials, fetched at the size it is drawn. */
export function ZuiAvatar({ metrics, imageUri, ...props }: ZuiAvatarProps) {
  // Looked up by the address as the caller gave it, not by the sized one made below.
  const inMemory = useMemorialAvatar(imageUri);
  // The caller's metrics come last and win. Leave a key out rather than pass undefined, which
  // would overwrite the published value.
  const merged = { ...useElementValues('avatar'), ...metrics };
  const uri = sizedImage(imageUri, merged.size);
  const avatar = <AvatarDrawing {...props} imageUri={uri} metrics={merged} />;
  if (!inMemory) return avatar;
  // The filter sits on an inner View, so the band, its sibling, is not greyed and darkened along
  // with the picture.
  return (
    <View>
      <View style={styles.mourned}>{avatar}</View>
      <MourningBand size={merged.size} />
    </View>
  );
}

const styles = StyleSheet.create({
  centered: { alignItems: 'center', justifyContent: 'center' },
  mourned: { filter: 'grayscale(1) brightness(0.62)' },
});
