/*
 * Draws the head of the settings home as one wide button that leads to the profile page. The card
 * needs settings that have already loaded, and the outline keeps its place until then.
 */
import { router } from 'expo-router';
import { StyleSheet, View } from 'react-native';
import { mediaUrl } from '@/core/mediaUrls';
import { ZuiAvatar } from '@/design/controls/Avatar';
import { Tap } from '@/platform/touch/tap';
import { ProfileBadges } from '@/profile/marks';
import type { AccountSettings } from '../accountSettings';
import { breakable } from '../form/breakable';
import { Line, SettingsCard } from '../form/rows';
import { useMirror } from '../mirror';

/**
 * The outline takes its height from the same number as the portrait, so a change here moves both
 * and the rows below stay where they were.
 */
const AVATAR = 56;

/** Stands in the card's place while it loads, so that the rows below do not jump from under a finger. */
export const AccountCardOutline = () => (
  <SettingsCard>
    <View style={{ height: AVATAR }} />
  </SettingsCard>
);

/** Whose settings these are. */
export function AccountCard({ settings: { user, profile } }: { settings: AccountSettings }) {
  const { row } = useMirror();
  // With `||`, an empty display name falls back to the account's name as well as a missing one;
  // `??` would leave the line blank.
  const name = profile.displayName || user.name;
  return (
    <SettingsCard>
      <Tap
        role="button"
        label="Edit profile"
        onPress={() => router.push('/settings/profile')}
        style={[styles.card, row]}
      >
        <ZuiAvatar name={name} imageUri={mediaUrl(profile.avatarUrl)} metrics={{ size: AVATAR }} />
        <View style={styles.texts}>
          <Line size={14} weight="bold">
            {name}
          </Line>
          <Line size={11} tone="quiet" numberOfLines={2}>
            {breakable(user.email)}
          </Line>
        </View>
        <ProfileBadges profile={profile} />
      </Tap>
    </SettingsCard>
  );
}

const styles = StyleSheet.create({
  card: { alignItems: 'center', gap: 12 },
  texts: { flex: 1, gap: 2 },
});
