/*
 * Draws the row of pills for a profile: the friendship step, follow, message and the bell for
 * posts. It keeps no state: what is shown follows from `profile` and `busy`, and taps go to the
 * caller's handlers. Removing a friend is the one deed it asks about first.
 */
import { StyleSheet, View } from 'react-native';
import { ask } from '@/design/controls/alert';
import { Icon, type IconName } from '@/design/controls/Icon';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { TapSubject } from '@/platform/touch/secondTap';
import { Tap } from '@/platform/touch/tap';
import { canFollow, friendshipStep } from '../friendship';
import type { Profile, RelationshipAction } from '../profile';

/**
 * Named after the state the person is in, not the deed: 'unfriend' reads "Friends". 'friend' has
 * no entry and falls back to "Add friend".
 */
const LABELS: Partial<Record<RelationshipAction, string>> = {
  unfriend: 'Friends',
  cancel: 'Requested',
  accept: 'Accept',
};

/**
 * The caller has to pass a new `profile` after a deed, or the old labels stay, and to keep `busy`
 * set meanwhile, which disables all the buttons.
 */
export interface ActionRowProps {
  profile: Profile;
  busy: boolean;
  onRelationship(action: RelationshipAction): void;
  onPostAlert(): void;
  onMessage(): void;
}

export function ActionRow({ profile, busy, onRelationship, onPostAlert, onMessage }: ActionRowProps) {
  const theme = useZuiTheme();
  const { isBroadcast, postAlert = false } = profile;
  const step = friendshipStep(profile);

  // Other actions skip the question and go out at once. A no to the question sends nothing.
  async function take(action: RelationshipAction) {
    const question = { title: 'Remove this friend?', yes: 'Remove friend', destructive: true };
    if (action !== 'unfriend' || (await ask(question))) onRelationship(action);
  }

  // On a slow line people tap on until the answer is there, which turns a deed into its opposite, and no other button.
  const button = (icon: IconName, label: string, onPress: () => void) => (
    <TapSubject value={label}>
      <Tap role="button" disabled={busy} onPress={onPress} style={styles.pill} pressedStyle={styles.pressed}>
        <Icon name={icon} size={15} color="#FFFFFF" />
        <Text size={13} weight="semibold" style={styles.label}>
          {label}
        </Text>
      </Tap>
    </TapSubject>
  );

  // For a broadcast `friendshipStep` is null and follow and message are left out, so at most the
  // bell remains. The bell depends on `canSee` alone.
  return (
    <View style={[styles.row, busy && styles.pressed]}>
      {step && button('person-add', LABELS[step] ?? 'Add friend', () => take(step))}
      {!isBroadcast &&
        canFollow(profile) &&
        button('person-circle', profile.isFollowing ? 'Following' : 'Follow', () => take('follow'))}
      {!isBroadcast && button('chatbubble', 'Message', onMessage)}
      {profile.canSee && (
        <Tap
          role="switch"
          label={postAlert ? 'Stop post notifications' : 'Notify me when they post'}
          checked={postAlert}
          disabled={busy}
          onPress={onPostAlert}
          style={[styles.pill, styles.bell, postAlert && { backgroundColor: theme.token('accent') }]}
          pressedStyle={styles.pressed}
        >
          <Icon
            name={postAlert ? 'notifications' : 'notifications-outline'}
            size={17}
            color={postAlert ? theme.token('on-accent') : '#FFFFFF'}
          />
        </Tap>
      )}
    </View>
  );
}

/**
 * The bell overrides the pill's padding to fit its fixed width of 36, which with the least height
 * of 36 and the radius of 18 makes it round.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: 6 },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 5,
    minHeight: 36,
    paddingHorizontal: 11,
    borderRadius: 18,
    // Darker than the cover, which may be as white as the words.
    backgroundColor: 'rgba(0, 0, 0, 0.3)',
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: 'rgba(255, 255, 255, 0.25)',
  },
  bell: { width: 36, paddingHorizontal: 0 },
  label: { color: '#FFFFFF' },
  pressed: { opacity: 0.7 },
});
