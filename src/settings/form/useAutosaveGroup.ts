import { useEffect } from 'react';
import { lasting } from '@/core/data/begun';
import { useLatest } from '@/core/latest';
import { createStore } from '@/core/store';
import { useAutosave } from '@/core/time/autosave';
import { type AutosaveGroup, type Edits, unsavedIn } from './edits';
import type { SettingsForm } from './useSettingsForm';

const only = (edits: Edits, wanted: (key: string) => boolean): Edits =>
  Object.fromEntries(Object.entries(edits).filter(([key]) => wanted(key)));

export function useAutosaveGroup(form: SettingsForm, { keys, command, halfTyped = [] }: AutosaveGroup): void {
  /** What no connection could save before its page was left: it stands there again, and is saved from there. */
  const left = lasting(`settings ${keys}`, () => createStore<Edits>({}));
  const takeUp = useLatest(() => {
    for (const [key, text = ''] of Object.entries(left.get())) form.edit(key, text);
  });
  useEffect(takeUp, [takeUp]);

  const unsaved = only(unsavedIn(form.edits, form.saved), (key) => keys.includes(key));
  useAutosave(unsaved, Object.keys(unsaved).length > 0, async (edits) => {
    const finished = halfTyped.some((key) => edits[key])
      ? command(only(edits, (key) => !halfTyped.includes(key)))
      : undefined;
    // Until it has answered, nobody knows which of their texts the account has.
    form.settle(Object.fromEntries(Object.keys(edits).map((key) => [key, undefined])));
    const wanted = command(edits);
    const save = async () => {
      const result = await form.send(wanted, finished);
      form.settle(edits);
      left.set({});
      return result;
    };
    const outcome = await form.run(save, { deed: JSON.stringify(wanted) });
    if (outcome === 'later') left.set(edits);
    return outcome;
  });
}
