/*
 * Shows the reader's status, heart and rating of a title, and the menus that change them. A choice
 * goes to `change`, and the labels follow from the document that comes back. Which menu is open
 * belongs to the page as one value, so opening one closes the other. `PillMenu` draws a pill with
 * its drop-down and measures the pill twice, within the row to place the menu and within the
 * window to limit its height.
 */
import { Children, type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Icon, type IconName } from '@/design/controls/Icon';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { aboveRows, DropDown, MenuRow, ROW_HEIGHT } from '../DropDown';
import {
  type ChangeTitle,
  STATUSES,
  TITLE_STATUS_LABELS,
  type TitleAction,
  type TitleDocument,
} from './titleDocument';

export type OpenMenu = 'status' | 'rate' | null;

export interface TrackingRowProps {
  isShow: boolean;
  state: TitleDocument['state'];
  /**
   * Disables the heart but merely dims the pills, whose menus can still be opened and used.
   */
  busy: boolean;
  change: ChangeTitle;
  menu: OpenMenu;
  onMenu(menu: OpenMenu): void;
}

const SCORES = [10, 9, 8, 7, 6, 5, 4, 3, 2, 1];
const MENU_WIDTH = 170;
/**
 * From the top of the pill to the top of its menu: 38 for the pill at its least height, and 6
 * between them.
 */
const MENU_DROP = 44;
/**
 * A menu's limit does not start from less than this, however little room is left below the pill.
 */
const SHORTEST_MENU = 120;
const MENU_EDGES = 10;
/**
 * The page body's padding of 20 on the left and on the right, which the row's own coordinates
 * leave out.
 */
const PAGE_SIDES = 40;

/** The reader's status, heart and rating of a title. */
export function TrackingRow({ isShow, state, busy, change, menu, onMenu }: TrackingRowProps) {
  const { token } = useZuiTheme();
  const { status, favorited, rating } = state;
  // What the two pills have in common. `onToggle` also serves as the drop-down's `onClose`, which
  // works because the menu is mounted only while open, when toggling gives null.
  const pill = (name: OpenMenu) => ({
    busy,
    open: menu === name,
    onToggle: () => onMenu(menu === name ? null : name),
  });
  const row = (label: string, selected: boolean, body: TitleAction) => (
    <MenuRow
      key={label}
      label={label}
      selected={selected}
      onPress={() => {
        // Closes at once and does not wait for the server. The result of `change` is dropped,
        // since the page shows a failure itself.
        onMenu(null);
        void change(body);
      }}
    />
  );
  // A status that has no label is shown as it stands. A rating of 0 counts as none, so the pill
  // then says "Rate" and there is nothing to clear.
  return (
    <View style={[styles.row, abovePage]}>
      <PillMenu
        {...pill('status')}
        filled={!!status}
        icon={status ? 'checkmark' : 'add'}
        label={status ? (TITLE_STATUS_LABELS[status] ?? status) : 'Track'}
      >
        {STATUSES[isShow ? 'show' : 'movie'].map((each) =>
          row(TITLE_STATUS_LABELS[each], each === status, { action: 'status', status: each }),
        )}
      </PillMenu>
      <Tap
        role="button"
        label={favorited ? 'Remove from favourites' : 'Add to favourites'}
        disabled={busy}
        margin={3}
        onPress={() => change({ action: 'favorite', value: !favorited })}
        style={[
          styles.heart,
          { backgroundColor: token('bg2'), borderColor: token('border') },
          busy && styles.busy,
        ]}
      >
        <Icon
          name={favorited ? 'heart' : 'heart-outline'}
          size={19}
          color={token(favorited ? 'accent-ink' : 'fg')}
        />
      </Tap>
      <PillMenu
        {...pill('rate')}
        icon={rating ? 'star' : 'star-outline'}
        label={rating ? `${rating}/10` : 'Rate'}
      >
        {SCORES.map((score) => row(`${score} / 10`, score === rating, { action: 'rating', score }))}
        {!!rating && row('Clear rating', false, { action: 'clearRating' })}
      </PillMenu>
    </View>
  );
}

