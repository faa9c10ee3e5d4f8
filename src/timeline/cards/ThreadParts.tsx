/*
 * Lists the other posts of a thread as compact entries with avatar, connecting line, words,
 * pictures and counts, and supplies the link that leads to a thread. ThreadParts turns each post
 * into a Part, which takes its name from nameOf and, where there are no words or pictures, a short
 * description from useWordless. Entries work from Post rather than FeedRow, so Part calls photosOf
 * and videoOf itself. Words, pictures and counts share one function that opens the entry's own
 * post.
 */
import { router } from 'expo-router';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { mediaUrl } from '@/core/mediaUrls';
import { ZuiAvatar } from '@/design/controls/Avatar';
import { useCopy } from '@/design/copy';
import { font } from '@/design/fonts';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { PostPhotos } from '@/media/PostPhotos';
import { Picture } from '@/platform/pictures/picture';
import { directionProps } from '@/platform/text/textDirection';
import { Tap } from '@/platform/touch/tap';
import { Linked } from '../atoms/LinkedText';
import { photosOf, videoOf } from '../buildRow';
import { isRightToLeft } from '../direction';
import { LINE_15 } from '../geometry';
import type { Post } from '../post';
import { checkinPlace } from './activityTexts';

const PHOTO_HEIGHT = 345;

export interface ShowThreadLinkProps {
  onPress: () => void;
  /** Indent from the leading edge. */
  start: number;
}

/**
 * The caller chooses both the indent and the destination; TimelineRowView passes CARD_START so
 * that the link lines up with the social bubbles.
 */
export function ShowThreadLink({ onPress, start }: ShowThreadLinkProps) {
  const { copy } = useCopy();
  return (
    <Tap role="link" onPress={onPress} style={[styles.threadLink, { marginLeft: start }]}>
      <Text tone="accent" style={styles.threadText}>
        {copy('Show this thread', 'شوف السلسلة')}
      </Text>
    </Tap>
  );
}

/**
 * || also skips an empty displayName, which ?? would keep.
 */
const nameOf = ({ displayName, name }: Post) => displayName || name || '';

/** What an entry is that has neither words nor a picture. */
function useWordless({ kind, body, targetTitle, locationIsCheckin, location }: Post): string {
  // The hook comes before the early returns, since hooks must run in the same order on each
  // render.
  const { copy } = useCopy();
  // Part already draws the body or the target title, so a description would only add to them.
  if (body || targetTitle) return '';
  if (kind === 'voice_note') return copy('Voice note', 'فويس');
  // Only a check-in counts as a description; a location merely attached to a post gives ''. A
  // check-in at 'Gym' reads 'At Muscle factory'.
  if (!locationIsCheckin || !location) return '';
  return copy('At {place}', 'في {place}', { place: checkinPlace(location) });
}

