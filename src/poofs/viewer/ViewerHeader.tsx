/*
 * Draws the dark band across the top of the Poof viewer: the time bars of the group, a few words
 * about the current Poof and the buttons that act on it. It keeps no state; what it shows comes in
 * as props and presses go back out through the callbacks. Time comes in as a store rather than a
 * number, so that RunningFill reads it alone and a tick need not redraw the whole band. Own groups
 * offer deletion, those of others a report.
 */
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { mediaUrl } from '@/core/mediaUrls';
import type { Store } from '@/core/store';
import { ZuiAvatar } from '@/design/controls/Avatar';
import { Icon, type IconName } from '@/design/controls/Icon';
import { useCopy } from '@/design/copy';
import { inReadersLanguage } from '@/design/readersLanguage';
import { Spinner } from '@/design/states/Spinner';
import { Text } from '@/design/Text';
import { Tap } from '@/platform/touch/tap';
import type { BoofGroup } from '../boof';

const RED = '#FF6B6B';

interface ViewerHeaderProps {
  group: BoofGroup;
  /**
   * An index into `group.boofs`, which must point at an existing entry: the header takes fields
   * straight from that entry and would throw on an empty group or an index past the end.
   */
  position: number;
  /** Null for a Poof whose time does not run. */
  progress: Store<number> | null;
  /**
   * The empty string means that nothing failed, and then no alert is drawn.
   */
  error: string;
  /**
   * While true, a spinner takes the place of the bin, so a second deletion cannot be started from
   * here.
   */
  deleting: boolean;
  onDelete(): void;
  onReport(): void;
  onClose(): void;
}

export function ViewerHeader({
  group,
  position,
  progress,
  error,
  deleting,
  onDelete,
  onReport,
  onClose,
}: ViewerHeaderProps) {
  const { copy } = useCopy();
  const insets = useSafeAreaInsets();
  const { audio, placeName, placeCity } = group.boofs[position];
  // Bars before the position are full and those after it stay blank. The current one runs with the
  // store, or is full at once where `progress` is null. With five Poofs and position 2, bars 0 and
  // 1 are full, 2 runs, 3 and 4 are blank.
  return (
    <View style={[styles.band, { paddingTop: insets.top + 10 }]}>
      <View style={styles.bars}>
        {group.boofs.map(({ id }, index) => (
          <View key={id} style={styles.bar}>
            {index === position && progress ? (
              <RunningFill progress={progress} />
            ) : (
              index <= position && <View style={styles.fill} />
            )}
          </View>
        ))}
      </View>
      <View style={styles.row}>
        <ZuiAvatar name={group.name} imageUri={mediaUrl(group.avatarUrl)} metrics={{ size: 32 }} />
        <View style={styles.titles}>
          <Text role="heading" numberOfLines={1} size={15} weight="bold" style={styles.words}>
            {group.isOwn ? copy('Your Poof', 'بوفك') : group.name}
          </Text>
          {audio && <Detail icon="musical-note" text={audio.title} />}
          {!!placeName && (
            <Detail icon="location" text={placeCity ? `${placeName}, ${placeCity}` : placeName} />
          )}
        </View>
        {deleting && <Spinner color={RED} style={styles.button} />}
        {group.isOwn && !deleting && (
          <Button
            icon="trash-outline"
            color={RED}
            label={copy('Delete Poof', 'حذف البوف')}
            onPress={onDelete}
          />
        )}
        {!group.isOwn && <Button icon="flag-outline" label={copy('Report', 'إبلاغ')} onPress={onReport} />}
        <Button icon="close" size={26} label={copy('Close', 'إغلاق')} onPress={onClose} />
      </View>
      {error !== '' && (
        <Text role="alert" size={14} style={styles.error}>
          {inReadersLanguage(error)}
        </Text>
      )}
    </View>
  );
}

/**
 * A component of its own because the store is read through a hook: this keeps the subscription out
 * of ViewerHeader and lets the hook run only while there is a store.
 */
function RunningFill({ progress }: { progress: Store<number> }) {
  const { copy } = useCopy();
  // The store counts from 0 to 1. At 0.375 the fill is 37.5% wide, while a screen reader is given
  // the rounded 38.
  const percent = progress.use() * 100;
  return (
    <View
      role="progressbar"
      aria-label={copy('Viewing time', 'مدة العرض')}
      aria-valuenow={Math.round(percent)}
      style={[styles.fill, { width: `${percent}%` }]}
    />
  );
}

const Detail = ({ icon, text }: { icon: IconName; text: string }) => (
  <View style={styles.detail}>
    <Icon name={icon} size={11} color="#FFFFFF" />
    <Text numberOfLines={1} size={12} style={styles.words}>
      {text}
    </Text>
  </View>
);

interface ButtonProps {
  icon: IconName;
  size?: number;
  color?: string;
  label: string;
  onPress(): void;
}

/**
 * What is left in `tap` is the label and the press handler. `size` changes the drawn icon alone;
 * the area to press stays 44 by 44, also for the larger close icon.
 */
const Button = ({ icon, size = 20, color = '#FFFFFF', ...tap }: ButtonProps) => (
  <Tap role="button" {...tap} style={styles.button} pressedStyle={styles.pressed}>
    <Icon name={icon} size={size} color={color} />
  </Tap>
);

/**
 * `bar` clips its fill to the rounded ends. The spinner borrows `button`, so the row keeps its
 * widths when it replaces the bin.
 */
const styles = StyleSheet.create({
  band: { gap: 6, paddingHorizontal: 12, paddingBottom: 6, backgroundColor: 'rgba(0,0,0,0.5)' },
  bars: { flexDirection: 'row', gap: 4 },
  bar: { flex: 1, height: 3, borderRadius: 2, overflow: 'hidden', backgroundColor: 'rgba(255,255,255,0.28)' },
  fill: { height: 3, backgroundColor: '#FFFFFF' },
  row: { flexDirection: 'row', alignItems: 'center' },
  titles: { flex: 1, alignItems: 'flex-start', marginLeft: 10 },
  detail: { maxWidth: '100%', flexDirection: 'row', alignItems: 'center', gap: 4, opacity: 0.85 },
  words: { flexShrink: 1, color: '#FFFFFF' },
  button: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  pressed: { opacity: 0.6 },
  error: { paddingBottom: 6, color: RED, textAlign: 'center' },
});
