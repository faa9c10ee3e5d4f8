import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { utcDay } from '@/core/time/dates';
import { useToday } from '@/core/time/whileShown';
import { Notice } from '@/design/controls/Notice';
import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import { Tap } from '@/platform/touch/tap';
import { aboveRows } from '../DropDown';
import {
  chipDays,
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
}

/** The films and episodes of one month, day by day. */
export function ReleaseCalendar({ items, year, month, loading, change }: ReleaseCalendarProps) {
  const { ar } = useCopy();
  const [selected, setSelected] = useState<string | null>(null);
  const [collapsed, setCollapsed] = useState<Record<string, boolean>>({});
  const [offered, setOffered] = useState<WatchInviteItem | null>(null);
  const today = useToday(utcDay);
  const now = monthOf(today);
  const releases = releasesByDay(items);
  const groups = [...releases].filter(([day]) => !selected || day === selected);
  const count = groups.reduce((sum, [, ofDay]) => sum + ofDay.length, 0);

  function show(year: number, month: number) {
    setSelected(null);
    change(year, month);
  }

  return (
    <View style={styles.column}>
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
      <ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        style={styles.edgeToEdge}
        contentContainerStyle={styles.chips}
      >
        {chipDays({ year, month }, releases, today).map((day) => (
          <DayChip
            key={day}
            day={day}
            releases={releases.get(day)?.length ?? 0}
            isToday={day === today}
            selected={day === selected}
            onPress={() => setSelected(day === selected ? null : day)}
          />
        ))}
      </ScrollView>
      {items.length === 0 ? (
        <Notice message="No releases this month." />
      ) : (
        <View style={styles.count}>
          <Text size={14} tone="quiet">{`${count} ${count === 1 ? 'release' : 'releases'}`}</Text>
          {selected && (
            <Tap role="button" margin={12} onPress={() => setSelected(null)}>
              <Text size={14} weight="semibold" tone="accent">
                Show all
              </Text>
            </Tap>
          )}
        </View>
      )}
      {groups.map(([day, ofDay]) => (
        <DayGroup
          key={day}
          day={day}
          today={today}
          releases={ofDay}
          open={!collapsed[day]}
          onToggle={() => setCollapsed({ ...collapsed, [day]: !collapsed[day] })}
          onInvite={setOffered}
        />
      ))}
      <WatchInviteSheet item={offered} onClose={() => setOffered(null)} />
    </View>
  );
}

const abovePage = aboveRows(270);

const styles = StyleSheet.create({
  /** An empty month still has room for an open picker. */
  column: { gap: 14, minHeight: 360 },
  header: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 },
  pickers: { flexGrow: 1, flexDirection: 'row', justifyContent: 'flex-end', gap: 8 },
  edgeToEdge: { flexGrow: 0, marginHorizontal: -20 },
  chips: { gap: 7, paddingHorizontal: 20 },
  count: { flexDirection: 'row', justifyContent: 'space-between' },
});
