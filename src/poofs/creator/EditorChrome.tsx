/*
 * Turns the state of the overlays, the look and the song into the rail's tools, the corner buttons
 * and the song's bar. It keeps no state: a ring is full when the matching part of the Poof holds
 * something. Most taps go to the parent as the name of a tool, but the filter tool changes the
 * look directly and the time tool arrives with its action inside. While `disabled` is set, all of
 * these controls are off together.
 */
import { StyleSheet, View } from 'react-native';
import { Icon, type IconName } from '@/design/controls/Icon';
import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import { Tap } from '@/platform/touch/tap';
import { PoofRoundButton, TopRow, useChromeTop } from '../chrome/controls';
import { PoofToolRail } from '../chrome/PoofToolRail';
import type { PoofTool } from '../chrome/rail';
import type { Overlays } from '../overlays/overlays';
import type { PoofSong } from '../songs/songLists';
import { poofFilters } from './looks';
import type { Look } from './useLook';

/**
 * The tools whose taps the parent answers through `onTool`. Filter and viewing time are missing
 * because they carry their own action.
 */
export type EditorTool = 'text' | 'sticker' | 'sound' | 'place' | 'draw';

interface EditorChromeProps {
  overlays: Overlays;
  look: Look;
  song: PoofSong | null;
  /**
   * Goes into the rail as it is, so its ring shows a share of the time and not just full or empty.
   */
  timeTool: PoofTool;
  disabled: boolean;
  /** The keyboard has lifted the footer to where the rail would lie over it. */
  lifted: boolean;
  onTool(tool: EditorTool): void;
  onRemove(overlayId: string): void;
  onRemoveSong(): void;
  onDiscard(): void;
}

/** The editor's controls along the top and the right edge. */
export function EditorChrome({ overlays, look, song, timeTool, disabled, lifted, ...on }: EditorChromeProps) {
  const { copy } = useCopy();
  const top = useChromeTop();
  const { texts, stickers, strokes, place, selected } = overlays;
  // Searched among the stickers alone: with nothing selected, or something that is no sticker,
  // this is undefined and the bin button is not drawn.
  const sticker = stickers.find(({ id }) => id === selected);
  // The index must lie within the list, or taking the labels out of the missing entry would throw.
  const { label, arabic } = poofFilters[look.index];
  // The id serves twice, as the tool's key in the rail and as what `onTool` is told. It must
  // therefore differ from the ids 'filter' and that of the time tool, which share the column.
  const tool = (id: EditorTool, icon: IconName, name: string, isSet: boolean): PoofTool => ({
    id,
    icon,
    label: name,
    isSet,
    run: () => on.onTool(id),
  });
  // The rail is hidden by a prop and not left out, because leaving it out would fold it up again
  // each time the keyboard appears.
  return (
    <>
      <PoofToolRail
        disabled={disabled}
        hidden={lifted}
        tools={[
          tool('text', 'text-outline', copy('Text', 'نص'), texts.length > 0),
          tool('sticker', 'happy-outline', copy('Sticker', 'ستيكر'), stickers.length > 0),
          tool('sound', 'musical-note-outline', copy('Sound', 'صوت'), song !== null),
          tool('place', 'location-outline', copy('Place', 'مكان'), place.name !== ''),
          timeTool,
        ]}
        more={[
          tool('draw', 'pencil-outline', copy('Draw', 'رسم'), strokes.length > 0),
          {
            id: 'filter',
            icon: 'color-filter-outline',
            label: copy(label, arabic),
            isSet: look.index !== 0,
            // Steps through the filters one tap at a time, the same `choose` that the footer's
            // strip calls with an index. From the last filter it asks for the index after the end,
            // so `choose` must accept that value too.
            run: () => look.choose(look.index + 1),
          },
        ]}
      />
      <TopRow>
        <PoofRoundButton
          icon="close"
          label={copy('Discard photo', 'تجاهل الصورة')}
          disabled={disabled}
          onPress={on.onDiscard}
        />
        {sticker && (
          <PoofRoundButton
            icon="trash-outline"
            label={copy('Remove selected sticker', 'احذف الملصق المحدد')}
            disabled={disabled}
            onPress={() => on.onRemove(sticker.id)}
          />
        )}
      </TopRow>
      {song && (
        <View style={[styles.song, { top }]}>
          <Tap role="button" disabled={disabled} onPress={() => on.onTool('sound')} style={styles.title}>
            <Icon name="musical-note" size={15} color="#FFFFFF" />
            <Text numberOfLines={1} size={13} weight="semibold" style={styles.words}>
              {song.title}
            </Text>
          </Tap>
          <Tap
            role="button"
            label={copy('Remove song', 'احذف الأغنية')}
            disabled={disabled}
            onPress={on.onRemoveSong}
            style={styles.remove}
          >
            <Icon name="close" size={18} color="#FFFFFF" />
          </Tap>
        </View>
      )}
    </>
  );
}

/**
 * The song's bar shares its top with the corner buttons, and its greatest width keeps it clear of
 * them. On a window 390 wide it takes at most 242, which leaves 74 on each side, where a button
 * with its margin needs 16 + 44 = 60.
 */
const styles = StyleSheet.create({
  song: {
    position: 'absolute',
    alignSelf: 'center',
    maxWidth: '62%',
    flexDirection: 'row',
    borderRadius: 24,
    backgroundColor: '#000000A6',
  },
  title: {
    flexShrink: 1,
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 7,
    paddingLeft: 12,
  },
  words: { flexShrink: 1, color: '#FFFFFF' },
  remove: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
});
