import { useRouter } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { seedComposer } from '@/composer/seed';
import { useAction } from '@/core/action';
import { useLatest } from '@/core/latest';
import { captureCard } from '@/design/capture';
import { Action } from '@/design/controls/Action';
import { Notice } from '@/design/controls/Notice';
import { useCopy } from '@/design/copy';
import { PhotoVeil } from '@/media/PhotoVeil';
import { sharePng } from '@/media/share';
import { Picture } from '@/platform/pictures/picture';
import { files } from '@/platform/storage/files';
import { Tap } from '@/platform/touch/tap';
import { protectedPostId } from '@/poofs/captureGuard';
import type { FeedRow } from '@/timeline/feedRow';
import type { Post } from '@/timeline/post';
import { postShareCard, rezembesOnServer, rezembOnServer } from '@/timeline/repost';
import { CardSheet } from './CardSheet';
import { DesignControls, PhotoControls } from './cardControls';
import { type CardDesign, cardScale, draggedLayer, type Framing, UNFRAMED, wholeDesign } from './cardDesign';
import { ShareCard } from './ShareCard';
import { useCardDrag } from './useCardDrag';

export interface PostShareEditorProps {
  row: FeedRow;
  /** Needed to share to the timeline. */
  post?: Post;
  /** An index into the row's photos. */
  initialPhoto: number;
  /** Adds formats, papers and the text layer. */
  design?: boolean;
  initialDesign?: CardDesign;
  /** Only in the card library. */
  saveDesign?(design: CardDesign): Promise<void>;
  close(): void;
  /** With `instant` the card is shared as soon as it is ready. */
  timeline?: { viewerId: string; instant: boolean };
  sendToChat?(): void;
}

const PHOTO_FAILED = 'Could not load this photo. Choose another photo or reopen the card.';

/** Makes a picture of a post and sends it on: to the timeline, the composer or another app. */
export function PostShareEditor(props: PostShareEditorProps) {
  const { row, post, saveDesign, close, timeline, sendToChat } = props;
  const { copy } = useCopy();
  const router = useRouter();
  const scale = cardScale(useWindowDimensions().width);
  const { busy, error, run, setError } = useAction();
  const card = useRef<View>(null);

  // A protected photo is drawn in one place only, and never leaves the app.
  const photos = row.photos.filter((each) => protectedPostId(each) === null);
  const isEmpty =
    !saveDesign && !props.design && row.photos.length > photos.length && !photos.length && !row.body.trim();
  const [chosen, setChosen] = useState(props.initialPhoto);
  const photo: string | undefined = photos[chosen] ?? photos[0];
  const [loaded, setLoaded] = useState<string>();
  const ready = !busy && loaded === photo && !isEmpty;
  const [revealed, setRevealed] = useState(false);
  const veiled = row.isSpoiler === true && photo !== undefined && !revealed;
  const hasPaper = photo !== undefined || saveDesign !== undefined;

  const [design, setDesign] = useState(() => wholeDesign(props.initialDesign));
  const [framing, setFraming] = useState<Framing>({ ...UNFRAMED, fill: false });
  const change = (part: CardDesign) => setDesign((held) => ({ ...held, ...part }));
  const frame = (part: Partial<Framing>) => setFraming((held) => ({ ...held, ...part }));
  const drag = draggedLayer(design, framing);
  const { panHandlers, dragging } = useCardDrag(drag, scale, (layer, to) =>
    layer === 'text' ? change({ textX: to.x, textY: to.y }) : frame(to),
  );

  function choose(next: string) {
    setChosen(photos.indexOf(next));
    frame(UNFRAMED);
  }

  async function toTimeline() {
    if (!timeline || !post) return;
    const shared = rezembesOnServer(row, timeline.viewerId)
      ? await rezembOnServer(row.id, copy)
      : await postShareCard(await captureCard(card), post, timeline.viewerId, copy);
    if (shared) close();
  }

  async function toComposer() {
    const uri = files.cache + cardFileName();
    await files.write(uri, await captureCard(card));
    seedComposer({
      photo: { uri, mimeType: 'image/png', fileName: 'zemb-post-card.png' },
      spoiler: row.isSpoiler,
    });
    close();
    router.push({ pathname: '/composer', params: { kind: 'photo' } });
  }

  const toOtherApps = async () => sharePng(await captureCard(card), cardFileName(), 'Share card');

  const deliver = useLatest((target: 'timeline' | 'composer' | 'share') => {
    const way = { timeline: toTimeline, composer: toComposer, share: toOtherApps }[target];
    if (ready) void run(way, { fallback: 'Could not share this card.' });
  });

  const instant = useRef(timeline?.instant === true);
  useEffect(() => {
    if (!instant.current || !ready) return;
    const frame = requestAnimationFrame(() => {
      instant.current = false;
      deliver('timeline');
    });
    return () => cancelAnimationFrame(frame);
  }, [ready, deliver]);

  const toChat = sendToChat && (
    <Action
      quiet
      label={copy('Send to DM', 'أرسل في الخاص')}
      disabled={busy}
      onPress={() => {
        close();
        sendToChat();
      }}
    />
  );
  if (isEmpty) {
    return (
      <CardSheet title="Share card" busy={false} close={close}>
        <Notice
          message={copy(
            'A protected photo stays in the app, and this post has no words to share.',
            'الصورة المحمية ما تطلع من التطبيق، وما فيه كلام معها نشاركه.',
          )}
        />
        {toChat}
      </CardSheet>
    );
  }

  return (
    <CardSheet title={props.design ? 'Design card' : 'Share card'} busy={busy} still={dragging} close={close}>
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
          <Tap
            role="button"
            label={copy('Reveal photo', 'إظهار الصورة')}
            onPress={() => setRevealed(true)}
            style={styles.veiled}
          >
            <Picture uri={photo} blur={28} style={styles.whole} />
            <PhotoVeil />
          </Tap>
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
          onPress={() => run(() => saveDesign(design), { fallback: 'Could not save this design.' })}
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

const cardFileName = () => `zemb-post-card-${Date.now()}.png`;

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
  // A browser would take the drag for scrolling.
  draggable: { touchAction: 'none', cursor: 'grab' } as object,
});
