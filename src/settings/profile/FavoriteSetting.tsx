/*
 * Shows the present favourite with a button to clear it, and a search field to pick another.
 * Typing drives an effect that asks the server after a pause and keeps the answers of the right
 * kind. Picking or clearing goes through `save` to the parent's `onSave`, and the new favourite
 * comes back as `current`. Search and save share one error line.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { ComposeSelection } from '@/composer/draft/selection';
import { request } from '@/core/api';
import { failureMessage } from '@/core/failure';
import { posterUrl } from '@/core/mediaUrls';
import { askAfterPause } from '@/core/time/debounce';
import { Field } from '@/design/controls/Field';
import { Icon } from '@/design/controls/Icon';
import { Revealed } from '@/design/controls/Revealed';
import { useZuiTheme } from '@/design/theme';
import { Picture } from '@/platform/pictures/picture';
import { Tap } from '@/platform/touch/tap';
import type { FavoriteKind } from '../accountSettings';
import { Labelled, Line, Note } from '../form/rows';
import { useMirror } from '../mirror';

const PAUSE_MS = 300;

const WORDS = {
  show: { label: 'Favorite show', search: 'Search favorite show', placeholder: 'Search shows' },
  movie: { label: 'Favorite movie', search: 'Search favorite movie', placeholder: 'Search movies' },
};

/**
 * `onSave` has to reject when nothing was saved, because a promise that resolves counts as success
 * here and empties the search. A null id clears the favourite. Without `current` there is no row
 * to clear.
 */
interface FavoriteSettingProps {
  kind: FavoriteKind;
  current?: { title: string } | null;
  disabled: boolean;
  onSave(kind: FavoriteKind, id: string | number | null): Promise<void>;
}

/** The favourite show or film, with a search for another. */
export function FavoriteSetting({ kind, current, disabled, onSave }: FavoriteSettingProps) {
  const theme = useZuiTheme();
  const mirror = useMirror();
  const [text, setText] = useState('');
  const [results, setResults] = useState<ComposeSelection[]>([]);
  const [searching, setSearching] = useState(false);
  const [error, setError] = useState('');

  // Runs anew for each change of the text or the kind. Old results go at once, so that nobody
  // picks an answer to an earlier text. What `askAfterPause` returns is given to React as the
  // cleanup, which runs before the next search and when the field goes away.
  useEffect(() => {
    setResults([]);
    setSearching(false);
    // A blank text stops here: the results are gone, and no request is made.
    if (!text.trim()) return;
    // Encoded, or a title could break the query: "Tom & Jerry" is sent as "Tom%20%26%20Jerry",
    // where a bare "&" would start another parameter.
    const path = `/api/mobile/compose/candidates?kind=watching&q=${encodeURIComponent(text.trim())}`;
    return askAfterPause(
      PAUSE_MS,
      (signal) => {
        // Set when the request starts and not while the person is typing, so the note does not
        // flicker up with each letter. An error of the search before goes at the same moment.
        setSearching(true);
        setError('');
        return request<ComposeSelection[]>(path, { signal });
      },
      (found) => {
        // The request asks for "watching" in both cases and does not say whether a show or a movie
        // is meant, so the answers are sorted out here.
        setResults(found.filter(({ targetType }) => targetType === kind));
        setSearching(false);
      },
      (failure) => {
        setError(failureMessage(failure));
        setSearching(false);
      },
    );
  }, [text, kind]);

  // Used for picking and, with null, for clearing. A failure is shown and leaves the text and the
  // results as they are, so the same row can be pressed again.
  async function save(id: string | number | null) {
    try {
      await onSave(kind, id);
      // An empty text makes the effect above drop the results. Clearing the favourite leaves the
      // text alone, since a search may be under way for the next one.
      if (id !== null) setText('');
    } catch (failure) {
      setError(failureMessage(failure));
    }
  }

  return (
    <Labelled label={WORDS[kind].label}>
      {current && (
        <View style={[styles.row, mirror.row]}>
          <Line weight="semibold" style={styles.fill}>
            {current.title}
          </Line>
          <Tap
            role="button"
            label="Clear favorite"
            margin={11}
            disabled={disabled}
            onPress={() => save(null)}
          >
            <Icon name="close-circle" size={22} color={theme.token('fg3')} />
          </Tap>
        </View>
      )}
      <Revealed search={text}>
        {/* Stays editable during a save: an autosave of the field above would take the keyboard away. */}
        <Field
          aria-label={WORDS[kind].search}
          placeholder={WORDS[kind].placeholder}
          value={text}
          onChangeText={setText}
          style={mirror.text}
        />
        {searching && <Note translate>Searching…</Note>}
        {!!error && (
          <Note aria-live="polite" tone="accent">
            {error}
          </Note>
        )}
        {results.map(({ targetId = null, title, year, posterPath }) => (
          <Tap
            key={targetId}
            role="button"
            label={title}
            disabled={disabled}
            onPress={() => save(targetId)}
            style={[styles.row, mirror.row]}
          >
            {!!posterPath && <Picture uri={posterUrl(posterPath, 64, 2)} style={styles.poster} />}
            <Line style={styles.fill}>{title}</Line>
            {!!year && <Note>{year}</Note>}
            <Icon name="add-circle" size={22} color={theme.token('accent-ink')} />
          </Tap>
        ))}
      </Revealed>
    </Labelled>
  );
}

const styles = StyleSheet.create({
  row: { minHeight: 44, alignItems: 'center', gap: 10 },
  fill: { flex: 1 },
  poster: { width: 28, height: 42, borderRadius: 4 },
});
