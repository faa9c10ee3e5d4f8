/*
 * Edits the two lines of the end note and posts them to END_NOTES_PATH. The fields show the stored
 * note, or the default in the reader's language, with the local edits laid over it. Publishing
 * sends that merged note whole, and the answer becomes the new edits.
 */
import { useState } from 'react';
import { useAction } from '@/core/action';
import { request } from '@/core/api';
import { Action } from '@/design/controls/Action';
import { Field } from '@/design/controls/Field';
import { useCopy } from '@/design/copy';
import type { EndNote } from '@/timeline/endNote/endPull';
import { defaultEndNote, END_NOTE_LIMITS, END_NOTES_PATH } from '../accountSettings';
import { Note, SettingsCard } from '../form/rows';

/** For those who may write the note at the end of everybody's settings. */
export function SettingsEndNoteEditor({ stored }: { stored?: EndNote }) {
  const { ar, copy } = useCopy();
  const { busy, run } = useAction();
  const [edits, setEdits] = useState<Partial<EndNote>>({});
  const [result, setResult] = useState('');
  // The later spread wins line by line: stored A and B with an edit of main to C gives C and B. An
  // emptied line stays empty, as its key is still there, and then the button is disabled.
  const note: EndNote = { ...(stored ?? defaultEndNote(ar)), ...edits };
  const publish = () =>
    run(
      async () => {
        setResult('');
        // The answer is kept as edits, so the fields show what the server returned even while
        // `stored` still holds the earlier note.
        setEdits(await request<EndNote>(END_NOTES_PATH, { method: 'POST', body: note, again: true }));
        setResult(copy('Note published.', 'تم نشر الرسالة.'));
      },
      { fallback: 'Could not publish the note.', onError: setResult },
    );
  const line = (name: 'main' | 'sub', label: string) => (
    <Field
      aria-label={label}
      placeholder={label}
      value={note[name]}
      maxLength={END_NOTE_LIMITS[name]}
      editable={!busy}
      onChangeText={(text) => setEdits({ ...edits, [name]: text })}
    />
  );

  return (
    <SettingsCard title={copy('Settings end note', 'رسالة نهاية الإعدادات')}>
      {line('main', copy('Main line', 'السطر الرئيسي'))}
      {line('sub', copy('Second line', 'السطر الثاني'))}
      <Action
        label={copy('Publish note', 'انشر الرسالة')}
        disabled={busy || !note.main.trim() || !note.sub.trim()}
        onPress={publish}
      />
      {!!result && <Note accessibilityLiveRegion="polite">{result}</Note>}
    </SettingsCard>
  );
}
