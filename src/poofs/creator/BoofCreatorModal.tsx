/*
 * Leads from the first-time word through the camera to the editor. `begun` decides the stage:
 * while it is null the word or the camera may show, and once it holds a photo the editor does. A
 * photo gets there from the camera, from a late delivery, or from a Poof that was left unfinished.
 * Discarding sets `begun` back to null and so returns to the camera, while posting closes the
 * creator.
 */
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSilenceBelow } from '@/core/audio/playback';
import { storedValue } from '@/core/data/storedValue';
import { Action } from '@/design/controls/Action';
import { Cover } from '@/design/controls/Cover';
import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import { useLatePhoto } from '@/media/useLatePhoto';
import { useKeyboardShown } from '@/platform/keys/keyboard';
import { dropScratchFile } from '@/platform/storage/scratch';
import { useReloadQuestion } from '@/platform/system/reloadQuestion';
import { StatusBar } from '@/platform/views/statusBar';
import { DEFAULT_BOOF_VIEW_SECONDS, POOF_PLACE } from '../boof';
import { PoofCamera } from '../camera/PoofCamera';
import { PoofRoundButton, TopRow } from '../chrome/controls';
import { type BegunPoof, begunWith } from './begunPoof';
import { PoofEditor, type PoofEditorHandle } from './PoofEditor';
import { useLeftPoof } from './useLeftPoof';

/**
 * Only the text '1' counts as seen, and the button of the first-time word is what writes it.
 */
const introSeen = storedValue('zemb.poof.intro.v1', { fallback: '', parse: (text) => text });

interface BoofCreatorModalProps {
  visible: boolean;
  /** Closed or posted. Mount the creator anew for each opening. */
  onClose(): void;
}

/** The one way to make a Poof: a word the first time, then the camera, then the editor. */
export function BoofCreatorModal({ visible, onClose }: BoofCreatorModalProps) {
  const { copy } = useCopy();
  useSilenceBelow();
  const seen = introSeen.use() === '1';
  // Until the stored value has been read, nobody can tell a first visit from a later one. Showing
  // nothing meanwhile keeps the first-time word from flashing up for someone who has seen it.
  const known = introSeen.useLoaded();
  const typing = useKeyboardShown();
  const editor = useRef<PoofEditorHandle>(null);
  const [begun, setBegun] = useState<BegunPoof | null>(null);
  const [height, setHeight] = useState(0);
  // These two outlast a discarded photo; every other edit goes with its editor.
  const [viewSeconds, setViewSeconds] = useState(DEFAULT_BOOF_VIEW_SECONDS);
  const [drawColor, setDrawColor] = useState('#FFFFFF');
  const begin = (photo: string) => setBegun(begunWith(photo, viewSeconds));
  useLatePhoto(POOF_PLACE, ({ uri }) => begin(uri));
  // The answer may come after a photo has been begun. The updater looks at the state of that
  // moment and keeps a photo already held, so the one left behind cannot replace it.
  const isLooking = useLeftPoof((left) => {
    setViewSeconds(left.viewSeconds);
    setBegun((held) => held ?? left);
  });

  // It is written down only as the app is put away.
  useReloadQuestion(begun !== null);

  // Discarded or posted, a photo that is meant to vanish leaves no original behind.
  const photo = begun?.photo;
  // The file is dropped when the photo's address changes or the creator unmounts. Depending on the
  // address alone matters: a new `begun` object with the same photo must not delete the picture
  // still in use.
  useEffect(() => (photo ? () => dropScratchFile(photo) : undefined), [photo]);

  // Without an editor there is nothing to lose and the creator closes at once. Otherwise the
  // editor is asked first, and a false answer keeps everything open.
  async function leave() {
    if (!editor.current || (await editor.current.leave())) onClose();
  }

  function stage() {
    const timing = { viewSeconds, onViewSeconds: setViewSeconds };
    // Tested before `visible`, so an editor stays mounted with its edits while the creator is not
    // shown. The key gives each begun photo a fresh editor.
    if (begun) {
      return (
        <PoofEditor
          {...timing}
          key={begun.key}
          ref={editor}
          begun={begun}
          visible={visible}
          height={height}
          drawColor={drawColor}
          onDrawColor={setDrawColor}
          onDiscard={() => setBegun(null)}
          onPosted={onClose}
        />
      );
    }
    // The camera also waits for the search for a left Poof, which would otherwise take its place a
    // moment later.
    if (!visible || !known || isLooking) return null;
    return seen ? (
      <PoofCamera {...timing} onCapture={begin} onClose={onClose} />
    ) : (
      <Intro onClose={onClose} />
    );
  }

  // Closing goes through the editor's own step back if there is one, so it need not end the
  // creator. The height is not updated while the keyboard is shown, so the editor keeps the size
  // measured without it.
  return (
    <Cover
      form="full"
      label={copy('New Poof', 'بوف جديد')}
      edgeless
      underKeyboard
      entrance="slide"
      onClose={() => (editor.current ? editor.current.stepBack() : onClose())}
      onLeave={leave}
    >
      <StatusBar style="light" />
      <View
        onLayout={({ nativeEvent }) => typing || setHeight(nativeEvent.layout.height)}
        style={styles.screen}
      >
        {stage()}
      </View>
    </Cover>
  );
}

/**
 * Needs no callback for going on: the button writes to `introSeen`, the creator reads the same
 * value, and its next render shows the camera.
 */
function Intro({ onClose }: { onClose(): void }) {
  const { copy } = useCopy();
  return (
    <>
      <View style={styles.intro}>
        <Text size={20} weight="bold" style={styles.words}>
          {copy('Poofs are live camera photos', 'البوفات صور مباشرة من الكاميرا')}
        </Text>
        <Action label={copy('Got it', 'فهمت')} onPress={() => introSeen.set('1')} />
      </View>
      <TopRow>
        <PoofRoundButton icon="close" label={copy('Close', 'إغلاق')} onPress={onClose} />
      </TopRow>
    </>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, overflow: 'hidden', backgroundColor: '#000000' },
  intro: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 16, padding: 26 },
  words: { color: '#FFFFFF', textAlign: 'center' },
});
