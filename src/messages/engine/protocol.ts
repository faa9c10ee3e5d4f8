// What the engine and the server say to each other. Bytes travel as base64; docs/encryption.md tells the design.

export const KEYS_PATH = '/api/mobile/message-keys';
export const threadPath = (threadId: string) => `/api/mobile/messages/${encodeURIComponent(threadId)}`;

/** Carries the secret by which the server knows one device of an account from another. */
export const DEVICE_HEADER = 'x-zemb-device';

/** The code of a refusal that says: somebody's keys or devices changed meanwhile, read them again. */
export const KEYS_CHANGED = 'KEYS_CHANGED';

/** The code of a refusal for a wrong Message PIN that has left the backup in place. */
export const WRONG_PIN = 'WRONG_PIN';

/** Why a device begins no keys of its own, and what opens them to its owner. */
export const LOCKED =
  'Your messages are locked on this device. To open them, sign out and log in with an email code. They also open once Zemb has not been used on your other devices for seven days.';

/** What the server answers to whatever is sent after a block. */
export const BLOCKED = 'This conversation is blocked.';

/** The public half of an account's keys. An account's list of them only grows; an epoch is a place in it. */
export interface Identity {
  boxKey: string;
  signKey: string;
  /** By the identity before it; null for the first, and after a fresh start on a device that held nothing. */
  signature: string | null;
}

/** An account's seed, sealed so that only one holder can open it. */
export interface Parcel {
  epoch: number;
  sealed: string;
}

/** A device or the backup: something that gets the account's seeds. */
export interface Holder {
  publicKey: string;
  /** The newest identity's signature, without which the server could slip in a holder of its own. */
  vouch: string;
}

/** The backup's secret key behind the Message PIN. */
export interface PinLock {
  salt: string;
  /** scrypt's N is two to this power. */
  cost: number;
  /** Shows the server that the PIN is known. It keeps only a hash of it. */
  proof: string;
  /** The server hands this out for a right proof alone, so nobody else can try PINs without being counted. */
  half: string;
  sealedKey: string;
}

export interface OwnDevice extends Holder {
  label: string;
  current: boolean;
  isNew: boolean;
  addedAt: string;
  lastSeenAt: string;
  /** While a device that proved no PIN is on trial: it removes nobody, and goes without a PIN. */
  trialEndsAt: string | null;
}

/** A device that has opened the backup, or was let in by its newest seed. */
export interface NewDevice extends Holder {
  label: string;
  /** Of the PIN, without which it begins on trial. */
  proof?: string;
}

export interface OwnKeys {
  identities: Identity[];
  devices: OwnDevice[];
  /** With the epochs whose seeds it holds. It is on trial while only newcomers have typed its PIN, and goes with them. */
  backup: (Holder & Pick<PinLock, 'salt' | 'cost'> & { epochs: number[]; trialEndsAt: string | null }) | null;
  /** Those for the asking device. */
  parcels: Parcel[];
  /** Whether the asking device may start new keys without the old ones. */
  mayBegin: boolean;
  canRemoveOthersAt: string | null;
}

export interface NewIdentity {
  epoch: number;
  identity: Identity;
  /** Everybody who holds the account's keys from now on, each with the new seed. */
  holders: (Holder & { sealed: string })[];
  /** The asking device. */
  device: { publicKey: string; label: string };
}

export interface NewBackup extends Holder, PinLock {
  parcels: Parcel[];
  /** The proof of the PIN that it replaces. */
  oldProof?: string;
}

export type BackupProof = Pick<PinLock, 'proof'>;
export type OpenedBackup = Pick<PinLock, 'half' | 'sealedKey'> & { parcels: Parcel[] };

/** Begins or finds the conversation with somebody. */
export interface SentRoom {
  userId: string;
}

export interface Member {
  userId: string;
  name: string;
  /** Empty for somebody who has never opened messages. */
  identities: Identity[];
}

/** A message's ciphertext is this record as JSON text. */
export interface Envelope {
  version: 1;
  id: string;
  threadId: string;
  senderId: string;
  senderEpoch: number;
  body: string;
  /** The body's key, wrapped for each member. */
  keys: { userId: string; epoch: number; key: string }[];
}

export interface Delivery {
  ciphertext: string;
  /** Reactions and moves of a live location: they count as nothing unread and notify nobody. */
  quiet?: boolean;
  fileAddress?: string;
  /** Of a move: the live location that it belongs to. It is refused as gone once that one is. */
  moves?: string;
}

/** A message that has arrived stays as it came. Whoever sends it again is told what is there. */
export interface Delivered {
  held?: string;
}
