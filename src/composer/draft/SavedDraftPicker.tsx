/*
 * Lists the drafts saved for owner, hands a chosen one to onSelect, and deletes one once the
 * question is agreed to. The list is read when the picker appears, when the owner changes, after a
 * deletion and when onDraftsElsewhere calls back. These all go through read, which fills drafts or
 * sets message, and what is drawn follows from those two states.
 */
import { useCallback, useEffect, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { failureMessage } from '@/core/failure';
import { dateLocale, formatDate, MOMENT } from '@/core/time/dates';
import { useCalls } from '@/core/wanted';
import { Action } from '@/design/controls/Action';
import { ask } from '@/design/controls/alert';
import { Loading } from '@/design/controls/Loading';
import { Notice } from '@/design/controls/Notice';
import { well } from '@/design/controls/well';
import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { takeBack } from '../send/unsentPost';
import { emptyDraft } from './postDraft';
import { draftsRead, draftsRemove, onDraftsElsewhere, type SavedDraft } from './savedDrafts';

export interface SavedDraftPickerProps {
  /** The id of the signed-in person. */
  owner: string;
  onSelect(draft: SavedDraft): void;
}

/** The thoughts that were kept for later, to take up again or to delete. */
export function SavedDraftPicker({ owner, onSelect }: SavedDraftPickerProps) {
  const theme = useZuiTheme();
  const { copy, ar } = useCopy();
  const calls = useCalls();
  // Undefined until a first read succeeds, which shows Loading; an empty list means that there are
  // none and shows a notice instead.
  const [drafts, setDrafts] = useState<SavedDraft[]>();
  const [message, setMessage] = useState('');

  const read = useCallback(async () => {
    // wanted() is asked after the wait, for a result and a failure alike, so that an answer no
    // longer wanted changes neither state.
    const wanted = calls.begin();
    try {
      const found = await draftsRead(owner);
      if (!wanted()) return;
      setDrafts(found);
      setMessage('');
    } catch (failure) {
      // drafts stays as it was, so cards read earlier remain below the notice.
      if (wanted()) setMessage(failureMessage(failure));
    }
  }, [calls, owner]);
  useEffect(() => {
    void read();
    return onDraftsElsewhere(owner, read);
  }, [owner, read]);

  async function remove({ id, part }: SavedDraft) {
    const agreed = await ask({
      title: copy('Delete draft?', 'تحذف المسودة؟'),
      message: copy('This cannot be undone.', 'ما تقدر تتراجع بعدها.'),
      yes: copy('Delete', 'حذف'),
      no: copy('Cancel', 'إلغاء'),
      destructive: true,
    });
    if (!agreed) return;
    // A part that was tried is also given to takeBack, before the saved draft is removed.
    if (part?.tried) takeBack(owner, emptyDraft('thought', part));
    // The second handler hears of a failed removal alone, as read catches its own failures. The
    // list is then not read again and the card stays.
    await draftsRemove(owner, id).then(read, (failure) => setMessage(failureMessage(failure)));
  }

  return (
    <ScrollView
      nestedScrollEnabled
      keyboardShouldPersistTaps="handled"
      style={styles.list}
      contentContainerStyle={styles.cards}
    >
      {message ? <Notice message={message} retry={read} /> : !drafts && <Loading />}
      {drafts?.map((draft) => (
        <View key={draft.id} style={[styles.card, well(theme)]}>
          <Text size={15} tone="fg" numberOfLines={3}>
            {draft.text}
          </Text>
          <Text size={12} tone="quiet">
            {formatDate(draft.savedAt, ar ? dateLocale(ar) : undefined, MOMENT)}
          </Text>
          <View style={styles.buttons}>
            <Action quiet label="Use draft" onPress={() => onSelect(draft)} />
            <Action quiet label="Delete" onPress={() => remove(draft)} />
          </View>
        </View>
      ))}
      {drafts?.length === 0 && <Notice message={copy('No saved drafts.', 'ما عندك مسودات محفوظة.')} />}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  list: { maxHeight: 300 },
  cards: { gap: 10 },
  card: { gap: 6, padding: 14, borderRadius: 14 },
  buttons: { flexDirection: 'row', gap: 8, marginTop: 4 },
});
