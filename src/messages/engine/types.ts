import type { Attempt } from './deliveries';

export interface PinState {
  /** A permanent Message PIN exists for the account. */
  pinProtected: boolean;
  /** This device must be unlocked with it before it reads or writes. */
  needsPin: boolean;
  /** No Message PIN has been set yet. */
  needsSetup: boolean;
  /** There is no PIN to open this device with, and it may not begin anew yet. */
  waits?: true;
  /** The account's keys were replaced without the PIN that this device knew. It sends nothing until the PIN is typed. */
  replaced?: true;
  /**
   * The PIN can bring a missing part of the history there: to this device, to the backup, or to both, and then it is to
   * be typed on another device.
   */
  missing?: 'here' | 'inBackup' | 'inBoth';
}

/** The fields of all kinds. The engine lets through only those of the message's kind, each of its right type. */
export interface MessageData {
  /** The message that a reaction, a live update or a live stop belongs to. */
  target?: string;
  lat?: number;
  lon?: number;
  /** Of a place, or of a post's author. */
  name?: string;
  /** The end of a live location, in seconds since 1970. */
  until?: number;
  /** Of a voice message, in seconds. */
  duration?: number;
  title?: string;
  artist?: string;
  trackId?: string;
  artwork?: string;
  postId?: string;
  authorId?: string;
  username?: string;
  text?: string;
  createdAt?: string;
  sig?: string;
}

export interface OpenedMessage {
  kind: string;
  body: string;
  data?: MessageData;
  replyTo?: string;
  forwarded?: boolean;
  /** A photo or recording, decrypted into a file of this device. */
  mediaUri?: string;
  /** A path on our server. */
  stickerUrl?: string;
}

/** The sender who sealed a message, and its id: to be compared with what the server says of it. */
export interface Provenance {
  senderId: string;
  messageId: string;
}

/** A member of a conversation whose keys have begun anew. */
export interface Rekeyed {
  name: string;
  /** It is the reader's own account. */
  own: boolean;
}

export type MessagePreview = Pick<OpenedMessage, 'body' | 'kind'>;

export interface MessageDevice {
  id: string;
  label?: string;
  current: boolean;
  isNew: boolean;
  addedAt: string;
  lastSeenAt: string;
  fingerprint?: string;
  /** This device may remove it, once `canRemoveOthersAt` is gone. */
  removable: boolean;
}

export interface MessageDeviceList {
  devices: MessageDevice[];
  /** Present while this device is too new to remove the others. */
  canRemoveOthersAt?: string | null;
}

export interface ServerCall {
  method?: string;
  body?: unknown;
  headers?: Record<string, string>;
  /** It may come twice, and does so after a lost answer; if `late`, only where the line had died without a word. */
  again?: boolean | 'late';
  /** Of two calls that choose the same the later one holds, even if it comes first. */
  chooses?: string;
  /**
   * Where no answer comes, an earlier one will do: to read messages, and never to change keys or a PIN.
   * "soon" does not wait long for one: what is missing in the earlier answer is asked for then.
   */
  orKept?: boolean | 'soon';
}

/** All that the engine needs of the world, for one account: a device in the app, memory in tests. */
export interface EngineHost {
  userId: string;
  deviceLabel: string;
  /** Hears how the PIN stands whenever the engine has looked at the account's keys: other devices change them too. */
  onPinState?(state: PinState): void;
  /** Rejects with an error whose `code` is the server's. */
  call<T>(path: string, call?: ServerCall): Promise<T>;
  /** Stores the file of a message and answers its address. */
  upload(path: string, content: Uint8Array, attempt?: Attempt): Promise<string>;
  download(path: string): Promise<Uint8Array>;
  /** SHA-256. */
  digest(content: Uint8Array): Promise<Uint8Array>;
  readSecret(name: string): Promise<string | null>;
  writeSecret(name: string, value: string): Promise<void>;
  readFile(uri: string): Promise<Uint8Array>;
  /** The photo re-encoded, smaller and without its metadata; nothing when it cannot be. */
  compressPhoto(uri: string): Promise<string | null>;
  /** The address of a decrypted file of this name, whose content is asked for only when there is none yet. */
  keepFile(name: string, content: () => Promise<Uint8Array>): Promise<string>;
}
