/*
 * Shows a search glyph beside the new table button, or an open search field in place of that
 * button. One state, text, carries both the mode and the input. From it comes the query, which
 * Results matches against the tables already at hand, without a request. Submitting, tapping the
 * glyph again, picking a result and joining by code all end in go, which closes the search and
 * hands the id or code to open.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Field } from '@/design/controls/Field';
import { Icon } from '@/design/controls/Icon';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { GAME_NAMES } from '../catalogue';
import { Card, GOLD, Lively, Slanted, useArcadeCopy, useMotion, usePanel } from '../ui';
import { hostName, type OpenTable, searchTables } from './openTables';

export interface TableSearchProps {
  /**
   * Only these are searched; a table outside the list can still be reached by typing its code.
   */
  tables: OpenTable[];
  /** Opens a table by its id or by its code. */
  open(id: string): void;
  newTable(): void;
  /** Brings the results into sight: under a long list they would lie below the screen's edge. */
  reveal(): void;
}

/** The home's last row: the button for a new table, or the search that unfolds over it. */
export function TableSearch({ tables, open, newTable, reveal }: TableSearchProps) {
  const { token } = useZuiTheme();
  const { ar, copy } = useArcadeCopy();
  const { unfold } = useMotion();
  /** Null while the search is closed. */
  const [text, setText] = useState<string | null>(null);
  // Compared with null because an empty string is an open search with nothing typed yet; a plain
  // truth test would close the field as soon as it was cleared.
  const searching = text !== null;
  // ' ab1 ' becomes 'AB1', while the field keeps what was typed. Closed or blank input gives '',
  // which hides the results.
  const query = text?.trim().toUpperCase() ?? '';
  const hint = copy('Table code or player', 'كود الطاولة أو اللاعب');

  // Takes a typed query as well as the id of a found room, so both pass through the same filter.
  function go(typed: string) {
    // No code has an emoji, and the router throws at one in a path.
    const id = typed.replace(/[\uD800-\uDFFF]/g, '');
    // Blank input, or input of emoji alone, leaves nothing to open, so the search stays as it is.
    if (!id) return;
    // Drops the query along with the field, so the next search starts empty.
    setText(null);
    open(id);
  }

  // The results call reveal from onLayout, which fires when they appear and again when their size
  // changes, so a list that grows is brought into sight too.
  return (
    <View style={styles.search}>
      <View style={styles.row}>
        <Lively layout={unfold} style={[styles.box, usePanel(), searching && styles.openBox]}>
          <Tap
            role="button"
            label={copy('Join a table', 'انضم لطاولة')}
            onPress={() => (searching ? go(query) : setText(''))}
            style={styles.glyph}
          >
            <Icon name="search" size={19} color={searching ? GOLD : token('fg')} />
          </Tap>
          {searching && (
            <>
              <Field
                autoFocus
                value={text}
                onChangeText={setText}
                onSubmitEditing={() => go(query)}
                placeholder={hint}
                aria-label={hint}
                autoCapitalize="characters"
                autoCorrect={false}
                returnKeyType="go"
                style={[styles.field, ar && styles.right]}
              />
              <Tap
                role="button"
                label={copy('Cancel', 'إلغاء')}
                onPress={() => setText(null)}
                style={styles.glyph}
              >
                <Icon name="close" size={18} color={token('fg2')} />
              </Tap>
            </>
          )}
        </Lively>
        {!searching && (
          <View style={styles.fill}>
            <Slanted label={copy('New table', 'طاولة جديدة')} icon="add" onPress={newTable} />
          </View>
        )}
      </View>
      {!!query && (
        <View onLayout={reveal}>
          <Results tables={tables} query={query} go={go} />
        </View>
      )}
    </View>
  );
}

/**
 * Expects the query trimmed and in capitals, as the exact match below compares it with the
 * capitalised code. The join row goes away only on a full match: 'ATC' can list a table with the
 * code 'WATCH' and still offer to join 'ATC'.
 */
function Results({ tables, query, go }: { tables: OpenTable[]; query: string; go(id: string): void }) {
  const { copy, line, pick } = useArcadeCopy();
  // pick is passed along so that game names are matched in the language the player sees.
  const found = searchTables(tables, query, pick);
  return (
    <Card style={styles.results}>
      {found.map((room) => (
        <Tap key={room.id} role="button" onPress={() => go(room.id)} style={styles.result}>
          <Text size={14} weight="semibold" tone="fg">
            {pick(GAME_NAMES[room.game])}
          </Text>
          <Text numberOfLines={1} size={12} tone="quiet" style={styles.host}>
            {line('{host} · {code}', { host: hostName(room), code: room.code })}
          </Text>
        </Tap>
      ))}
      {!found.some(({ code }) => code.toUpperCase() === query) && (
        <Tap role="button" onPress={() => go(query)} style={styles.result}>
          <Text numberOfLines={1} size={14} weight="bold" tone="accent" style={styles.fill}>
            {copy('Join code {query}', 'انضم بالكود {query}', { query })}
          </Text>
        </Tap>
      )}
    </Card>
  );
}

/**
 * Closed, the box is as wide as its glyph; openBox lets it take the room that the new table button
 * leaves.
 */
const styles = StyleSheet.create({
  search: { gap: 8 },
  row: { flexDirection: 'row', gap: 8 },
  fill: { flex: 1 },
  box: { height: 48, flexDirection: 'row', borderRadius: 12, overflow: 'hidden' },
  openBox: { flex: 1, borderColor: 'rgba(217,165,32,0.7)' },
  glyph: { width: 46, alignItems: 'center', justifyContent: 'center' },
  field: {
    flex: 1,
    minWidth: 0,
    minHeight: 0,
    padding: 0,
    paddingVertical: 0,
    backgroundColor: 'transparent',
    outlineWidth: 0,
  },
  right: { textAlign: 'right' },
  results: { gap: 0, paddingVertical: 4 },
  result: { height: 44, flexDirection: 'row', alignItems: 'center', gap: 12 },
  host: { flex: 1, textAlign: 'right' },
});
