// The devices that read the signed-in account's messages.
import type { Keyring } from './keyring';
import { fingerprint } from './keys';
import { keptDevices } from './knownKeys';
import { type Keys, withCurrentKeys } from './ownKeys';
import type { Holder, OwnDevice } from './protocol';
import type { EngineHost, MessageDeviceList } from './types';

export function createDevices(host: EngineHost, keyring: Keyring, keys: Keys) {
  /** A newcomer does, unless one of the account's own devices knows the PIN: then it is asked for here as well. */
  const goesWithoutPin = ({ trialEndsAt }: OwnDevice) => {
    const { backup } = keys.own();
    return keys.isListed() && !!trialEndsAt && (!backup || !!backup.trialEndsAt);
  };

  const list = (): MessageDeviceList => ({
    devices: keys.own().devices.map((device) => {
      const { publicKey, label, current, isNew, addedAt, lastSeenAt } = device;
      return {
        id: publicKey,
        label,
        current,
        isNew,
        addedAt,
        lastSeenAt,
        // The code under "This device" is worth comparing only if it does not come from the server.
        fingerprint: fingerprint(current ? keys.thisDevice().publicKey : publicKey),
        removable: !current && (keys.isUnlocked() || goesWithoutPin(device)),
      };
    }),
    canRemoveOthersAt: keys.own().canRemoveOthersAt ?? undefined,
  });

  /**
   * Where a newcomer has replaced the keys, this device goes on from the last ones that it held, and with the devices
   * that it knew then. Whoever came later goes too: the server could have added to them.
   */
  async function removeNewcomer(staying: OwnDevice[]): Promise<void> {
    const last = keys.own().identities.findLast((identity) => keyring.seedOf(identity));
    const seed = keyring.seedOf(last) ?? keys.unlockedSeed();
    const known = (await keptDevices(host)).filter((device) =>
      staying.some(({ publicKey }) => publicKey === device.publicKey),
    );
    await keys.renew(keys.vouchedKeys(known, last), seed);
  }

  return {
    list,

    remove: (id: string): Promise<MessageDeviceList> =>
      withCurrentKeys(async () => {
        await keys.refresh();
        const { devices, backup } = keys.own();
        const leaving = devices.find(({ publicKey }) => publicKey === id);
        const staying = devices.filter((device) => device !== leaving);
        if (leaving && !keys.isUnlocked() && goesWithoutPin(leaving)) await removeNewcomer(staying);
        else if (leaving) {
          const seed = keys.unlockedSeed();
          const holders: Holder[] = backup ? [...staying, backup] : staying;
          await keys.renew(keys.vouchedKeys(holders), seed);
        }
        return list();
      }),
  };
}
