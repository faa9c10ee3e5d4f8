/*
 * Draws one post either as a photo card, when `photo` is set, or as a text card with a quotation
 * mark over a blurred avatar. The row, the design and the framing come in as props and nothing is
 * kept here, so a change to the picture has to arrive as new props. Lengths are written for a card
 * of `CARD_WIDTH` and multiplied by the scale, called `k` in the helpers. `ShareCard` settles row,
 * colors and pieces first, then stacks them inside `Capturable`, whose ref gives the finished view
 * to whoever captures it.
 */
import type { Ref } from 'react';
import { StyleSheet, View } from 'react-native';
import { dotted } from '@/core/dotted';
import { Capturable } from '@/design/capture';
import { BRAND_RED, Wordmark } from '@/design/icons/Wordmark';
import { Text } from '@/design/Text';
import { withoutTable } from '@/messages/text/arcadeLink';
import { Picture } from '@/platform/pictures/picture';
import { directionProps } from '@/platform/text/textDirection';
import { Gradient } from '@/platform/views/gradient';
import { styled } from '@/timeline/atoms/LinkedText';
import { isRightToLeft } from '@/timeline/direction';
import type { FeedRow } from '@/timeline/feedRow';
import { CARD_FORMATS, CARD_WIDTH, cardColors, type Framing, type WholeDesign } from './cardDesign';

export interface ShareCardProps {
  ref: Ref<View>;
  row: FeedRow;
  /** Without one it is a text card. */
  photo?: string;
  showsHandle: boolean;
  design: WholeDesign;
  framing: Framing;
  /**
   * When false, `cardColors` ignores `design.color` and the card is drawn on #333333.
   */
  hasPaper: boolean;
  scale: number;
  /**
   * This and `onPhotoError` hang on the post's photo alone. A text card calls neither, and the
   * avatar's loading is not reported.
   */
  onPhotoLoad(): void;
  onPhotoError(): void;
}

/**
 * Compared with `body.length` before `withoutTable` has run, and a body of exactly 140 still gets
 * the larger size.
 */
const LONG_TEXT = 140;
/**
 * With the stops 0.4 and 1 the shade stays clear up to 0.4 and then darkens, which gives the white
 * ink of a filled card something to stand on.
 */
const SHADE = ['rgba(0, 0, 0, 0)', 'rgba(0, 0, 0, 0.78)'];

function Words({ row, quoted, color, k }: { row: FeedRow; quoted: boolean; color: string; k: number }) {
  const { body, bodyRightToLeft } = row;
  // A caption under a photo is 16 on a line of 21; a text card has 29, or 22 when long, on a line
  // of 33. Right-to-left text needs 1.5 times its size, so 29 gets a line of 43.5 and 16 gets 24,
  // while 22 just keeps its 33.
  const [size, line] = !quoted ? [16, 21] : [body.length > LONG_TEXT ? 22 : 29, 33];
  return (
    <Text
      {...directionProps(bodyRightToLeft)}
      style={{
        color,
        fontSize: size * k,
        // Arabic letters reach above and below a line that is cut for Latin ones.
        lineHeight: (bodyRightToLeft ? Math.max(line, size * 1.5) : line) * k,
        fontFamily: bodyRightToLeft ? 'NaskhArabic' : 'SourceSansSemibold',
        textAlign: bodyRightToLeft ? 'right' : 'left',
        writingDirection: bodyRightToLeft ? 'rtl' : 'ltr',
      }}
    >
      {styled(withoutTable(body))}
    </Text>
  );
}

interface TextLayerProps {
  design: WholeDesign;
  color: string;
  lightInk: boolean;
  k: number;
}

/** The words that lie over the card, where its writer has dragged them. */
function TextLayer({ design: { text, textX, textY, size }, color, lightInk, k }: TextLayerProps) {
  // The top is taken from the format's least height, so a caption that makes the card taller does
  // not push the layer down. On the 604 format it starts at 253.68, before `textY` is added. The
  // offsets are kept for a full-width card, which is why they are multiplied by `k` here and
  // divided by the scale in `offsetAfter`.
  const place = {
    top: 0.42 * CARD_FORMATS[size].height * k,
    transform: [{ translateX: textX * k }, { translateY: textY * k }],
  };
  return (
    <View style={[styles.layer, place]}>
      <Text
        size={26 * k}
        weight="bold"
        style={[styles.layerText, { color, textShadowColor: lightInk ? '#000000' : '#FFFFFF' }]}
      >
        {text}
      </Text>
    </View>
  );
}

/** A place or title that was posted without a word is what the card says. */
function worded(row: FeedRow): FeedRow {
  // A target title wins over a location, and a location counts only when the row is marked as one.
  const title = row.targetTitle || (row.isLocation && row.location);
  if (row.body || !title) return row;
  // The field that becomes the body is emptied in the copy, or the details line would say it a
  // second time.
  const said = row.targetTitle ? { targetTitle: undefined } : { location: undefined };
  return { ...row, ...said, body: title, bodyRightToLeft: isRightToLeft(title) };
}

