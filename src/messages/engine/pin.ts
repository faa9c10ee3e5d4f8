// The Message PIN and the backup behind it, on the signed-in account's side.
import { makeBackup, openBackup, proofOf, readPin, type StretchedPin, stretchPin } from './backup';
import type { Keyring } from './keyring';
import { vouchFor } from './keys';
import { noteKeys } from './knownKeys';
import { type Keys, withCurrentKeys } from './ownKeys';
import { type BackupProof, type NewBackup, type NewDevice, type OpenedBackup, WRONG_PIN } from './protocol';
import type { EngineHost, PinState } from './types';

/** Names the backups that this device has sent since it last heard of one: a slow one may arrive after the next. */
const UNANSWERED = 'unansweredBackup';

const isWrongPin = (failure: unknown) => (failure as { code?: string }).code === WRONG_PIN;

function checkedPin(typed: string): string {
  const pin = readPin(typed);
  if (!pin) throw new Error('A Message PIN has 4 to 6 digits.');
  return pin;
}

export function createPin(host: EngineHost, keyring: Keyring, keys: Keys) {
  /** A PIN set on a new device backs up only what that one holds. */
  function missing(): PinState['missing'] {
    const { backup, identities, devices } = keys.own();
    if (!backup || !keys.isUnlocked()) return undefined;
    const places = identities.map((identity, epoch) => ({
      here: keyring.seedOf(identity) !== undefined,
      inBackup: backup.epochs.includes(epoch),
    }));
    if (places.some(({ here, inBackup }) => !here && inBackup)) return 'here';
    if (places.some(({ here, inBackup }) => here && !inBackup)) return 'inBackup';
    const hasOthers = devices.some(({ current }) => !current);
    return hasOthers && places.some(({ here }) => !here) ? 'inBoth' : undefined;
  }

  const unanswered = async () => (await host.readSecret(UNANSWERED))?.split(' ') ?? [];

  async function fetchBackup(typed: string): Promise<StretchedPin> {
    const pin = checkedPin(typed);
    await keys.refresh();
    const { backup, identities } = keys.own();
    if (!backup) throw new Error('This account has no Message PIN.');
    const stretched = await stretchPin(pin, backup);
    const opened = await keys.call<OpenedBackup>('/backup/open', {
      proof: proofOf(stretched),
    } satisfies BackupProof);
    await keyring.add(openBackup(stretched, opened, identities));
    await keys.accept();
    return stretched;
  }

  async function storeBackup(pin: StretchedPin, replaced?: StretchedPin): Promise<void> {
    const oldProof = replaced && proofOf(replaced);
    await withCurrentKeys(async () => {
      await keys.refresh();
      keys.unlockedSeed();
      const backup = makeBackup(pin, keys.own().identities, keyring.seedOf);
      await host.writeSecret(UNANSWERED, [...(await unanswered()), backup.publicKey].join(' '));
      await keys.call('/backup', { ...backup, oldProof } satisfies NewBackup).catch(async (failure) => {
        // Its answer alone may have been lost.
        await keys.refresh().catch(() => {});
        if (keys.own().backup?.publicKey !== backup.publicKey) throw failure;
      });
    });
    await keys.refresh();
    await host.writeSecret(UNANSWERED, '');
  }

  /** Whether the PIN was set by an earlier try, whose answer was lost. */
  async function isSetAlready(pin: string): Promise<boolean> {
    await keys.refresh();
    const { backup } = keys.own();
    if (!backup || !(await unanswered()).includes(backup.publicKey)) return false;
    try {
      await fetchBackup(pin);
    } catch (failure) {
      if (!isWrongPin(failure)) throw failure;
      await host.writeSecret(UNANSWERED, '');
      throw new Error('Your last try had set your new Message PIN. Use that one from now on.');
    }
    await host.writeSecret(UNANSWERED, '');
    return true;
  }

  return {
    state: (): PinState => ({
      pinProtected: keys.own().backup !== null,
      needsPin: !keys.isUnlocked(),
      needsSetup: keys.own().backup === null && keys.isUnlocked(),
      waits: keys.isWaiting() || undefined,
      replaced: keys.areReplaced() || undefined,
      missing: missing(),
    }),

    /** Also accepts keys that were replaced, where the backup is gone. */
    async set(typed: string): Promise<void> {
      const pin = checkedPin(typed);
      if (await isSetAlready(pin)) return;
      if (keys.areReplaced() && !keys.own().backup) await keys.accept();
      if (keys.isWaiting()) await keys.startAfresh();
      await storeBackup(await stretchPin(pin));
    },

    /** Brings device and backup together: each gets what only the other has. */
    async unlock(typed: string): Promise<void> {
      const wasUnlocked = keys.isUnlocked();
      const pin = await fetchBackup(typed);
      const seed = keys.newestSeed();
      if (!seed) throw new Error('Your message backup could not be opened.');
      const { publicKey, label } = keys.thisDevice();
      const device: NewDevice = { ...vouchFor(seed, publicKey), label, proof: proofOf(pin) };
      await keys.call('/devices', device);
      await keys.refresh();
      await noteKeys(host, host.userId, keys.own().identities);
      if (missing() !== 'inBackup') return;
      await storeBackup(pin, pin).catch((failure) => {
        // This device is open, which was what the PIN was typed for; the rest is asked for again.
        if (wasUnlocked) throw failure;
      });
    },

    async change(oldPin: string, newPin: string): Promise<void> {
      const pin = checkedPin(newPin);
      try {
        const replaced = await fetchBackup(oldPin);
        await storeBackup(await stretchPin(pin), replaced);
      } catch (failure) {
        // Whoever knows the present PIN is past the earlier try, however long ago that was.
        if (!isWrongPin(failure) || !(await isSetAlready(pin))) throw failure;
      }
    },
  };
}
