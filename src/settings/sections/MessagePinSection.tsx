/*
 * Draws the Message PIN page in one of four states, chosen from what useOpenMessages reports:
 * waiting, no PIN yet, a PIN still needed on this device, or a PIN already entered. The typed
 * digits live in form.edits, and each action goes through attempt, which runs it in the form and
 * clears them afterwards. Only the consent switch is kept in the component itself.
 */
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { inWesternDigits } from '@/core/digits';
import { Action } from '@/design/controls/Action';
import { useCopy } from '@/design/copy';
import { PromiseSwitch } from '@/design/forms/Switch';
import { inReadersLanguage } from '@/design/readersLanguage';
import { LOCKED } from '@/messages/engine/protocol';
import { ForgottenPin } from '@/messages/pin/ForgottenPin';
import { MessageDevices } from '@/messages/pin/MessageDevices';
import { MessageCrypto, useOpenMessages } from '@/messages/state/messages';
import { Line, RepeatedNote, SettingsCard, TextRow } from '../form/rows';
import { SAVED, type SettingsForm } from '../form/useSettingsForm';
import { useMirror } from '../mirror';

const WITHOUT_PIN =
  'A Message PIN seals your message backup so only you can open it, and lets a new phone open your history. It cannot be removed, and Zemb cannot recover it. Ten wrong tries delete the backup. Use 4 to 6 digits.';
const WITH_PIN =
  'Your Message PIN cannot be removed. Enter it here to unlock history on this device. After five wrong tries it pauses, and ten delete the backup.';

/**
 * Gives false for a fitting PIN and otherwise the sentence to show: 1234 passes, 123 and 1234567
 * are refused. In JavaScript \d matches only 0 to 9 here, so the digits go through inWesternDigits
 * before the test.
 */
const refusalOf = (pin: string) =>
  !/^\d{4,6}$/.test(inWesternDigits(pin)) && 'A Message PIN has 4 to 6 digits.';

/** Sets the PIN, unlocks this device with it or changes it, whichever is due. */
export function MessagePinSection({ form }: { form: SettingsForm }) {
  const { ready, pinProtected, needsPin, waits, replaced, missing, unlock } = useOpenMessages();
  const { row } = useMirror();
  const { copy } = useCopy();
  const [understood, setUnderstood] = useState(false);
  // The repeated entries get no default, so an untouched one stays undefined and differs even from
  // an empty partner.
  const { pin = '', pinAgain, oldPin = '', newPin = '', newPinAgain } = form.edits;
  // Holds the buttons back until the messages are ready, as well as while the form works.
  const waiting = form.busy || !ready;
  /** A phone works on a PIN for seconds. */
  const orSaving = (label: string) => (form.busy ? 'Saving…' : label);

  // The edits are cleared only after the work has resolved. When it rejects, clearEdits is not
  // reached and the digits stay for another try.
  const attempt = (work: () => Promise<unknown>, result: string) =>
    form.run(async () => {
      await work();
      form.clearEdits();
      return result;
    });
  // Serves two buttons. Without a PIN the second argument is true and the typed digits are to
  // become the first one; with a PIN it is false and they only unlock.
  const enter = () => attempt(() => unlock(pin, !pinProtected), SAVED);
  const change = () =>
    attempt(() => MessageCrypto.changePin(oldPin, newPin), 'Your Message PIN was changed.');

  // In this state no PIN field is offered, just the locked notice and the device list.
  if (waits)
    return (
      <>
        <Line size={14}>{inReadersLanguage(LOCKED)}</Line>
        <MessageDevices variant="full" />
      </>
    );
  // The button groups below exclude one another: !pinProtected shows the consent and the first
  // setting, pinProtected with needsPin the unlocking, and pinProtected without needsPin the three
  // fields of a change. The first two share the "pin" row, which is why its condition joins them.
  return (
    <>
      <Line size={14} tone="quiet">
        {pinProtected ? WITH_PIN : WITHOUT_PIN}
      </Line>
      {missing === 'inBoth' && (
        <Line size={14} tone="fg">
          {copy(
            'Your older messages are only on your other device so far. Open Messages there and enter this PIN, and they will follow you here.',
            'رسائلك القديمة على جهازك الثاني بس. افتح الرسائل هناك واكتب هذا الرمز، وبتجيك هنا.',
          )}
        </Line>
      )}
      <SettingsCard>
        {(!pinProtected || needsPin) && <TextRow secret form={form} name="pin" label="Message PIN" />}
        {!pinProtected && (
          <>
            <TextRow secret form={form} name="pinAgain" label="Repeat Message PIN" />
            <PromiseSwitch
              label="I understand the PIN cannot be reset"
              value={understood}
              onChange={setUnderstood}
              style={[styles.consent, row]}
            >
              <Line translate style={styles.words}>
                I understand this cannot be undone.
              </Line>
            </PromiseSwitch>
            <Action
              label={orSaving('Set permanent Message PIN')}
              disabled={waiting || !pin || !understood || pin !== pinAgain}
              onPress={enter}
            />
            <RepeatedNote typed={pin} again={pinAgain} refusal={refusalOf(pin)} />
          </>
        )}
        {pinProtected && needsPin && (
          <Action
            label={form.busy ? copy('Unlocking…', 'جاري الفتح…') : 'Unlock history'}
            disabled={waiting || !pin}
            onPress={enter}
          />
        )}
        {pinProtected && !needsPin && (
          <>
            <TextRow secret form={form} name="oldPin" label="Current Message PIN" />
            <TextRow secret form={form} name="newPin" label="New Message PIN" />
            <TextRow secret form={form} name="newPinAgain" label="Repeat new Message PIN" />
            <Action
              label={orSaving('Change PIN')}
              disabled={waiting || !oldPin || !!refusalOf(newPin) || newPin !== newPinAgain}
              onPress={change}
            />
            <RepeatedNote typed={newPin} again={newPinAgain} refusal={refusalOf(newPin)} />
          </>
        )}
        {pinProtected && !replaced && <ForgottenPin />}
      </SettingsCard>
      <MessageDevices variant="full" />
    </>
  );
}

const styles = StyleSheet.create({
  consent: { minHeight: 48, alignItems: 'center', gap: 12 },
  words: { flex: 1 },
});
