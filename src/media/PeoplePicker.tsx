/*
 * Lets the person choose from their friends, up to a limit. The choice belongs to the parent: it
 * comes in as `selected`, and each tap sends a whole new list out through `onChange`. Just the
 * search text is kept here, and it narrows the rows without touching the choice. Ids that no
 * longer belong to a friend are left out of the count and of the next list sent, at the latest on
 * "Done".
 */
import { memo, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useRemote } from '@/core/data/remote';
import { useLatest } from '@/core/latest';
import { mediaUrl } from '@/core/mediaUrls';
import { toggled } from '@/core/toggled';
import { Action } from '@/design/controls/Action';
import { ZuiAvatar } from '@/design/controls/Avatar';
import { Loading } from '@/design/controls/Loading';
import { Notice } from '@/design/controls/Notice';
import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import { Tap } from '@/platform/touch/tap';
import { type ListedPerson, matchingFriends } from './friendChoice';
import { SearchField } from './SearchField';

/**
 * One object for all rows and renders, so the avatar gets the same `metrics` each time.
 */
const AVATAR = { size: 36 };

interface FriendRowProps {
  friend: ListedPerson;
  checked: boolean;
  disabled: boolean;
  /** A stable function: among hundreds of friends only the tapped row is drawn again. */
  onPress(id: string): void;
}

/**
 * `memo` skips a row whose props are unchanged. This works as long as `onPress` stays the same
 * function, which is why the id is passed to it here instead of being bound in the list.
 */
const FriendRow = memo(function FriendRow({ friend, checked, disabled, onPress }: FriendRowProps) {
  const name = friend.displayName || friend.name;
  return (
    <Tap
      role="checkbox"
      label={name}
      checked={checked}
      disabled={disabled}
      onPress={() => onPress(friend.id)}
      style={[styles.row, disabled && styles.dimmed]}
    >
      <ZuiAvatar name={name} imageUri={mediaUrl(friend.avatarUrl || friend.image)} metrics={AVATAR} />
      <View style={styles.names}>
        <Text size={15} weight="bold" tone="fg" numberOfLines={1} style={styles.name}>
          {name}
        </Text>
        {!!friend.username && (
          <Text size={13} tone="quiet" numberOfLines={1}>
            {`@${friend.username}`}
          </Text>
        )}
      </View>
      <Text size={20} weight="bold" tone="accent" style={styles.mark}>
        {checked ? '✓' : '○'}
      </Text>
    </Tap>
  );
});

export interface PeoplePickerProps {
  /** User ids, in the order of choosing. */
  selected: readonly string[];
  /**
   * Receives the complete selection, not the one id that changed.
   */
  onChange(selected: string[]): void;
  limit: number;
  onDone(): void;
}

/** Picks some of the person's friends. */
export function PeoplePicker({ selected, onChange, limit, onDone }: PeoplePickerProps) {
  const { copy } = useCopy();
  // `data` is undefined until the list has arrived. An error has its own notice with a retry, and
  // rows already loaded stay visible during a reload because the spinner shows only without data.
  const { data, error, loading, reload } = useRemote<ListedPerson[]>('/api/mobile/compose/friends');
  const [filter, setFilter] = useState('');
  const friends = matchingFriends(data ?? [], filter);
  // Whoever is no friend any more has no row in which to be left out.
  const chosen = data ? selected.filter((id) => data.some((friend) => friend.id === id)) : selected;
  // Starts from `chosen` and not from `selected`, so the first tap also drops former friends.
  // `useLatest` keeps the function stable for the rows while it still works with the current
  // choice.
  const toggle = useLatest((id: string) => onChange(toggled(chosen, id)));
  function finish() {
    // With a, b and c selected and b no longer a friend, `chosen` is a and c: 2 is less than 3, so
    // the parent gets the shorter list before `onDone`. If the friends never loaded, both are the
    // same and nothing is sent.
    if (chosen.length < selected.length) onChange([...chosen]);
    onDone();
  }
  return (
    <View style={styles.column}>
      <SearchField
        label={copy('Search friends', 'ابحث في أصدقائك')}
        value={filter}
        onChangeText={setFilter}
      />
      {error && <Notice message={error} retry={reload} />}
      <ScrollView nestedScrollEnabled keyboardShouldPersistTaps="handled" style={styles.list}>
        {loading && !data && <Loading />}
        {friends.map((friend) => {
          // Looked up in `chosen`, so the marks, the limit and the number on the button agree. At
          // a limit of 3 with 3 chosen, the unchecked rows are disabled while the checked ones can
          // still be tapped to make room.
          const checked = chosen.includes(friend.id);
          return (
            <FriendRow
              key={friend.id}
              friend={friend}
              checked={checked}
              disabled={!checked && chosen.length >= limit}
              onPress={toggle}
            />
          );
        })}
        {data && friends.length === 0 && <Notice message={copy('No friends found.', 'ما لقينا أصدقاء.')} />}
      </ScrollView>
      <Action
        quiet
        label={copy('Done · {count}', 'تم · {count}', { count: chosen.length })}
        onPress={finish}
      />
    </View>
  );
}

/**
 * The list stops growing at 300 points and scrolls inside, so the search field and the button stay
 * in reach however many friends there are.
 */
const styles = StyleSheet.create({
  column: { flexShrink: 1, gap: 10 },
  list: { maxHeight: 300 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 52 },
  dimmed: { opacity: 0.4 },
  names: { flex: 1 },
  name: { textAlign: 'left' },
  mark: { minWidth: 28, textAlign: 'center' },
});
