/*
 * Shows what is known of one checked-in place: photos, visits and friends' notes. The exported
 * component mounts the inner sheet only while there is a place name and keys it by post, so the
 * inner hooks run with a name in hand and another post starts with fresh state. The inner sheet
 * fetches the detail, draws its header from the caller's name until the answer comes, and then
 * adds the sections that have something to show. The cards lead to a post through one shared
 * handler.
 */
import { router } from 'expo-router';
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useRemote } from '@/core/data/remote';
import { mediaUrl, sizedImage } from '@/core/mediaUrls';
import { Icon, type IconName } from '@/design/controls/Icon';
import { Loading } from '@/design/controls/Loading';
import { Notice } from '@/design/controls/Notice';
import { ZuiSheet } from '@/design/controls/Sheet';
import { Glyph } from '@/design/icons/Glyph';
import { english } from '@/design/sentence';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Picture } from '@/platform/pictures/picture';
import { openUrl } from '@/platform/system/openUrl';
import { Tap } from '@/platform/touch/tap';
import type { PlaceDetail } from '../postDetail';
import { CloseButton } from './CloseButton';
import { PlacePhotoCard, PlaceReviewCard } from './placeCards';

export interface PlaceReviewSheetProps {
  /** Without one the sheet is closed. */
  placeName?: string;
  postId: string;
  /**
   * Runs on dismissal, on the close button and before a post is opened. The inner sheet is always
   * visible while mounted, so it goes away only when the owner clears placeName.
   */
  onClose(): void;
}

/**
 * Both colours have to stay six-digit hex, because Mark appends two alpha digits to them. This one
 * also fills the portrait when there is no photo.
 */
const GREEN = '#10B981';
const AMBER = '#F59E0B';
/** The sheet's handle and padding, which count towards its height. */
const FRAME = 44;

/** What friends know of the place of a check-in. */
export const PlaceReviewSheet = ({ placeName, ...props }: PlaceReviewSheetProps) =>
  placeName ? <ReviewSheet key={props.postId} placeName={placeName} {...props} /> : null;

/**
 * The appended 24 is hexadecimal for 36 of 255, so #10B981 becomes #10B98124, about 14% opaque: a
 * pale wash behind an icon in the full colour.
 */
const Mark = ({ icon, color, text }: { icon: IconName; color: string; text: string }) => (
  <View style={[styles.mark, { backgroundColor: `${color}24` }]}>
    <Icon name={icon} size={13} color={color} />
    <Text size={12} weight="semibold" tone="fg" style={styles.ltr}>
      {text}
    </Text>
  </View>
);

function Visits({ detail: { viewerVisited, regular, friendsVisited } }: { detail: PlaceDetail }) {
  const friends = friendsVisited.length;
  // A regular alone does not bring up the row; it takes a visit by the viewer or by at least one
  // friend. With no visit of the viewer's and two friends, the row leaves out the Visited mark and
  // ends in "2 friends visited".
  if (!viewerVisited && friends === 0) return null;
  return (
    <View style={styles.visits}>
      {viewerVisited && <Mark icon="time" color={GREEN} text="Visited" />}
      {regular && (
        <Mark
          icon="trophy"
          color={AMBER}
          text={english('Regular · {name} ({count})', { name: regular.name, count: regular.visitCount })}
        />
      )}
      {friends > 0 && (
        <Text size={13} tone="quiet">
          {friends === 1 ? '1 friend visited' : `${friends} friends visited`}
        </Text>
      )}
    </View>
  );
}

const Heading = ({ text }: { text: string }) => (
  <Text role="heading" size={13} weight="bold" tone="quiet">
    {text}
  </Text>
);

/**
 * Required takes the optional mark off placeName, which the exported component has already
 * checked. The check stays out there because a return ahead of the hooks in here would change
 * their order between renders.
 */
