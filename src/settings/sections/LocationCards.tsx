/*
 * Draws two cards over the same settings.extras: one for the home city, its hiding and travel, and
 * one with a text row for each saved place. The switches and text rows are handed the form to work
 * through, while detecting the city is done here, from permission to position to a detectCity
 * command.
 */
import { failureMessage } from '@/core/failure';
import { Action } from '@/design/controls/Action';
import { askForLocation, currentPosition } from '@/platform/sensors/location';
import { openAppSettings } from '@/platform/system/openUrl';
import { PLACES, type Place } from '../accountSettings';
import { Line, Note, ProfileSwitch, SettingsCard, TextRow } from '../form/rows';
import type { SectionProps } from '../form/useSettingsForm';

/**
 * Typed as a Record over Place, so a new place without a label does not compile.
 */
const PLACE_LABELS: Record<Place, string> = {
  home: 'Home',
  work: 'Work',
  gym: 'Gym',
  cinema: 'Cinema',
  hospital: 'Hospital',
};

/**
 * Mounted only where canSetTravel holds. A missing travelMode counts as off.
 */
function Travel({ form, settings }: SectionProps) {
  const { travelMode = false, travelCity } = settings.extras;
  return (
    <>
      <ProfileSwitch form={form} name="travelMode" label="Travel mode" value={travelMode} />
      <TextRow form={form} name="travelCity" label="Travel city" stored={travelCity} />
    </>
  );
}

export function LocationCard({ form, settings }: SectionProps) {
  const { homeCity, hideCity, canSetTravel } = settings.extras;

  async function detectHomeCity() {
    // The steps depend on one another: no position is read without permission, and no command is
    // sent without a position. A refusal is thrown so that it ends in the same catch as a failed
    // reading, and both reach the form's status.
    try {
      if (!(await askForLocation())) throw new Error('Location permission is required to detect your city.');
      const { latitude, longitude } = await currentPosition('balanced');
      await form.save({ action: 'detectCity', latitude, longitude });
    } catch (failure) {
      form.setStatus(failureMessage(failure, 'Could not detect your city.'));
    }
  }

  return (
    <SettingsCard title="Location">
      <Line weight="semibold">{homeCity || 'Not detected'}</Line>
      <Action label="Detect city from my location" disabled={form.busy} onPress={detectHomeCity} />
      <ProfileSwitch form={form} name="hideCity" label="Hide my city" value={hideCity === true} />
      <Note translate>
        Hides your city on your posts and comments. Location services stay on so you can still check in at
        places.
      </Note>
      <Action
        quiet
        label="Location permissions"
        onPress={() => openAppSettings().catch((failure) => form.setStatus(failureMessage(failure)))}
      />
      {canSetTravel && <Travel form={form} settings={settings} />}
    </SettingsCard>
  );
}

/**
 * The rows follow the order of PLACES, and the place itself is the field name its text is edited
 * under.
 */
export function SavedPlacesCard({ form, settings }: SectionProps) {
  return (
    <SettingsCard title="Saved places">
      {PLACES.map((place) => (
        <TextRow
          key={place}
          form={form}
          name={place}
          label={PLACE_LABELS[place]}
          stored={settings.extras.locationPresets[place]}
        />
      ))}
    </SettingsCard>
  );
}
