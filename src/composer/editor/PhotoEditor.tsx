import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAction } from '@/core/action';
import { useLatest } from '@/core/latest';
import { Action, type ActionProps } from '@/design/controls/Action';
import { Notice } from '@/design/controls/Notice';
import { inReadersLanguage } from '@/design/readersLanguage';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Picture } from '@/platform/pictures/picture';
import { Tap } from '@/platform/touch/tap';
import { editPhoto, photoEffects } from '@/platform/zembNative/photoEditing';
import type { CropArea, PhotoEditSpec } from '@/platform/zembNative/photoFraming';
import { FreeCrop } from './FreeCrop';
import { ASPECTS, panned, rotated, UNEDITED, withFreeCrop, zoomed } from './photoEdits';
import { usePhotoPreview } from './usePhotoPreview';

const HEIGHT = 260;

type Edit = (spec: PhotoEditSpec) => PhotoEditSpec;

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

function Pills({ pills }: { pills: ActionProps[] }) {
  return (
    <View style={styles.wrapping}>
      {pills.map((pill) => (
        <View key={pill.label} style={styles.tool}>
          <Action quiet={!pill.selected} {...pill} />
        </View>
      ))}
    </View>
  );
}

interface StageProps {
  original: string;
  preview: string;
  area: CropArea | null;
  onCrop(area: CropArea): void;
}

function Stage({ original, preview, area, onCrop }: StageProps) {
  const theme = useZuiTheme();
  const [comparing, setComparing] = useState(false);
  const [picture, setPicture] = useState({ width: 0, height: 0 });
  const [width, setWidth] = useState(0);
  return (
    <View onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}>
      <Tap
        label="Hold to compare original"
        onHold={setComparing}
        style={[styles.stage, { backgroundColor: theme.token('bg4') }]}
      >
        <Picture
          uri={comparing ? original : preview}
          fit="contain"
          uncached
          onLoad={(width, height) => setPicture({ width, height })}
          style={styles.picture}
        />
      </Tap>
      {area && !comparing && width > 0 && picture.width > 0 && (
        <FreeCrop box={{ width, height: HEIGHT }} picture={picture} area={area} onChange={onCrop} />
      )}
    </View>
  );
}

export interface PhotoEditorProps {
  uri: string;
  /** Gets the edited photo, a JPEG file. */
  onDone(uri: string): void;
  /** Gets a way to finish from outside, for as long as the editor stands. */
  onOpen(finish: (() => Promise<void>) | undefined): void;
}

/** Turns, crops and tints one photo. */
export function PhotoEditor({ uri, onDone, onOpen }: PhotoEditorProps) {
  const [spec, setSpec] = useState(UNEDITED);
  const { busy, error, run, setError } = useAction();
  const preview = usePhotoPreview(uri, spec, setError);
  const change = (fields: Partial<PhotoEditSpec>) => setSpec((held) => ({ ...held, ...fields }));

  const aspects = ASPECTS.map(([label, aspect]) => ({
    label,
    selected: !spec.area && spec.aspect === aspect,
    onPress: () => change({ aspect, area: null }),
  }));
  const free = { label: 'Free', selected: spec.area !== null, onPress: () => setSpec(withFreeCrop) };
  const effects = photoEffects().map(({ id, name }) => ({
    label: name,
    selected: spec.effect === id,
    onPress: () => change({ effect: id }),
  }));
  const finish = () =>
    run(async (wanted) => {
      const edited = await editPhoto(uri, spec, false);
      if (wanted()) onDone(edited);
    });
  const finishChanged = useLatest(async () => {
    if (spec !== UNEDITED) onDone(await editPhoto(uri, spec, false));
  });
  useEffect(() => {
    onOpen(finishChanged);
    return () => onOpen(undefined);
  }, [onOpen, finishChanged]);

  return (
    <View style={styles.column}>
      {error && <Notice message={inReadersLanguage(error)} />}
      <Stage original={uri} preview={preview} area={spec.area} onCrop={(area) => change({ area })} />
      <Pills pills={[...aspects, free]} />
      {TOOL_ROWS.map((tools, row) => (
        <Pills key={row} pills={tools.map(([label, edit]) => ({ label, onPress: () => setSpec(edit) }))} />
      ))}
      <Text translate size={13} tone="quiet" style={styles.hint}>
        Hold the photo to compare with the original.
      </Text>
      <Pills pills={effects} />
      <Action label={busy ? 'Preparing…' : 'Done'} disabled={busy} onPress={finish} />
    </View>
  );
}

const styles = StyleSheet.create({
  column: { gap: 8 },
  stage: { height: HEIGHT, borderRadius: 12, overflow: 'hidden' },
  picture: { width: '100%', height: HEIGHT, pointerEvents: 'none' } as object,
  wrapping: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  tool: { flexGrow: 1 },
  hint: { textAlign: 'center' },
});
