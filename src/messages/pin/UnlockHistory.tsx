import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAction } from '@/core/action';
import { Action } from '@/design/controls/Action';
import { Field } from '@/design/controls/Field';
import { Notice } from '@/design/controls/Notice';
import { useCopy } from '@/design/copy';
import { inReadersLanguage } from '@/design/readersLanguage';
import { dismissKeyboard } from '@/platform/keys/keyboard';
import { PIN_AUTOFILL } from '@/platform/text/pinAutofill';
import { LOCKED } from '../engine/protocol';
import { useMessages } from '../state/messages';
import { ForgottenPin } from './ForgottenPin';
import { KeyCard } from './KeyCard';

/**
 * Asks for the Message PIN while it would bring history to this device, or from it into the backup. Every try counts
 * towards ten, so none goes out twice or empty.
 */
export function UnlockHistory() {
  const { needsPin, pinProtected, waits, replaced, missing, unlock } = useMessages();
  const { copy } = useCopy();
  const { busy, error, run } = useAction();
  const [pin, setPin] = useState('');

  function submit() {
    if (!pin) return;
    // Over the keyboard of a small phone a chat has little room for what is answered.
    dismissKeyboard();
    run(() => unlock(pin, false).then(() => setPin('')));
  }

  // The tenth wrong PIN ends the form that would say so.
  if (waits) return <Notice message={[error, inReadersLanguage(LOCKED)].filter(Boolean).join('\n\n')} />;
  if (replaced && !pinProtected)
    return (
      <KeyCard
        icon="lock-closed-outline"
        title={copy('Your message keys were replaced', 'تغيّرت مفاتيح رسائلك')}
        text={copy(
          'If that was you, on a new phone, set a new Message PIN to go on.',
          'إذا كان هذا أنت من جوال جديد، عيّن رمز رسائل جديد عشان تكمل.',
        )}
        label={copy('Set PIN', 'عيّن رمز')}
      />
    );
  if (!needsPin && missing !== 'here' && missing !== 'inBackup') return null;

  function reason(): string {
    if (replaced)
      return copy(
        'Your message keys were replaced without your PIN. If that was you, on a new phone, enter your Message PIN to go on.',
        'تغيّرت مفاتيح رسائلك بدون رمزك. إذا كان هذا أنت من جوال جديد، اكتب رمز الرسائل عشان تكمل.',
      );
    if (missing === 'inBackup')
      return copy(
        'Your backup lacks older messages that this device has. Enter your Message PIN to add them.',
        'نسختك الاحتياطية ناقصها رسائل قديمة موجودة على هذا الجهاز. اكتب رمز الرسائل عشان تنضاف.',
      );
    return 'Enter your Message PIN to open your saved history.';
  }

  return (
    <View>
      {/* Further up, a list that was scrolled down to the field would not show that a try was lost. */}
      <Notice message={error ?? reason()} />
      <View style={styles.form}>
        <Field
          secureTextEntry
          inputMode="numeric"
          autoComplete={PIN_AUTOFILL}
          placeholder="Message PIN"
          aria-label="Message PIN"
          value={pin}
          onChangeText={setPin}
          onSubmitEditing={submit}
        />
        <Action
          label={busy ? copy('Unlocking…', 'جاري الفتح…') : 'Unlock history'}
          disabled={busy || !pin}
          onPress={submit}
        />
        {needsPin && !replaced && <ForgottenPin />}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({ form: { gap: 12, paddingHorizontal: 16, paddingBottom: 16 } });
