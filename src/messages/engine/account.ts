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

  /** Answers whether nothing else opens this device, and it may begin anew. */
  async function isToBegin(orKept?: 'soon'): Promise<boolean> {
    await keys.refresh(orKept);
    return keys.isWaiting() && keys.own().mayBegin;
  }

  /** Looks at the keys, and begins others where it is to. An earlier answer opens messages, and decides no such thing. */
  const start = (orKept = false) =>
    withCurrentKeys(async () => {
      if (orKept && !(await isToBegin('soon'))) return;
      if (await isToBegin()) await keys.startAfresh();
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
