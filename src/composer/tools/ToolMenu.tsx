/*
 * Builds a floating menu from the current part and the composer state, and lays a tap area beside
 * it that closes it. menuRows works out on each render which tools apply, then ToolMenu draws
 * those rows and runs the one that is pressed. Nothing is stored here: a row's action writes to
 * the composer or the part, and closing sets the composer's tray to null.
 */
import { useLayoutEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStepBack } from '@/core/shell/stepBack';
import { Icon, type IconName } from '@/design/controls/Icon';
import { inReadersLanguage } from '@/design/readersLanguage';
import { Text } from '@/design/Text';
import { useZuiTheme, zuiShadow } from '@/design/theme';
import { dismissKeyboard } from '@/platform/keys/keyboard';
import { Tap } from '@/platform/touch/tap';
import { MAY_CLOSE_COMMENTS } from '../draft/postRequest';
import { KIND_LABELS } from '../screen/kindTexts';
import { isOn, offersPoll } from '../screen/offers';
import type { PartProps } from '../screen/partProps';
import { pollTool } from './pollTool';

interface MenuRow {
  /**
   * Also serves as the React key of the row, so two rows that are shown together must not share a
   * label.
   */
  label: string;
  icon: IconName;
  /**
   * Left out by rows that only perform an action, which therefore get no tick. Rows that can be on
   * or off pass a boolean.
   */
  selected?: boolean;
  onPress(): void;
}

/**
 * Each entry is a row or false, in the order of display, so a tool whose condition fails drops out
 * at the filter. A thought with terms.continues set, for example, gets the quote and drafts rows
 * but no voice note, while the poll and comment rows depend on their own checks.
 */
function menuRows(props: PartProps): MenuRow[] {
  const { composer, state, terms, part, edit } = props;
  const { key, commentsDisabled } = part;
  const isThought = part.kind === 'thought';
  const rows: (MenuRow | false)[] = [
    offersPoll(terms, part) && pollTool(props),
    isThought && {
      label: 'Quote a character',
      icon: 'chatbubble-ellipses-outline',
      onPress: () => composer.turnInto(key, 'quote'),
    },
    isThought &&
      !terms.continues && {
        label: 'Voice note',
        icon: 'mic-outline',
        onPress: () => composer.turnInto(key, 'voice'),
      },
    // Who has only looked at a quote, a song or the recorder can still share the words by themselves.
    !isThought &&
      state.unusedTake !== 'running' && {
        label: inReadersLanguage(KIND_LABELS.thought),
        icon: 'text-outline',
        onPress: () => composer.turnInto(key, 'thought'),
      },
    isThought && {
      label: state.draftsList ? 'Close drafts' : 'Saved drafts',
      icon: 'document-text-outline',
      selected: state.draftsList,
      // Flips the value that this render saw. The same tap also runs close, which names only tray,
      // so the two set calls concern different fields.
      onPress: () => composer.set({ draftsList: !state.draftsList }),
    },
    MAY_CLOSE_COMMENTS.includes(part.kind) &&
      isOn(terms, 'comment_controls') && {
        label: commentsDisabled ? 'Turn comments on' : 'Turn comments off',
        icon: commentsDisabled ? 'chatbubble-outline' : 'chatbubble-ellipses-outline',
        selected: commentsDisabled,
        // The label tells what a tap will do, while the tick tells the present state: with
        // comments disabled the row reads "Turn comments on" and is ticked.
        onPress: () => edit({ commentsDisabled: !commentsDisabled }),
      },
  ];
  // Comparing with false lets TypeScript infer a type guard, which turns the mixed list into
  // MenuRow[].
  return rows.filter((row) => row !== false);
}

/** The tools that have no room in the strip. They float above it, and a tap beside them only closes them. */
export function ToolMenu(props: PartProps) {
  const theme = useZuiTheme();
  const accent = theme.token('accent-ink');
  // The area beside the panel, the step back and each row share this one way of closing.
  const close = () => props.composer.set({ tray: null });
  // Over a keyboard its first rows would lie beyond the upper edge of a low phone.
  useLayoutEffect(dismissKeyboard, []);
  useStepBack(close);
  return (
    <>
      <Tap extra onPress={close} style={styles.beside} />
      <View
        role="menu"
        style={[styles.panel, { backgroundColor: theme.token('bg2'), borderColor: theme.token('border') }]}
      >
        {menuRows(props).map(({ label, icon, selected, onPress }) => (
          <Tap
            key={label}
            role="menuitem"
            selected={selected}
            disabled={props.state.busy}
            onPress={() => {
              // Closing comes before the action so that the action has the last word. In the
              // opposite order, an action that opened a tray would have it wiped out at once.
              close();
              onPress();
            }}
            style={styles.row}
            pressedStyle={styles.pressed}
          >
            <Icon name={icon} size={19} color={accent} />
            <Text size={15} tone="fg" style={styles.label}>
              {label}
            </Text>
            {selected && <Icon name="checkmark" size={18} color={accent} />}
          </Tap>
        ))}
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  // From the strip to the top of any screen.
  beside: { position: 'absolute', bottom: '100%', left: -9, right: -9, height: 4000 },
  panel: {
    ...zuiShadow('rgba(0,0,0,0.25)', 6, 32),
    position: 'absolute',
    bottom: '100%',
    left: 12,
    minWidth: 220,
    marginBottom: 10,
    paddingVertical: 4,
    borderRadius: 18,
    borderWidth: 1,
  },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 44, paddingHorizontal: 14 },
  pressed: { opacity: 0.55 },
  label: { flexGrow: 1 },
});
