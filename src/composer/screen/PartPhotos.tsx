/*
 * Shows the photos of the part in a row and, below it, an editor for the one whose address is in
 * `editing`. Addresses serve as identity throughout: for keys, for removal and for finding the
 * photo that an edit replaces. The editor reports its result to `replaceEdited`, which swaps the
 * photo in the part and then closes the editor.
 */
import { ScrollView, StyleSheet, View } from 'react-native';
import { Action } from '@/design/controls/Action';
import { Revealed, useRoom } from '@/design/controls/Revealed';
import { Picture } from '@/platform/pictures/picture';
import { TapSubject } from '@/platform/touch/secondTap';
import { PhotoEditor } from '../editor/PhotoEditor';
import type { PartProps } from './partProps';

/** The photos of a photo post in a row, and under it the one that is being edited. */
export function PartPhotos({ composer, state: { editing, busy }, part, edit }: PartProps) {
  // Stands above the early return because a hook has to run on every render, also when there are
  // no photos.
  const room = useRoom();
  if (part.photos.length === 0) return null;
  const remove = (uri: string) => edit({ photos: part.photos.filter((photo) => photo.uri !== uri) });
  // By the time that a photo is ready, another one may be in the editor.
  const closeEditor = () => composer.store.get().editing === editing && composer.set({ editing: null });

  function replaceEdited(uri: string) {
    const edited = { uri, mimeType: 'image/jpeg', fileName: 'photo.jpg' };
    // The function form reads the photos as they are when the edit ends, so one added meanwhile is
    // kept. A photo removed by then matches nothing and does not come back.
    edit(({ photos }) => ({
      photos: photos.map((photo) => (photo.uri === editing ? { ...photo, ...edited } : photo)),
    }));
    // If A is finished after B was opened, the store holds B, and B's editor stays open.
    closeEditor();
  }

  return (
    <>
      <ScrollView horizontal keyboardShouldPersistTaps="handled" contentContainerStyle={styles.strip}>
        {part.photos.map(({ uri, asChosen }) => (
          <View key={uri} style={styles.cell}>
            <Picture uri={uri} fit="cover" style={styles.thumbnail} />
            <Action
              quiet
              label="Edit photo"
              disabled={busy || asChosen}
              onPress={() => composer.editPhoto(uri)}
            />
            <TapSubject value={uri}>
              <Action quiet label="Remove" disabled={busy} onPress={() => remove(uri)} />
            </TapSubject>
          </View>
        ))}
      </ScrollView>
      {!!editing && part.photos.some(({ uri }) => uri === editing) && (
        <Revealed key={editing}>
          <PhotoEditor uri={editing} room={room} onDone={replaceEdited} onOpen={composer.whileEditing} />
          <Action quiet label="Cancel editing" onPress={closeEditor} />
        </Revealed>
      )}
    </>
  );
}

const styles = StyleSheet.create({
  strip: { gap: 10 },
  cell: { width: 144, gap: 6 },
  thumbnail: { width: 144, height: 144, borderRadius: 14 },
});
