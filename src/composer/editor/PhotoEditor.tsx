/*
 * Lets one photo be turned, zoomed, panned, cropped and tinted, with the whole edit held as a
 * single spec in state. The controls and the crop box replace that spec; usePhotoPreview renders
 * it and gives back the file that Stage shows. Renders start from the photo at uri and not from
 * the last preview, so edits don't pile up in the picture. Finishing renders once more, through
 * the Done button or the function handed out by onOpen, and the result goes to onDone.
 */
import { useEffect, useLayoutEffect, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useAction } from '@/core/action';
import { clamp } from '@/core/clamp';
import { useLatest } from '@/core/latest';
import { Action } from '@/design/controls/Action';
import { Notice } from '@/design/controls/Notice';
import { inReadersLanguage } from '@/design/readersLanguage';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { PillRow } from '@/media/PillRow';
import { dismissKeyboard } from '@/platform/keys/keyboard';
import { Picture } from '@/platform/pictures/picture';
import { Tap } from '@/platform/touch/tap';
import { editPhoto, photoEffects } from '@/platform/zembNative/photoEditing';
import type { CropArea, PhotoEditSpec } from '@/platform/zembNative/photoFraming';
import { FreeCrop } from './FreeCrop';
import { ASPECTS, panned, rotated, UNEDITED, withFreeCrop, zoomed } from './photoEdits';
import { usePhotoPreview } from './usePhotoPreview';

/**
 * The stage takes the room less CONTROLS, kept between LEAST_HEIGHT and this: a room of 300 gives
 * 174, and one of 500 gives 260 instead of 374.
 */
const HEIGHT = 260;
/** On a low screen the photo is smaller: two rows of controls show with it, and half of the next, to scroll on from. */
const CONTROLS = 126;
/**
 * In a room of 200 the stage keeps 130 instead of 74, and the column may then grow to 130 + 126 =
 * 256, beyond the room.
 */
const LEAST_HEIGHT = 130;

type Edit = (spec: PhotoEditSpec) => PhotoEditSpec;

/**
 * Each edit maps the held spec to the next one, so it can go to setSpec as an updater, and quick
 * taps build on one another instead of on the last render.
 */
const TOOL_ROWS: readonly (readonly [label: string, edit: Edit][])[] = [
  [
    ['Rotate', rotated],
    ['Zoom in', (spec) => zoomed(spec, 1)],
    ['Zoom out', (spec) => zoomed(spec, -1)],
  ],
  [
    ['Left', (spec) => panned(spec, 'panX', -1)],
    ['Right', (spec) => panned(spec, 'panX', 1)],
    ['Up', (spec) => panned(spec, 'panY', -1)],
    ['Down', (spec) => panned(spec, 'panY', 1)],
  ],
];

interface StageProps {
  original: string;
  preview: string;
  /**
   * Null as long as no free crop is in use; no crop box is drawn then.
   */
  area: CropArea | null;
  height: number;
  onCrop(area: CropArea): void;
}

/**
 * The crop box needs two measurements that arrive at different times: the width from the layout
 * and the picture's size from its loading. Until both are above zero it stays away, because
 * FreeCrop divides by the picture's size. It is also hidden during comparison, when the original
 * is shown without its edits.
 */
function Stage({ original, preview, area, height, onCrop }: StageProps) {
  const theme = useZuiTheme();
  const [comparing, setComparing] = useState(false);
  const [picture, setPicture] = useState({ width: 0, height: 0 });
  const [width, setWidth] = useState(0);
  return (
    <View onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}>
      <Tap
        label="Hold to compare original"
        onHold={setComparing}
        style={[styles.stage, { height, backgroundColor: theme.token('bg4') }]}
      >
        <Picture
          uri={comparing ? original : preview}
          fit="contain"
          uncached
          onLoad={(width, height) => setPicture({ width, height })}
          style={[styles.picture, { height }]}
        />
      </Tap>
      {area && !comparing && width > 0 && picture.width > 0 && (
        <FreeCrop box={{ width, height }} picture={picture} area={area} onChange={onCrop} />
      )}
    </View>
  );
}

