import { useAutosave } from '@/core/time/autosave';
import type { AutosaveGroup } from './edits';
import type { SettingsForm } from './useSettingsForm';

export const useAutosaveGroup = (form: SettingsForm, { command, edited, finished }: AutosaveGroup): void =>
  useAutosave(command, edited, (newest) => form.save(newest, finished));
