/*
 * Floats the way back and the menu button over the cover, with the settings between them on one's
 * own profile. One `menu` state drives a single BarMenu: it shows the profile's entries first, and
 * the entry for reporting switches the same menu to the list of reasons. Navigation happens here,
 * while relationship, card, about and report steps go out through the callbacks in the props. The
 * measures of the bar are shared with the header, which keeps the status bubble clear of it.
 */
import { useRouter } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useGoBack } from '@/core/shell/goBack';
import { ask } from '@/design/controls/alert';
import { BarMenu, type BarMenuItem } from '@/design/controls/BarMenu';
import { Icon, type IconName } from '@/design/controls/Icon';
import { useCopy } from '@/design/copy';
import { legibleOn } from '@/design/legible';
import { useZuiTheme, zuiAlpha } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { type Profile, REPORT_REASONS, type RelationshipAction, type ReportReason } from '../profile';
import { useOpenSection } from '../ways';

export interface ProfileBarProps {
  profile: Profile;
  onRelationship(action: RelationshipAction): void;
  canCreateCards: boolean;
  onCards(): void;
  onAbout(): void;
  /**
   * 'passing' is no report reason of its own type: it tells that the person has died, and comes
   * from a separate group of the report menu.
   */
  onReport(reason: ReportReason | 'passing'): void;
}

const TOP = 8;
const SIDE = 16;
const DISC = '#100F14';
/**
 * These sizes feed OWN_BAR_REACH: 8 + 34 = 42 down from the safe area, and 16 + 2 × 44 = 104 in
 * from the side. A third button in the group would need the factor there raised too.
 */
const BUTTON = { width: 44, height: 34 };

/** How far the bar of one's own profile, with its two buttons at the end, reaches in from the top and the side. */
export const OWN_BAR_REACH = { down: TOP + BUTTON.height, inward: SIDE + 2 * BUTTON.width };

/**
 * Gives a list of one entry or of none, so that callers can spread it without a condition. `shown`
 * is judged by truthiness, which lets a username serve as the condition: undefined and an empty
 * string both hide the entry.
 */
const entry = (shown: unknown, label: string, icon: IconName, onPress: () => void): BarMenuItem[] =>
  shown ? [{ label, icon, onPress }] : [];

/** Floats over the cover: the way back, the settings, and the profile's menus. */
export function ProfileBar(props: ProfileBarProps) {
  const { profile, canCreateCards, onRelationship, onCards, onAbout, onReport } = props;
  const router = useRouter();
  const goBack = useGoBack();
  const openSection = useOpenSection(profile);
  const accent = legibleOn(DISC, useZuiTheme().token('accent'));
  const { top } = useSafeAreaInsets();
  const { copy } = useCopy();
  const [menu, setMenu] = useState<'profile' | 'report' | null>(null);
  const { isOwn, canSee, name = '' } = profile;

  // The relationship changes only after a yes; any falsy answer leaves everything as it was.
  async function block() {
    const question = {
      title: copy('Block this account?', 'تبغى تحظر هذا الحساب؟'),
      no: copy('Cancel', 'إلغاء'),
      yes: copy('Block', 'حظر'),
    };
    if (await ask({ ...question, destructive: true })) onRelationship('block');
  }

  const about = copy('About {name}', 'عن {name}', { name });
  // The order here is the order in the menu. The two buttons for watching and stats are hidden
  // only by an explicit false, so a profile that lacks these fields still shows them, provided
  // that canSee holds.
  const entries = [
    ...entry(isOwn, 'Friends', 'people', () => router.push('/friends')),
    ...entry(isOwn && canCreateCards, 'Card creator', 'color-palette', onCards),
    ...entry(canSee && profile.showWatchingButton !== false, 'Watching', 'film', () =>
      openSection('watching'),
    ),
    ...entry(canSee && profile.showStatsButton !== false, 'Stats', 'bar-chart', () => openSection('badges')),
    ...entry(!isOwn && profile.username, about, 'information-circle', onAbout),
    ...entry(!isOwn, copy('Report', 'إبلاغ'), 'warning', () => setMenu('report')),
    ...entry(!isOwn, copy('Block', 'حظر'), 'hand-left', block),
  ];

  // Typed by ReportReason, so a reason added to the type does not compile until it has a label
  // here.
  const reasonLabels: Record<ReportReason, string> = {
    spam: copy('Spam', 'سبام'),
    harassment: copy('Harassment', 'تحرّش أو إزعاج'),
    inappropriate: copy('Inappropriate', 'محتوى غير لائق'),
    impersonation: copy('Impersonation', 'انتحال شخصية'),
    other: copy('Something else', 'شي ثاني'),
  };
  const reasons = REPORT_REASONS.flatMap((reason) =>
    entry(true, reasonLabels[reason], 'warning', () => onReport(reason)),
  );
  // Offered only to friends, and no longer once the profile is a memorial. Otherwise this list is
  // empty, and the filter below keeps an empty group out of the menu.
  const passing = entry(
    profile.friendStatus === 'friends' && !profile.memorial,
    copy('They have passed away', 'انتقل إلى رحمة الله'),
    'heart',
    () => onReport('passing'),
  );

  // The bar spans the full width between its margins. With box-none the gap between the buttons
  // lets touches through to the header beneath, where the status bubble may lie at the same
  // height.
  return (
    <View pointerEvents="box-none" style={[styles.bar, { top: top + TOP }]}>
      <ProfileButton standalone label="Back" icon="chevron-back" onPress={goBack} />
      <View style={[styles.disc, styles.group]}>
        {isOwn && (
          <ProfileButton
            label="Settings"
            icon="settings"
            color={accent}
            onPress={() => router.push('/settings')}
          />
        )}
        <ProfileButton
          label="Profile menu"
          icon="ellipsis-horizontal"
          color={accent}
          onPress={() => setMenu('profile')}
        />
      </View>
      <BarMenu
        open={menu !== null}
        top={top + 62}
        groups={menu === 'report' ? [reasons, passing].filter((group) => group.length > 0) : [entries]}
        onClose={() => setMenu(null)}
      />
    </View>
  );
}

interface ProfileButtonProps {
  label: string;
  icon: IconName;
  color?: string;
  /** On a disc of its own, outside a group. */
  standalone?: boolean;
  onPress(): void;
}

export function ProfileButton({
  label,
  icon,
  color = '#FFFFFF',
  standalone = false,
  onPress,
}: ProfileButtonProps) {
  // A standalone button brings its own disc, and `alone` comes last so that its width of 36
  // overrides the 44 of a grouped button, which makes the disc of radius 18 nearly round.
  return (
    <Tap
      role="button"
      label={label}
      margin={standalone ? 6 : { y: 6 }}
      onPress={onPress}
      style={[styles.button, standalone && [styles.disc, styles.alone]]}
      pressedStyle={styles.pressed}
    >
      <Icon name={icon} size={19} color={color} />
    </Tap>
  );
}

const styles = StyleSheet.create({
  bar: {
    position: 'absolute',
    left: SIDE,
    right: SIDE,
    flexDirection: 'row',
    justifyContent: 'space-between',
  },
  disc: {
    borderRadius: 18,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: 'rgba(255, 255, 255, 0.25)',
    backgroundColor: zuiAlpha(DISC, 0.62),
  },
  group: { flexDirection: 'row' },
  button: { ...BUTTON, alignItems: 'center', justifyContent: 'center' },
  alone: { width: 36 },
  pressed: { opacity: 0.7 },
});
