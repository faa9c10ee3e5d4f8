/*
 * Ties the appearance screen to the account's settings form. It passes on the account's own looks,
 * adds the bubble card, sends a language change to the account as a command and routes errors to
 * the form's status.
 */
import { syncAfter } from '@/core/preferences/preferenceSync';
import { SavedSwitch, SettingsCard, TextRow } from '../form/rows';
import type { SectionProps, SettingsForm } from '../form/useSettingsForm';
import { AppearanceSettings } from './AppearanceSettings';

function BubbleCard({ form, settings }: SectionProps) {
  const { bubbleBorder, bubbleGlitter = false } = settings.privacy;
  return (
    <SettingsCard title="Post bubbles">
      <TextRow form={form} name="bubbleBorder" label="Border color · hex" stored={bubbleBorder} />
      <SavedSwitch
        form={form}
        label="Glitter border"
        value={bubbleGlitter}
        command={(glitter) => ({ action: 'bubbleStyle', glitter })}
      />
    </SettingsCard>
  );
}

/** The device's look, with the two things of it that the account keeps. */
export function AppearanceSection({ form }: { form: SettingsForm }) {
  // Undefined until the settings have loaded. The bubble card is left out until then, while the
  // other controls are drawn without waiting.
  const settings = form.remote.data;
  return (
    <AppearanceSettings
      looks={settings?.looks}
      bubbleSettings={settings && <BubbleCard form={form} settings={settings} />}
      onLocale={(locale) => syncAfter(form.follow({ action: 'locale', locale }))}
      onError={form.setStatus}
    />
  );
}