function ReviewSheet({ placeName, postId, onClose }: Required<PlaceReviewSheetProps>) {
  const { token, alpha } = useZuiTheme();
  // Follows rotation and resizing. In a window 800 high the scrolling part may take 800 * 0.82 -
  // 44 = 612, which leaves the whole sheet at 82% of the window.
  const { height } = useWindowDimensions();
  // Both values are encoded, or a name such as "Bread & Tea" would end the name parameter at the
  // ampersand; it travels as Bread%20%26%20Tea.
  const {
    data: detail,
    loading,
    error,
    reload,
  } = useRemote<PlaceDetail>(
    `/api/mobile/place-detail?name=${encodeURIComponent(placeName)}&postId=${encodeURIComponent(postId)}`,
  );
  // Until there is an answer, and after a failed first load, these defaults stand in: the title is
  // the caller's name, the lists are empty and the pill reads 1. They replace undefined only, not
  // null.
  const { place = { name: placeName }, photos = [], reviews = [], visitCount = 1 } = detail ?? {};
  // Held in a constant so that the check for a link still counts inside the press handler, where
  // TypeScript would forget it for a property.
  const { googleMapsUrl } = place;

  const open = (id: string) => {
    // The sheet is closed before the route is pushed; otherwise the owner would keep its place
    // name and the sheet would still be open on the screen left behind.
    onClose();
    router.push({ pathname: '/post/[id]', params: { id } });
  };

  // The visits and the "no friend notes" line wait for the detail itself, not for the end of
  // loading, so an empty list of defaults is never announced as an answer. Loading and error
  // appear below the header, which stays usable throughout.
  return (
    <ZuiSheet visible label={placeName} onDismiss={onClose} metrics={{ cornerRadius: 24 }}>
      <ScrollView style={{ maxHeight: height * 0.82 - FRAME }} contentContainerStyle={styles.sections}>
        <View style={styles.row}>
          <View style={[styles.portrait, { borderColor: token('accent') }]}>
            {photos[0] ? (
              <Picture uri={sizedImage(mediaUrl(photos[0].url), 96)} style={styles.fill} />
            ) : (
              <Glyph name="badgePlace" size={26} color="#FFFFFF" />
            )}
          </View>
          <View style={styles.titles}>
            <Text role="heading" size={20} weight="bold" tone="fg" style={styles.left}>
              {place.name}
            </Text>
            {!!place.address && (
              <Text numberOfLines={2} size={13} tone="quiet" style={styles.left}>
                {place.address}
              </Text>
            )}
          </View>
          <CloseButton onPress={onClose} />
        </View>
        {detail && <Visits detail={detail} />}
        <View style={styles.row}>
          <View style={[styles.pill, { backgroundColor: alpha('fg', 0.06) }]}>
            <Icon name="location" size={16} color={token('fg2')} />
            <Text size={15} weight="semibold" tone="fg">{`${visitCount}`}</Text>
          </View>
          {!!googleMapsUrl && (
            <Tap
              role="button"
              onPress={() => openUrl(googleMapsUrl).catch(() => {})}
              style={[styles.pill, styles.titles, { backgroundColor: token('accent') }]}
            >
              <Icon name="navigate" size={16} color={token('on-accent')} />
              <Text size={15} weight="semibold" tone="on-accent">
                Directions
              </Text>
            </Tap>
          )}
        </View>
        {loading && <Loading kind="inline" />}
        {!!error && <Notice message={error} retry={reload} />}
        {photos.length > 0 && (
          <View style={styles.section}>
            <Heading text="Place photos" />
            <ScrollView
              horizontal
              showsHorizontalScrollIndicator={false}
              contentContainerStyle={styles.section}
            >
              {photos.map((photo) => (
                <PlacePhotoCard key={photo.id} photo={photo} placeName={place.name} open={open} />
              ))}
            </ScrollView>
          </View>
        )}
        {reviews.length > 0 && (
          <View style={styles.section}>
            <Heading text="Friends' check-ins & notes" />
            {reviews.map((review) => (
              <PlaceReviewCard key={review.postId} review={review} open={open} />
            ))}
          </View>
        )}
        {detail && reviews.length === 0 && (
          <Text size={14} tone="quiet" style={styles.none}>
            No friend notes at this place yet.
          </Text>
        )}
      </ScrollView>
    </ZuiSheet>
  );
}

/**
 * Each radius is half its height (56 and 28, 42 and 21, 28 and 14), which gives a circle or full
 * round ends; change them together. The portrait hides its overflow to clip the photo to the
 * circle. The flex in titles serves twice: for the column of name and address, and to stretch the
 * Directions pill over the rest of its row.
 */
const styles = StyleSheet.create({
  sections: { gap: 16 },
  section: { gap: 8 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  portrait: {
    width: 56,
    height: 56,
    borderRadius: 28,
    borderWidth: 1,
    overflow: 'hidden',
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: GREEN,
  },
  fill: { width: '100%', height: '100%' },
  titles: { flex: 1 },
  left: { textAlign: 'left' },
  ltr: { writingDirection: 'ltr' },
  visits: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 },
  mark: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    height: 28,
    paddingHorizontal: 10,
    borderRadius: 14,
  },
  pill: {
    height: 42,
    paddingHorizontal: 18,
    borderRadius: 21,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
  },
  none: { paddingVertical: 16, textAlign: 'center' },
});
