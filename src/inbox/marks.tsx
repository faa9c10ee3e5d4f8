/** The pictures of a notification: the badge on its actor, and the mark of what it is about. */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { mediaUrl, sizedImage } from '@/core/mediaUrls';
import { Icon, type IconName } from '@/design/controls/Icon';
import { PlainText } from '@/design/controls/PlainText';
import { Glyph, type GlyphName } from '@/design/icons/Glyph';
import { ReactionFace } from '@/design/icons/ReactionFace';
import { isReaction } from '@/design/icons/reactions';
import { useZuiTheme } from '@/design/theme';
import { ProtectedPhoto } from '@/media/protected/ProtectedPhoto';
import { protectedPostId } from '@/media/protected/protectedPhotos';
import { Picture } from '@/platform/pictures/picture';
import { type NotificationItem, type NotificationType, ofType } from './notification';
import { isAboutThought } from './phrases';

/**
 * Side length of the mark at a row's end. Half of it, 19, rounds the plate into a circle, and
 * twice it, 76, is the size asked for when the post's picture is fetched.
 */
export const MARK = 38;
const BADGE = 18;

/** These have signs that are no icons. */
type Drawn = 'reaction' | 'comment' | 'mention' | 'tag';

/**
 * The key type leaves out the four drawn types, so a new `NotificationType` doesn't compile until
 * it gets an entry here or joins `Drawn`. `null` says outright that a type has no badge.
 */
const NOTIFICATION_BADGES: Readonly<
  Record<Exclude<NotificationType, Drawn>, [glyph: IconName, fill: string] | null>
> = {
  post_rezemb: null,
  dm_message: null,
  friend_accept: ['add', '#3B82F6'],
  friend_request: ['add', '#EF4444'],
  follow: ['person-add', '#6366F1'],
  post_screenshot: ['image', '#F97316'],
  post_photo_capture: ['image', '#F97316'],
  dm_screenshot: ['chatbubble', '#F97316'],
  birthday: ['gift', '#EC4899'],
  leaderboard_bonus: ['trophy', '#F5C518'],
  post_alert: ['notifications', '#6366F1'],
  profile_visit: ['search', '#64748B'],
  memorial: ['moon', '#3F3F46'],
  support_request: ['help-buoy', '#0EA5E9'],
  support_reply: ['help-buoy', '#0EA5E9'],
  boof_reply: ['chatbubble-ellipses', '#A855F7'],
  boof_reaction: ['sparkles', '#EC4899'],
  boof_capture: ['camera', '#F97316'],
};

/** A quotation mark stands high in its line; this one is moved down to the middle. */
const Quote = ({ mark, size, color }: { mark: string; size: number; color: string }) => (
  <PlainText
    aria-hidden
    allowFontScaling={false}
    style={{ fontSize: size, lineHeight: size, fontWeight: '700', color, top: size * 0.2 }}
  >
    {mark}
  </PlainText>
);

/**
 * The drawn types are picked out first because the table has no entry for them. Whatever is left
 * goes to the table, and a type without an entry gets no badge.
 */
export function TypeBadge({ item: { type, content } }: { item: NotificationItem }) {
  const theme = useZuiTheme();
  const disc = (backgroundColor: string | undefined, sign: ReactNode) => (
    <View style={[styles.badge, { backgroundColor }]}>{sign}</View>
  );
  // For a reaction, `content` holds its kind. A kind this app can't draw, or none at all, gives no
  // badge. The disc has no fill here, since the face brings its own colours.
  if (type === 'reaction')
    return isReaction(content) ? disc(undefined, <ReactionFace kind={content} size={17} />) : null;
  if (type === 'comment') return disc('#64748B', <Quote mark="“" size={17} color="#FFFFFF" />);
  if (type === 'mention' || type === 'tag') {
    return disc(
      theme.token('accent'),
      <Quote mark={type === 'tag' ? '”' : '“'} size={17} color={theme.token('on-accent')} />,
    );
  }
  // `undefined` for a type that only the server knows, `null` for one that has no badge on
  // purpose; the next line treats both alike.
  const badge = ofType(NOTIFICATION_BADGES, type);
  return badge ? disc(badge[1], <Icon name={badge[0]} size={11} color="#FFFFFF" />) : null;
}

