/*
 * Draws the about page: a tagline, the version row, a list of links and the credits. Nothing is
 * drawn until the device has told the installed version or failed to, and the version row then
 * takes its label from that outcome. The links leave by three ways: web pages under ORIGIN through
 * openUrl, in-app addresses through openAppLink, and the arcade through the router.
 */
import { router } from 'expo-router';
import { useEffect, useState } from 'react';
import { ORIGIN } from '@/core/mediaUrls';
import { useCopy } from '@/design/copy';
import { openAppLink } from '@/messages/text/openAppLink';
import { openUrl } from '@/platform/system/openUrl';
import { installedInfo } from '@/updates/manifest';
import { Line, Note, SettingsCard } from '../form/rows';
import { RowsCard } from '../RowsCard';
import { AboutVersionRow } from './AboutVersionRow';

/** Empty where the device does not tell it. */
function useVersion(): string | undefined {
  // Three states matter: undefined while the answer is pending, '' once it has failed, and
  // otherwise the text, so versionName 2.1 with versionCode 40 gives "2.1 (40)". The caller tells
  // the first two apart, so they must not be merged.
  const [version, setVersion] = useState<string>();
  useEffect(() => {
    installedInfo()
      .then(({ versionName, versionCode }) => setVersion(`${versionName} (${versionCode})`))
      .catch(() => setVersion(''));
  }, []);
  return version;
}

export function AboutSection() {
  const { ar, copy } = useCopy();
  const version = useVersion();
  // Gives back a handler instead of opening at once, so it can be called while rendering:
  // webPage('/faq') in Arabic later opens ORIGIN followed by /faq?lang=ar. The path must bring no
  // query of its own, since the ? is added here. A failed opening is dropped without a message.
  const webPage = (path: string) => () =>
    openUrl(`${ORIGIN}${path}?lang=${ar ? 'ar' : 'en'}`).catch(() => {});
  // A moment later its line would move all that is below.
  if (version === undefined) return null;
  // With an empty version the row is labelled with the bare name and hiddenWhenIneligible is true,
  // so it vanishes for everyone but those who may tap it.
  return (
    <>
      <SettingsCard title="Zemb">
        <Line size={17} weight="bold">
          {copy('Be closer with the ones you love', 'خلّك أقرب للي تحبهم')}
        </Line>
        <Line tone="quiet">
          {copy('Zemb is for the few people who matter', 'زمب للناس اللي تهمك وتحب تشاركهم يومياتك')}
        </Line>
        <AboutVersionRow
          label={version ? copy('Version {version}', 'الإصدار {version}', { version }) : copy('Zemb', 'زمب')}
          hiddenWhenIneligible={!version}
        />
      </SettingsCard>
      <RowsCard
        withoutTiles
        rows={[
          { label: copy('Roadmap', 'خارطة الطريق'), onPress: () => openAppLink('/settings/roadmap') },
          { label: copy('Frequently asked questions', 'الأسئلة الشائعة'), onPress: webPage('/faq') },
          { label: copy('Privacy policy', 'سياسة الخصوصية'), onPress: webPage('/privacy') },
          { label: copy('Terms of service', 'شروط الاستخدام'), onPress: webPage('/terms') },
          { label: copy('System status', 'حالة الخدمة'), onPress: () => openAppLink('/status') },
          { label: copy('Zemb Arcade', 'أركيد زمب'), onPress: () => router.push('/arcade') },
        ]}
      />
      <SettingsCard title={copy('Data sources', 'مصادر البيانات')}>
        <Note>
          {copy(
            "Films, shows and their pictures come from a made-up catalogue on Zemb's own server. No outside film database is used.",
            'الأفلام والمسلسلات وصورها من فهرس خيالي على خادم زمب نفسه، بدون أي قاعدة بيانات خارجية.',
          )}
        </Note>
      </SettingsCard>
      {/* Keep these in step with assets/LICENSES.md. */}
      <SettingsCard title={copy('Acknowledgements', 'شكر وتقدير')}>
        <Note>
          {copy('Icons: Ionicons by Ionic, MIT licence.', 'الأيقونات: Ionicons من Ionic، برخصة MIT.')}
        </Note>
        <Note>
          {copy(
            'Emoji: Twemoji by Twitter and contributors, CC BY 4.0.',
            'الإيموجي: Twemoji من Twitter والمساهمين، برخصة CC BY 4.0.',
          )}
        </Note>
        <Note>
          {copy(
            'Fonts are made from IBM Plex Sans Arabic, Noto Naskh Arabic, Readex Pro, Source Sans 3 and Source Serif 4, SIL Open Font License 1.1.',
            'الخطوط مأخوذة من IBM Plex Sans Arabic وNoto Naskh Arabic وReadex Pro وSource Sans 3 وSource Serif 4، برخصة SIL Open Font License 1.1.',
          )}
        </Note>
        <Note>
          {copy(
            'The map, the other pictures and the sounds were made for Zemb.',
            'الخريطة وباقي الصور والأصوات سوّيناها لزمب.',
          )}
        </Note>
      </SettingsCard>
    </>
  );
}
