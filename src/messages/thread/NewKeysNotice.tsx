import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { isOffline } from '@/core/connection';
import { Icon } from '@/design/controls/Icon';
import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import type { Rekeyed } from '../engine/types';
import { MessageCrypto } from '../state/messageCrypto';

/** Asks the server when the chat opens. Later changes come to light with a message, and so with a refresh. */
function useRekeyed(threadId: string, refreshedAt: number) {
  const [rekeyed, setRekeyed] = useState<Rekeyed[]>([]);
  const asked = useRef(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: every refresh asks again
  useEffect(() => {
    // Without a connection the keys that are kept here answer, which tell nothing new.
    if (isOffline()) return;
    MessageCrypto.withNewKeys(threadId, !asked.current).then(
      (found) => {
        asked.current ||= !isOffline();
        if (found.length > 0) setRekeyed((held) => [...held, ...found]);
      },
      () => {},
    );
  }, [threadId, refreshedAt]);
  return { rekeyed, dismiss: () => setRekeyed([]) };
}

/** Tells that somebody in the conversation has keys which their earlier ones do not vouch for. */
export function NewKeysNotice({ threadId, refreshedAt }: { threadId: string; refreshedAt: number }) {
  const { token } = useZuiTheme();
  const { copy } = useCopy();
  const { rekeyed, dismiss } = useRekeyed(threadId, refreshedAt);
  if (rekeyed.length === 0) return null;

  const sentence = ({ name, own }: Rekeyed) =>
    own
      ? copy(
          'A new device has renewed your message keys. Not you? Remove it in Settings.',
          'جهاز جديد جدّد مفاتيح رسائلك. مو أنت؟ شيله من الإعدادات.',
        )
      : copy(
          '{name} has new message keys, as happens on a new phone without a Message PIN.',
          'تغيّرت مفاتيح رسائل {name}، وهذا يصير مع جوال جديد بدون رمز رسائل.',
          { name },
        );
  return (
    <View role="alert" style={[styles.box, { backgroundColor: token('bg2'), borderColor: token('border') }]}>
      <Icon name="lock-closed-outline" size={18} color={token('accent-ink')} />
      <Text size={12} tone="quiet" style={styles.text}>
        {[...new Set(rekeyed.map(sentence))].join('\n')}
      </Text>
      <Tap role="button" label={copy('Close', 'إغلاق')} margin={12} onPress={dismiss}>
        <Icon name="close" size={18} color={token('fg3')} />
      </Tap>
    </View>
  );
}

const styles = StyleSheet.create({
  box: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    marginHorizontal: 12,
    marginVertical: 4,
    paddingVertical: 8,
    paddingHorizontal: 12,
    borderRadius: 12,
    borderWidth: 1,
  },
  text: { flex: 1 },
});
