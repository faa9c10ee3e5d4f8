/*
 * Chooses the screen for a settings address. Some sections have screens of their own, and the
 * others share AccountScreen.
 */
import { Redirect, useLocalSearchParams } from 'expo-router';
import { AccountScreen, SETTINGS_SECTION_TITLES } from '@/settings/AccountScreen';
import { ContentScreen } from '@/support/ContentScreen';
import { StickerIdeasScreen } from '@/support/StickerIdeasScreen';
import { TeamApplicationScreen } from '@/support/team/TeamApplicationScreen';

export default function SettingsSection() {
  const { section } = useLocalSearchParams<{ section?: string }>();
  // These four names are not in SETTINGS_SECTION_TITLES, so they must be matched before the check
  // below, which would redirect them to the settings.
  if (section === 'team') return <TeamApplicationScreen />;
  if (section === 'sticker-ideas') return <StickerIdeasScreen />;
  if (section === 'announcements' || section === 'roadmap') return <ContentScreen section={section} />;
  // A link from another version.
  if (section && !SETTINGS_SECTION_TITLES.has(section)) return <Redirect href="/settings" />;
  // Without a section, AccountScreen falls back to 'profile'. The key makes a change of section
  // start with new component state.
  return <AccountScreen key={section} section={section} />;
}
