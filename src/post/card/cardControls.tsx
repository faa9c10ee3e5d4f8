/*
 * Two panels for editing a card: one picks and frames the photo, the other sets format, paper,
 * switches and the text layer. Neither keeps a value of its own. Each press or keystroke sends a
 * partial change to the owner, which has to merge it and pass the result back before the controls
 * show it.
 */
import { StyleSheet, View } from 'react-native';
import { useAppearance } from '@/design/appearance';
import { Action } from '@/design/controls/Action';
import { Field } from '@/design/controls/Field';
import { SwitchRow } from '@/design/forms/Switch';
import { translated } from '@/design/publication/store';
import { useZuiTheme } from '@/design/theme';
import { Picture } from '@/platform/pictures/picture';
import { Tap } from '@/platform/touch/tap';
import {
  CARD_FORMATS,
  CARD_PAPERS,
  type CardDesign,
  type Framing,
  LONGEST_LAYER_TEXT,
  UNFRAMED,
  type WholeDesign,
  ZOOM,
} from './cardDesign';

export interface PhotoControlsProps {
  photos: string[];
  /**
   * Matched by equality with the entries of `photos`, so two equal entries would both be marked as
   * selected.
   */
  chosen: string;
  /**
   * Blurs the thumbnails only; the card itself is drawn elsewhere.
   */
  veiled: boolean;
  choose(photo: string): void;
  framing: Framing;
  /**
   * Gets only the fields that change. A handler that replaced the whole framing would lose `fill`
   * on every zoom.
   */
  frame(change: Partial<Framing>): void;
}

/**
 * Zooming out also sends the photo back to the middle, because its reach shrinks: at zoom 2 it may
 * lie 170 off, at 1.75 only 127.5, so an old offset could uncover an edge. Zooming in widens the
 * reach and can keep the offset. Steps of 0.25 are exact in binary, so the zoom lands on 1 and 4
 * precisely and the buttons stop there. Thumbnails are keyed by index, which allows the same photo
 * to be listed twice.
 */
export function PhotoControls({
  photos,
  chosen,
  veiled,
  choose,
  framing: { fill, zoom },
  frame,
}: PhotoControlsProps) {
  const { token } = useZuiTheme();
  return (
    <>
      {photos.length > 1 && (
        <View style={styles.row}>
          {photos.map((photo, index) => (
            <Tap
              key={index}
              role="button"
              label={`Use photo ${index + 1}`}
              selected={photo === chosen}
              onPress={() => choose(photo)}
              style={[
                styles.outlined,
                styles.thumbnail,
                photo === chosen && { borderColor: token('accent-ink') },
              ]}
            >
              <Picture uri={photo} blur={veiled ? 12 : 0} style={styles.photo} />
            </Tap>
          ))}
        </View>
      )}
      <View style={styles.row}>
        <Action quiet label={fill ? 'Frame photo' : 'Fill card'} onPress={() => frame({ fill: !fill })} />
        <Action
          quiet
          label="Zoom out"
          disabled={zoom <= ZOOM.least}
          onPress={() => frame({ ...UNFRAMED, zoom: zoom - ZOOM.step })}
        />
        <Action
          quiet
          label="Zoom in"
          disabled={zoom >= ZOOM.most}
          onPress={() => frame({ zoom: zoom + ZOOM.step })}
        />
      </View>
    </>
  );
}

export interface DesignControlsProps {
  design: WholeDesign;
  /**
   * Called with a single field at a time, so the rest of the design must be kept by the receiver.
   */
  change(change: CardDesign): void;
  /** Whether any of the paper can be seen. */
  showsPaper: boolean;
}

/**
 * A format is stored as its index in `CARD_FORMATS`, so reordering that list would change what an
 * existing design means. A paper is stored as its color string and is marked only if it equals an
 * entry of `CARD_PAPERS` letter for letter. The length limit on the text layer is set on the field
 * here; `wholeDesign` does not shorten a longer text.
 */
export function DesignControls({ design, change, showsPaper }: DesignControlsProps) {
  const { token } = useZuiTheme();
  const { locale } = useAppearance();
  return (
    <>
      <View style={styles.row}>
        {CARD_FORMATS.map(({ label }, size) => (
          <View key={label} style={styles.format}>
            <Action
              label={label}
              quiet={size !== design.size}
              selected={size === design.size}
              onPress={() => change({ size })}
            />
          </View>
        ))}
      </View>
      {showsPaper && (
        <View style={[styles.row, styles.papers]}>
          {CARD_PAPERS.map((color) => (
            <Tap
              key={color}
              role="button"
              label={`Paper color ${color}`}
              selected={color === design.color}
              onPress={() => change({ color })}
              style={[
                styles.paper,
                { backgroundColor: color, borderColor: token('border') },
                color === design.color && { borderWidth: 3, borderColor: token('accent-ink') },
              ]}
            />
          ))}
        </View>
      )}
      <View>
        <SwitchRow
          label={translated('Include name', locale)}
          value={design.name}
          onChange={(name) => change({ name })}
        />
        <SwitchRow
          label={translated('Include caption', locale)}
          value={design.caption}
          onChange={(caption) => change({ caption })}
        />
      </View>
      <Field
        aria-label="Add text layer"
        placeholder="Add text layer"
        maxLength={LONGEST_LAYER_TEXT}
        value={design.text}
        onChangeText={(text) => change({ text })}
      />
    </>
  );
}

/**
 * A thumbnail of 54 is the photo's 48 plus a padding of 1 and a border of 2 on both sides. The
 * border is there but transparent until selected, so choosing a photo moves nothing.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: 8 },
  format: { flexGrow: 1, flexBasis: 130 },
  outlined: { borderWidth: 2, borderColor: 'transparent' },
  thumbnail: { width: 54, height: 54, borderRadius: 12, padding: 1, overflow: 'hidden' },
  photo: { width: 48, height: 48, borderRadius: 9 },
  // Five light papers in one line, and the dark ones under them.
  papers: { maxWidth: 5 * 44 + 4 * 8, alignSelf: 'center' },
  paper: { width: 44, height: 44, borderRadius: 22, borderWidth: 1 },
});
