/*
 * Draws the push settings, the sound and haptic switches, and the bell switch for posts. The first
 * two parts are mounted at once, while the last needs the account's settings and appears when
 * form.remote has them.
 */
import { setSetting, useSettings } from '@/android/arcade/kit/settingsStore';
import { setAllAppHaptics, setAllAppSounds, useSoundHapticPrefs } from '@/core/audio/sounds';
import { AndroidPushSettings } from '@/core/push/AndroidPushSettings';
import { useCopy } from '@/design/copy';
import { SavedSwitch, SettingsCard, ToggleRow } from '../form/rows';
import type { SettingsForm } from '../form/useSettingsForm';

/** These belong to the device, and wait for no server. */
function SoundAndHapticSettingsCard() {
  const { copy } = useCopy();
  // The two cards have separate sources: the app's switches write back through setAllAppSounds and
  // setAllAppHaptics, the arcade's through setSetting.
  const app = useSoundHapticPrefs();
  const arcade = useSettings();
  const haptics = copy('Haptic effects', 'الاهتزازات اللمسية');
  // Each app switch writes a whole group but reads a single member of it, sounds.refresh or
  // haptics.navigation, which stands for the group.
  return (
    <>
      <SettingsCard title={copy('App', 'التطبيق')}>
        <ToggleRow
          label={copy('Sound effects', 'المؤثرات الصوتية')}
          value={app.sounds.refresh}
          onChange={setAllAppSounds}
        />
        <ToggleRow label={haptics} value={app.haptics.navigation} onChange={setAllAppHaptics} />
      </SettingsCard>
      <SettingsCard title={copy('Arcade', 'الأركيد')}>
        <ToggleRow
          label={copy('Audio effects', 'المؤثرات الصوتية')}
          value={arcade.sounds}
          onChange={(on) => setSetting('sounds', on)}
        />
        <ToggleRow label={haptics} value={arcade.haptics} onChange={(on) => setSetting('haptics', on)} />
      </SettingsCard>
    </>
  );
}

export function NotificationsSection({ form }: { form: SettingsForm }) {
  const settings = form.remote.data;
  // A missing postAlerts is shown as on; a stored false still shows as off, since ?? replaces only
  // null and undefined.
  return (
    <>
      <AndroidPushSettings />
      <SoundAndHapticSettingsCard />
      {settings && (
        <SettingsCard title="Post notifications">
          <SavedSwitch
            form={form}
            label="From people whose bell you turned on"
            value={settings.profile.postAlerts ?? true}
            command={(on) => ({ action: 'postAlerts', on })}
          />
        </SettingsCard>
      )}
    </>
  );
}