interface PillMenuProps {
  busy: boolean;
  open: boolean;
  onToggle(): void;
  filled?: boolean;
  icon: IconName;
  label: string;
  children: ReactNode;
}

function PillMenu({ busy, open, onToggle, filled, icon, label, children }: PillMenuProps) {
  const { token } = useZuiTheme();
  const window = useWindowDimensions();
  const insets = useSafeAreaInsets();
  // Position within the row, the same frame that the menu's `top` and `left` count from.
  const [inRow, setInRow] = useState({ x: 0, y: 0 });
  const [inWindow, setInWindow] = useState(0);
  const pill = useRef<View>(null);
  useLayoutEffect(() => {
    // Measured at each opening, because the page may have scrolled since the last one, which
    // `onLayout` does not report.
    if (open) pill.current?.measureInWindow((_x, y) => setInWindow(y));
  }, [open]);
  // In a window of 800 with a bottom inset of 34 and the pill at 400, this is 800 - 34 - 400 - 44
  // - 12 = 310. For a pill near the foot it can fall below zero.
  const below = window.height - insets.bottom - inWindow - MENU_DROP - 12;
  // With 90 below, the room is still 120, and `top` rises by the missing 30, over the pill.
  const room = Math.max(SHORTEST_MENU, below);
  // `toArray` leaves out `false`, so an absent "Clear rating" is not counted as a row. A menu that
  // does not fit is cut to end in mid-row: were rows 40 high, a room of 330 would lose (330 - 10 -
  // 20) % 40 = 20, and 310 shows seven and a half.
  const isWhole = Children.toArray(children).length * ROW_HEIGHT + MENU_EDGES <= room;
  // The menu stays within the window, in a very low one over its pill, and scrolls by itself: scrolling the page closes it.
  // Half a row then tells that more follow.
  const place = {
    top: inRow.y + MENU_DROP - Math.max(0, SHORTEST_MENU - below),
    left: Math.min(inRow.x, window.width - PAGE_SIDES - MENU_WIDTH),
    maxHeight: isWhole ? room : room - ((room - MENU_EDGES - ROW_HEIGHT / 2) % ROW_HEIGHT),
  };
  const ink = filled ? 'on-accent' : 'fg';
  const fill = {
    backgroundColor: token(filled ? 'accent' : 'bg2'),
    borderColor: token(filled ? 'accent' : 'border'),
  };
  // The menu is a sibling of the pill's view, so both are placed within the row. In a window of
  // 375 its `left` stops at 375 - 40 - 170 = 165, which keeps a menu of the least width inside the
  // page's padding. `collapsable={false}` keeps the native view that is measured, as Android may
  // otherwise flatten it away.
  return (
    <>
      <View ref={pill} collapsable={false} onLayout={({ nativeEvent }) => setInRow(nativeEvent.layout)}>
        <Tap
          role="button"
          label={label}
          expanded={open}
          margin={3}
          onPress={onToggle}
          style={[styles.pill, fill, busy && styles.busy]}
        >
          <Icon name={icon} size={16} color={token(ink)} />
          <Text size={14} weight="semibold" tone={ink}>
            {label}
          </Text>
          <Icon name="chevron-down" size={13} color={token(ink)} />
        </Tap>
      </View>
      {open && (
        <DropDown onClose={onToggle} style={[styles.menu, place]}>
          {children}
        </DropDown>
      )}
    </>
  );
}

/**
 * May stand below the component that reads it, as that is first rendered after the whole module
 * has run.
 */
const abovePage = aboveRows(500);

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 12 },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    minHeight: 38,
    paddingHorizontal: 10,
    borderRadius: 19,
    borderWidth: 1,
  },
  heart: {
    width: 38,
    height: 38,
    borderRadius: 19,
    borderWidth: 1,
    alignItems: 'center',
    justifyContent: 'center',
  },
  menu: { zIndex: 1, minWidth: MENU_WIDTH },
  busy: { opacity: 0.6 },
});
