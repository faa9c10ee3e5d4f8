import { createContext, type ReactNode, useContext, useEffect, useMemo } from 'react';
import { useSession } from '@/core/session';
import type { PinState } from '../engine/types';
import { createMessaging } from './messagesStore';

export { MessageCrypto } from './messageCrypto';

export interface MessagesState extends PinState {
  /** The engine has answered for this sign-in; it may still ask for the PIN. */
  ready: boolean;
  pinKnown: boolean;
  /** Why it could not be started. */
  error: string;
  /** Starts the engine, or joins a start that is under way. Await it before any call of `MessageCrypto`. */
  initialize(): Promise<void>;
  /** Starts the engine unless it runs, and answers `needsPin` as it is then. */
  awaitsPin(): Promise<boolean>;
  /** Sets the Message PIN when `create` is true, else opens this device with it. */
  unlock(pin: string, create: boolean): Promise<void>;
}

const CLOSED: MessagesState = {
  ready: false,
  pinKnown: false,
  error: '',
  pinProtected: false,
  needsPin: false,
  needsSetup: false,
  initialize: async () => {},
  awaitsPin: async () => false,
  unlock: async () => {},
};

const MessagesContext = createContext(CLOSED);

export function MessagesProvider({ children }: { children: ReactNode }) {
  const { userId, sessionGeneration } = useSession();
  const messaging = useMemo(() => createMessaging(userId, sessionGeneration), [userId, sessionGeneration]);
  useEffect(() => messaging.open(), [messaging]);
  const { error, pin } = messaging.store.use();
  const value = useMemo(() => {
    const { initialize, awaitsPin, unlock } = messaging;
    return { ...CLOSED, ...pin, ready: !!pin, pinKnown: !!pin, error, initialize, awaitsPin, unlock };
  }, [messaging, error, pin]);
  return <MessagesContext value={value}>{children}</MessagesContext>;
}

/** The messaging state. Starts nothing. */
export const useMessages = (): MessagesState => useContext(MessagesContext);

/** The same for a screen that needs the engine: starts it, and leaves a failure to `error`. */
export function useOpenMessages(): MessagesState {
  const messages = useMessages();
  const { ready, initialize } = messages;
  useEffect(() => {
    if (!ready) initialize().catch(() => {});
  }, [ready, initialize]);
  return messages;
}
