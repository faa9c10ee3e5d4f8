import { createDevices } from './devices';
import type { Keyring } from './keyring';
import { createOwnKeys, withCurrentKeys } from './ownKeys';
import { createPin } from './pin';
import type { EngineHost } from './types';

export type Account = ReturnType<typeof createAccount>;

/** The signed-in account on this device: its keys, its Message PIN and its devices. */
export function createAccount(host: EngineHost, keyring: Keyring) {
  const keys = createOwnKeys(host, keyring);
  const pin = createPin(host, keyring, keys);
  const devices = createDevices(host, keyring, keys);

  /** Looks at the keys, and begins anew where nothing else opens this device and it may. */
  const start = (orKept = false) =>
    withCurrentKeys(async (again) => {
      await keys.refresh(orKept && !again);
      if (keys.isWaiting() && keys.own().mayBegin) await keys.startAfresh();
    });

  return {
    identities: () => keys.own().identities,
    isUnlocked: keys.isUnlocked,
    unlockedSeed: keys.unlockedSeed,
    start,
    pinState: pin.state,
    setPin: pin.set,
    unlock: pin.unlock,
    changePin: pin.change,
    devices: () => start().then(devices.list),
    removeDevice: devices.remove,
  };
}
