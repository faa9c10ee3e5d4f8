import { useRef } from 'react';
import { useAutosave } from '@/core/time/autosave';
import type { SettingsCommand } from '../accountSettings';
import { type AutosaveGroup, unsavedIn } from './edits';
import type { SettingsForm } from './useSettingsForm';

export function useAutosaveGroup(form: SettingsForm, { command, edited, finished }: AutosaveGroup): void {
  const saved = useRef<SettingsCommand>(undefined);
  useAutosave(command, edited, async (newest) => {
    const withoutSaved = (fields: SettingsCommand) => unsavedIn(fields, saved.current);
    const outcome = await form.save(withoutSaved(newest), finished && withoutSaved(finished));
    if (outcome === 'done') saved.current = newest;
    return outcome;
  });
}
