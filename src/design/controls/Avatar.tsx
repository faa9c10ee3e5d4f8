import { useId } from 'react';
import { PixelRatio, StyleSheet, View } from 'react-native';
import { sizedImage } from '@/core/mediaUrls';
import { MourningBand } from '@/core/seals/MourningBand';
import { useMemorialAvatar } from '@/core/seals/memorialAvatars';
import { ClippedImage } from '@/platform/clippedImage';
import { Figure } from '@/platform/figure';
import { Defs, LinearGradient, Path, Stop } from '@/platform/svg';
import { elementValues, useDesignRevision } from '../publication/store';
import { type PostKindColor, useZuiTheme, zuiKinds, zuiTones } from '../theme';
import { Icon, type IconName } from './Icon';
import { type ZuiMetrics, zuiMetricsWith } from './metrics';
import { PlainText } from './PlainText';
import { squirclePath } from './squircle';

export type AvatarTone = 'neutral' | keyof typeof zuiTones;

export interface ZuiAvatarProps {
  name: string;
  tone?: AvatarTone;
  imageUri?: string;
  /** The colour of a ring around the avatar. */
  ring?: string;
  /** The kind of post that a small badge names. */
  badge?: PostKindColor;
  metrics?: Partial<ZuiMetrics<'avatar'>>;
}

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

export const initialsOf = (name: string) =>
  name
    .split(/\s+/)
    .filter(Boolean)
    .slice(0, 2)
    .map((part) => [...part][0])
    .join('');

/** The avatar as its metrics say, whatever a publication holds. */
export function AvatarDrawing({ name, tone = 'neutral', imageUri, ring, badge, metrics }: ZuiAvatarProps) {
  const theme = useZuiTheme();
  const id = useId();
  const m = zuiMetricsWith('avatar', metrics);
  const { size, curve } = m;
  const outline = squirclePath(size, size, curve);
  const colors = tone === 'neutral' ? undefined : zuiTones[tone];
  const ringSide = size - 2 * m.ringInset;

  const drawing = (
    <Figure label={name} size={size}>
      {colors && (
        <Defs>
          <LinearGradient id={id} x1="0" y1="0" x2="0" y2="1">
            <Stop offset="0" stopColor={colors[0]} />
            <Stop offset="1" stopColor={colors[1]} />
          </LinearGradient>
        </Defs>
      )}
      <Path d={outline} fill={colors ? `url(#${id})` : theme.token('bg3')} />
      {imageUri && <ClippedImage href={imageUri} size={size} outline={outline} />}
      {ring ? (
        <Path
          d={squirclePath(ringSide, ringSide, curve)}
          transform={`translate(${m.ringInset} ${m.ringInset})`}
          fill="none"
          stroke={ring}
          strokeWidth={m.ringWidth}
        />
      ) : (
        m.lineWidth > 0 && (
          <Path d={outline} fill="none" stroke={theme.token('border')} strokeWidth={m.lineWidth} />
        )
      )}
    </Figure>
  );
  // Rows hold many avatars: a picture without a badge needs no box around it.
  if (imageUri && !badge) return drawing;
  return (
    <View style={{ width: size, height: size }}>
      {drawing}
      {!imageUri && (
        <View style={[StyleSheet.absoluteFill, styles.centered]}>
          <PlainText
            style={{
              fontSize: size * m.initialsScale,
              fontWeight: '500',
              color: colors ? '#FFFFFF' : theme.token('fg2'),
            }}
          >
            {initialsOf(name)}
          </PlainText>
        </View>
      )}
      {badge && (
        <View style={{ position: 'absolute', end: -m.badgeOverhang, bottom: -m.badgeOverhang }}>
          <ZuiAvatarBadge kind={badge} metrics={{ size: m.badgeSize }} />
        </View>
      )}
    </View>
  );
}

/** A member's picture or initials, fetched at the size it is drawn. */
export function ZuiAvatar({ metrics, imageUri, ...props }: ZuiAvatarProps) {
  useDesignRevision();
  const inMemory = useMemorialAvatar(imageUri);
  const merged = { ...elementValues('avatar'), ...metrics };
  const uri = sizedImage(imageUri, Math.round(merged.size * PixelRatio.get()));
  const avatar = <AvatarDrawing {...props} imageUri={uri} metrics={merged} />;
  if (!inMemory) return avatar;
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
