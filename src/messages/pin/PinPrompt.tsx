import { useEffect, useState } from 'react';
import { DAY } from '@/core/time/dates';
import { Action } from '@/design/controls/Action';
import { useCopy } from '@/design/copy';
import { getItem, setItem } from '@/platform/storage/secureStore';
import { KeyCard } from './KeyCard';

const ASKED_LATER = 'zemb.dm-pin.asked-later';
const PUT_OFF_FOR = 7 * DAY;

/** Invites the reader to set a Message PIN. "Later" holds for a week, for every account on the device. */
export function PinPrompt({ show }: { show: boolean }) {
  const { copy } = useCopy();
  const [due, setDue] = useState(false);
  useEffect(() => {
    getItem(ASKED_LATER).then(
      (putOffAt) => setDue(Date.now() - Number(putOffAt) > PUT_OFF_FOR),
      () => {},
    );
  }, []);
  if (!show || !due) return null;

  function putOff() {
    setDue(false);
    setItem(ASKED_LATER, String(Date.now())).catch(() => {});
  }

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
      <Action quiet label={copy('Later', 'بعدين')} onPress={putOff} />
    </KeyCard>
  );
}
