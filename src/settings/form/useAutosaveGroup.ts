import { useAutosave } from '@/core/time/autosave';
import { type AutosaveGroup, type Edits, unsavedIn } from './edits';
import type { SettingsForm } from './useSettingsForm';

const only = (edits: Edits, wanted: (key: string) => boolean): Edits =>
  Object.fromEntries(Object.entries(edits).filter(([key]) => wanted(key)));

export function useAutosaveGroup(form: SettingsForm, { keys, command, halfTyped = [] }: AutosaveGroup): void {
  const unsaved = only(unsavedIn(form.edits, form.saved), (key) => keys.includes(key));
  useAutosave(unsaved, Object.keys(unsaved).length > 0, async (edits) => {
    const finished = halfTyped.some((key) => edits[key])
      ? command(only(edits, (key) => !halfTyped.includes(key)))
      : undefined;
    // Until it has answered, nobody knows which of their texts the account has.
    form.settle(Object.fromEntries(Object.keys(edits).map((key) => [key, undefined])));
    const outcome = await form.save(command(edits), finished);
    if (outcome === 'done') form.settle(edits);
    return outcome;
  });
}