const GLYPHS_BY_KIND: Record<string, GlyphName | undefined> = { sleep_start: 'moon', sleep_end: 'sun' };
const GLYPHS_BY_TARGET: Record<string, GlyphName | undefined> = {
  game: 'gaming',
  track: 'music',
  movie: 'film',
  show: 'film',
  episode: 'film',
  tv: 'film',
};
/**
 * These outrank the picture of the post: an accepted friend request shows `people` whatever kind
 * of post comes with it.
 */
const ICONS_BY_TYPE: Record<string, IconName | undefined> = { friend_accept: 'people', profile_visit: 'eye' };
const ICONS_BY_KIND: Record<string, IconName | undefined> = {
  friendship_started: 'people',
  birthday: 'calendar',
};

/**
 * The order of the tests decides: a friend request has no sign, a thought gets the quotation mark,
 * and only then are the tables asked.
 */
function signOf(item: NotificationItem, color: string): ReactNode {
  if (item.type === 'friend_request') return null;
  if (isAboutThought(item)) return <Quote mark="“" size={30} color={color} />;
  const kind = item.postKind ?? '';
  // A check-in wins over the tables, and the kind wins over the target: `sleep_end` with the
  // target `track` gives the sun, not the music.
  const glyph = item.postIsCheckin
    ? 'badgePlace'
    : (GLYPHS_BY_KIND[kind] ?? GLYPHS_BY_TARGET[item.postTargetType ?? '']);
  // An icon by type beats the glyph, but an icon by kind only fills in where there is no glyph. A
  // post of kind `birthday` with the target `movie` shows the film; without a target it shows the
  // calendar.
  const icon = ICONS_BY_TYPE[item.type] ?? (glyph ? undefined : ICONS_BY_KIND[kind]);
  if (icon) return <Icon name={icon} size={18} color={color} />;
  return glyph && <Glyph name={glyph} size={18} color={color} />;
}

export function TrailingMark({ item }: { item: NotificationItem }) {
  const theme = useZuiTheme();
  const { postImageUrl } = item;
  // A picture of the post takes the place of any sign. Touches pass through it, as `pointerEvents`
  // is `none`.
  if (postImageUrl) {
    // The resolved address may be missing, so the protected photo falls back on the raw one.
    // Whether a photo is protected is also read from the raw address.
    const uri = mediaUrl(postImageUrl);
    return (
      <View pointerEvents="none" style={styles.photo}>
        {protectedPostId(postImageUrl) ? (
          <ProtectedPhoto fill previewOnly uri={uri ?? postImageUrl} width={MARK} height={MARK} />
        ) : (
          <Picture uri={sizedImage(uri, 2 * MARK)} style={styles.photo} />
        )}
      </View>
    );
  }
  const sign = signOf(item, theme.token('fg3'));
  // Without a sign the plate is left out too, so no empty circle stands at the end of the row.
  return sign ? <View style={[styles.plate, { backgroundColor: theme.token('bg3') }]}>{sign}</View> : null;
}

/**
 * Without `as const` both values would widen to `string`, which the style types don't accept.
 */
const centered = { alignItems: 'center', justifyContent: 'center' } as const;

const styles = StyleSheet.create({
  badge: {
    ...centered,
    position: 'absolute',
    right: -4,
    bottom: -4,
    width: BADGE,
    height: BADGE,
    borderRadius: BADGE / 2,
  },
  plate: { ...centered, width: MARK, height: MARK, borderRadius: MARK / 2 },
  photo: { width: MARK, height: MARK, borderRadius: 8, overflow: 'hidden' },
});
