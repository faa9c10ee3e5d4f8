/*
 * Draws the head of a post about something its author did, in one of two forms. ActivityHeader
 * chooses: a media post with a title gets Media, with the title in large, and the rest get Event,
 * a badge beside one sentence. That choice also sets the size of Artwork, so the two must agree.
 * Openers for the author and the place are worked out once at the top and passed down; an
 * undefined opener means plain text instead of something to press. The place sheet is driven by
 * the name held in ActivityHeader.
 */
import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Icon, type IconName } from '@/design/controls/Icon';
import { useCopy } from '@/design/copy';
import { Glyph, type GlyphName } from '@/design/icons/Glyph';
import { clearField } from '@/design/legible';
import { useMeasures } from '@/design/publication/store';
import { holdsRightToLeft } from '@/design/scripts';
import { setApart } from '@/design/sentence';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { SongArtworkPreview } from '@/media/SongPreview';
import { Picture } from '@/platform/pictures/picture';
import { directionProps, inheritedDirection } from '@/platform/text/textDirection';
import { Tap } from '@/platform/touch/tap';
import { AuthorName } from '@/timeline/atoms/AuthorText';
import { ringColor } from '@/timeline/atoms/kindBadge';
import { ACCOUNT_ACTIVITY_KINDS, type FeedRow } from '@/timeline/feedRow';
import type { TargetType } from '@/timeline/post';
import { NapMark } from '@/timeline/sleep/NapMark';
import { isResting } from '@/timeline/sleep/sleepWords';
import { PersonAvatar } from '../PersonAvatar';
import { PlaceReviewSheet } from '../sheets/PlaceReviewSheet';
import { eventSentence, eventSubline, mediaSubtitle, mediaVerb } from './activityWords';
import { authorOpener, isAboutMedia, PROFILE_PICTURE_KINDS } from './layouts';

/**
 * All parts read their sizes under the same two keys, so they change together.
 */
const useMeasure = () => useMeasures('post-detail', 'postDetailActivityHeader');

/**
 * Typed as a full Record, so a new TargetType does not compile until it has an icon here.
 */
const MEDIA_ICONS: Record<TargetType, IconName> = {
  book: 'book-outline',
  track: 'musical-notes-outline',
  game: 'game-controller-outline',
  show: 'tv-outline',
  episode: 'tv-outline',
  movie: 'film-outline',
};

interface PartProps {
  row: FeedRow;
  openAuthor?: () => void;
}

/**
 * The title form. A row without a `targetType` takes the film icon, and an empty subtitle leaves
 * out its line, so the gap between lines is not doubled.
 */
function Media({ row, openAuthor }: PartProps) {
  const { token } = useZuiTheme();
  const { ar } = useCopy();
  const subtitle = mediaSubtitle(row, ar);
  return (
    <View style={styles.media}>
      <AuthorName name={row.authorName} color={token('quiet')} onOpen={openAuthor} />
      <View style={styles.line}>
        <Icon name={MEDIA_ICONS[row.targetType ?? 'movie']} size={13} color={token('fg3')} />
        <Text size={13} weight="semibold" tone="quiet">
          {mediaVerb(row, ar)}
        </Text>
      </View>
      <Text role="heading" level={1} size={20} weight="bold" tone="fg" style={styles.left}>
        {row.targetTitle}
      </Text>
      {subtitle !== '' && (
        <Text size={14} tone="quiet" style={styles.left}>
          {subtitle}
        </Text>
      )}
    </View>
  );
}

/**
 * The marks are white, so a fill chosen in `badgeOf` has to be dark or strong enough to carry
 * them.
 */
const icon = (name: IconName) => <Icon name={name} size={17} color="#FFFFFF" />;
const glyph = (name: GlyphName) => <Glyph name={name} size={18} color="#FFFFFF" />;

/**
 * Returns the fill of the badge and the mark on it. The first match wins, so the order is part of
 * the result: a `sleep_start` row that is a nap gets the nap mark and not the moon, and a
 * `travel_arrival` that is also a check-in gets the aeroplane.
 */
function badgeOf(row: FeedRow, accent: string): [fill: string | undefined, content: ReactNode] {
  const { kind } = row;
  // These kinds go first, even before naps. A friendship gets the people icon, the others of the
  // set the shield.
  if (ACCOUNT_ACTIVITY_KINDS.has(kind)) {
    return [
      row.isNap ? undefined : accent,
      icon(kind === 'friendship_started' ? 'people' : 'shield-checkmark'),
    ];
  }
  // No fill here: the nap mark stands on its own, without a coloured disc behind it.
  if (row.isNap) return [undefined, <NapMark key="nap" resting={isResting(row)} size={28} animate={false} />];
  if (kind === 'avatar_changed') return ['#64748B', icon('camera')];
  if (kind === 'cover_changed') return ['#64748B', glyph('badgePhoto')];
  if (kind === 'sleep_start') return ['#4b2e83', glyph('moon')];
  if (kind === 'sleep_end') return ['#f0a92e', glyph('sun')];
  if (kind === 'travel_arrival') return ['#64748B', icon('airplane')];
  if (row.isCheckin) return ['#10B981', glyph('badgePlace')];
  // The last line catches whatever is left. Anything but a track, a missing `targetType` included,
  // ends up with the film badge.
  return row.targetType === 'track' ? ['#EC4899', glyph('badgeMusic')] : ['#3B82F6', glyph('badgeFilm')];
}

