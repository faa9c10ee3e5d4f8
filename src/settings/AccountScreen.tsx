/*
 * Draws one section of the settings by its name. A single form from useSettingsForm is created
 * here and handed to the section's cards, so loading, saving and status messages run through one
 * place. cardsOf picks the cards, and the page puts either an error with a retry or the form's
 * status above them. The title map also serves the settings route as its list of known names.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Loading } from '@/design/controls/Loading';
import { Notice } from '@/design/controls/Notice';
import { Page } from '@/design/controls/Page';
import { RevealingList } from '@/design/controls/Revealed';
import { useDesignRevision } from '@/design/publication/store';
import { Empty } from '@/design/states/Empty';
import { Text } from '@/design/Text';
import { StickerPicker } from '@/media/stickers/StickerPicker';
import { KeyboardAvoider } from '@/platform/keys/keyboard';
import { AccountSection } from './account/AccountSection';
import { AppearanceSection } from './appearance/AppearanceSection';
import { type SettingsForm, useSettingsForm } from './form/useSettingsForm';
import { ProfileSection } from './profile/ProfileSection';
import { AboutSection } from './sections/AboutSection';
import { DataSection } from './sections/DataSection';
import { MessagePinSection } from './sections/MessagePinSection';
import { NotificationsSection } from './sections/NotificationsSection';
import { PrivacySection } from './sections/PrivacySection';
import { ReportSection } from './sections/ReportSection';
import { TasteSection } from './sections/TasteSection';

/**
 * A new section needs an entry here and a case in cardsOf. Without the entry the route redirects
 * its address to the settings; without the case the page has a title but no cards.
 */
export const SETTINGS_SECTION_TITLES: ReadonlyMap<string, string> = new Map([
  ['profile', 'Profile'],
  ['personal', 'About you'],
  ['account', 'Email and password'],
  ['privacy', 'Privacy and location'],
  ['appearance', 'Appearance and language'],
  ['notifications', 'Notifications and sounds'],
  ['preferences', 'Taste and downloads'],
  ['premium', 'Membership'],
  ['data', 'Your data'],
  ['about', 'About Zemb'],
  ['stickers', 'Stickers'],
  ['message-pin', 'Message PIN'],
  ['report', 'Report an issue'],
]);

/**
 * Gives the cards of a section, or an empty value when there are none to draw yet. AccountScreen
 * relies on that empty value to decide whether to show the loading sign.
 */
function cardsOf(section: string, form: SettingsForm): ReactNode {
  // Empty until the settings have been loaded. The sections that take settings as a prop wait for
  // it through "settings &&"; those that take the form alone are drawn at once.
  const settings = form.remote.data;
  switch (section) {
    // Both names draw the same component with the same props and differ here in the page title
    // alone.
    case 'profile':
    case 'personal':
      return settings && <ProfileSection form={form} settings={settings} />;
    case 'account':
      return settings && <AccountSection form={form} settings={settings} />;
    case 'privacy':
      return settings && <PrivacySection form={form} settings={settings} />;
    case 'preferences':
      return settings && <TasteSection form={form} settings={settings} />;
    case 'appearance':
      return <AppearanceSection form={form} />;
    case 'notifications':
      return <NotificationsSection form={form} />;
    case 'premium':
      return <Empty message="Nothing here yet" />;
    case 'data':
      return <DataSection form={form} />;
    case 'about':
      return <AboutSection />;
    case 'stickers':
      // The picker is used here for its store, so choosing a sticker does nothing.
      return <StickerPicker store onSelect={() => {}} />;
    case 'message-pin':
      return <MessagePinSection form={form} />;
    case 'report':
      return <ReportSection form={form} />;
    // Reached by a name without a case; the page then stays without cards.
    default:
      return null;
  }
}

/** One section of the settings. */
export function AccountScreen({ section = 'profile' }: { section?: string }) {
  useDesignRevision();
  const form = useSettingsForm();
  const { data, loading, error, reload } = form.remote;
  // Empty cards give way to the loading sign while a first load runs. If that load fails, loading
  // has ended and the space stays blank under the error and its retry. During a reload the data is
  // still there, so the cards stay in place.
  const cards = cardsOf(section, form);
  return (
    <Page compactHeader title={SETTINGS_SECTION_TITLES.get(section)}>
      {/* Above the scrolling and always as high: it is read from the last card too, and moves no field. */}
      {error ? (
        <Notice message={error} retry={reload} />
      ) : (
        <View role="status" accessibilityLiveRegion="polite" style={styles.status}>
          <Text size={13} weight="semibold" tone="quiet" style={styles.centered}>
            {form.status || ' '}
          </Text>
        </View>
      )}
      <KeyboardAvoider style={styles.fill}>
        <RevealingList style={styles.cards}>{cards ?? (loading && !data && <Loading />)}</RevealingList>
      </KeyboardAvoider>
    </Page>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  status: { paddingHorizontal: 20, paddingBottom: 6 },
  centered: { textAlign: 'center' },
  cards: { paddingHorizontal: 16, paddingBottom: 40, gap: 20 },
});