export interface PhotoEditorProps {
  uri: string;
  /** How tall the editor can be and still be seen whole. */
  room: number;
  /** Gets the edited photo, a JPEG file. */
  onDone(uri: string): void;
  /** Gets a way to finish from outside, for as long as the editor stands. */
  onOpen(finish: (() => Promise<void>) | undefined): void;
}

/** Turns, crops and tints one photo, which stays in sight while its controls scroll. */
export function PhotoEditor({ uri, room, onDone, onOpen }: PhotoEditorProps) {
  const [spec, setSpec] = useState(UNEDITED);
  const { busy, error, run, setError } = useAction();
  // A failed preview lands in the same error as a failed finish, so one notice serves both.
  const preview = usePhotoPreview(uri, spec, setError);
  // Over a keyboard one row of its controls would show, and the first tap on them only put the keyboard away.
  useLayoutEffect(dismissKeyboard, []);
  // Merges into the spec held at that moment, so a crop drag and a tap before the next render
  // don't undo each other.
  const change = (fields: Partial<PhotoEditSpec>) => setSpec((held) => ({ ...held, ...fields }));

  const aspects = ASPECTS.map(([label, aspect]) => ({
    label,
    selected: !spec.area && spec.aspect === aspect,
    // A fixed shape and a free box exclude each other: this clears the area, and withFreeCrop
    // clears the aspect together with zoom and pan.
    onPress: () => change({ aspect, area: null }),
  }));
  // A free crop has a null aspect too, which is why the pills above also check the area; otherwise
  // Original would light up with Free. Tapping Free again keeps the box as it was drawn.
  const free = { label: 'Free', selected: spec.area !== null, onPress: () => setSpec(withFreeCrop) };
  const effects = photoEffects().map(({ id, name }) => ({
    label: name,
    selected: spec.effect === id,
    onPress: () => change({ effect: id }),
  }));
  const finish = () =>
    run(
      async (wanted) => {
        const edited = await editPhoto(uri, spec, false);
        // Asked after the render, since the result may no longer be wanted by then.
        if (wanted()) onDone(edited);
      },
      { quiet: true },
    );
  const finishChanged = useLatest(async () => {
    // Compared by identity: a photo nobody touched is not rendered, while four turns back to the
    // start still count as an edit. A failure here goes to whoever called the function, not to the
    // notice.
    if (spec !== UNEDITED) onDone(await editPhoto(uri, spec, false));
  });
  useEffect(() => {
    onOpen(finishChanged);
    // Takes the function back when the editor goes. An onOpen that is new at each render would
    // cause a withdrawal and a new handover each time.
    return () => onOpen(undefined);
  }, [onOpen, finishChanged]);

  return (
    <View style={[styles.column, { maxHeight: Math.max(room, LEAST_HEIGHT + CONTROLS) }]}>
      {error && <Notice message={inReadersLanguage(error)} />}
      <Stage
        original={uri}
        preview={preview}
        area={spec.area}
        height={clamp(room - CONTROLS, LEAST_HEIGHT, HEIGHT)}
        onCrop={(area) => change({ area })}
      />
      <ScrollView nestedScrollEnabled style={styles.controls} contentContainerStyle={styles.column}>
        <PillRow pills={[...aspects, free]} />
        {TOOL_ROWS.map((tools, row) => (
          <PillRow
            key={row}
            pills={tools.map(([label, edit]) => ({ label, onPress: () => setSpec(edit) }))}
          />
        ))}
        <Text translate size={13} tone="quiet" style={styles.hint}>
          Hold the photo to compare with the original.
        </Text>
        <PillRow pills={effects} />
        <Action label={busy ? 'Preparing…' : 'Done'} disabled={busy} onPress={finish} />
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create({
  column: { gap: 8 },
  stage: { borderRadius: 12, overflow: 'hidden' },
  picture: { width: '100%', pointerEvents: 'none' },
  controls: { flexShrink: 1 },
  hint: { textAlign: 'center' },
});