function Event({ row, openAuthor, openPlace }: PartProps & { openPlace?: () => void }) {
  const measure = useMeasure();
  const { token } = useZuiTheme();
  const { ar } = useCopy();
  // The theme's accent may be too light for white marks, so it goes through `clearField` together
  // with white first. The fixed colours in `badgeOf` skip this step.
  const [backgroundColor, mark] = badgeOf(row, clearField('#FFFFFF', token('accent')));
  const { lead, bold, end } = eventSentence(row, ar);
  const subline = eventSubline(row, ar);
  // The bold words lead to the author only if they are exactly the author's name. With `openPlace`
  // the whole sentence is a button already, and a link inside it would compete for the same press.
  const link = !openPlace && bold === row.authorName ? openAuthor : undefined;
  const width = measure('frameWidth');

  // The words before the bold part decide the direction of the whole sentence. The bold part
  // inherits it and is set apart by the same test, so a name in another script does not disturb
  // the order of the words around it.
  const sentence = (
    <Text {...directionProps(holdsRightToLeft(lead))} size={15} tone="fg" style={styles.sentence}>
      {lead}
      <Text {...inheritedDirection} size={15} weight="bold" role={link && 'link'} onPress={link}>
        {setApart(bold, holdsRightToLeft(lead))}
      </Text>
      {end}
    </Text>
  );
  // The radius is half the measured width: 36 gives 18. The badge is a circle only as long as the
  // measured height equals the width.
  return (
    <>
      <View
        style={[
          styles.badge,
          { width, height: measure('frameHeight'), borderRadius: width / 2, backgroundColor },
        ]}
      >
        {mark}
      </View>
      <View style={{ flex: 1, gap: measure('spacing2') }}>
        {openPlace ? (
          <Tap role="button" onPress={openPlace} margin={8} style={styles.line}>
            {sentence}
            <Icon name="chevron-forward" size={14} color={token('fg3')} />
          </Tap>
        ) : (
          sentence
        )}
        {subline !== '' && (
          <Text size={12} tone="quiet" style={styles.left}>
            {subline}
          </Text>
        )}
      </View>
    </>
  );
}

/**
 * Draws a song preview, a picture or nothing. `large` goes with the title form; otherwise the
 * measured small size applies.
 */
function Artwork({ row, large }: { row: FeedRow; large: boolean }) {
  const measure = useMeasure();
  const small = {
    width: measure('frameWidth2'),
    height: measure('frameHeight2'),
    borderRadius: measure('cornerRadius'),
  };
  // Tracks leave here even without artwork, as the preview also carries the button to play. Large,
  // it is 88 wide with a button of 36; small, the button's size is left to the preview.
  if (row.targetType === 'track') {
    return (
      <SongArtworkPreview
        id={row.id}
        title={row.targetTitle ?? ''}
        artist={row.targetSubtitle ?? ''}
        artwork={row.artwork}
        size={large ? 88 : small.width}
        borderRadius={large ? 6 : small.borderRadius}
        buttonSize={large ? 36 : undefined}
      />
    );
  }
  // The first photo stands in only for the profile picture kinds and only where `artwork` is null
  // or undefined. A post of another kind with photos but no artwork therefore draws nothing here.
  const uri = row.artwork ?? (PROFILE_PICTURE_KINDS.includes(row.kind) ? row.photos[0] : undefined);
  // A large poster is fitted whole into 72 by 108, while a small one fills its frame and may lose
  // its edges.
  return uri ? (
    <Picture uri={uri} fit={large ? 'contain' : 'cover'} style={large ? styles.poster : small} />
  ) : null;
}

/** The head of a post that tells what somebody did: a title in large, or a badge with one sentence. */
export function ActivityHeader({ row, openProfile }: { row: FeedRow; openProfile(key: string): void }) {
  const measure = useMeasure();
  // Undefined keeps the place sheet closed. The sheet stays mounted either way and follows this
  // name.
  const [placeName, setPlaceName] = useState<string>();
  const openAuthor = authorOpener(row, openProfile);
  // A media post without a title has nothing to show in large, so it falls back to the badge and
  // the sentence, with small artwork.
  const isMedia = isAboutMedia(row) && Boolean(row.targetTitle);
  // Only a check-in with a location can open the sheet; other rows that carry a location stay
  // plain text.
  const openPlace = row.isCheckin && row.location ? () => setPlaceName(row.location) : undefined;
  const spacing = {
    gap: measure('spacing'),
    paddingHorizontal: measure('paddingHorizontal'),
    paddingVertical: measure('paddingVertical'),
  };
  return (
    <View style={[styles.header, spacing]}>
      <PersonAvatar
        name={row.authorName}
        picture={row.avatar}
        size={measure('avatar')}
        ring={ringColor(row.ring)}
        onOpen={openAuthor}
      />
      {isMedia ? (
        <Media row={row} openAuthor={openAuthor} />
      ) : (
        <Event row={row} openAuthor={openAuthor} openPlace={openPlace} />
      )}
      <PlaceReviewSheet placeName={placeName} postId={row.id} onClose={() => setPlaceName(undefined)} />
      <Artwork row={row} large={isMedia} />
    </View>
  );
}

/**
 * `media` takes the free width, which pushes the artwork to the far end of the row. `sentence` may
 * shrink, so that long words wrap and leave room for the chevron.
 */
const styles = StyleSheet.create({
  header: { flexDirection: 'row', alignItems: 'center' },
  media: { flex: 1, gap: 4 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  left: { textAlign: 'left' },
  sentence: { flexShrink: 1, textAlign: 'left' },
  badge: { alignItems: 'center', justifyContent: 'center' },
  poster: { width: 72, height: 108, borderRadius: 6 },
});
