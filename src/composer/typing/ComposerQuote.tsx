/*
 * Lets a quote carry an optional title and the name of whoever said it, both owned by the parent
 * and changed through callbacks. Without a title a search is shown, and once the parent passes the
 * picked result back as `title`, a row with a clear button takes the search's place. A title with
 * a targetId also brings up the cast, where pressing a role fills the name field. The only state
 * held here is the search query.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useRemote } from '@/core/data/remote';
import { Action } from '@/design/controls/Action';
import { Field } from '@/design/controls/Field';
import { Revealed } from '@/design/controls/Revealed';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { ClearButton, SearchField } from '@/media/SearchField';
import { Tap } from '@/platform/touch/tap';
import type { ComposeSelection } from '../draft/selection';
import { Artwork } from '../slots/SelectionRow';
import { type CastMember, matchingCast } from './cast';
import { useSelectionSearch } from './useSelectionSearch';

/**
 * Shared by the frame's style and the props of Artwork, so that both are given the same size.
 */
const POSTER = { width: 28, height: 40 };
/** What the server takes. */
const LONGEST_NAME = 120;

/**
 * Used for the search results and for the chosen title, so both look alike. It returns a fragment
 * because the surrounding row, a Tap or a View, supplies the layout.
 */
function PosterAndTitle({ of }: { of: ComposeSelection }) {
  const theme = useZuiTheme();
  return (
    <>
      <View style={[styles.poster, { backgroundColor: theme.token('bg3') }]}>
        <Artwork of={of} {...POSTER} />
      </View>
      <Text size={15} weight="semibold" tone="fg" numberOfLines={1} style={styles.title}>
        {of.title}
      </Text>
    </>
  );
}

function TitleSearch({ onTitle, disabled }: Pick<ComposerQuoteProps, 'onTitle' | 'disabled'>) {
  // Lives only while no title is set. Choosing one unmounts this component, so clearing the title
  // later starts from an empty search.
  const [query, setQuery] = useState('');
  // No failure callback is passed, so a failed search leaves results undefined and simply lists
  // nothing.
  const { results } = useSelectionSearch({ kind: 'quote', query });
  return (
    <Revealed search={query}>
      <View>
        <SearchField
          label="Show or movie"
          placeholder="Search the show or movie it's from…"
          value={query}
          onChangeText={setQuery}
          editable={!disabled}
        />
        {results?.map((result, index) => (
          <Tap
            key={index}
            role="button"
            disabled={disabled}
            onPress={() => onTitle(result)}
            style={styles.row}
          >
            <PosterAndTitle of={result} />
          </Tap>
        ))}
      </View>
    </Revealed>
  );
}

interface CastProps {
  title: ComposeSelection;
  typed: string;
  /**
   * Receives the role alone, although the label shows the actor too and the typed text is matched
   * against both.
   */
  choose(character: string): void;
}

function Cast({ title, typed, choose }: CastProps) {
  // Encoding keeps a character such as & in the id from splitting the query string. The empty
  // fallback only satisfies the type, because ComposerQuote mounts Cast just for a title with a
  // non-empty targetId.
  const asked = `type=${title.targetType}&id=${encodeURIComponent(title.targetId ?? '')}`;
  // The typed text is not part of the request path: the cast is asked for by title and then
  // narrowed here. Until data arrives, the empty list stands in for it.
  const members = matchingCast(
    useRemote<CastMember[]>(`/api/mobile/compose/cast?${asked}`).data ?? [],
    typed,
  );
  // This is also how the list goes away after a choice. Pressing "Pip · Sela Marrow" puts "Pip" in
  // the field, and matchingCast returns nothing once the text equals a role exactly.
  if (members.length === 0) return null;
  return (
    <View style={styles.cast}>
      {members.map(({ character, name }, index) => (
        <Action key={index} quiet label={`${character} · ${name}`} onPress={() => choose(character)} />
      ))}
    </View>
  );
}

export interface ComposerQuoteProps {
  title: ComposeSelection | null;
  onTitle(title: ComposeSelection | null): void;
  character: string;
  /**
   * Called for typing as well as for a role picked from the cast, so the parent can't tell the two
   * apart.
   */
  onCharacter(character: string): void;
  disabled: boolean;
}

/** Asks who said the caption, and where. */
export function ComposerQuote({ title, onTitle, character, onCharacter, disabled }: ComposerQuoteProps) {
  return (
    <View style={styles.column}>
      <Text translate size={13} tone="quiet">
        Your caption above is the quote — say who said it. A show or movie is optional.
      </Text>
      {title ? (
        <View style={styles.row}>
          <PosterAndTitle of={title} />
          {!disabled && <ClearButton label="Change title" onPress={() => onTitle(null)} />}
        </View>
      ) : (
        <TitleSearch onTitle={onTitle} disabled={disabled} />
      )}
      <Revealed search={character}>
        <Field
          aria-label="Who said it"
          placeholder={title ? 'Search the cast, or type a name…' : 'Who said it? (a person or character)'}
          value={character}
          onChangeText={onCharacter}
          maxLength={LONGEST_NAME}
          editable={!disabled}
        />
        {!!title?.targetId && !disabled && <Cast title={title} typed={character} choose={onCharacter} />}
      </Revealed>
    </View>
  );
}

const styles = StyleSheet.create({
  column: { gap: 10 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 48, paddingHorizontal: 4 },
  poster: { ...POSTER, borderRadius: 4, overflow: 'hidden' },
  title: { flex: 1, textAlign: 'left' },
  cast: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
});
