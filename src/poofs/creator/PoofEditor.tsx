/*
 * Lets someone decorate one photo and send it. The canvas hook holds the overlays and the text or
 * drawing in progress, the look hook holds the rendered photo, and the other choices are local
 * state that starts from `begun`. Together they form one `poof` value, which useKeptPoof writes to
 * the device. Posting captures the Capturable, so what belongs in the picture is drawn inside it,
 * while the tools, sheets and notices are its siblings. Sending and giving up both go through
 * `whenKept` first, so that no write is still under way when they start.
 */
import { type Ref, useEffect, useImperativeHandle, useMemo, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAction } from '@/core/action';
import { hasStatus } from '@/core/failure';
import { useSession } from '@/core/session';
import { Capturable } from '@/design/capture';
import { ask } from '@/design/controls/alert';
import { useCopy } from '@/design/copy';
import { inReadersLanguage } from '@/design/readersLanguage';
import { dismissKeyboard, useKeyboardShown } from '@/platform/keys/keyboard';
import { captureTools } from '@/platform/pictures/capture';
import { unasked } from '@/platform/system/laterScripts';
import { giveUpBoof, wasTried } from '../boofCalls';
import { PoofNotice, useChromeTop } from '../chrome/controls';
import { poofTimeTool } from '../chrome/rail';
import { DrawingMode } from '../overlays/Drawing';
import { Bin, OverlayLayers } from '../overlays/OverlayLayers';
import { LocationSheet, StickersSheet } from '../overlays/OverlaySheets';
import { without } from '../overlays/overlays';
import { TextEditor } from '../overlays/TextEditor';
import { PoofSongs } from '../songs/PoofSongs';
import { usePoofSongPreview } from '../songs/usePoofSongPreview';
import { AudienceSheet, PeopleSheet } from './AudienceSheets';
import { type BegunPoof, useKeptPoof } from './begunPoof';
import { EditorChrome, type EditorTool } from './EditorChrome';
import { EditorFooter } from './EditorFooter';
import { LookedPhoto } from './LookedPhoto';
import { postCanvas } from './postCanvas';
import { useCanvas } from './useCanvas';
import { useLook } from './useLook';

export interface PoofEditorHandle {
  /** One step back: out of the text, out of the drawing, or to the camera. */
  stepBack(): void;
  /** Answers whether the creator may close over the Poof: the next one goes on with it. */
  leave(): Promise<boolean>;
}

interface PoofEditorProps {
  ref: Ref<PoofEditorHandle>;
  begun: BegunPoof;
  /**
   * Used here only for the song preview; the editor itself renders the same while hidden.
   */
  visible: boolean;
  /** Of the screen without a keyboard: the canvas keeps it, so nothing on the photo moves while typing. */
  height: number;
  /**
   * The parent owns this and `drawColor`, and they change only through their callbacks. The
   * `viewSeconds` inside `begun` is not read here.
   */
  viewSeconds: number;
  drawColor: string;
  onViewSeconds(seconds: number): void;
  onDrawColor(color: string): void;
  /**
   * Asks for the editor to be closed, which is not always a deletion: after a 429 the Poof stays
   * on the device.
   */
  onDiscard(): void;
  onPosted(): void;
}

type Sheet = 'audience' | 'people' | 'sound' | 'sticker' | 'place';

/**
 * Song, caption, audience and the like are read from `begun` at the first render only, while `key`
 * and `photo` are read at every one. Another Poof therefore needs a fresh mount, or its photo
 * would get the caption and overlays of the one before.
 */
