import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAction } from '@/core/action';
import { Action } from '@/design/controls/Action';
import { Field } from '@/design/controls/Field';
import { Notice } from '@/design/controls/Notice';
import { useCopy } from '@/design/copy';
import { useMessages } from '../state/messages';

/**
 * Asks for the Message PIN while it would bring history to this device, or from it into the backup. Every try counts
 * towards ten, so none goes out twice or empty.
 */
export function UnlockHistory({ onError }: { onError(message: string | null): void }) {
  const { needsPin, missing, unlock } = useMessages();
  const { copy } = useCopy();
  const { busy, run } = useAction();
  const [pin, setPin] = useState('');

  function submit() {
    if (!pin) return;
    onError(null);
    run(() => unlock(pin, false).then(() => setPin('')), { onError });
  }

  if (!needsPin && missing !== 'here' && missing !== 'inBackup') return null;
  const forBackup = copy(
    'Your backup lacks older messages that this device has. Enter your Message PIN to add them.',
    'نسختك الاحتياطية ناقصها رسائل قديمة موجودة على هذا الجهاز. أدخل رمز الرسائل عشان تنضاف.',
  );

  return (
    <View>
      <Notice
        message={missing === 'inBackup' ? forBackup : 'Enter your Message PIN to open your saved history.'}
      />
      <View style={styles.form}>
        <Field
          secureTextEntry
          inputMode="numeric"
          autoComplete="off"
          placeholder="Message PIN"
          aria-label="Message PIN"
          value={pin}
          onChangeText={setPin}
          onSubmitEditing={submit}
        />
        <Action label="Unlock history" disabled={busy || !pin} onPress={submit} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({ form: { gap: 12, paddingHorizontal: 16, paddingBottom: 16 } });
