import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { useAction } from '@/core/action';
import { request } from '@/core/api';
import { failureMessage } from '@/core/failure';
import { announcePosted } from '@/core/posting/postEvents';
import { type UploadAsset, uploadImage } from '@/core/uploads';
import { alert } from '@/design/controls/alert';
import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import { pickMedia } from '@/media/pickMedia';
import { useLatePhoto } from '@/media/useLatePhoto';
import type { PhotoFile } from '@/platform/media/libraryTypes';
import { Picture } from '@/platform/pictures/picture';
import type { SettingsCommand } from '@/settings/accountSettings';
import { PopUp, PopUpAnswers } from '../PopUp';

type Purpose = 'avatar' | 'cover';

interface Pending extends UploadAsset {
  purpose: Purpose;
  /** Its address, once it is up: by another one, the next try would tell everybody of a second new photo. */
  url?: string;
}

/** Leads back to the purpose if the system ends the app behind the picker. */
const placeOf = (purpose: Purpose) => `/profile/me?photo=${purpose}`;

/** Picks a new portrait or cover, shows it, and sends it once it is approved. The caller draws `preview`. */
export function useProfilePhotoChange() {
  const { copy } = useCopy();
  const [pending, setPending] = useState<Pending | null>(null);
  // The back button closes the preview also while its photo is on its way.
  const { busy, error, run, setError } = useAction(pending !== null);
  const fallback = copy('Could not update the photo.', 'تعذر تحديث الصورة.');
  const drop = () => setPending(null);

  function show(purpose: Purpose, { uri, mimeType = 'image/jpeg', fileName }: PhotoFile) {
    setPending({ purpose, uri, mimeType, fileName });
    setError(null);
  }
  useLatePhoto(placeOf('avatar'), (photo) => show('avatar', photo));
  useLatePhoto(placeOf('cover'), (photo) => show('cover', photo));

  async function choose(purpose: Purpose) {
    try {
      const [photo] = await pickMedia({ square: purpose === 'avatar', place: placeOf(purpose) });
      if (photo) show(purpose, photo);
    } catch (failure) {
      alert(failureMessage(failure, fallback));
    }
  }

  const use = (photo: Pending) =>
    run(
      async () => {
        photo.url ??= await uploadImage(photo, photo.purpose);
        await request('/api/mobile/settings', {
          method: 'POST',
          body: { action: photo.purpose, url: photo.url } satisfies SettingsCommand,
          again: true,
          chooses: photo.purpose,
        });
        // Another photo may have been picked while this one was on its way.
        setPending((held) => (held === photo ? null : held));
        // Its owner may be back on the timeline by now.
        announcePosted();
      },
      { fallback },
    );

  const title =
    pending?.purpose === 'cover' ? copy('Cover photo', 'صورة الغلاف') : copy('Profile photo', 'صورة الملف');
  const preview = pending && (
    <PopUp label={title} onClose={drop}>
      <Text role="heading" size={17} weight="semibold" tone="fg">
        {title}
      </Text>
      <Picture uri={pending.uri} style={styles[pending.purpose]} />
      <PopUpAnswers
        error={error}
        no={{ label: copy('Cancel', 'إلغاء'), disabled: busy, onPress: drop }}
        yes={{ label: copy('Use photo', 'استخدم الصورة'), disabled: busy, onPress: () => use(pending) }}
      />
    </PopUp>
  );

  return { choose, preview };
}

const styles = StyleSheet.create({
  cover: { width: '100%', height: 200, borderRadius: 16 },
  avatar: { width: 200, height: 200, borderRadius: 56, alignSelf: 'center' },
});
