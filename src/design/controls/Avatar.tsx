import { useId } from 'react';
import { PixelRatio, StyleSheet, View } from 'react-native';
import { sizedImage } from '@/core/mediaUrls';
import { MourningBand } from '@/core/seals/MourningBand';
import { useMemorialAvatar } from '@/core/seals/memorialAvatars';
import { ClipPath, Defs, G, Image, LinearGradient, Path, Stop, Svg } from '@/platform/svg';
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
  return (
    <View accessible role="img" aria-label={name} style={{ width: size, height: size }}>
      <Svg aria-hidden width={size} height={size} viewBox={`0 0 ${size} ${size}`}>
        <Defs>
          {imageUri && (
            <ClipPath id={`${id}clip`}>
              <Path d={outline} />
            </ClipPath>
          )}
          {colors && (
            <LinearGradient id={`${id}tone`} x1="0" y1="0" x2="0" y2="1">
              <Stop offset="0" stopColor={colors[0]} />
              <Stop offset="1" stopColor={colors[1]} />
            </LinearGradient>
          )}
        </Defs>
        <Path d={outline} fill={colors ? `url(#${id}tone)` : theme.token('bg3')} />
        {imageUri && (
          <Image
            href={imageUri}
            width={size}
            height={size}
            preserveAspectRatio="xMidYMid slice"
            clipPath={`url(#${id}clip)`}
          />
        )}
        {ring ? (
          <G transform={`translate(${m.ringInset} ${m.ringInset})`}>
            <Path
              d={squirclePath(ringSide, ringSide, curve)}
              fill="none"
              stroke={ring}
              strokeWidth={m.ringWidth}
            />
          </G>
        ) : (
          m.lineWidth > 0 && (
            <Path d={outline} fill="none" stroke={theme.token('border')} strokeWidth={m.lineWidth} />
          )
        )}
      </Svg>
      {!imageUri && (
        <View style={[StyleSheet.absoluteFill, styles.centered]}>
          <PlainText
            aria-hidden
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
