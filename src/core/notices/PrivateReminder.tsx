/*
 * Shows a server's reminder as a card while the phone reports likely driving. Each time the app
 * comes to the front, one check asks the phone, then the server, then the stored dismissals, and
 * then the phone again before anything is drawn. Leaving the front or changing the user aborts
 * that check and takes the card away. A dismissal is kept both in memory and in storage, under a
 * key with the user's id.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { request } from '@/core/api';
import { markDone, wasDone } from '@/core/data/firstTime';
import { whileActive } from '@/core/time/poller';
import { Action } from '@/design/controls/Action';
import { Cover } from '@/design/controls/Cover';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { isActive } from '@/platform/system/appState';
import { ZembNative } from '@/platform/zembNative';

export interface InAppReminder {
  id: string;
  title: string;
  body: string;
  dismissLabel: string;
}

/**
 * A failed reading counts as not driving, so in doubt nothing is shown.
 */
const isLikelyDriving = (first: boolean) => ZembNative.isLikelyDriving(first).catch(() => false);

/** A reminder of the server that shows only while the phone's owner is likely driving. */
export function PrivateReminder({ userId }: { userId: string }) {
  const { token } = useZuiTheme();
  const [reminder, setReminder] = useState<InAppReminder>();
  // Counts at once, even for a check still running, and holds for this mount when storing the
  // dismissal fails.
  const dismissed = useRef(new Set<string>());
  // Keeps its identity while the user stays the same; otherwise the effect below would start over
  // with every render.
  const keyOf = useCallback((id: string) => `private-reminder.${userId}.${id}`, [userId]);

  useEffect(() => {
    const check = async (signal: AbortSignal) => {
      // Asked again after waiting, because the app may have left the front or the user changed
      // meanwhile.
      const stopped = () => signal.aborted || !isActive();
      const driving = await isLikelyDriving(true);
      if (stopped()) return;
      if (!driving) return setReminder(undefined);

      const options = { signal, reportAccessLost: false };
      const answer = await request<{ reminder: InAppReminder | null }>(
        '/api/mobile/in-app-reminder',
        options,
      );
      const found = answer.reminder;
      // If storage cannot be read, the reminder counts as unseen: it may show twice but is not
      // lost.
      const seen = found && (await wasDone(keyOf(found.id)).catch(() => false));
      if (stopped()) return;
      if (!found || seen || dismissed.current.has(found.id)) return setReminder(undefined);

      // The request may have taken a while, and the drive may have ended since the first reading.
      const still = await isLikelyDriving(false);
      if (!stopped()) setReminder(still && !dismissed.current.has(found.id) ? found : undefined);
    };
    // The check runs once for each stay in front, not on a timer.
    return whileActive(() => {
      const checking = new AbortController();
      check(checking.signal).catch(() => {});
      return () => {
        checking.abort();
        setReminder(undefined);
      };
    });
  }, [keyOf]);

  if (!reminder) return null;
  // Serves the button and every other way of closing the card, so each counts as dismissed. The
  // card goes without waiting for storage.
  const dismiss = () => {
    dismissed.current.add(reminder.id);
    markDone(keyOf(reminder.id)).catch(() => {});
    setReminder(undefined);
  };
  return (
    <Cover
      form="card"
      label={reminder.title}
      dim={0.52}
      margin={20}
      onClose={dismiss}
      style={[styles.card, { backgroundColor: token('bg2'), borderColor: token('border') }]}
    >
      <ScrollView bounces={false} contentContainerStyle={styles.content}>
        <Text role="heading" size={21} weight="bold" tone="fg" style={styles.centered}>
          {reminder.title}
        </Text>
        <Text size={16} tone="quiet" style={styles.centered}>
          {reminder.body}
        </Text>
        <Action label={reminder.dismissLabel} onPress={dismiss} />
      </ScrollView>
    </Cover>
  );
}

const styles = StyleSheet.create({
  card: {
    width: '100%',
    maxWidth: 400,
    maxHeight: '85%',
    borderRadius: 24,
    borderWidth: StyleSheet.hairlineWidth,
    overflow: 'hidden',
  },
  content: { padding: 24, gap: 14 },
  centered: { textAlign: 'center' },
});
