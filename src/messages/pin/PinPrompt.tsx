/*
 * Shows an invitation when the caller wants it, the stored time of the last "Later" has been
 * loaded, and that time is more than a week past. "Later" stores the present moment, from which
 * the next week counts.
 */
import { storedValue } from '@/core/data/storedValue';
import { DAY } from '@/core/time/dates';
import { Action } from '@/design/controls/Action';
import { useCopy } from '@/design/copy';
import { KeyCard } from './KeyCard';

/**
 * The fallback of 0 lies in 1970, so a device with nothing stored counts as due.
 */
const putOffAt = storedValue('zemb.dm-pin.asked-later', { fallback: 0, parse: Number });
const PUT_OFF_FOR = 7 * DAY;

/** Invites the reader to set a Message PIN. "Later" holds for a week, for every account on the device. */
export function PinPrompt({ show }: { show: boolean }) {
  const { copy } = useCopy();
  // Before loading ends, the fallback could pass for the real value and show a card that was put
  // off yesterday.
  const isKnown = putOffAt.useLoaded();
  const isDue = Date.now() - putOffAt.use() > PUT_OFF_FOR;
  if (!show || !isKnown || !isDue) return null;

  return (
    <KeyCard
      icon="lock-closed-outline"
      title={copy('Lock your messages with a PIN', 'اقفل رسائلك برمز')}
      text={copy(
        'Set a PIN so your history follows you to a new phone, and only you can open its backup.',
        'عيّن رمز عشان تنتقل محادثاتك معك لأي جوال جديد، وما يفتح نسختها غيرك.',
      )}
      label={copy('Set PIN', 'عيّن رمز')}
    >
      <Action quiet label={copy('Later', 'بعدين')} onPress={() => putOffAt.set(Date.now())} />
    </KeyCard>
  );
}