/**
 * The moves stand before the scale, so the zoom does not multiply them. At zoom 2 a photo 340 wide
 * overhangs by 170 on each side, and an offset of 170 brings its edge exactly to the card's edge,
 * which is the reach that `draggedLayer` allows.
 */
const framed = ({ x, y, zoom }: Framing, k: number) => ({
  transform: [{ translateX: x * k }, { translateY: y * k }, { scale: zoom }],
});

/** A post as a picture, which is exported just as it is drawn here. */
export function ShareCard(props: ShareCardProps) {
  const { ref, photo, design, framing, scale: k } = props;
  const row = photo ? props.row : worded(props.row);
  const filled = photo !== undefined && framing.fill;
  const { paper, ink: color, lightInk } = cardColors(design.color, props.hasPaper, filled);
  const { height } = CARD_FORMATS[design.size];
  const details = dotted(row.targetTitle, row.location, row.age);

  // Placed either behind the whole card or inside the frame, so switching `fill` mounts it anew
  // and the photo reports its loading again. The key does the same for a change of photo.
  const picture = (
    <View style={[StyleSheet.absoluteFill, framed(framing, k)]}>
      <Picture
        key={photo}
        uri={photo}
        onLoad={props.onPhotoLoad}
        onError={props.onPhotoError}
        style={styles.whole}
      />
    </View>
  );
  const name = design.name && (
    <View>
      <Text numberOfLines={1} size={17 * k} weight="bold" style={[styles.left, { color }]}>
        {row.authorName}
      </Text>
      {props.showsHandle && !!row.authorHandle && (
        <Text numberOfLines={1} size={12 * k} style={{ color, opacity: 0.75 }}>{`@${row.authorHandle}`}</Text>
      )}
    </View>
  );
  const words = design.caption && row.body !== '' && <Words row={row} quoted={!photo} color={color} k={k} />;

  // Later children lie over earlier ones: a filled photo and its shade come first, the text layer
  // last. In a filled card the frame stays in place but empty, and its growing space pushes name
  // and words down onto the shade. The quotation mark looks at `props.row`, not at the row from
  // `worded`, so a title that stands in for a missing body gets no mark.
  return (
    <Capturable
      ref={ref}
      testID="share-card"
      style={{
        width: CARD_WIDTH * k,
        minHeight: height * k,
        padding: (photo ? 12 : 22) * k,
        gap: 10 * k,
        borderRadius: 24 * k,
        overflow: 'hidden',
        backgroundColor: paper,
      }}
    >
      {filled && (
        <>
          {picture}
          <Gradient colors={SHADE} stops={[0.4, 1]} style={StyleSheet.absoluteFill} />
        </>
      )}
      {photo ? (
        <>
          <View style={[styles.frame, { minHeight: 200 * k, borderRadius: 14 * k }]}>
            {!filled && picture}
          </View>
          {name}
          {words}
        </>
      ) : (
        <>
          <View style={styles.faded}>
            {!!row.avatar && <Picture uri={row.avatar} blur={24} style={styles.whole} />}
          </View>
          {name}
          {props.row.body !== '' && (
            <Text
              aria-hidden
              preserveFont
              style={[
                styles.quote,
                { fontSize: 64 * k, lineHeight: 65 * k },
                row.bodyRightToLeft && styles.right,
              ]}
            >
              {row.bodyRightToLeft ? '”' : '“'}
            </Text>
          )}
          <View style={styles.free}>{words}</View>
        </>
      )}
      {details !== '' && (
        <Text numberOfLines={1} size={12 * k} style={[styles.details, { color }]}>
          {details}
        </Text>
      )}
      <View
        style={[
          styles.strip,
          { height: 44 * k, borderRadius: 24 * k, backgroundColor: lightInk ? '#ffffff26' : '#ffffffaa' },
        ]}
      >
        <Wordmark height={17 * k} ink={color} />
      </View>
      {design.text !== '' && <TextLayer design={design} color={color} lightInk={lightInk} k={k} />}
    </Capturable>
  );
}

/**
 * The text layer takes no touches, so a finger on its words reaches what lies beneath. Its 8%
 * margins leave 285.6 of 340 for the words.
 */
const styles = StyleSheet.create({
  whole: { width: '100%', height: '100%' },
  faded: { ...StyleSheet.absoluteFill, opacity: 0.26 },
  frame: { flexGrow: 1, overflow: 'hidden' },
  free: { flexGrow: 1 },
  left: { textAlign: 'left' },
  right: { textAlign: 'right' },
  quote: { color: BRAND_RED, fontFamily: 'serif', fontWeight: '900' },
  details: { opacity: 0.82, writingDirection: 'ltr' },
  strip: { alignItems: 'center', justifyContent: 'center' },
  layer: { position: 'absolute', left: '8%', right: '8%', pointerEvents: 'none' },
  layerText: { textAlign: 'center', textShadowRadius: 8, textShadowOffset: { width: 0, height: 0 } },
});
