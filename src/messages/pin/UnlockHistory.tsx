import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAction } from '@/core/action';
import { Action } from '@/design/controls/Action';
import { Field } from '@/design/controls/Field';
import { Notice } from '@/design/controls/Notice';
import { useMessages } from '../state/messages';

/** Asks a new device for the Message PIN. Every try counts towards ten, so none goes out twice or empty. */
export function UnlockHistory({ onError }: { onError(message: string | null): void }) {
  const { unlock } = useMessages();
  const { busy, run } = useAction();
  const [pin, setPin] = useState('');

  function submit() {
    if (!pin) return;
    onError(null);
    run(() => unlock(pin, false), { onError });
  }

  return (
    <View>
      <Notice message="Enter your Message PIN to open your saved history." />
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
