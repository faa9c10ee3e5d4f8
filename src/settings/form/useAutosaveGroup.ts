import { useAutosave } from '@/core/time/autosave';
import type { AutosaveGroup } from './edits';
import type { SettingsForm } from './useSettingsForm';

export const useAutosaveGroup = (form: SettingsForm, { command, edited }: AutosaveGroup): void =>
  useAutosave(command, edited, form.save);
