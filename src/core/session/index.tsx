/*
 * Keeps one session for as long as the provider is mounted and hands its state, merged with its
 * operations, to the components below through a context.
 */
import { createContext, type ReactNode, useContext, useEffect, useMemo, useState } from 'react';
import { createSession, type Session, type SessionState } from './sessionStore';

export { type SessionAnswer, type SessionIdentity, sessionIdentity } from './sessionStore';

export type SessionValue = SessionState & Session['operations'];

const SessionContext = createContext<SessionValue | null>(null);

export function SessionProvider({ children }: { children: ReactNode }) {
  const [session] = useState(createSession);
  // The function that open returns becomes the effect's cleanup, so unmounting ends the session's
  // listeners and drops its checks.
  useEffect(() => session.open(), [session]);
  const state = session.store.use();
  const value = useMemo(() => ({ ...state, ...session.operations }), [state, session]);
  return <SessionContext value={value}>{children}</SessionContext>;
}

export function useSession(): SessionValue {
  const value = useContext(SessionContext);
  if (!value) throw new Error('useSession needs a SessionProvider above it');
  return value;
}
