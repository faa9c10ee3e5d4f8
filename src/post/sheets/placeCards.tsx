/*
 * Draws the two kinds of card for a place: a photo with credits laid over its foot, and a friend's
 * note beside their avatar. Both hand the post's id to the `open` they are given and leave the
 * navigation to it.
 */
import { StyleSheet, type TextStyle, View } from 'react-native';
import { mediaUrl, sizedImage } from '@/core/mediaUrls';
import { ZuiAvatar } from '@/design/controls/Avatar';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Picture } from '@/platform/pictures/picture';
import { Tap } from '@/platform/touch/tap';
import type { PlacePhoto, PlaceReview } from '../postDetail';

interface Opens {
  open(postId: string): void;
}

interface CreditProps {
  strong: string;
  /**
   * Applies to the strong line only; the small one has a fixed size.
   */
  size: number;
  /**
   * When missing or empty, the second line is left out altogether.
   */
  small?: string;
  textAlign: TextStyle['textAlign'];
}

const Credit = ({ strong, size, small, textAlign }: CreditProps) => (
  <View style={styles.grown}>
    <Text numberOfLines={1} size={size} weight="bold" style={[styles.white, { textAlign }]}>
      {strong}
    </Text>
    {!!small && (
      <Text numberOfLines={1} size={9.5} style={[styles.white, { textAlign }]}>
        {small}
      </Text>
    )}
  </View>
);

/**
 * A photo without a post is a plain picture: no button role, and no press. An anonymous photo
 * loses the author's credit but keeps the place and date, and still opens its post.
 */
export function PlacePhotoCard({ photo, placeName, open }: Opens & { photo: PlacePhoto; placeName: string }) {
  const { postId, authorName, username } = photo;
  // The picture is requested at 186, the width it has in the stylesheet, so the two belong
  // together. The photo's own place name goes before the one of the sheet.
  return (
    <Tap
      role={postId ? 'button' : undefined}
      disabled={!postId}
      onPress={() => postId && open(postId)}
      style={styles.photoCard}
    >
      <Picture uri={sizedImage(mediaUrl(photo.url), 186)} style={styles.photo} />
      <View style={styles.credits}>
        {!photo.isAnonymous && !!authorName && (
          <Credit strong={authorName} size={11} small={username && `@${username}`} textAlign="left" />
        )}
        <Credit strong={photo.placeName ?? placeName} size={10.5} small={photo.dateLabel} textAlign="right" />
      </View>
    </Tap>
  );
}

/**
 * Unlike a photo, a review always leads to its post, so there is no disabled state. The note is
 * cut after four lines.
 */
export function PlaceReviewCard({ review, open }: Opens & { review: PlaceReview }) {
  const { alpha } = useZuiTheme();
  return (
    <Tap
      role="button"
      onPress={() => open(review.postId)}
      style={[styles.review, { backgroundColor: alpha('fg', 0.05) }]}
    >
      <ZuiAvatar name={review.authorName} imageUri={mediaUrl(review.avatarUrl)} metrics={{ size: 32 }} />
      <View style={styles.grown}>
        <Text size={13.5} weight="bold" tone="fg" style={styles.left}>
          {review.authorName}
        </Text>
        <Text numberOfLines={4} size={14} tone="fg" style={styles.left}>
          {review.body}
        </Text>
      </View>
    </Tap>
  );
}

/**
 * The credits are laid over the photo and add nothing to the card's size. Two credits share the
 * width equally: 186 less 16 of padding and 6 of gap leaves 82 each. A single one gets the full
 * 170.
 */
const styles = StyleSheet.create({
  photoCard: { borderRadius: 14, overflow: 'hidden' },
  photo: { width: 186, height: 220 },
  credits: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    flexDirection: 'row',
    gap: 6,
    padding: 8,
    backgroundColor: 'rgba(0, 0, 0, 0.52)',
  },
  grown: { flex: 1 },
  white: { color: '#FFFFFF' },
  left: { textAlign: 'left' },
  review: { flexDirection: 'row', gap: 10, padding: 12, borderRadius: 14 },
});
