/*
 * Shows the devices that can read the account's messages, either as a warning card about new ones
 * or as a full list with removal. Both forms take their data from useDevices, and each call of
 * that hook keeps a list of its own. In the full list a press on a card's button goes through a
 * question to the hook's remove, whose answer replaces the list. Failures of loading and removing
 * arrive in the same message, shown above the cards.
 */
import { StyleSheet, View } from 'react-native';
import { formatDate } from '@/core/time/dates';
import { Action } from '@/design/controls/Action';
import { ask } from '@/design/controls/alert';
import { Notice } from '@/design/controls/Notice';
import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import type { MessageDevice } from '../engine/types';
import { KeyCard } from './KeyCard';
import { useDevices } from './useDevices';

const day = (time: string) =>
  formatDate(time, undefined, { day: 'numeric', month: 'short', year: 'numeric' });

/** "alert" is a card that shows only while another device is new; every other variant is the whole list. */
export const MessageDevices = ({ variant }: { variant: string }) =>
  variant === 'alert' ? <NewDeviceAlert /> : <DeviceList />;

function NewDeviceAlert() {
  const { copy } = useCopy();
  // Without a list, whether still loading or failed, there are no newcomers and so no card. The
  // device in the reader's hand is left out even when it is new itself.
  const newcomers = useDevices().list?.devices.filter(({ isNew, current }) => isNew && !current) ?? [];
  if (newcomers.length === 0) return null;
  const names = newcomers.map(({ label }) => label ?? copy('Device', 'جهاز')).join(copy(', ', '، '));
  return (
    <KeyCard
      icon="phone-portrait-outline"
      title={copy('A new device can read your messages', 'جهاز جديد يقدر يقرأ رسائلك')}
      text={copy('{names}. Not you? Remove it.', '{names}. مو أنت؟ شيله.', { names })}
      label={copy('Review', 'راجع')}
    />
  );
}

function DeviceList() {
  const theme = useZuiTheme();
  const { copy } = useCopy();
  // A failed removal leaves the old list in place and fills message. The retry beside that message
  // is load, so it fetches the list again and does not repeat the removal.
  const { list, message, load, remove } = useDevices();

  async function confirmRemoval(id: string) {
    const sure = await ask({
      title: copy('Remove this device?', 'تشيل هذا الجهاز؟'),
      message: copy(
        "It won't receive new messages. Messages it already has stay on it.",
        'ما توصله رسائل جديدة. الرسائل اللي عنده تبقى عليه.',
      ),
      yes: copy('Remove', 'شيله'),
      no: copy('Cancel', 'إلغاء'),
      destructive: true,
    });
    // Anything but a yes leaves the device alone. remove turns its own failures into message, so
    // nothing has to be caught here.
    if (sure) await remove(id);
  }

  // One element serves for both bars. They show while there is neither list nor message, so they
  // return when a retry clears the message of a failed first load.
  const placeholder = <View style={[styles.placeholder, { backgroundColor: theme.token('bg2') }]} />;
  return (
    <View style={styles.list}>
      <Text role="heading" size={15} weight="semibold" tone="fg">
        {copy('Devices that can read your messages', 'الأجهزة اللي تقرأ رسائلك')}
      </Text>
      <Text size={13} tone="quiet">
        {copy(
          'Compare the code under each device with the one that device shows for itself. A removed device gets nothing new.',
          'قارن الرمز تحت كل جهاز بالرمز اللي يطلع على الجهاز نفسه. الجهاز اللي تشيله ما يوصله شي جديد.',
        )}
      </Text>
      {message ? <Notice message={message} retry={load} /> : null}
      {list?.devices.map((device) => (
        <DeviceCard
          key={device.id}
          device={device}
          canRemove={!list.canRemoveOthersAt && device.removable}
          onRemove={() => confirmRemoval(device.id)}
        />
      ))}
      {!list && !message && (
        <>
          {placeholder}
          {placeholder}
        </>
      )}
      {list?.canRemoveOthersAt && (
        <Text size={13} tone="quiet">
          {copy(
            'This device is new. It can remove your other devices from {date}.',
            'هذا الجهاز جديد. تقدر تشيل أجهزتك الثانية منه بعد {date}.',
            { date: day(list.canRemoveOthersAt) },
          )}
        </Text>
      )}
    </View>
  );
}

function DeviceCard({
  device,
  canRemove,
  onRemove,
}: {
  device: MessageDevice;
  /**
   * False for every device while the list carries canRemoveOthersAt, and otherwise for one that is
   * not removable. The button is then disabled but stays in view.
   */
  canRemove: boolean;
  onRemove(): void;
}) {
  const theme = useZuiTheme();
  const { ar, copy } = useCopy();
  // Alignment follows the app's language, not the script of the label. The const assertion keeps
  // the two literal types, since a plain string would not fit textAlign.
  const side = { textAlign: ar ? 'right' : 'left' } as const;
  const { label, current, isNew, addedAt, lastSeenAt, fingerprint } = device;
  // The device in use is marked as such even if it is new too. With neither mark this is false,
  // and both the gap and the tag after the label are left out.
  const mark = current ? copy('This device', 'هذا الجهاز') : isNew && copy('New', 'جديد');
  return (
    <View style={[styles.card, { borderColor: theme.token('border') }]}>
      <Text size={15} weight="semibold" tone="fg" style={side}>
        {label ?? copy('Device', 'جهاز')}
        {mark && '  '}
        {mark && (
          <Text size={12} weight="semibold" tone="accent">
            {mark}
          </Text>
        )}
      </Text>
      <Text size={12} tone="quiet">
        {copy('Added {added} · Last active {lastActive}', 'انضاف {added} · آخر نشاط {lastActive}', {
          added: day(addedAt),
          lastActive: day(lastSeenAt),
        })}
      </Text>
      {fingerprint && (
        <Text preserveFont size={12} tone="quiet" style={[styles.code, side]}>
          {fingerprint}
        </Text>
      )}
      {!current && <Action quiet label={copy('Remove', 'شيل')} disabled={!canRemove} onPress={onRemove} />}
    </View>
  );
}

/**
 * The code style fixes the fingerprint's direction from left to right, so its order holds in
 * Arabic too, while side still aligns it with the rest of the card.
 */
const styles = StyleSheet.create({
  list: { gap: 10 },
  card: { padding: 14, gap: 6, borderRadius: 14, borderWidth: 1 },
  placeholder: { height: 64, borderRadius: 14 },
  code: { fontFamily: 'monospace', writingDirection: 'ltr' },
});