export function PoofEditor({ ref, begun, visible, height, viewSeconds, drawColor, ...on }: PoofEditorProps) {
  const { copy } = useCopy();
  const top = useChromeTop();
  const picture = useRef<View>(null);
  // One slot for every message: the look, the place sheet and a failed post all write here, and
  // the latest replaces the one before.
  const { busy: posting, error: notice, run, setError: setNotice } = useAction();
  const { userId } = useSession();
  const { key, photo } = begun;
  // Set by a 429 and not cleared while this editor is mounted. It turns stepBack from giving the
  // Poof up into keeping it.
  const [isOneTooMany, setOneTooMany] = useState(false);
  const look = useLook(photo, begun.look, setNotice);
  // The look comes first because the canvas needs the photo's size to refit the overlays when the
  // layout changes. Until that size is there, a new layout leaves them where they are.
  const canvas = useCanvas(begun.overlays, height, look.size);
  // `overlays` is what the layers draw; `written` also has the text still being typed, so a Poof
  // written down midway keeps it.
  const { overlays, written, change, draft, drawing, isTaken } = canvas;
  const [sheet, setSheet] = useState<Sheet | null>(null);
  const [song, setSong] = useState(begun.song);
  const [caption, setCaption] = useState(begun.caption);
  const [captionFocused, setCaptionFocused] = useState(false);
  // The back button puts the keyboard away, and leaves the focus.
  const lifted = useKeyboardShown() && captionFocused;
  const [audience, setAudience] = useState(begun.audience);
  const [picked, setPicked] = useState(begun.picked);
  // useKeptPoof compares this object by identity to see whether anything changed. Built anew at
  // each render, it would look like a change every time and be written down again.
  const poof = useMemo(
    () => ({ key, photo, viewSeconds, look: look.index, overlays: written, song, caption, audience, picked }),
    [key, photo, viewSeconds, look.index, written, song, caption, audience, picked],
  );
  const { keep, whenKept } = useKeptPoof(poof);
  // A Poof that cannot go out waits on the device, and has to be a picture for that.
  useEffect(() => void unasked(captureTools).catch(() => {}), []);
  // The last argument turns false while the song list is open, and the draft's song is then not
  // previewed over it.
  usePoofSongPreview(song, 'song:poof-draft', visible && sheet !== 'sound');

  const closeSheet = () => setSheet(null);

  /** It asks: the back button also puts the keyboard away, and the cross looks as if it closed something. */
  async function stepBack() {
    // The first step only ends an open text or drawing, and a text is finished rather than lost.
    // While posting nothing happens at all, as the canvas is about to be captured.
    if (posting || canvas.stepBack()) return;
    const { texts, strokes } = overlays;
    // No text is open past the line above, so `overlays` is complete here. A caption of blanks
    // alone counts as nothing.
    const isMade = caption.trim() !== '' || texts.length + strokes.length > 0;
    const question = {
      title: copy('Discard this photo?', 'تتجاهل هالصورة؟'),
      message: isMade
        ? copy('What you added to it goes too.', 'وبيروح معها كل اللي أضفته عليها.')
        : undefined,
      yes: copy('Discard photo', 'تجاهل الصورة'),
      no: copy('Keep editing', 'كمّل التعديل'),
      destructive: true,
    };
    // A bare photo that was never tried goes without a question. No question is needed after a 429
    // either, because nothing is deleted then.
    if ((isMade || wasTried(key)) && !isOneTooMany && !(await ask(question))) return;
    // Its maker goes to delete another one, and is offered this one in the next creator.
    if (isOneTooMany) await keep();
    else if (userId) void whenKept().then(() => giveUpBoof(userId, key));
    // Giving up is not awaited above, so the editor closes at once; keeping is awaited, so the
    // Poof is written down before the parent hears of it.
    on.onDiscard();
  }
  // False while posting or when writing failed. True also covers a Poof that needed no writing
  // because nothing had changed since the last time.
  const leave = async () => !posting && keep();
  // Without a dependency list the handle is renewed after each render, so that the parent calls
  // functions that see the current `posting`, caption and overlays.
  useImperativeHandle(ref, () => ({ stepBack, leave }));

  function openTool(tool: EditorTool) {
    // Text and drawing take over the canvas; the names of the other tools are those of their
    // sheets.
    if (tool === 'text') canvas.editText();
    else if (tool === 'draw') canvas.setDrawing(true);
    else setSheet(tool);
  }

  const post = () =>
    run(
      async () => {
        dismissKeyboard();
        // Look and overlays are missing on purpose: they are already in the captured picture.
        const details = { audience, caption, viewSeconds, audio: song ?? undefined, recipientIds: picked };
        // `posting` removes the frames and blocks touches on the canvas, and postCanvas waits two
        // frames for that to be drawn before it captures.
        await postCanvas(picture, userId ?? '', key, details, whenKept);
        // Reached only on success. After a failure the editor stays open, and the next try uses
        // the same key.
        on.onPosted();
      },
      {
        fallback: copy('Could not send Poof.', 'تعذر إرسال البوف.'),
        onError(message, failure) {
          setNotice(message);
          // 429 is the HTTP status for too many requests.
          if (hasStatus(failure, 429)) setOneTooMany(true);
        },
      },
    );

  return (
    <>
      <Capturable
        {...canvas.pinch}
        ref={picture}
        onLayout={canvas.onLayout}
        style={[
          styles.canvas,
          height > 0 ? { height } : styles.filling,
          (posting || isTaken) && styles.untouched,
        ]}
      >
        <LookedPhoto look={look} />
        <OverlayLayers
          overlays={overlays}
          change={change}
          dragging={canvas.dragging}
          framed={!posting && !isTaken}
          hidden={draft?.id}
          onText={canvas.editText}
          onPlace={() => setSheet('place')}
        />
      </Capturable>
      {!isTaken && (
        <>
          <EditorFooter
            look={look}
            caption={caption}
            audience={audience}
            picked={picked.length}
            choosing={sheet === 'audience'}
            posting={posting}
            onCaption={setCaption}
            onCaptionFocus={setCaptionFocused}
            onAudience={() => setSheet('audience')}
            onPost={post}
            onHeight={(footerHeight) => {
              // Kept in a ref, so that a new footer height does not render the editor again.
              canvas.dragging.footer.current = footerHeight;
            }}
          />
          <EditorChrome
            overlays={overlays}
            look={look}
            song={song}
            timeTool={poofTimeTool(viewSeconds, on.onViewSeconds, copy)}
            disabled={posting}
            lifted={lifted}
            onTool={openTool}
            onRemove={(id) => change(without(overlays, id))}
            onRemoveSong={() => setSong(null)}
            onDiscard={stepBack}
          />
        </>
      )}
      {!!notice && (
        <View style={[styles.notice, { top: top + 48 }]}>
          <PoofNotice message={inReadersLanguage(notice)} />
        </View>
      )}
      {draft && <TextEditor draft={draft} onChange={canvas.setDraft} onFinish={canvas.finishText} />}
      {drawing && (
        <DrawingMode
          color={drawColor}
          canUndo={overlays.strokes.length > 0}
          change={change}
          onColor={on.onDrawColor}
          onDone={() => canvas.setDrawing(false)}
        />
      )}
      <Bin state={canvas.dragging.bin} />
      {sheet === 'audience' && (
        <AudienceSheet
          chosen={audience}
          onChoose={(chosen) => {
            setAudience(chosen);
            // 'lock' needs people, so its choice leads straight to their sheet; 'friends', for
            // one, just closes this one.
            setSheet(chosen === 'lock' ? 'people' : null);
          }}
          onClose={closeSheet}
        />
      )}
      {sheet === 'people' && <PeopleSheet picked={picked} onChange={setPicked} onClose={closeSheet} />}
      {sheet === 'sound' && (
        <PoofSongs
          onSelect={(chosen) => {
            setSong(chosen);
            closeSheet();
          }}
          onClose={closeSheet}
        />
      )}
      {sheet === 'sticker' && <StickersSheet change={change} onClose={closeSheet} />}
      {sheet === 'place' && (
        <LocationSheet place={overlays.place} change={change} onError={setNotice} onClose={closeSheet} />
      )}
    </>
  );
}

/**
 * The canvas is pinned at the top and sides only. Its lower edge comes from `height`, or from
 * `filling` while that is still 0. The notice lets touches through to what lies beneath.
 */
const styles = StyleSheet.create({
  canvas: { position: 'absolute', top: 0, left: 0, right: 0, overflow: 'hidden', backgroundColor: '#000000' },
  filling: { bottom: 0 },
  untouched: { pointerEvents: 'none' },
  notice: { position: 'absolute', left: 14, right: 72, pointerEvents: 'none' },
});
