/*
 * Edits a draft of the search text and hands it to the timeline's query on submission. Both ways
 * to search, the keyboard's key and the girls-only row, go through `search`, which merges the
 * change into the held query and closes the sheet. Cancel closes it without touching the query.
 */
import { useState } from 'react';
import { StyleSheet, TextInput, View } from 'react-native';
import { useFeatureFlags } from '@/core/data/features';
import { Cover } from '@/design/controls/Cover';
import { Icon } from '@/design/controls/Icon';
import { font } from '@/design/fonts';
import { startsRightToLeft } from '@/design/scripts';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { useInWords } from '@/platform/text/labelWords';
import { directionProps } from '@/platform/text/textDirection';
import { Tap } from '@/platform/touch/tap';
import type { FeedQuery, FeedState } from './feed/useFeed';

export interface SearchSheetProps {
  query: FeedQuery;
  setQuery: FeedState['setQuery'];
  onClose(): void;
}

/** Asks what to look for in the timeline; mounted while it is open. */
export function SearchSheet({ query, setQuery, onClose }: SearchSheetProps) {
  const theme = useZuiTheme();
  // The flags may not be there yet; the girls-only row stays hidden unless its flag is exactly
  // true.
  const flags = useFeatureFlags();
  // Copied from the query once, at mounting. Since each opening mounts the sheet anew, a cancelled
  // draft doesn't come back.
  const [draft, setDraft] = useState(query.text);
  // Read from the query in force, not from the draft.
  const girlsOnly = query.type === 'girls_only';

  // Only the given fields change. Submitting `exam` from the keyboard while `type` is `girls_only`
  // gives a query with that text and still `girls_only`.
  const search = (change: Partial<FeedQuery>) => {
    setQuery((held) => ({ ...held, ...change }));
    onClose();
  };

  return (
    <Cover
      form="full"
      label="Timeline search"
      onClose={onClose}
      style={{ backgroundColor: theme.token('bg') }}
    >
      <View style={styles.sheet}>
        <View style={styles.line}>
          <TextInput
            {...directionProps(startsRightToLeft(draft))}
            autoFocus
            aria-label={useInWords('Search timeline')}
            placeholder="Search your timeline"
            placeholderTextColor={theme.token('fg2')}
            returnKeyType="search"
            value={draft}
            onChangeText={setDraft}
            onSubmitEditing={() => search({ text: draft })}
            style={[font(17), styles.field, { color: theme.token('fg') }]}
          />
          <Tap role="button" onPress={onClose} style={styles.cancel}>
            <Text translate size={15} tone="accent">
              Cancel
            </Text>
          </Tap>
        </View>
        {flags?.girls_only_search === true && (
          <Tap
            role="button"
            selected={girlsOnly}
            onPress={() => search({ text: draft.trim(), type: 'girls_only' })}
            style={[styles.line, styles.choice, girlsOnly && { backgroundColor: theme.alpha('fg', 0.06) }]}
          >
            <Icon name="female" size={17} color="#EC4899" />
            <Text translate size={15} tone="fg">
              Girls only
            </Text>
          </Tap>
        )}
      </View>
    </Cover>
  );
}

/**
 * In `choice`, the margin of -8 cancels the padding of 8: the tinted background reaches 8 beyond
 * the line on both sides, while the icon keeps the sheet's inset of 16. `minWidth: 0` lets the
 * text field shrink beside Cancel.
 */
const styles = StyleSheet.create({
  sheet: { flex: 1, paddingTop: 8, paddingHorizontal: 16 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  field: { flex: 1, minWidth: 0, minHeight: 48, outlineWidth: 0 },
  cancel: { minWidth: 56, minHeight: 44, alignItems: 'center', justifyContent: 'center' },
  choice: { minHeight: 44, paddingHorizontal: 8, marginHorizontal: -8, borderRadius: 12 },
});
