/*
 * Lays out the profile page of the settings as a column of cards over one shared form. Text,
 * flair, house and gender are handed to the form by name, together with the stored value to show
 * until something is edited. Photos, favourites and the badge style do not wait as edits: they are
 * sent on the spot, and their controls are closed while the form is busy. Failures of the photos
 * and the favourites are turned into words near the control or in the form's status.
 */
import { StyleSheet, View } from 'react-native';
import { failureMessage } from '@/core/failure';
import { mediaUrl } from '@/core/mediaUrls';
import { SealMark } from '@/core/seals/SealMark';
import { uploadImage } from '@/core/uploads';
import { Action } from '@/design/controls/Action';
import { ZuiAvatar } from '@/design/controls/Avatar';
import { useZuiTheme } from '@/design/theme';
import { pickMedia } from '@/media/pickMedia';
import { useLatePhoto } from '@/media/useLatePhoto';
import type { PhotoFile } from '@/platform/media/libraryTypes';
import { Tap } from '@/platform/touch/tap';
import { type FavoriteKind, HOUSES } from '../accountSettings';
import { ChoiceChip, ChoiceGroup, Wrapped } from '../form/Choices';
import { Labelled, Note, ProfileSwitch, SettingsCard, TextRow } from '../form/rows';
import type { SectionProps } from '../form/useSettingsForm';
import { FavoriteSetting } from './FavoriteSetting';
import { InterestsCard } from './InterestsCard';

/**
 * The chosen swatch is found by comparing text, so a stored colour that is written in another way,
 * or is not in this list, leaves every swatch without a ring.
 */
const FLAIR_COLORS = ['#f14430', '#b39a3c', '#2a623d', '#188cb5', '#8452d1', '#d94a82', '#222f5b'];
/**
 * Paired with `HOUSES` by position, so both lists need the same order and length. A house added
 * there without a label here would have undefined for its text.
 */
const HOUSE_LABELS = ['None', 'Gryffindor', 'Hufflepuff', 'Ravenclaw', 'Slytherin'];
const HOUSE_OPTIONS = HOUSES.map((house, index) => [house, HOUSE_LABELS[index]] as const);
const GENDERS = [
  ['male', 'Male'],
  ['female', 'Female'],
] as const;
/**
 * Each row holds the value that is saved, the label, and the seal that is drawn as its picture.
 */
const GODMOTHER_STYLES = [
  ['seal', 'Regular seal', 'godmother'],
  ['wand', 'Standalone wand', 'godmother-wand'],
] as const;

const PHOTO_FAILED = 'Could not update the photo.';

type Purpose = 'avatar' | 'cover';

/** Leads back to the purpose if the system ends the app behind the picker. */
const placeOf = (purpose: Purpose) => `/settings/profile?photo=${purpose}`;

/**
 * A photo can arrive in two ways: straight from the picker, or later through `useLatePhoto`, if
 * the app was ended meanwhile. Both lead into `use`, so uploading and sending are the same for
 * either.
 */
function PhotosCard({ form, settings: { profile } }: SectionProps) {
  // Uploads the photo and then tells the server to use its address. A photo without a type is
  // taken for a JPEG.
  function use(purpose: Purpose, { uri, mimeType = 'image/jpeg', fileName }: PhotoFile) {
    // Kept for the next try: by another address it would tell everybody of a second new photo.
    let url: string | undefined;
    return form.run(
      async () => {
        // With `??=` the upload is skipped when an address is already there: if the upload worked
        // and the sending failed, a second run of this function just sends. If the upload itself
        // failed, `url` is still undefined and the next run uploads again.
        url ??= await uploadImage({ uri, mimeType, fileName }, purpose);
        return form.send({ action: purpose, url });
      },
      // What was typed before may still be on its way when the photo has been chosen.
      { fallback: PHOTO_FAILED, deed: purpose },
    );
  }
  // One call for each purpose, with the same place that `media` gives to the picker. The place is
  // what tells a late portrait from a late cover.
  useLatePhoto(placeOf('avatar'), (photo) => use('avatar', photo));
  useLatePhoto(placeOf('cover'), (photo) => use('cover', photo));

  async function media(purpose: Purpose) {
    try {
      // An empty list, with no photo picked, ends here quietly: nothing is uploaded and no failure
      // is shown.
      const [photo] = await pickMedia({ place: placeOf(purpose) });
      if (photo) await use(purpose, photo);
    } catch (failure) {
      // Catches a failed picker as well as a rejection from `use`, which is awaited above for that
      // reason.
      form.setStatus(failureMessage(failure, PHOTO_FAILED));
    }
  }

  return (
    <SettingsCard title="Photos">
      <View style={styles.portrait}>
        <ZuiAvatar
          name={profile.displayName || 'Zemb'}
          imageUri={mediaUrl(profile.avatarUrl)}
          metrics={{ size: 72 }}
        />
      </View>
      <Action quiet label="Change profile photo" disabled={form.busy} onPress={() => media('avatar')} />
      <Action quiet label="Change cover" disabled={form.busy} onPress={() => media('cover')} />
    </SettingsCard>
  );
}