function Part({ part, avatar }: { part: Post; avatar: number }) {
  const { copy } = useCopy();
  const { token } = useZuiTheme();
  const window = useWindowDimensions();
  // Pushes a new screen, so going back returns to the thread the reader came from.
  const open = () => router.push({ pathname: '/post/[id]', params: { id: part.id } });
  const wordless = useWordless(part);
  // Adds up the counts of the separate reactions: 3 and 2 give 5. The starting 0 matters, because
  // reduce throws on an empty array without one.
  const reactions = part.reactions.reduce((sum, { count }) => sum + count, 0);
  const comments = part.commentCount ?? 0;
  // Emptying the list keeps a spoiler's pictures out of both places that draw them, the sticker
  // and PostPhotos. Its words are held back separately, by the note that replaces them.
  const photos = part.spoiler ? [] : photosOf(part);
  const rightToLeft = isRightToLeft(part.body);
  // A sticker is drawn at a fixed size among the words, so it must be kept out of the PostPhotos
  // block below or it would appear twice.
  const isSticker = part.kind === 'sticker';
  const fg = { color: token('fg') };
  const quiet = { color: token('quiet') };
  // The 36 in estimatedWidth is the part's paddings of 10 and 16 plus its gap of 10, so it must
  // follow those styles. A window of 390 with an avatar of 40 gives 314; Math.max keeps the
  // estimate at 1 or more when the window is very narrow or reports 0.
  return (
    <View style={styles.part}>
      <View style={[styles.side, { width: avatar }]}>
        <ZuiAvatar name={nameOf(part)} imageUri={mediaUrl(part.avatarUrl)} metrics={{ size: avatar }} />
        <View style={[styles.thread, { backgroundColor: token('accent') }]} />
      </View>
      <View style={styles.content}>
        <Tap role="link" onPress={open} style={styles.words}>
          <Text style={[styles.strong, fg]}>{nameOf(part)}</Text>
          {part.spoiler ? (
            <Text style={[styles.note, quiet]}>{copy('Spoiler — tap to open', 'حرق — اضغط للفتح')}</Text>
          ) : (
            <>
              {part.body !== '' && (
                <Text {...directionProps(rightToLeft)} style={[styles.body, rightToLeft && styles.right, fg]}>
                  <Linked ink={fg.color}>{part.body}</Linked>
                </Text>
              )}
              {isSticker && photos.length > 0 && (
                <Picture uri={photos[0]} fit="contain" style={styles.sticker} />
              )}
              {photos.length === 0 && wordless !== '' && <Text style={[styles.note, quiet]}>{wordless}</Text>}
              {!!part.targetTitle && <Text style={[styles.strong, fg]}>{part.targetTitle}</Text>}
            </>
          )}
        </Tap>
        {!isSticker && photos.length > 0 && (
          <View style={styles.photos}>
            <PostPhotos
              photos={photos}
              maxHeight={PHOTO_HEIGHT}
              estimatedWidth={Math.max(1, window.width - avatar - 36)}
              fill
              openPost={open}
              video={videoOf(part)}
            />
          </View>
        )}
        <Tap role="link" onPress={open}>
          <Text style={[styles.counts, quiet]}>
            {copy(
              '{reactions} reactions · {comments} comments',
              'التفاعلات {reactions} · التعليقات {comments}',
              { reactions, comments },
            )}
          </Text>
        </Tap>
      </View>
    </View>
  );
}

export interface ThreadPartsProps {
  parts: Post[];
  /** Side of the authors' avatars. */
  avatar: number;
  /** Ends the list with a line. */
  closes?: boolean;
}

/** The other parts of a chain of posts, above or below the open one. */
export function ThreadParts({ parts, avatar, closes = false }: ThreadPartsProps) {
  const { token } = useZuiTheme();
  // With no parts even the closing line is left out, whatever closes says. Part ids serve as keys
  // and so must be unique within the list.
  if (parts.length === 0) return null;
  return (
    <>
      {parts.map((part) => (
        <Part key={part.id} part={part} avatar={avatar} />
      ))}
      {closes && <View style={[styles.end, { backgroundColor: token('border') }]} />}
    </>
  );
}

/**
 * The thread line takes the height left under the avatar. The space between entries is
 * paddingBottom inside content, which lengthens the row and the line with it; a margin between
 * parts would break the line instead.
 */
const styles = StyleSheet.create({
  threadLink: { minHeight: 32, justifyContent: 'center', alignSelf: 'flex-start' },
  threadText: font(14, 'semibold'),
  part: { flexDirection: 'row', gap: 10, paddingLeft: 10, paddingRight: 16 },
  side: { alignItems: 'center' },
  thread: { flex: 1, width: 2, opacity: 0.35 },
  content: { flex: 1, gap: 6, paddingBottom: 14 },
  words: { gap: 6 },
  strong: { ...font(13, 'semibold'), textAlign: 'left' },
  note: font(13),
  body: { ...font(15), lineHeight: LINE_15 },
  right: { textAlign: 'right' },
  sticker: { width: 144, height: 144 },
  photos: { borderRadius: 12, overflow: 'hidden' },
  counts: font(12),
  end: { height: 1 },
});
