import { useCallback, useEffect, useState } from 'react';
import { isOffline, onConnection } from '@/core/connection';
import { useRefreshWhenShown } from '@/core/data/refreshWhenShown';
import { failureMessage } from '@/core/failure';
import { useCopy } from '@/design/copy';
import { read } from '@/platform/zembNative/answers';
import type { MessageDeviceList } from '../engine/types';
import { MessageCrypto, useMessages } from '../state/messages';

/** The devices that can read the account's messages, once the engine runs. */
export function useDevices() {
  const { ready, needsPin } = useMessages();
  const { copy } = useCopy();
  const [list, setList] = useState<MessageDeviceList>();
  const [message, setMessage] = useState('');

  // biome-ignore lint/correctness/useExhaustiveDependencies: unlocking adds this device to the list
  const load = useCallback(async () => {
    if (!ready) return;
    setMessage('');
    try {
      setList(await read(MessageCrypto.devices()));
    } catch {
      setMessage(copy('Couldn’t load your devices.', 'ما قدرنا نجيب أجهزتك.'));
    }
  }, [ready, needsPin, copy]);
  useEffect(() => {
    void load();
    return onConnection(() => isOffline() || void load());
  }, [load]);
  // The conversation list so learns, at each return, what other devices did: also whether the PIN is asked for now.
  useRefreshWhenShown(load);

  async function remove(id: string) {
    setMessage('');
    try {
      setList(await read(MessageCrypto.removeDevice(id)));
    } catch (failure) {
      setMessage(failureMessage(failure, copy('Couldn’t remove the device.', 'ما قدرنا نشيل الجهاز.')));
    }
  }

  return { list, message, load, remove };
}