function FlairCard({ form, settings: { profile } }: SectionProps) {
  const ring = { borderWidth: 3, borderColor: useZuiTheme().token('fg') };
  // An edit that has not been saved yet comes before the stored colour, so the ring moves as soon
  // as a swatch is pressed.
  const chosen = form.edits.flairColor ?? profile.flairColor;
  return (
    <SettingsCard title="Flair">
      <TextRow form={form} name="flair" label="Flair" stored={profile.flair} />
      <Labelled label="Flair color">
        <Wrapped>
          {FLAIR_COLORS.map((color) => (
            <Tap
              key={color}
              role="button"
              label={`Flair color ${color}`}
              selected={color === chosen}
              onPress={() => form.edit('flairColor', color)}
              style={[styles.swatch, { backgroundColor: color }, color === chosen && ring]}
            />
          ))}
        </Wrapped>
      </Labelled>
    </SettingsCard>
  );
}

function FavoritesCard({ form, settings: { extras } }: SectionProps) {
  // `form.save` tells how it went by its result, while `FavoriteSetting` knows a failure by a
  // rejected promise. Any result but "done" is therefore thrown; otherwise the search would be
  // emptied as if the favourite had been saved.
  async function onSave(kind: FavoriteKind, id: string | number | null) {
    if ((await form.save({ action: 'favorite', kind, id })) !== 'done')
      throw new Error('The favorite was not saved.');
  }

  return (
    <SettingsCard title="Favorites">
      <TextRow
        form={form}
        name="favoriteCharacter"
        label="Favorite character"
        stored={extras.favoriteCharacter}
      />
      <TextRow
        form={form}
        name="favoriteCharacterMedia"
        label="Character's show or movie"
        stored={extras.favoriteCharacterMedia}
      />
      <FavoriteSetting kind="show" current={extras.favoriteShow} disabled={form.busy} onSave={onSave} />
      <FavoriteSetting kind="movie" current={extras.favoriteMovie} disabled={form.busy} onSave={onSave} />
    </SettingsCard>
  );
}

/**
 * A press saves the style at once and leaves no edit behind. The mark is therefore read from the
 * stored profile and moves when that changes. A profile without a style counts as "seal".
 */
function GodmotherCard({ form, settings: { profile } }: SectionProps) {
  return (
    <SettingsCard title="Zemb Godmother badge">
      <Wrapped>
        {GODMOTHER_STYLES.map(([godmotherStyle, label, seal]) => (
          <ChoiceChip
            key={godmotherStyle}
            label={label}
            icon={() => <SealMark shown={{ seal }} size={22} label="" />}
            selected={godmotherStyle === (profile.godmotherStyle ?? 'seal')}
            disabled={form.busy}
            onPress={() => form.save({ action: 'profile', input: { godmotherStyle } })}
          />
        ))}
      </Wrapped>
    </SettingsCard>
  );
}

/** What friends see of a person, and the few details that only the person sees. */
export function ProfileSection({ form, settings }: SectionProps) {
  // A missing value does not mean the same for every switch: `hideAge` is off unless it is stored
  // as true, while the two profile buttons are on unless they are stored as false. The badge card
  // is there just for a profile with `godmother` set.
  const { user, profile, extras } = settings;
  return (
    <>
      <PhotosCard form={form} settings={settings} />
      <SettingsCard title="About you">
        <TextRow form={form} name="displayName" label="Display name" stored={profile.displayName} />
        {!!user.username && <Note>{`@${user.username}`}</Note>}
        <TextRow multiline form={form} name="bio" label="Bio" stored={profile.bio} />
      </SettingsCard>
      <FlairCard form={form} settings={settings} />
      <SettingsCard title="Hogwarts house">
        <ChoiceGroup
          form={form}
          name="hogwartsHouse"
          label="House"
          stored={extras.hogwartsHouse}
          options={HOUSE_OPTIONS}
        />
      </SettingsCard>
      <InterestsCard form={form} settings={settings} />
      <SettingsCard title="Private details">
        <TextRow form={form} name="phoneNumber" label="Phone number" stored={profile.phoneNumber} />
        <TextRow form={form} name="birthDate" label="Birthday · YYYY-MM-DD" stored={extras.birthDate} />
        <ChoiceGroup form={form} name="gender" label="Gender" stored={extras.gender} options={GENDERS} />
        <ProfileSwitch form={form} name="hideAge" label="Hide my age" value={extras.hideAge === true} />
      </SettingsCard>
      <FavoritesCard form={form} settings={settings} />
      {profile.godmother && <GodmotherCard form={form} settings={settings} />}
      <SettingsCard title="Profile buttons">
        <ProfileSwitch
          form={form}
          name="showWatchingButton"
          label="Show Watching button"
          value={profile.showWatchingButton ?? true}
        />
        <ProfileSwitch
          form={form}
          name="showStatsButton"
          label="Show Stats button"
          value={profile.showStatsButton ?? true}
        />
      </SettingsCard>
    </>
  );
}

/**
 * The radius of a swatch is half its side, 19 of 38, which makes it a circle; change both
 * together.
 */
const styles = StyleSheet.create({
  portrait: { alignItems: 'center' },
  swatch: { width: 38, height: 38, borderRadius: 19 },
});
