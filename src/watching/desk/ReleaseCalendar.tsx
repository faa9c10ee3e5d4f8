/*
 * Lays out one month of releases as two pickers, a strip of day chips and a list of foldable day
 * groups. The items are grouped by day once per render, and strip, count and groups all draw on
 * that grouping. A press on a chip narrows the list to its day, while a picker clears that choice
 * and asks the parent for another month. On first layout the calendar also works out where the
 * coming releases begin and reports it, so that the parent can scroll there.
 */
import { type ReactNode, useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useToday } from '@/core/time/whileShown';
import { Notice } from '@/design/controls/Notice';
import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import { Tap } from '@/platform/touch/tap';
import { aboveRows } from '../DropDown';
import {
  chipDays,
  dayToOpenAt,
  monthKeptIn,
  monthName,
  monthOf,
  monthOptions,
  releasesByDay,
  type WatchInviteItem,
  yearOptions,
} from './calendar';
import { DayChip } from './DayChip';
import { DayGroup } from './DayGroup';
import { PickerPill } from './PickerPill';
import { WatchInviteSheet } from './WatchInviteSheet';
import type { Month, ReleaseEntry } from './watchDesk';

export interface ReleaseCalendarProps extends Month {
  items: ReleaseEntry[];
  loading: boolean;
  change(year: number, month: number): void;
  /** Called once, with the place in the page where the coming releases begin under those that are out. */
  onOpenAt(top: number): void;
}

/** The films and episodes of one month, day by day. */
export function ReleaseCalendar({ items, year, month, loading, change, onOpenAt }: ReleaseCalendarProps) {
  const { ar } = useCopy();
  // The day as it was pressed. It may no longer be among the chips, so rendering goes by
  // `selected`, which is undefined in that case.
  const [picked, pick] = useState<string | null>(null);
  // Holds only days that have been toggled; a day that is absent counts as open.
  const [collapsed, setCollapsed] = useState<Record<string, boolean>>({});
  const [offered, setOffered] = useState<WatchInviteItem | null>(null);
  const today = useToday();
  const now = monthOf(today);
  const releases = releasesByDay(items);
  const days = chipDays({ year, month }, releases, today);
  // At midnight the next month may take the place of the one that it was picked in.
  const selected = days.find((day) => day === picked);
  // The groups keep the sorted order of the map. Today has a chip even with nothing due, and
  // choosing it then leaves no groups and a count of 0.
  const groups = [...releases].filter(([day]) => !selected || day === selected);
  const count = groups.reduce((sum, [, ofDay]) => sum + ofDay.length, 0);
  // Worked out once, on mount, so a later month or a new day does not move the target of the
  // opening scroll.
  const [openedAt] = useState(() => dayToOpenAt([...releases.keys()], today));
  // A ref, since these measurements must outlast renders without causing one.
  const tops = useRef<{ calendar?: number; day?: number }>({});

  // Each layout position is relative to its parent, so the two must be added: a calendar at 120
  // with the day at 640 inside it reports 760. They may arrive in either order. Only the first
  // value of each counts, which keeps later layouts, such as a fold, from scrolling the page
  // again. The first group never reports, as no earlier day lies above it.
  function placed(part: 'calendar' | 'day', top: number) {
    if (tops.current[part] !== undefined) return;
    tops.current[part] = top;
    const { calendar, day } = tops.current;
    if (calendar !== undefined && day !== undefined) onOpenAt(calendar + day);
  }

  // The picked day belongs to the month being left, so it goes first. A year picker may move the
  // month as well: in October 2026, going from March 2027 back to 2026 asks for October.
  function show(year: number, month: number) {
    pick(null);
    change(year, month);
  }

  return (
    <View style={styles.column} onLayout={({ nativeEvent }) => placed('calendar', nativeEvent.layout.y)}>
      <View style={[styles.header, abovePage]}>
        <Text role="heading" size={22} weight="bold" tone="fg">
          What’s next
        </Text>
        <View style={styles.pickers}>
          <PickerPill
            label={monthName({ year, month }, ar)}
            options={monthOptions(year, now, loading, ar)}
            onPick={(picked) => show(year, picked)}
          />
          <PickerPill
            label={String(year)}
            options={yearOptions(now, loading)}
            onPick={(picked) => show(picked, monthKeptIn(picked, month, now))}
          />
        </View>
      </View>
      <DayStrip key={`${year}-${month}`} days={days} today={today}>
        {(day) => (
          <DayChip
            day={day}
            releases={releases.get(day)?.length ?? 0}
            isToday={day === today}
            selected={day === selected}
            onPress={() => pick(day === selected ? null : day)}
          />
        )}
      </DayStrip>
      {items.length === 0 ? (
        <Notice message="No releases this month." />
      ) : (
        <View style={styles.count}>
          <Text size={14} tone="quiet">{`${count} ${count === 1 ? 'release' : 'releases'}`}</Text>
          {selected && (
            <Tap role="button" margin={12} onPress={() => pick(null)}>
              <Text size={14} weight="semibold" tone="accent">
                Show all
              </Text>
            </Tap>
          )}
        </View>
      )}
      {groups.map(([day, ofDay], place) => (
        <View
          key={day}
          onLayout={({ nativeEvent }) => place > 0 && day === openedAt && placed('day', nativeEvent.layout.y)}
        >
          <DayGroup
            day={day}
            today={today}
            releases={ofDay}
            open={!collapsed[day]}
            onToggle={() => setCollapsed({ ...collapsed, [day]: !collapsed[day] })}
            onInvite={setOffered}
          />
        </View>
      ))}
      <WatchInviteSheet item={offered} onClose={() => setOffered(null)} />
    </View>
  );
}

interface DayStripProps {
  days: string[];
  today: string;
  children(day: string): ReactNode;
}

/** The days of a month side by side, where it opens. */
function DayStrip({ days, today, children }: DayStripProps) {
  const strip = useRef<ScrollView>(null);
  // Fixed for the life of the strip. The calendar keys the strip by year and month, so another
  // month mounts a new one that finds its own day and scrolls to it.
  const [openedAt] = useState(() => dayToOpenAt(days, today));
  return (
    <ScrollView
      ref={strip}
      horizontal
      showsHorizontalScrollIndicator={false}
      style={styles.edgeToEdge}
      contentContainerStyle={styles.chips}
    >
      {days.map((day) => (
        <View
          key={day}
          onLayout={({ nativeEvent }) =>
            day === openedAt && strip.current?.scrollTo({ x: nativeEvent.layout.x - SIDE, animated: false })
          }
        >
          {children(day)}
        </View>
      ))}
    </ScrollView>
  );
}

/**
 * Used three times, and the uses must agree: the negative margin takes the strip to the page's
 * edges, the padding brings the first chip back in line, and the scroll stops short by as much, so
 * a chip at 420 scrolls to 400.
 */
const SIDE = 20;
const abovePage = aboveRows(270);

const styles = StyleSheet.create({
  /** An empty month still has room for an open picker. */
  column: { gap: 14, minHeight: 360 },
  header: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 },
  pickers: { flexGrow: 1, flexDirection: 'row', justifyContent: 'flex-end', gap: 8 },
  edgeToEdge: { flexGrow: 0, marginHorizontal: -SIDE },
  chips: { gap: 7, paddingHorizontal: SIDE },
  count: { flexDirection: 'row', justifyContent: 'space-between' },
});
