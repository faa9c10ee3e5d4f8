/*
 * Draws a re-posted post as a sheet of paper with fixed colours. With a target title the card
 * leads with artwork, kind and title, and the post's text follows as a comment; without one the
 * text itself is the main matter. The foot holds the wordmark, the origin if there is one, and the
 * date. Until `painted` is true a single space stands in for the date, so the foot already has its
 * text line and does not jump when the date comes.
 */
import { Image, StyleSheet, View } from 'react-native';
import { dotted } from '@/core/dotted';
import { mediaUrl } from '@/core/mediaUrls';
import { usePainted } from '@/core/shell/firstFrame';
import { formatDate } from '@/core/time/dates';
import { useCopy } from '@/design/copy';
import { BRAND_RED, Wordmark } from '@/design/icons/Wordmark';
import type { Pair } from '@/design/sentence';
import { Text } from '@/design/Text';
import { Tap } from '@/platform/touch/tap';
import { styled } from '@/timeline/atoms/LinkedText';
import type { RezembCard } from '@/timeline/post';
import { withoutTable } from '../text/arcadeLink';
import { byFirstLetter } from '../text/direction';
import { RepostIcon } from './icons';
import { trimmedOrigin } from './rezembOrigin';

const PAPER = '#F5F1EB';
/**
 * Must stay a six-digit hex colour, because an alpha byte is appended to it in several places:
 * `${INK}99` is ink at 0x99 / 255 = 60 %, `${INK}26` about 15 %.
 */
const INK = '#241C15';

/**
 * Looked up by the card's `targetType`. A type without an entry gives undefined, and the title
 * then stands without a line above it.
 */
const TARGET_LABELS: Record<string, Pair> = {
  track: ['Listening to', 'يسمع'],
  movie: ['Watching', 'يتابع'],
  show: ['Watching', 'يتابع'],
  episode: ['Watching', 'يتابع'],
  book: ['Reading', 'يقرأ'],
  game: ['Playing', 'يلعب'],
};

/**
 * A card without a date gives an empty string and never reaches the formatter.
 */
const dateOf = (iso: string | null | undefined) =>
  iso ? formatDate(iso, undefined, { day: 'numeric', month: 'short', year: 'numeric' }) : '';

export interface RezembCardViewProps {
  card: RezembCard;
  /** Shows the re-post mark. */
  label?: boolean;
  /**
   * Makes the whole card a button. The card in a conversation leaves it out and offers its own
   * link below, once the server has vouched for the post.
   */
  open?: () => void;
}

/** A post as it stood when somebody posted it again. It looks the same in every theme. */
export function RezembCardView({ card, label = false, open }: RezembCardViewProps) {
  const { pick } = useCopy();
  // A browser takes longer over its first date than over the rest of the card, and the timeline's first row would wait.
  const painted = usePainted(label);
  // Trimmed before it is tested, so a title of nothing but spaces counts as none and the text is
  // drawn large instead.
  const target = card.targetTitle?.trim();
  // Trimmed like the title, because the two are compared below: a text that merely repeats the
  // title is not drawn a second time.
  const text = withoutTable(card.text ?? '').trim();
  const origin = trimmedOrigin(card.originLabel);
  const kind = card.targetType ? TARGET_LABELS[card.targetType] : undefined;
  // Without a usable address no image is drawn and the titles take the full width. A track gets a
  // square of 54 by 54, every other type an upright 44 by 64.
  const artwork = mediaUrl(card.artworkUrl);

  const content = (
    <>
      <View style={styles.line}>
        <Text numberOfLines={1} size={12} weight="semibold" style={styles.head}>
          {dotted(card.name, card.username && `@${card.username}`)}
        </Text>
        {label && <RepostIcon size={15} color={`${INK}99`} />}
      </View>
      {target ? (
        <>
          <View style={styles.target}>
            {artwork && (
              <Image
                source={{ uri: artwork }}
                resizeMode="cover"
                style={[styles.artwork, card.targetType === 'track' ? styles.cover : styles.poster]}
              />
            )}
            <View style={styles.titles}>
              {kind && (
                <Text size={11} weight="semibold" style={styles.kind}>
                  {pick(kind)}
                </Text>
              )}
              <Text numberOfLines={2} size={16} weight="bold" style={styles.ink}>
                {target}
              </Text>
              {!!card.targetSubtitle && (
                <Text numberOfLines={1} size={13} style={styles.subtitle}>
                  {card.targetSubtitle}
                </Text>
              )}
            </View>
          </View>
          {!!text && text !== target && (
            <Text size={14} weight="semibold" {...byFirstLetter(text, styles.comment)}>
              {styled(text)}
            </Text>
          )}
        </>
      ) : (
        <Text size={17} weight="bold" {...byFirstLetter(text, styles.ink)}>
          {styled(text)}
        </Text>
      )}
      <View style={styles.rule} />
      <View style={styles.line}>
        <Wordmark ink={INK} height={12} />
        {origin && (
          <>
            <Text size={8} weight="bold" style={styles.dot}>
              •
            </Text>
            <Text numberOfLines={1} size={10} weight="semibold" style={styles.origin}>
              {origin}
            </Text>
          </>
        )}
        <View style={styles.rest} />
        <Text size={11} style={styles.date}>
          {painted ? dateOf(card.createdAt) : ' '}
        </Text>
      </View>
    </>
  );
  // Without `open` the card is a plain view, so it neither announces itself as a button nor takes
  // the touch from what surrounds it.
  return open ? (
    <Tap
      role="button"
      hint={pick(['Opens the original post', 'يفتح الزمبة الأصلية'])}
      onPress={open}
      style={styles.card}
    >
      {content}
    </Tap>
  ) : (
    <View style={styles.card}>{content}</View>
  );
}

/**
 * `head`, `titles` and `rest` flex to fill their rows, which keeps the mark and the date at the
 * far end. `origin` may shrink, so a long label is cut before it pushes the date out.
 */
const styles = StyleSheet.create({
  card: { backgroundColor: PAPER, borderRadius: 14, padding: 14, gap: 10 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  head: { flex: 1, color: INK, opacity: 0.7 },
  target: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  artwork: { borderRadius: 8, backgroundColor: `${INK}14` },
  cover: { width: 54, height: 54 },
  poster: { width: 44, height: 64 },
  titles: { flex: 1, gap: 2 },
  kind: { color: BRAND_RED },
  ink: { color: INK },
  subtitle: { color: INK, opacity: 0.68 },
  comment: { color: `${INK}D9` },
  rule: { height: 1, backgroundColor: `${INK}26` },
  dot: { color: INK, opacity: 0.45 },
  origin: { flexShrink: 1, color: INK, opacity: 0.6 },
  rest: { flex: 1 },
  date: { color: INK, opacity: 0.6 },
});
