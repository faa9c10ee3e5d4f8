/*
 * Shows a post as a card that can be framed, designed and dragged, then delivers its picture. The
 * design is held by `useBegun` under a key for this row and mode, while the framing of the photo
 * is plain local state. Dragging writes to one or the other, depending on which layer moves.
 * `useCardDelivery` gets the card's ref and learns through `isDrawn` when the chosen photo has
 * loaded. With `saveDesign` set, the editor serves the card library and offers saving instead of
 * the composer.
 */
import { useRef, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { useBegun } from '@/core/data/begun';
import { Action } from '@/design/controls/Action';
import { Notice } from '@/design/controls/Notice';
import { useCopy } from '@/design/copy';
import { PhotoVeil } from '@/media/PhotoVeil';
import { protectedPostId } from '@/media/protected/protectedPhotos';
import { Picture } from '@/platform/pictures/picture';
import { Tap } from '@/platform/touch/tap';
import { OWN_GESTURES } from '@/platform/touch/touches';
import type { FeedRow } from '@/timeline/feedRow';
import type { Post } from '@/timeline/post';
import { showsOnCard } from '@/timeline/postRights';
import { CardSheet } from './CardSheet';
import { DesignControls, PhotoControls } from './cardControls';
import { type CardDesign, cardScale, draggedLayer, type Framing, UNFRAMED, wholeDesign } from './cardDesign';
import { ShareCard } from './ShareCard';
import { useCardDelivery } from './useCardDelivery';
import { useCardDrag } from './useCardDrag';

export interface PostShareEditorProps {
  row: FeedRow;
  /** Needed to share to the timeline. */
  post?: Post;
  /** An index into the row's photos. */
  initialPhoto: number;
  /** Adds formats, papers and the text layer. */
  design?: boolean;
  /**
   * Only the starting point for `useBegun`, completed by `wholeDesign` because parts may be
   * missing.
   */
  initialDesign?: CardDesign;
  /** Only in the card library, which also hears of each change: what is not saved here goes with the rest of the card. */
  saveDesign?(design: CardDesign): Promise<void>;
  /**
   * Receives the whole design after each change, not just the changed part.
   */
  onDesign?(design: CardDesign): void;
  close(): void;
  /** Closes also what `close` leads back to. */
  leave?(): void;
  /** With `instant` the card is shared as soon as it is ready. */
  timeline?: { viewerId: string; instant: boolean };
  /**
   * Without it the chat button is left out, also in the view for an empty card.
   */
  sendToChat?(): void;
}

const PHOTO_FAILED = 'Could not load this photo. Choose another photo or reopen the card.';

/** Makes a picture of a post and sends it on: to the timeline, the composer or another app. */
export function PostShareEditor(props: PostShareEditorProps) {
  const { row, post, saveDesign, close, timeline, sendToChat } = props;
  const { copy } = useCopy();
  // The drawing and the drag handler must use the same scale, or a layer would not follow the
  // finger.
  const scale = cardScale(useWindowDimensions().width);
  const card = useRef<View>(null);

  // A protected photo is drawn in one place only, and never leaves the app.
  const photos = row.photos.filter((each) => protectedPostId(each) === null);
  // Judged on the photos left after filtering, so a post with only protected photos and no words
  // counts as empty. Design mode and the library are exempt, since text can be put on the card
  // there.
  const isEmpty = !saveDesign && !props.design && !showsOnCard({ ...row, photos });
  const [chosen, setChosen] = useState(props.initialPhoto);
  // Falls back to the first photo when the index finds none, and is undefined when the list is
  // empty.
  const photo: string | undefined = photos[chosen] ?? photos[0];
  const [loaded, setLoaded] = useState<string>();
  // Comparing addresses makes a newly chosen photo count as undrawn until it reports its own load.
  // Without a photo both sides are undefined, so the card counts as drawn at once.
  const isDrawn = loaded === photo && !isEmpty;
  // The prefix keeps a design begun in design mode apart from one begun while sharing the same
  // post.
  const place = `${props.design ? 'design' : 'share'} ${row.id}`;
  const { fields: design, change: begin, forget } = useBegun(place, wholeDesign(props.initialDesign));
  const change = (part: CardDesign) => {
    begin(part);
    // `design` still holds the values of this render, so the new part is merged in by hand before
    // it is passed on.
    props.onDesign?.({ ...design, ...part });
  };
  const { busy, error, run, setError, ready, deliver } = useCardDelivery({
    card,
    row,
    post,
    timeline,
    isDrawn,
    // Closing after a delivery drops the begun design first. The sheet's own close button calls
    // the plain `close` and does not forget it.
    close() {
      forget();
      close();
    },
  });
  const [revealed, setRevealed] = useState(false);
  // A spoiler without a photo has nothing to cover. One reveal holds for the other photos too,
  // since choosing another doesn't reset it.
  const veiled = row.isSpoiler === true && photo !== undefined && !revealed;
  // A library card has paper even without a photo.
  const hasPaper = photo !== undefined || saveDesign !== undefined;

  const [framing, setFraming] = useState<Framing>({ ...UNFRAMED, fill: false });
  // Merges into the latest state, so changing one part keeps the others, such as `fill`, when they
  // are not named.
  const frame = (part: Partial<Framing>) => setFraming((held) => ({ ...held, ...part }));
  const drag = draggedLayer(design, framing);
  // A moved text layer becomes part of the design and is saved with it; a moved photo only changes
  // the framing, which is not handed to `saveDesign`.
  const { panHandlers, dragging } = useCardDrag(drag, scale, (layer, to) =>
    layer === 'text' ? change({ textX: to.x, textY: to.y }) : frame(to),
  );

  // The index is looked up in the filtered list, the same one `photo` reads from. The framing is
  // reset because the old position belonged to another picture.
  function choose(next: string) {
    setChosen(photos.indexOf(next));
    frame(UNFRAMED);
  }

  const toChat = sendToChat && (
    <Action
      quiet
      label={copy('Send to DM', 'أرسل في الخاص')}
      disabled={busy}
      onPress={() => {
        // The editor is closed before the chat step begins.
        close();
        sendToChat();
      }}
    />
  );
  // Stands after the hooks, which must run in the same order on each render. Sending to a chat is
  // still offered here, as it doesn't depend on the card's picture.
  if (isEmpty) {
    return (
      <CardSheet title="Share card" busy={false} close={close}>
        <Notice
          message={
            row.photos.length > 0
              ? copy(
                  'A protected photo stays in the app, and this post has no words to share.',
                  'الصورة المحمية ما تطلع من التطبيق، وما فيه كلام معها نشاركه.',
                )
              : row.isRezemb
                ? copy(
                    'This only passes on another post. Open that one to share it.',
                    'هذا ريزمب لمنشور ثاني. افتح الأصلي وشاركه.',
                  )
                : copy(
                    'This post has no photo and no words, so its picture would be empty.',
                    'هالمنشور ما فيه صورة ولا كلام، فصورته بتطلع فاضية.',
                  )
          }
        />
        {toChat}
      </CardSheet>
    );
  }

  // Saving a design forgets the begun one only after the save succeeds, so a failure loses
  // nothing. The handle shows unless the post sets `authorCardUsername` to exactly false, so a
  // missing post shows it. Sharing to the timeline needs both `timeline` and `post`. The delivery
  // buttons wait for `ready`, while the save button waits only for `busy`.
  return (
    <CardSheet
      title={props.design ? 'Design card' : 'Share card'}
      busy={busy}
      still={dragging}
      close={close}
      leave={props.leave}
    >
      <View {...panHandlers} style={[styles.card, drag && styles.draggable]}>
        <ShareCard
          ref={card}
          row={row}
          photo={photo}
          showsHandle={post?.authorCardUsername !== false}
          design={design}
          framing={framing}
          hasPaper={hasPaper}
          scale={scale}
          onPhotoLoad={() => setLoaded(photo)}
          onPhotoError={() => setError(PHOTO_FAILED)}
        />
        {veiled && (
          // Beside the card and not in it: the picture that is sent on has its photo.
          <Veil photo={photo} reveal={() => setRevealed(true)} />
        )}
      </View>
      {!!photo && (
        <PhotoControls
          photos={photos}
          chosen={photo}
          veiled={veiled}
          choose={choose}
          framing={framing}
          frame={frame}
        />
      )}
      {props.design && (
        <DesignControls design={design} change={change} showsPaper={hasPaper && !framing.fill} />
      )}
      {!!error && <Notice message={error} />}
      {saveDesign && (
        <Action
          quiet
          label={busy ? 'Saving…' : 'Save design'}
          disabled={busy}
          onPress={() =>
            run(() => saveDesign(design).then(forget), { fallback: 'Could not save this design.' })
          }
        />
      )}
      {timeline && post && (
        <Action
          label={busy ? copy('Sharing…', 'جاري النشر…') : copy('Share to timeline', 'ريزمب')}
          disabled={!ready}
          onPress={() => deliver('timeline')}
        />
      )}
      {!saveDesign && (
        <Action
          quiet={timeline !== undefined}
          label={copy('Open in Photo Composer', 'افتح في محرر الصور')}
          disabled={!ready}
          onPress={() => deliver('composer')}
        />
      )}
      {toChat}
      <Action
        quiet={!saveDesign}
        label={busy ? 'Preparing…' : 'Share / Save PNG'}
        disabled={!ready}
        onPress={() => deliver('share')}
      />
    </CardSheet>
  );
}

/**
 * Lays a blurred copy of the same photo over the whole card and takes the tap. The parent removes
 * it once `reveal` has set its state.
 */
function Veil({ photo, reveal }: { photo: string; reveal(): void }) {
  const { copy } = useCopy();
  return (
    <Tap role="button" label={copy('Reveal photo', 'إظهار الصورة')} onPress={reveal} style={styles.veiled}>
      <Picture uri={photo} blur={28} style={styles.whole} />
      <PhotoVeil />
    </Tap>
  );
}

/**
 * The veil repeats the card's corner radius of 24 and clips to it; the two have to change
 * together, or its corners would stick out.
 */
const styles = StyleSheet.create({
  // The lightest paper is the colour of the page.
  card: {
    alignSelf: 'center',
    marginVertical: 6,
    borderRadius: 24,
    boxShadow: '0px 2px 12px rgba(0, 0, 0, 0.14)',
  },
  veiled: { ...StyleSheet.absoluteFill, borderRadius: 24, overflow: 'hidden', backgroundColor: '#333333' },
  whole: { width: '100%', height: '100%' },
  draggable: { ...OWN_GESTURES, cursor: 'grab' } as object,
});
